import { useQuery } from '@tanstack/react-query';
import { useCallback } from 'react';
import { readData } from '#/api/appData.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { useOnTheirWay } from '#/api/useOnTheirWay.ts';
import { userQuery } from '#/api/userQuery.ts';
import { withoutBranches } from './ancestors.ts';
import { typedTitles } from './localDrafts.ts';
import type { NotebookEntry } from './records.ts';

/** The only query that the first script needs; the others are in `client.ts`. */

export const notebooksKey = ['notes', 'notebook'];

/** All pages as one flat list, or the contents of the trash, as the user has left them, with the titles they typed. */
export function useNotebook({ trash = false, enabled = true } = {}) {
  const { everywhere } = useOnTheirWay(entries);
  const select = useCallback(
    (read: NotebookEntry[]) => {
      const left = everywhere(read);
      if (left.length === read.length) return left;
      const ids = new Set(left.map(({ id }) => id));
      const gone = read.flatMap(({ id }) => (ids.has(id) ? [] : id));
      return everywhere(withoutBranches(read, new Set(gone)));
    },
    [everywhere],
  );
  return useQuery({ ...notebookQuery(trash, enabled), select });
}

const entries = '/api/v1/kb/entries';
export const entryPath = (id: string) => entries + serverPath`/${id}`;

export const notebookQuery = (trash = false, enabled = true) =>
  userQuery(
    (space) => [...notebooksKey, space, trash],
    async ({ signal }, space) => {
      const pages = await readData<NotebookEntry[]>(notebookPath(space, trash), signal);
      const titles = typedTitles(space);
      return pages.map((page) => ({ ...page, name: titles.get(page.id) || page.name }));
    },
    enabled,
  );

/** A user's notebook is the space with their id. */
export const useSpace = () => useCurrentUser()?.id ?? '';
export const spacePath = (space: string) => serverPath`/api/v1/kb/spaces/${space}`;
export const notebookPath = (space: string, trash = false) =>
  `${spacePath(space)}/notebook?trash=${trash}`;
export const newNotesPath = (space: string) => `${spacePath(space)}/notes`;
