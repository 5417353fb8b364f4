import { hopeless, refuseForGood } from '#/api/ApiError.ts';
import type { NoteContent } from '../records.ts';
import { getNoteDraft } from './client.ts';
import { DraftKeeper, keepers, moveCopy, readCopy } from './DraftKeeper.ts';
import { fingerprint } from './fingerprint.ts';

/** What is typed in a new page. */
export const textOf = (userId: string, id: string): NoteContent | undefined =>
  keepers.get(id)?.state ?? readCopy(userId, id);

/** Saves the text of a page that was left, or whose window was closed; `mark` is its fingerprint. */
export async function saveText(userId: string, id: string, mark = ''): Promise<void> {
  // While it is read, its page may be opened.
  const read = keepers.has(id) ? undefined : await getNoteDraft(id);
  const known = keepers.get(id);
  // Another window may have typed over the copy on this device, and save that before this one.
  const keeper =
    known && (fingerprint(known.state) === mark || known.takeCopy())
      ? known
      : new DraftKeeper(userId, id, read ?? (await getNoteDraft(id)));
  // What was typed over is told by its own save, which comes later.
  if (!known) keepers.set(id, keeper);
  // An open page makes its own revisions; a missing one is no failure. Who opens it decides which of two texts stays.
  await keeper.flush(!keeper.page).catch((failure) => keeper.isSaved() || refuseForGood(failure));
  if (!keeper.typedOver.includes(mark)) return;
  throw new Error('It was typed over in another window.', { cause: hopeless });
}

/** The server has created a new page: what was typed there belongs to it now, and is saved. */
export async function saveNewText(userId: string, begunAs: string, id: string): Promise<void> {
  const keeper = keepers.get(begunAs);
  if (!keeper) moveCopy(userId, begunAs, id);
  else if (keeper.id === begunAs) keeper.createdAs(id, await getNoteDraft(id));
  await saveText(userId, id).catch((error) => {
    // An open page says so itself, and tries again.
    if (!keeper?.page) throw error;
  });
}
