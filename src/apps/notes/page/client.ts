import { apiRequest } from '#/api/apiRequest.ts';
import { readData, requestData } from '#/api/appData.ts';
import { serverPath } from '#/api/serverPath.ts';
import type { NoteContent, NoteDraft } from '../records.ts';

/** The requests for the text of a page. Only what keeps that text sends them. */

export const documentPath = (id: string) => serverPath`/api/v1/kb/documents/${id}`;

export const getNoteDraft = (id: string, signal?: AbortSignal) =>
  readData<NoteDraft>(`${documentPath(id)}/draft`, signal);

export function saveNoteDraft(id: string, { body, title }: NoteContent, version: number) {
  const data = { body, title, expected_version: version };
  // Browsers refuse `keepalive` requests of 64 KiB or more, and JSON's escapes count.
  const keepalive = bytesOf(body) < 50_000 && bytesOf(JSON.stringify(data)) < 64 * 1024;
  const url = `${documentPath(id)}/draft`;
  return requestData<NoteDraft>({ url, method: 'PUT', data, keepalive });
}

const bytesOf = (text: string) => new TextEncoder().encode(text).length;

/** Asks the server to store the saved draft as a revision. */
export const checkpointNote = (id: string, version: number) =>
  apiRequest({
    url: `${documentPath(id)}/checkpoint`,
    method: 'POST',
    data: { expected_version: version },
    keepalive: true,
  });
