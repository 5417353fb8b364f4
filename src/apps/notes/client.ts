import { type QueryKey, useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { apiRequest } from '#/api/apiRequest.ts';
import {
  readData,
  requestData,
  requestDeletion,
  useWrite,
  type WriteOptions,
} from '#/api/appData.ts';
import { madeIn, sendOnce } from '#/api/lostAnswers.ts';
import { serverPath } from '#/api/serverPath.ts';
import { userQuery } from '#/api/userQuery.ts';
import type { ColorIndex } from '#/ui/icons/palette.ts';
import {
  isUntitled,
  type NotebookEntry,
  type NoteContent,
  type NoteDraft,
  type NoteLink,
  type NoteRevision,
  type NoteSearchHit,
} from './records.ts';
import { notebookQuery, notebooksKey, spacePath, useSpace } from './useNotebook.ts';

export const noteQueryKeys = {
  all: ['notes'],
  notebooks: notebooksKey,
  searches: ['notes', 'search'],
  allBacklinks: ['notes', 'backlinks'],
  draft: (id: string) => ['notes', 'draft', id],
  revisions: (id: string) => ['notes', 'revisions', id],
  backlinks: (id: string) => ['notes', 'backlinks', id],
  outgoingLinks: (id: string) => ['notes', 'outgoingLinks', id],
};

const entryPath = (id: string) => serverPath`/api/v1/kb/entries/${id}`;
const documentPath = (id: string) => serverPath`/api/v1/kb/documents/${id}`;

/** Searches titles and bodies. A blank text sends no request. */
export function useNoteSearch(text: string) {
  const data = { query: text, limit: 100 };
  return useQuery(
    userQuery(
      (space) => [...noteQueryKeys.searches, space, text],
      ({ signal }) =>
        requestData<NoteSearchHit[]>({ url: '/api/v1/kb/search', method: 'POST', data, signal }),
      text.trim() !== '',
    ),
  );
}

/** Never served from the cache, and fetched only once `savesEnded` resolves: no save is pending then. */
export function useNoteDraftQuery(id: string, savesEnded: (id: string) => Promise<unknown>) {
  return useQuery({
    queryKey: noteQueryKeys.draft(id),
    queryFn: ({ signal }) => savesEnded(id).then(() => getNoteDraft(id, signal)),
    refetchOnMount: 'always',
    gcTime: 0,
  });
}

export const useNoteRevisions = (id: string) =>
  useList<NoteRevision>(noteQueryKeys.revisions(id), () => `${documentPath(id)}/revisions`);

export const useNoteBacklinks = (id: string) =>
  useList<NoteLink>(noteQueryKeys.backlinks(id), () => `${entryPath(id)}/backlinks`);

export const useNoteOutgoingLinks = (id: string) =>
  useList<NoteLink>(noteQueryKeys.outgoingLinks(id), () => `${entryPath(id)}/links`);

const useList = <Item>(queryKey: QueryKey, path: () => string) =>
  useQuery({ queryKey, queryFn: ({ signal }) => readData<Item[]>(path(), signal) });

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

export interface NewNote {
  /** Null for the top level. */
  parentId: string | null;
  /** Without a title, the page keeps the server's "Untitled". */
  title?: string;
}

export function useCreateNote(onSaved?: (page: NotebookEntry) => void) {
  const space = useSpace();
  const cache = useQueryClient();
  const [form] = useState({});
  const post = (data: { parent_id: string | null }) =>
    requestData<NotebookEntry>({ url: `${spacePath(space)}/notes`, method: 'POST', data });
  const made = madeIn(notebookQuery(), (pages, { parent_id }: { parent_id: string | null }) =>
    pages.filter((page) => page.parent_id === parent_id && isUntitled(page.name)),
  );
  const create = async ({ parentId, title }: NewNote) => {
    const page = await sendOnce(cache, post, made, { parent_id: parentId }, form);
    if (!title) return page;
    const { body, version } = await getNoteDraft(page.id);
    const saved = await saveNoteDraft(page.id, { body, title }, version);
    return { ...page, name: saved.title };
  };
  return useNotesMutation(create, { onSaved: (_sent, page) => onSaved?.(page) });
}

export const useMoveNote = (onSaved?: () => void) =>
  useNotesMutation(
    ({ id, parentId }: { id: string; parentId: string | null }) =>
      apiRequest({
        url: `${entryPath(id)}/move`,
        method: 'PUT',
        data: { new_parent_id: parentId },
      }),
    { onSaved, scope: 'notes-moves' },
  );

export const useTrashNote = (id: string, onSaved: () => void) =>
  useNotesMutation(() => requestDeletion(entryPath(id)), {
    onSaved,
    deletes: noteQueryKeys.draft(id),
  });

export const useRecoverNote = (onSaved?: () => void) =>
  useNotesMutation(
    (id: string) => apiRequest({ url: `${entryPath(id)}/recover`, method: 'POST', data: {} }),
    { onSaved },
  );

export const useRestoreRevision = (id: string) =>
  useNotesMutation((revision_id: string) =>
    apiRequest({ url: `${documentPath(id)}/restore`, method: 'POST', data: { revision_id } }),
  );

export const useSetNoteIcon = (id: string) =>
  useNotesMutation((data: { icon: string | null; color: ColorIndex | null }) =>
    apiRequest({ url: `${entryPath(id)}/icon`, method: 'PUT', data }),
  );

/** Refetches all visible Notes queries before `onSaved`. */
const useNotesMutation = <Sent, Answered>(
  request: (sent: Sent) => Promise<Answered>,
  options: Omit<WriteOptions<Sent, Answered>, 'changes'> = {},
) => useWrite(request, { ...options, changes: noteQueryKeys.all });
