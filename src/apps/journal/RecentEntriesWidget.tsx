/*
 * Lists the latest entries of the first journal, below an unfinished reflection if there is one,
 * with links to write or reflect. The journal comes first: its id is undefined until it has
 * loaded, and the drafts, the feed and the drawn entries all depend on it. Rows link to their own
 * pages, except that an entry not yet saved can't be followed.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useEffectEvent, useLayoutEffect } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import type { AppEntry } from '#/ui/app/app.ts';
import { dayLabel } from '#/ui/dates/dates.ts';
import { Text } from '#/ui/kit/Text.tsx';
import { WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import { WidgetFieldLink, WidgetLink } from '#/ui/widgets/WidgetLink.tsx';
import { WidgetListRow } from '#/ui/widgets/WidgetListRow.tsx';
import { useWidgetRows } from '#/ui/widgets/widgetContext.ts';
import {
  useDrawnEntries,
  useFirstJournal,
  useJournalFeed,
  useUnfinishedReflections,
} from './client.ts';
import { feedEntries, shortenFeed } from './feedPages.ts';
import { JournalPage } from './lazyScreens.ts';
import { entryPath, reflectionPath } from './paths.ts';
import { entryTitle } from './summary.ts';

export function RecentEntriesWidget({ app }: { app: AppEntry }) {
  const journal = useFirstJournal();
  const drafts = useUnfinishedReflections(journal.data?.id);
  const feed = useNewestOfFeed(journal.data?.id);
  const written = useDrawnEntries(journal.data?.id, feedEntries(feed.data));
  const entries = written.slice(0, useWidgetRows(2));
  const unfinished = drafts.data?.[0];
  // The journal counts as loading while it is pending, but the other two only during a first
  // fetch, since a query held back for want of an id stays pending without fetching. The
  // isLoadingError flags leave out failed refetches, so rows that have already loaded stay in
  // view.
  return (
    <WidgetCard
      app={app}
      loading={journal.isPending || drafts.isLoading || feed.isLoading}
      failed={journal.isLoadingError || drafts.isLoadingError || feed.isLoadingError}
      actions={
        <>
          <WidgetFieldLink page={JournalPage} to="/journal?mode=write">
            Write
          </WidgetFieldLink>
          <WidgetLink to="/journal?mode=reflect">Reflect</WidgetLink>
        </>
      }
    >
      <div>
        {unfinished && (
          <WidgetListRow
            to={reflectionPath(unfinished.id)}
            name="Unfinished reflection"
            bold
            detail={unfinished.preset.name}
            end={<strong>Continue</strong>}
          />
        )}
        {entries.map((entry) => (
          <WidgetListRow
            key={entry.id}
            to={entryPath(entry.id)}
            inert={isUnsaved(entry.id)}
            name={dayLabel(entry.occurred_at)}
            detail={entryTitle(entry)}
          />
        ))}
        {entries.length === 0 && (
          <Text color="subtle" size="sm">
            Nothing written yet.
          </Text>
        )}
      </div>
    </WidgetCard>
  );
}

/** Shares the Journal's feed. If that is stale, only its first page is refetched, which is enough here. */
function useNewestOfFeed(journal: string | undefined) {
  const cache = useQueryClient();
  const feed = useJournalFeed(journal);
  // An effect event sees the current isStale without making it a dependency. The check thus runs
  // on mount and when the journal changes, not whenever the feed goes stale while the widget is
  // shown.
  const shortenIfStale = useEffectEvent((id: string) => feed.isStale && shortenFeed(cache, id));
  // Must be a layout effect: it runs before the passive effects in which the query subscribes and
  // starts its refetch. An infinite query refetches all the pages it holds, so shortening it later
  // would come too late to spare them.
  useLayoutEffect(() => {
    if (journal) shortenIfStale(journal);
  }, [journal]);
  return feed;
}
