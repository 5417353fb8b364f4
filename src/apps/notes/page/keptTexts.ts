import { ApiError, errorText, hopeless } from '#/api/ApiError.ts';
import type { NoteContent } from '../records.ts';
import { getNoteDraft } from './client.ts';
import { DraftKeeper, keepers, moveCopy, readCopy } from './DraftKeeper.ts';

/** What is typed in a new page. */
export const textOf = (userId: string, id: string): NoteContent | undefined =>
  keepers.get(id)?.state ?? readCopy(userId, id);

/** Saves the text of a page that was left, or whose window was closed. */
export async function saveText(userId: string, id: string): Promise<void> {
  const known = keepers.get(id);
  // Otherwise, the text is that of another window.
  const isUnsaved = known?.isSaved() === false;
  await save(isUnsaved ? known : new DraftKeeper(userId, id, await getNoteDraft(id)));
}

async function save(keeper: DraftKeeper): Promise<void> {
  // An open page makes its own revisions.
  await keeper.flush(!keeper.isOpen).catch((error) => {
    // Only who opens the page can decide which text is to stay.
    const isOutdated = error instanceof ApiError && error.status === 409;
    throw isOutdated ? new Error(errorText(error, ''), { cause: hopeless }) : error;
  });
}

/** The server has created a new page: what was typed there belongs to it now, and is saved. */
export async function saveNewText(userId: string, begunAs: string, id: string): Promise<void> {
  const made = await getNoteDraft(id);
  const keeper = keepers.get(begunAs);
  if (!keeper) moveCopy(userId, begunAs, id);
  else if (keeper.id === begunAs) keeper.createdAs(id, made);
  await save(keepers.get(id) ?? new DraftKeeper(userId, id, made)).catch((error) => {
    // An open page says so itself, and tries again.
    if (!keeper?.isOpen) throw error;
  });
}
