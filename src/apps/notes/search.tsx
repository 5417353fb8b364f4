/*
 * Supplies the app's search with matching pages and with an action that creates one. Page results
 * join matches in the notebook with the hits of the note search, which contribute only their ids:
 * names and paths are taken from the notebook's entries.
 */
import { FilePlus } from 'lucide-react';
import { useMemo } from 'react';
import type { AppSearch, PaletteItem, SearchSource } from '#/ui/app/search.ts';
import { useNoteSearch } from './client.ts';
import { ancestorNames, matchNotes } from './notebook.ts';
import { notePath } from './paths.ts';
import { isLivePage } from './records.ts';
import { useNewNotePage } from './useNewNotePage.ts';
import { useNotebook } from './useNotebook.ts';

export const notesSearch: AppSearch = { useResults: usePageResults, useActions };

/** Far more than the list ever shows. */
const mostItems = 50;

function usePageResults(query: string): SearchSource {
  // An empty query gives no items and reports neither loading nor failure.
  const asks = query !== '';
  const notebook = useNotebook({ enabled: asks });
  const search = useNoteSearch(query);
  const entries = asks ? notebook.data : undefined;
  const items = useMemo(() => {
    if (!entries) return [];
    // Undefined until the search has answered; the second matchNotes call then equals the first
    // and adds nothing.
    const hitIds = search.data?.map((hit) => hit.entry_id);
    // A Set keeps the order of insertion and drops repeated entry objects: A, B followed by B, C
    // gives A, B, C.
    const byNameFirst = new Set([
      ...matchNotes(entries, query),
      ...matchNotes(entries, query, hitIds),
    ]);
    // Filtered before the cut, so deleted entries and folders take none of the 50 places.
    return [...byNameFirst]
      .filter(isLivePage)
      .slice(0, mostItems)
      .map<PaletteItem>(({ id, name }) => ({
        id: `page:${id}`,
        kind: 'page',
        label: name,
        hint: ['Notes', ancestorNames(entries, id)].filter(Boolean).join(' · '),
        to: notePath(id),
      }));
  }, [entries, query, search.data]);
  return {
    id: 'pages',
    label: 'Pages',
    items,
    loading: asks && (notebook.isLoading || search.isLoading),
    failed: asks && (notebook.isLoadingError || search.isLoadingError),
  };
}

function useActions(): PaletteItem[] {
  const newPage = useNewNotePage();
  return useMemo(
    () => [
      {
        id: 'do:new-page',
        kind: 'action',
        label: 'New page',
        hint: 'Notes',
        icon: <FilePlus size={16} strokeWidth={1.75} aria-hidden="true" />,
        run: () => newPage({ parentId: null }),
      },
    ],
    [newPage],
  );
}
