/*
 * Derives the navigation sheet's starting levels and their titles from the notebook.
 */
import type { SheetLevel } from '#/ui/app/app.ts';
import { findNote, listNoteAncestors } from '../ancestors.ts';
import { noteIdInPath } from '../paths.ts';
import { useNotebook } from '../useNotebook.ts';

/** The sheet opens at the level that contains the current page. */
export function useFirstLevels(path: string): SheetLevel[] | null {
  const { data = [], isFetched } = useNotebook();
  const above = listNoteAncestors(data, noteIdInPath(path));
  // Null until the notebook is fetched. For a page below a and b the levels are top, a and b; the
  // page itself is listed in b.
  return isFetched ? [{}, ...above.map(({ id }) => ({ id }))] : null;
}

/**
 * No level gives an empty title; the top level or an unknown id gives "Notes".
 */
export function useLevelTitle(level: SheetLevel | undefined): string {
  const { data = [] } = useNotebook();
  return level ? (findNote(data, level.id)?.name ?? 'Notes') : '';
}
