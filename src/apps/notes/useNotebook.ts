import { useMutationState, useQuery } from '@tanstack/react-query';
import { useCallback } from 'react';
import { readData } from '#/api/appData.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { userQuery } from '#/api/userQuery.ts';
import type { NotebookEntry } from './records.ts';

/** The only query that the first script needs; the others are in `client.ts`. */

export const notebooksKey = ['notes', 'notebook'];

/**
 * All pages as one flat list, or the contents of the trash. Those that are being moved are in their new
 * place.
 */
export const useNotebook = ({ trash = false, enabled = true } = {}) =>
  useQuery({ ...notebookQuery(trash, enabled), select: useMovesAhead() });

export interface Move {
  id: string;
  parentId: string | null;
}

/** The `mutationKey` of the save of a `Move`. */
export const moveKey = ['note-move'];

/** Returns a function that adds the moves on their way to the server. */
function useMovesAhead() {
  const moves = useMutationState({
    filters: { mutationKey: moveKey, status: 'pending' },
    select: ({ state }) => state.variables as Move,
  });
  return useCallback(
    (pages: NotebookEntry[]) => {
      if (moves.length === 0) return pages;
      const parents = new Map(moves.map(({ id, parentId }) => [id, parentId]));
      return pages.map((page) => {
        const parent_id = parents.get(page.id);
        return parent_id === undefined ? page : { ...page, parent_id };
      });
    },
    [moves],
  );
}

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
