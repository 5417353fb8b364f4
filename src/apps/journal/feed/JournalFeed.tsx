/*
 * Shows the journal's feed, with the anniversaries of today's date and a control for earlier
 * pages. The cached pages are flattened into unique entries, and `useDrawnEntries` turns these
 * into the list that is drawn. Whether that list is empty decides between the loading line, the
 * failure, the empty state and the day groups. The scroll memory's `holder` must wrap the groups,
 * since it captures the clicks on their links.
 */
import { NotebookPen } from 'lucide-react';
import { memo, useMemo } from 'react';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { useDrawnEntries, useJournalFeed, useOnThisDay } from '../client.ts';
import { feedEntries } from '../feedPages.ts';
import { JournalDayGroups } from './JournalDayGroups.tsx';
import { LoadEarlier } from './LoadEarlier.tsx';
import { OnThisDay } from './OnThisDay.tsx';
import { useFeedScrollMemory } from './scrollMemory.ts';

interface JournalFeedProps {
  journal: string;
  today: string;
}

export const JournalFeed = memo(function JournalFeed({ journal, today }: JournalFeedProps) {
  // Requested first, since it is short and appears above most of the feed.
  const { data, isError } = useOnThisDay(journal, today);
  const feed = useJournalFeed(journal);
  // Undefined means still waiting. A failure without data counts as an empty list, so that the
  // waiting ends.
  const anniversaries = data ?? (isError ? [] : undefined);
  const loaded = useMemo(() => feedEntries(feed.data), [feed.data]);
  const entries = useDrawnEntries(journal, loaded);
  const { isReturning, holder } = useFeedScrollMemory();

  // An entry on its way would stand there as if it were the only one.
  if (!feed.isFetched || (feed.isPending && entries.length === 0))
    return <LoadingLine>Loading entries…</LoadingLine>;
  // A next page that fails is reported by `LoadEarlier` instead, next to the control that
  // requested it.
  const failure = feed.isError && !feed.isFetchNextPageError && (
    <ReadFailure isFirst={entries.length === 0} action={{ label: 'Try again', run: feed.refetch }}>
      Could not load your entries.
    </ReadFailure>
  );
  // The failure takes precedence, as the empty state would wrongly suggest that nothing has been
  // written yet.
  if (entries.length === 0) {
    return (
      failure || (
        <EmptyState icon={NotebookPen} title="Your entries will collect here, newest first.">
          A line is enough. If you’d rather talk it through, switch to Reflect and it will ask the
          questions.
        </EmptyState>
      )
    );
  }
  // `afterToday` is a new element on each render, so the memoized week of today renders again,
  // while other weeks receive false and can be skipped.
  return (
    <div {...holder}>
      {failure}
      <JournalDayGroups
        journal={journal}
        today={today}
        entries={entries}
        isReturning={isReturning}
        afterToday={<OnThisDay entries={anniversaries} today={today} />}
      />
      <LoadEarlier read={feed} />
    </div>
  );
});
