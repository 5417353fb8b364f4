import { memo, type ReactNode, useDeferredValue } from 'react';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { plural } from '#/ui/kit/plural.ts';
import { longDayLabel } from '../days.ts';
import type { JournalEntry, JournalSearchHit } from '../records.ts';
import styles from './feed.module.css';
import { JournalEntryRow } from './JournalEntryRow.tsx';
import { monthAsLeft } from './scrollMemory.ts';

interface JournalDayGroupsProps {
  journal: string;
  today: string;
  entries: readonly JournalEntry[];
  /** Ends today's group, or stands before all groups when there is none for today. */
  afterToday?: ReactNode;
  /** Of a search, by entry id. Without them it is the feed. */
  matches?: ReadonlyMap<string, JournalSearchHit> | undefined;
  query?: string | undefined;
  /** The reader comes back to where they left, and not to the top. */
  isReturning?: boolean;
}

export function JournalDayGroups(props: JournalDayGroupsProps) {
  const { entries, afterToday, isReturning, ...rest } = props;
  const months = newestFirstBy(entries, (entry) => dayOf(entry).slice(0, 7));
  const hasToday = entries.some((entry) => dayOf(entry) === rest.today);
  return (
    <div>
      {!hasToday && afterToday}
      {months.map(([month, ofMonth], index) => (
        <Month
          key={month}
          {...rest}
          month={month}
          isOnView={isReturning ? monthAsLeft(month)?.wasOnView === true : index < 2}
          entries={ofMonth}
          afterToday={rest.today.startsWith(month) && afterToday}
        />
      ))}
    </div>
  );
}

type MonthProps = JournalDayGroupsProps & { month: string; isOnView: boolean };

const usualEntryHeight = 130;

/** Not seen as such. One that is out of view holds its room, and is drawn when there is time. */
const Month = memo(function Month({ month, isOnView, entries, afterToday, ...rest }: MonthProps) {
  const isDrawn = useDeferredValue(true, isOnView);
  const height = monthAsLeft(month)?.height ?? usualEntryHeight * entries.length;
  return (
    <div
      data-month={month}
      className={styles.month}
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

/** Inside a group the entries keep their order. */
function newestFirstBy(entries: readonly JournalEntry[], dateOf: (entry: JournalEntry) => string) {
  const groups = new Map<string, JournalEntry[]>();
  for (const entry of entries) {
    const date = dateOf(entry);
    const group = groups.get(date) ?? [];
    group.push(entry);
    groups.set(date, group);
  }
  return [...groups].sort(([one], [other]) => (one < other ? 1 : -1));
}

/** The lists are made anew with every page that arrives; their entries are not. */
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
