/*
 * Offers journal entries as search results. The id of the first journal goes into the preview
 * search together with the query, and each hit becomes an item that links to its entry. With an
 * empty query neither loading nor failure is reported, whatever the two requests are doing.
 */
import { useMemo } from 'react';
import type { AppSearch, PaletteItem, SearchSource } from '#/ui/app/search.ts';
import { deviceDateText } from '#/ui/dates/dates.ts';
import { useFirstJournal, useJournalSearchPreview } from './client.ts';
import { entryPath } from './paths.ts';
import type { JournalSearchHit } from './records.ts';

export const journalSearch: AppSearch = { useResults: useJournalResults };

function useJournalResults(query: string): SearchSource {
  const asks = query !== '';
  const journal = useFirstJournal(asks);
  const hits = useJournalSearchPreview(journal.data?.id, query);
  // The empty list is made inside the memo too, so `items` stays the same array between renders
  // while there is no data.
  const items = useMemo(() => hits.data?.map(paletteItem) ?? [], [hits.data]);
  return {
    id: 'journal',
    label: 'Journal',
    items,
    loading: asks && (journal.isLoading || hits.isLoading),
    failed: asks && (journal.isLoadingError || hits.isLoadingError),
  };
}

/**
 * A snippet of "Rain\nall day" is labelled "Rain"; a blank one gets the date.
 */
function paletteItem({ entry, snippet }: JournalSearchHit): PaletteItem {
  const date = journalDateLabel(entry.occurred_at);
  return {
    id: `journal:${entry.id}`,
    kind: 'journal',
    label: snippet.trim().split('\n')[0] || date,
    hint: `Journal · ${date}`,
    to: entryPath(entry.id),
  };
}

const journalDateLabel = (instant: string) =>
  deviceDateText(instant, { weekday: 'short', month: 'short', day: 'numeric' });
