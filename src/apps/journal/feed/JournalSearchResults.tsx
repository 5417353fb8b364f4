/*
 * Searches the journal for the settled query, narrowed by kind and dates, and lists the hits by
 * day. The filters live here, so they survive a change of the query for as long as this stays
 * mounted. The loaded pages are merged into one map by entry id, which supplies both the entries
 * to group and the match that each row looks up.
 */
import { useMemo, useState } from 'react';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { useJournalSearch } from '../client.ts';
import shared from '../journal.module.css';
import type { EntryKind, JournalSearchFilters } from '../records.ts';
import { DateRangeChip } from './DateRangeChip.tsx';
import styles from './feed.module.css';
import { JournalDayGroups } from './JournalDayGroups.tsx';
import { LoadEarlier } from './LoadEarlier.tsx';

/**
 * `all` exists only for the buttons. In the filters it becomes an undefined kind, and that is
 * shown as `all` again.
 */
const searchKindFilters: { value: EntryKind | 'all'; label: string }[] = [
  { value: 'all', label: 'All' },
  { value: 'written', label: 'Written' },
  { value: 'voice', label: 'Voice notes' },
  { value: 'reflection', label: 'Reflections' },
];

interface JournalSearchResultsProps {
  journal: string;
  today: string;
  /** As typed, and once the typing has paused. */
  query: string;
  settled: string;
}

export function JournalSearchResults(props: JournalSearchResultsProps) {
  const { journal, today, query, settled } = props;
  const [filters, setFilters] = useState<JournalSearchFilters>({});
  // Uses the settled text, so that the search doesn't change with each key press.
  const search = useJournalSearch(journal, settled, filters);
  const pages = search.data?.pages;
  // A hit that two pages return is shown once, in its first place but with its latest data: pages
  // a, b and b, c give a, b, c. Without pages the map is empty.
  const matches = useMemo(
    () => new Map(pages?.flatMap((page) => page.entries).map((hit) => [hit.entry.id, hit])),
    [pages],
  );
  // Results are hidden while the typed and the settled text differ, since they belong to the
  // earlier text. A new kind is spread over the old filters to keep the dates. New dates are
  // combined with the kind alone, because clearing them passes an empty object, which would leave
  // the old bounds in place if all filters were spread.
  return (
    <section aria-label="Journal search results" className={shared.stack}>
      <fieldset aria-label="Search filters" className={classes(shared.row, styles.filters)}>
        <ChoiceButtons
          label="Kind"
          hideLabel
          className={styles.kinds}
          options={searchKindFilters}
          value={filters.kind ?? 'all'}
          onChange={(kind) => setFilters({ ...filters, kind: kind === 'all' ? undefined : kind })}
        />
        <DateRangeChip
          journal={journal}
          onChange={(dates) => setFilters({ kind: filters.kind, ...dates })}
        />
      </fieldset>
      {settled !== query || search.isPending ? (
        <LoadingLine>Searching your journal…</LoadingLine>
      ) : (
        <>
          {search.isError && !search.isFetchNextPageError && (
            <ReadFailure isFirst={!pages} action={{ label: 'Try again', run: search.refetch }}>
              Could not search your journal.
            </ReadFailure>
          )}
          {pages && (
            <div>
              <p role="status" className={shared.quiet}>
                {`${pages[0]?.total ?? 0} entries mention "${settled}", newest first`}
              </p>
              <JournalDayGroups
                journal={journal}
                today={today}
                entries={[...matches.values()].map((hit) => hit.entry)}
                matches={matches}
                query={settled}
              />
              <LoadEarlier read={search} />
            </div>
          )}
        </>
      )}
    </section>
  );
}
