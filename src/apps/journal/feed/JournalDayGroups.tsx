import { memo, type ReactNode, useMemo, useState } from 'react';
import { mondayOf } from '#/ui/dates/calendar.ts';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { groupBy } from '#/ui/kit/groupBy.ts';
import { plural } from '#/ui/kit/plural.ts';
import { useFrameByFrame } from '#/ui/page/useFrameByFrame.ts';
import { longDayLabel } from '../days.ts';
import type { JournalEntry, JournalSearchHit } from '../records.ts';
import styles from './feed.module.css';
import { JournalEntryRow } from './JournalEntryRow.tsx';
import { weekAsLeft } from './scrollMemory.ts';

interface JournalDayGroupsProps {
  journal: string;
  today: string;
  entries: readonly JournalEntry[];
  /** Shown at the end of today's group, or before all groups if there is none for today. */
  afterToday?: ReactNode;
  /** The search results by entry id. Undefined for the feed. */
  matches?: ReadonlyMap<string, JournalSearchHit> | undefined;
  query?: string | undefined;
  /** Whether the user returns to their earlier scroll position instead of the top. */
  isReturning?: boolean;
}

export function JournalDayGroups(props: JournalDayGroupsProps) {
  const { entries, afterToday, isReturning, ...rest } = props;
  const weeks = useMemo(() => newestFirstBy(entries, (entry) => mondayOf(dayOf(entry))), [entries]);
  const hasToday = useMemo(
    () => entries.some((entry) => dayOf(entry) === rest.today),
    [entries, rest.today],
  );
  // Only the initial list can have hundreds of entries. Pages loaded later are rendered at once.
  const [frames] = useState(() => framesToDraw(weeks, isReturning));
  const frame = useFrameByFrame(Math.max(0, ...frames.values()));
  const thisWeek = mondayOf(rest.today);
  return (
    <div>
      {!hasToday && afterToday}
      {weeks.map(([week, ofWeek]) => (
        <Week
          key={week}
          {...rest}
          week={week}
          isDrawn={(frames.get(week) ?? 0) <= frame}
          entries={ofWeek}
          afterToday={week === thisWeek && afterToday}
        />
      ))}
    </div>
  );
}

const entriesPerFrame = 30;

/** In which frame each week is rendered: the visible weeks first, then those next to them. */
function framesToDraw(weeks: [string, JournalEntry[]][], isReturning = false) {
  const wasOnView = (week: string) => isReturning && weekAsLeft(week)?.wasOnView === true;
  const firstOnView = weeks.findIndex(([week]) => wasOnView(week));
  const nearestFirst = weeks
    .map(([week, { length }], index) => ({ week, length, away: Math.abs(index - firstOnView) }))
    .filter(({ week }) => !wasOnView(week))
    .sort((one, other) => one.away - other.away);
  const frames = new Map<string, number>();
  let drawn = firstOnView < 0 ? 0 : entriesPerFrame;
  for (const { week, length } of nearestFirst) {
    frames.set(week, Math.floor(drawn / entriesPerFrame));
    drawn += length;
  }
  return frames;
}

type WeekProps = JournalDayGroupsProps & { week: string; isDrawn: boolean };

const usualEntryHeight = 130;

/** An invisible group that reserves its height until it is rendered. */
const Week = memo(function Week({ week, isDrawn, entries, afterToday, ...rest }: WeekProps) {
  const height = weekAsLeft(week)?.height ?? usualEntryHeight * entries.length;
  return (
    <div
      data-week={week}
      className={styles.week}
      style={isDrawn ? { containIntrinsicBlockSize: `auto ${height}px` } : { height }}
    >
      {isDrawn &&
        newestFirstBy(entries, dayOf).map(([day, ofDay]) => (
          <DayGroup
            key={day}
            {...rest}
            day={day}
            entries={ofDay}
            afterToday={day === rest.today && afterToday}
          />
        ))}
    </div>
  );
}, isSameGroup);

const DayGroup = memo(function DayGroup(props: JournalDayGroupsProps & { day: string }) {
  const { journal, today, day, entries, afterToday, matches, query } = props;
  const label = day === today ? 'Today' : longDayLabel(day);
  return (
    <section aria-label={label}>
      <h2 className={styles.dayHeading}>
        {label} <span>{plural(entries.length, 'entry', 'entries')}</span>
      </h2>
      {entries.map((entry) => (
        <JournalEntryRow
          key={entry.id}
          journal={journal}
          entry={entry}
          match={matches?.get(entry.id)}
          query={query}
        />
      ))}
      {afterToday}
    </section>
  );
}, isSameGroup);

const dayOf = (entry: JournalEntry) => toIsoDate(entry.occurred_at);

/** The entries within a group keep their order. */
const newestFirstBy = (entries: readonly JournalEntry[], dateOf: (entry: JournalEntry) => string) =>
  [...groupBy(entries, dateOf)].sort(([one], [other]) => (one < other ? 1 : -1));

/** Every loaded page creates new lists, but with the same entry objects. */
function isSameGroup(
  { entries, ...before }: JournalDayGroupsProps,
  after: JournalDayGroupsProps,
): boolean {
  return (
    entries.length === after.entries.length &&
    entries.every((entry, index) => entry === after.entries[index]) &&
    Object.entries(before).every(([name, value]) => value === Reflect.get(after, name))
  );
}
