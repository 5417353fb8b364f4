import { memo, type ReactNode } from 'react';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { plural } from '#/ui/kit/plural.ts';
import { longDayLabel } from '../days.ts';
import type { JournalEntry, JournalSearchHit } from '../records.ts';
import styles from './feed.module.css';
import { JournalEntryRow } from './JournalEntryRow.tsx';
import { heightOfDay } from './scrollMemory.ts';

interface JournalDayGroupsProps {
  journal: string;
  today: string;
  entries: readonly JournalEntry[];
  /** Ends today's group, or stands before all groups when there is none for today. */
  afterToday?: ReactNode;
  /** Of a search, by entry id. Without them it is the feed. */
  matches?: ReadonlyMap<string, JournalSearchHit> | undefined;
  query?: string | undefined;
}

export function JournalDayGroups({ entries, afterToday, ...rest }: JournalDayGroupsProps) {
  const days = new Map<string, JournalEntry[]>();
  for (const entry of entries) {
    const day = toIsoDate(entry.occurred_at);
    days.set(day, [...(days.get(day) ?? []), entry]);
  }
  return (
    <div>
      {!days.has(rest.today) && afterToday}
      {[...days]
        .sort(([one], [other]) => (one < other ? 1 : -1))
        .map(([day, ofDay]) => (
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
}

type DayGroupProps = JournalDayGroupsProps & { day: string };

const usualHeight = { heading: 56, row: 92 };

const DayGroup = memo(function DayGroup(props: DayGroupProps) {
  const { journal, today, day, entries, afterToday, matches, query } = props;
  const label = day === today ? 'Today' : longDayLabel(day);
  const height = heightOfDay(day) ?? usualHeight.heading + usualHeight.row * entries.length;
  return (
    <section
      aria-label={label}
      data-day={day}
      className={styles.day}
      style={{ containIntrinsicBlockSize: `auto ${height}px` }}
    >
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

/** The lists are made anew with every page that arrives; their entries are not. */
function isSameGroup({ entries, ...before }: DayGroupProps, after: DayGroupProps): boolean {
  return (
    entries.length === after.entries.length &&
    entries.every((entry, index) => entry === after.entries[index]) &&
    Object.entries(before).every(([name, value]) => value === Reflect.get(after, name))
  );
}
