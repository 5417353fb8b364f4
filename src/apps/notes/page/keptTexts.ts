import { ApiError, errorText, hopeless } from '#/api/ApiError.ts';
import { isOffline } from '#/api/senders.ts';
import type { NoteContent } from '../records.ts';
import { getNoteDraft } from './client.ts';
import { DraftKeeper, moveCopy, type OpenPage, readCopy } from './DraftKeeper.ts';

/** The pages that are open in this window, or have a text that was not saved yet when they were left. */
const keepers = new Map<string, DraftKeeper>();

/** Returns a function that closes the page again. */
export function openPage(keeper: DraftKeeper, page: OpenPage): () => void {
  keepers.set(keeper.id, keeper);
  keeper.open(page);
  return () => {
    keeper.close();
    if (keeper.isSaved()) keepers.delete(keeper.id);
  };
}

/** What is typed in a new page. */
export const textOf = (userId: string, id: string): NoteContent | undefined =>
  keepers.get(id)?.state ?? readCopy(userId, id);

/** Saves the text of a page that was left, or whose window was closed. */
export async function saveText(userId: string, id: string): Promise<void> {
  const keeper = keepers.get(id) ?? new DraftKeeper(userId, id, await getNoteDraft(id));
  // An open page makes its own revisions, says itself why something failed, and tries again.
  await keeper.flush(!keeper.isOpen).catch((error) => {
    if (keeper.isOpen && !isOffline()) return;
    // Only who opens the page can decide which text is to stay.
    const isOutdated = error instanceof ApiError && error.status === 409;
    throw isOutdated ? new Error(errorText(error, ''), { cause: hopeless }) : error;
  });
}

/** The server has created a new page: what was typed there belongs to it now, and is saved. */
export async function saveNewText(userId: string, begunAs: string, id: string): Promise<void> {
  const made = await getNoteDraft(id);
  const keeper = keepers.get(begunAs);
  if (keeper?.id === begunAs) keeper.createdAs(id, made);
  if (keeper) keepers.set(id, keeper);
  else moveCopy(userId, begunAs, id);
  await saveText(userId, id);
}
