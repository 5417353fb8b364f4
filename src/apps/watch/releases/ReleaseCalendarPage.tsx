/*
 * Shows releases within a range of days, either for titles in the library or for upcoming ones to
 * discover. One `choice` object holds the range, view and page, and every control changes it
 * through `choose`. The choice decides which of two reads is enabled, and the rest of the page
 * draws from that read alone. Discovery additionally waits until the list of providers confirms
 * that TMDB is configured. All cards share one import mutation, so a failed import appears in one
 * place at the end of the page.
 */
import { useState } from 'react';
import { Link } from 'react-router';
import { errorText } from '#/api/ApiError.ts';
import { daysBetween } from '#/ui/dates/calendar.ts';
import { addDays } from '#/ui/dates/dates.ts';
import { DateInput } from '#/ui/fields/DateInput.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Select } from '#/ui/kit/Select.tsx';
import { dotted } from '#/ui/kit/texts.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { OutsideLink } from '#/ui/page/OutsideLink.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { AddToWatchlist } from '../AddToWatchlist.tsx';
import { useCalendar, useDiscovery, useImportTitle, useProviders } from '../client.ts';
import { type CalendarItem, providerName, titlePath, utcToday } from '../records.ts';
import { TitleResultCard } from '../TitleResultCard.tsx';
import text from '../text.module.css';
import styles from './ReleaseCalendarPage.module.css';

const views = [
  { value: 'library', label: 'My library' },
  { value: 'discover', label: 'Discover upcoming titles' },
];
/**
 * The highest page that the "Next page" button reaches. The button is also disabled once the
 * current page has loaded empty, but not while it is still loading.
 */
const lastPage = 500;

export function ReleaseCalendarPage() {
  // The initializer is a function, so the default range is computed once, on the first render, and
  // doesn't move while the page stays open.
  const [choice, setChoice] = useState(() => ({
    start: utcToday(),
    end: addDays(utcToday(), 90),
    view: 'library',
    page: 1,
  }));
  // Any change returns to page 1, because a page number has no meaning in another range or view.
  // The page buttons pass their own `page`, which overrides the reset since `change` is spread
  // last.
  const choose = (change: Partial<typeof choice>) =>
    setChoice((before) => ({ ...before, page: 1, ...change }));
  const { start, end, view, page } = choice;
  const discovers = view === 'discover';
  // The order of the checks matters: a cleared start stops here before `daysBetween` sees it, and
  // a cleared end fails `end >= start`, as an empty text sorts before any day. A distance of
  // exactly 366 days still passes.
  const isValid = start !== '' && end >= start && daysBetween(start, end) <= 366;

  const providers = useProviders();
  // Undefined until the providers have loaded. Both comparisons below are therefore explicit: true
  // enables discovery, false shows the notice, and undefined does neither.
  const hasTmdb = providers.data?.tmdb.configured;
  // At most one of these two reads is enabled at a time, and neither is while the range is
  // invalid.
  const calendar = useCalendar({ start, end }, isValid && !discovers);
  const discovery = useDiscovery({ start, end }, page, isValid && discovers && hasTmdb === true);
  const read = discovers ? discovery : calendar;
  // Discovery depends on the list of providers. If that fails, it must not appear to load forever.
  const error = read.error ?? (discovers && providers.isLoadingError ? providers.error : null);
  const lacksTmdb = discovers && hasTmdb === false;
  const adding = useImportTitle();
  // The text from `JSON.stringify` differs after any change of range, view or page, which tells
  // the growing list that it shows other items.
  const drawn = useGrowingList(read.data?.length ?? 0, { of: JSON.stringify(choice) });

  return (
    <>
      <PageHeader
        title="Release calendar"
        summary={
          discovers
            ? 'Discover upcoming movie releases and series premieres from TMDB.'
            : 'Known releases and episodes for titles in your library.'
        }
      />
      <div className={styles.fields}>
        <DateInput label="From" value={start} onChange={(day) => choose({ start: day })} />
        <DateInput label="Through" value={end} onChange={(day) => choose({ end: day })} />
        <Select
          label="Show"
          options={views}
          value={view}
          onChange={(next) => choose({ view: next })}
        />
      </div>
      <p className={text.quiet}>
        Dates describe original premieres, movie releases, or episode airings. Local streaming dates
        may differ. Unknown dates are omitted. Refresh a saved title to check for changes.
      </p>
      {!isValid && <Notice tone="error">Choose an ordered date range of at most 366 days.</Notice>}
      {lacksTmdb && (
        <Notice tone="info">
          Upcoming discovery needs TMDB_READ_TOKEN configured on the server. Your saved-title
          calendar remains available.
        </Notice>
      )}
      {isValid && !lacksTmdb && (
        <>
          <Loaded
            read={{ data: read.data, isError: error !== null, refetch: read.refetch }}
            loading="Loading releases…"
            failed={errorText(error, 'Could not load releases.')}
          >
            {(items) =>
              items.length === 0 ? (
                <Notice tone="info">
                  No known releases in this range
                  {discovers ? ' on this page' : '. Add titles or refresh their metadata'}.
                </Notice>
              ) : (
                <div className={text.stack}>
                  {items.slice(0, drawn.shown).map((item, place) => (
                    <Release key={keyOf(item, place)} item={item} adding={adding} />
                  ))}
                  {drawn.end}
                </div>
              )
            }
          </Loaded>
          {discovers && (
            <nav className={styles.pages} aria-label="Pages">
              <Button
                variant="ghost"
                size="sm"
                disabled={page === 1}
                onClick={() => choose({ page: page - 1 })}
              >
                Previous page
              </Button>
              <p className={text.quiet}>
                Page {page}. Up to 20 movies and 20 series per page, selected by popularity.
              </p>
              <Button
                variant="ghost"
                size="sm"
                disabled={read.data?.length === 0 || page >= lastPage}
                onClick={() => choose({ page: page + 1 })}
              >
                Next page
              </Button>
            </nav>
          )}
        </>
      )}
      <SaveFailure saving={adding} stays>
        Could not add this title.
      </SaveFailure>
    </>
  );
}

/**
 * The place keeps keys distinct when a title has several episodes on one day, or when an item has
 * neither an entry id nor a source.
 */
const keyOf = ({ entry_id, title, release }: CalendarItem, place: number) =>
  `${entry_id ?? title.source?.external_id}-${release.date}-${place}`;

function Release({
  item,
  adding,
}: {
  item: CalendarItem;
  adding: ReturnType<typeof useImportTitle>;
}) {
  const { entry_id, title, release } = item;
  const { source, source_url, name } = title;
  // False stands for a missing number and is filtered out, while season 0 stays. Season 2 with
  // episode 5 gives "Season 2 Episode 5", and a movie gives an empty text, which hides the
  // paragraph below.
  const number = [
    release.season !== null && `Season ${release.season}`,
    release.episode !== null && `Episode ${release.episode}`,
  ]
    .filter(Boolean)
    .join(' ');
  // A title in the library links to its page. One outside it gets the button for adding instead,
  // but only if it has a source.
  return (
    <TitleResultCard
      title={title}
      heading={entry_id ? <Link to={titlePath(entry_id)}>{name}</Link> : name}
    >
      <strong>{dotted(release.date, release.name)}</strong>
      {number && <p>{number}</p>}
      <p className={text.quiet}>{dotted('Date only', !source && 'Source: Manual entry')}</p>
      {source_url && <OutsideLink href={source_url}>Source: {providerName(title)}</OutsideLink>}
      {!entry_id && source && <AddToWatchlist title={title} adding={adding} />}
    </TitleResultCard>
  );
}
