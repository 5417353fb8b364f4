/*
 * Draws the journal's main screen: a header for today, the composer, an unfinished reflection and
 * the feed, or search results in place of them all. The search hook owns the text and whether the
 * bar is open. The page derives two queries from that text, one immediate and one that waits for a
 * pause in typing, and hands both to the results.
 */
import { CalendarDays, Search } from 'lucide-react';
import { useDeferredValue } from 'react';
import { useSearchParams } from 'react-router';
import { useToday } from '#/ui/dates/useNow.ts';
import { useDebouncedValue } from '#/ui/fields/useDebouncedValue.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { JournalCalendar } from './calendar/JournalCalendar.tsx';
import { CaptureComposer } from './capture/CaptureComposer.tsx';
import { longDayLabel } from './days.ts';
import { JournalFeed } from './feed/JournalFeed.tsx';
import { JournalSearchResults } from './feed/JournalSearchResults.tsx';
import { SearchBar, useJournalSearchHotkey } from './feed/SearchBar.tsx';
import { useJournalId } from './JournalLayout.tsx';
import styles from './journal.module.css';
import { UnfinishedReflection } from './reflection/UnfinishedReflection.tsx';

export function JournalPage() {
  const journal = useJournalId();
  const today = useToday();
  // The mode comes from links such as the widget's /journal?mode=write. Only "write" and "reflect"
  // reach the composer; the find below turns anything else into undefined.
  const [params] = useSearchParams();
  const search = useJournalSearchHotkey();
  const query = search.query.trim();
  // Lags behind query until the text has been unchanged for 300 ms. The results can compare the
  // two to tell whether typing has paused.
  const settled = useDebouncedValue(search.query, 300).trim();
  // Goes by the trimmed text, so typing only spaces leaves the page in view.
  const isSearching = query !== '';
  // Deferred, since showing or hiding hundreds of rows must not block typing.
  const drawsFeed = useDeferredValue(!isSearching);
  // During a search the stack is hidden but stays mounted, so that the composer keeps its state.
  // Only the feed is unmounted, in a later render of lower priority, and it is built anew when the
  // search ends.
  return (
    <PageFrame narrow>
      {search.isOpen && <SearchBar search={search} />}
      <div className={styles.stack} hidden={isSearching}>
        <PageHeader
          title={longDayLabel(today)}
          actions={
            <>
              <JournalCalendar
                journal={journal}
                trigger={
                  <IconButton label="Choose journal date">
                    <CalendarDays size={18} strokeWidth={1.75} aria-hidden="true" />
                  </IconButton>
                }
              />
              {!search.isOpen && (
                <IconButton ref={search.button} label="Search journal" onClick={search.open}>
                  <Search size={18} strokeWidth={1.75} aria-hidden="true" />
                </IconButton>
              )}
            </>
          }
        />
        <CaptureComposer
          journal={journal}
          initialMode={(['write', 'reflect'] as const).find((mode) => mode === params.get('mode'))}
        />
        <UnfinishedReflection journal={journal} today={today} />
        {drawsFeed && <JournalFeed journal={journal} today={today} />}
      </div>
      {isSearching && (
        <JournalSearchResults journal={journal} today={today} query={query} settled={settled} />
      )}
    </PageFrame>
  );
}
