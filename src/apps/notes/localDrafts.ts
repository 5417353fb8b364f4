import { safeStorage } from '#/platform/safeStorage.ts';

const storage = safeStorage(() => globalThis.localStorage);

/** Where the text of a page is kept on this device until the server has it. */
export const localDraftKey = (userId: string, id: string) => `ostrel-note-draft:${userId}:${id}`;

/** A new page has its id now. Its window may have been closed before, so that only this copy has the text. */
export function moveLocalDraft(userId: string, from: string, to: string): void {
  const draft = storage.get(localDraftKey(userId, from));
  if (draft === null) return;
  storage.set(localDraftKey(userId, to), draft);
  storage.remove(localDraftKey(userId, from));
}
