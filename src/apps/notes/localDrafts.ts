import * as z from 'zod/mini';
import { readStored } from '#/platform/readStored.ts';
import { safeStorage } from '#/platform/safeStorage.ts';
import type { NoteContent } from './records.ts';

const storage = safeStorage(() => globalThis.localStorage);

const written = z.object({ title: z.string(), body: z.string() });

/** Where the text of a page is kept on this device until the server has it. */
export const localDraftKey = (userId: string, id: string) => `ostrel-note-draft:${userId}:${id}`;

/** What was typed in a page that the server has yet to create. */
export const localDraft = (userId: string, id: string): NoteContent | undefined =>
  readStored(storage, localDraftKey(userId, id), written);

/** The new pages that this window saves itself once they have an id: they were opened here. */
export const openedHere = new Set<string>();

/** The titles that were typed on this device, by page, of which the server doesn't have the newest text yet. */
export function typedTitles(userId: string): Map<string, string> {
  const prefix = localDraftKey(userId, '');
  const ids = storage
    .keys()
    .flatMap((key) => (key.startsWith(prefix) ? key.slice(prefix.length) : []));
  return new Map(ids.map((id) => [id, localDraft(userId, id)?.title.trim() ?? '']));
}

/** A new page has its id now. */
export function moveLocalDraft(userId: string, from: string, to: string): void {
  const draft = storage.get(localDraftKey(userId, from));
  if (draft === null) return;
  storage.set(localDraftKey(userId, to), draft);
  storage.remove(localDraftKey(userId, from));
}

export const forgetLocalDraft = (userId: string, id: string) =>
  storage.remove(localDraftKey(userId, id));
