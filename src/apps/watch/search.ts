/*
 * Supplies the library's titles that match a query as results for the app's search, each linking
 * to its title page.
 */
import { useMemo } from 'react';
import type { AppSearch, PaletteItem, SearchSource } from '#/ui/app/search.ts';
import { useTitlesNamed } from './client.ts';
import { titlePath, watchKindPlurals } from './records.ts';

export const watchSearch: AppSearch = { useResults: useWatchResults };

function useWatchResults(query: string): SearchSource {
  const { data, isLoading, isLoadingError } = useTitlesNamed(query);
  // Memoized so that the array keeps its identity until the data changes. Before the first data
  // arrives, it is empty.
  const items = useMemo(
    () =>
      (data?.items ?? []).map<PaletteItem>(({ id, title }) => ({
        id: `watch:${id}`,
        kind: 'watch',
        label: title.name,
        hint: `Watch · ${watchKindPlurals[title.kind] ?? title.kind}`,
        to: titlePath(id),
      })),
    [data],
  );
  return { id: 'watch', label: 'Watch library', items, loading: isLoading, failed: isLoadingError };
}
