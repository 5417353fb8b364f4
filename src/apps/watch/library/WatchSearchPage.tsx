/*
 * Searches and filters the library, with the address as the single source of the filters and the
 * view. Controls call update, which rewrites the address; the new parameters then become filters,
 * and these drive the paged read in FoundTitles. Personal labels take their own way to the address
 * through useAddressText. Loaded pages are merged into one list without duplicates, which Titles
 * draws in growing portions.
 */
import { useMemo } from 'react';
import { useSearchParams } from 'react-router';
import { useAddressText } from '#/ui/frame/useAddressText.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { BackLink } from '#/ui/page/BackLink.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { useLibraryPages } from '../client.ts';
import {
  type WatchEntry,
  type WatchFilters,
  watchKindPlurals,
  watchKinds,
  watchStatuses,
  watchStatusLabels,
  watchStatusOptions,
} from '../records.ts';
import text from '../text.module.css';
import { PosterCard } from './PosterCard.tsx';
import { WatchLibraryHeader } from './WatchLibraryHeader.tsx';
import styles from './WatchSearchPage.module.css';

/**
 * Sets one address parameter by name. An empty value removes it, which is why the "All", "Any" and
 * "Posters" options have the value ''.
 */
type Update = (name: string, value: string) => void;

export function WatchSearchPage() {
  const [params, setParams] = useSearchParams();
  // A new object on every render, so code further down must not rely on its identity.
  const filters = readWatchFilters(params);
  const update: Update = (name, value) => {
    // From the browser, since the router's parameters lag behind while the last change is rendered.
    const changed = new URLSearchParams(window.location.search);
    if (value) changed.set(name, value);
    else changed.delete(name);
    // Adds a history entry, so the browser's back button returns to the filters before.
    setParams(changed);
  };
  return (
    <>
      <BackLink to="/watch" className={styles.back}>
        Library
      </BackLink>
      <WatchLibraryHeader
        title={headingOf(filters)}
        query={filters.query}
        autoFocus={params.has('q')}
        onSearch={(typed) => update('q', typed)}
      />
      <LibraryFilters filters={filters} update={update} />
      <FoundTitles filters={filters} list={params.get('view') === 'list'} update={update} />
    </>
  );
}

/**
 * Unknown values count as no filter: kind=book finds no match and gives undefined. An empty q or
 * label is dropped the same way.
 */
function readWatchFilters(params: URLSearchParams): WatchFilters {
  return {
    query: params.get('q') || undefined,
    kind: watchKinds.find((kind) => kind === params.get('kind')),
    status: watchStatuses.find((status) => status === params.get('status')),
    label: params.get('label') || undefined,
  };
}

/**
 * The kind wins over the status and the status over the text, so kind=tv with status=watching is
 * headed by the plural for tv.
 */
function headingOf({ kind, status, query }: WatchFilters): string {
  if (kind) return watchKindPlurals[kind];
  if (status) return watchStatusLabels[status];
  return query ? 'Search' : 'All titles';
}

const kindOptions = watchKinds.map((value) => ({ value, label: watchKindPlurals[value] }));

function LibraryFilters({ filters, update }: { filters: WatchFilters; update: Update }) {
  // The name must be the one readWatchFilters reads, since the typed label reaches the filters
  // through the address and not through update.
  const [label, setLabel] = useAddressText('label');
  return (
    <div className={styles.filters}>
      <ChoiceButtons
        label="Type"
        options={[{ value: '', label: 'All' }, ...kindOptions]}
        value={filters.kind ?? ''}
        onChange={(kind) => update('kind', kind)}
      />
      <ChoiceButtons
        label="Status"
        options={[{ value: '', label: 'Any' }, ...watchStatusOptions]}
        value={filters.status ?? ''}
        onChange={(status) => update('status', status)}
      />
      <div className={styles.label}>
        <TextInput
          size="sm"
          label="Label"
          aria-label="Personal label"
          placeholder="Any label"
          value={label}
          onChange={setLabel}
        />
      </div>
    </div>
  );
}

const views = [
  { value: '', label: 'Posters' },
  { value: 'list', label: 'List' },
];

function FoundTitles({
  filters,
  list,
  update,
}: {
  filters: WatchFilters;
  list: boolean;
  update: Update;
}) {
  // Every change of the filters asks for another list, while the pages of the former one may stay
  // on view as placeholder data.
  const read = useLibraryPages(filters);
  // Undefined until the first page arrives, which makes entries an empty array. Below, pages with
  // the ids a, b and b, c become a, b, c: the Map keeps b in its first place but with the object
  // from the later page.
  const pages = read.data?.pages;
  // A title added elsewhere shifts the others, so one of them can be on two pages.
  const entries = useMemo(
    () => [
      ...new Map(
        pages?.flatMap(({ items }) => items.map((one) => [one.id, one] as const)),
      ).values(),
    ],
    [pages],
  );
  // Placeholder data belongs to the filters before, so it counts as still searching: its titles
  // stay on view, but the count and "Load more" are hidden.
  const isSearching = read.isPending || read.isPlaceholderData;
  // Taken from the first page. It is undefined while searching, so that "No titles match" can't
  // appear for an unfinished search.
  const total = isSearching ? undefined : pages?.[0]?.total;
  // Moves the failure from above the titles to below them, next to where the missing page would
  // have been.
  const failedMore = read.isFetchNextPageError;
  // False without an error, which React draws as nothing.
  const failure = read.isError && (
    <ReadFailure
      isFirst={failedMore || entries.length === 0}
      action={{
        label: 'Try again',
        // After a failed further page only that page is asked for again. Otherwise the whole list
        // is read anew.
        run: () => (failedMore ? read.fetchNextPage() : read.refetch()),
      }}
    >
      Could not load {failedMore ? 'more titles' : 'your library'}.
    </ReadFailure>
  );

  return (
    <>
      <div className={styles.count}>
        {isSearching && (
          <LoadingLine className={styles.searching}>Searching your library…</LoadingLine>
        )}
        <p role="status" className={text.quiet}>
          {total !== undefined && plural(total, 'title')}
        </p>
        <ChoiceButtons
          label="Library view"
          hideLabel
          options={views}
          value={list ? 'list' : ''}
          onChange={(view) => update('view', view)}
        />
      </div>
      {!failedMore && failure}
      {total === 0 && <p className={text.quiet}>No titles match these filters.</p>}
      {entries.length > 0 && <Titles entries={entries} filters={filters} list={list} />}
      {failedMore && failure}
      {read.hasNextPage && !isSearching && (
        <Button
          variant="ghost"
          className={styles.more}
          loading={read.isFetchingNextPage}
          onClick={() => read.fetchNextPage()}
        >
          Load more
        </Button>
      )}
    </>
  );
}

interface TitlesProps {
  entries: WatchEntry[];
  filters: WatchFilters;
  list: boolean;
}

function Titles({ entries, filters, list }: TitlesProps) {
  // The text changes only when a filter or the view does, unlike the filters object. Loading
  // another page therefore keeps the same text and raises just the length.
  const { shown, end } = useGrowingList(entries.length, { of: JSON.stringify([filters, list]) });
  return (
    <div>
      {/* Remounted for the other view, which is faster than changing hundreds of cards one by one. */}
      <ul key={String(list)} className={list ? styles.list : styles.posters}>
        {entries.slice(0, shown).map((entry) => (
          <li key={entry.id}>
            <PosterCard entry={entry} list={list} />
          </li>
        ))}
      </ul>
      {end}
    </div>
  );
}
