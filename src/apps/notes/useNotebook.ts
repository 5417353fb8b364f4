import { readData } from '#/api/appData.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { type OnTheirWay, useAsLeft } from '#/api/useOnTheirWay.ts';
import { userQuery } from '#/api/userQuery.ts';
import { findNote, listNoteAncestors } from './ancestors.ts';
import type { NotebookEntry } from './records.ts';

/** The only query that the first script needs; the others are in `client.ts`. */

export const notebooksKey = ['notes', 'notebook'];

/** All pages as one flat list, or the contents of the trash, as the user has left them. */
export const useNotebook = ({ trash = false, enabled = true } = {}) =>
  useAsLeft(notebookQuery(trash, enabled), trash ? trashAsLeft : pagesAsLeft, entries);

/** What was restored is gone from it at once. */
const trashAsLeft = (read: NotebookEntry[], { sent }: OnTheirWay) =>
  read.filter(({ id }) => sent(`${entryPath(id)}/recover`).length === 0);

/** What is below a page goes with it to the trash. There, it may stand by itself. */
function pagesAsLeft(read: NotebookEntry[], { everywhere }: OnTheirWay): NotebookEntry[] {
  const left = everywhere(read);
  if (left.length === read.length) return left;
  return left.filter((page) => {
    const [top = page] = listNoteAncestors(left, page.id);
    return !findNote(read, top.parent_id);
  });
}

const entries = '/api/v1/kb/entries';
export const entryPath = (id: string) => entries + serverPath`/${id}`;

export const notebookQuery = (trash = false, enabled = true) =>
  userQuery(
    (space) => [...notebooksKey, space, trash],
    ({ signal }, space) => readData<NotebookEntry[]>(notebookPath(space, trash), signal),
    enabled,
  );

/** A user's notebook is the space with their id. */
export const useSpace = () => useCurrentUser()?.id ?? '';
export const spacePath = (space: string) => serverPath`/api/v1/kb/spaces/${space}`;
export const notebookPath = (space: string, trash = false) =>
  `${spacePath(space)}/notebook?trash=${trash}`;
export const newNotesPath = (space: string) => `${spacePath(space)}/notes`;
