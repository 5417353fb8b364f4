/*
 * Draws one month as a grid of day cells, with links to the issues scheduled on each day.
 * `MonthGrid` gets the days around `anchor` and a function that draws a cell, which picks its own
 * entries out of the full list. Nothing is fetched or kept here.
 */
import { Link } from 'react-router';
import { monthGridDays, monthStart } from '#/ui/dates/calendar.ts';
import { formatMonthLabel } from '#/ui/dates/dates.ts';
import { classes } from '#/ui/kit/classes.ts';
import { MonthGrid } from '#/ui/page/MonthGrid.tsx';
import look from '../issues.module.css';
import type { DatedIssue } from '../records.ts';
import { timeOf } from '../when/dateText.ts';
import styles from './calendar.module.css';
import { entryLink, IssueStateBadge } from './DatedEntryRow.tsx';
import entryStyles from './entries.module.css';

interface CalendarMonthProps {
  /**
   * A day within the month to show. Cells whose `monthStart` differs from that of this day are
   * styled as outside the month.
   */
  anchor: string;
  today: string;
  /**
   * May reach beyond the grid: an entry whose `scheduled_on` equals none of the days is not drawn.
   */
  entries: DatedIssue[];
}

export function CalendarMonth({ anchor, today, entries }: CalendarMonthProps) {
  // Days are compared as text, so `today`, `scheduled_on` and the grid's days must share the form
  // 2000-03-07. From that, `slice(8)` takes "07", and `Number` drops the zero.
  return (
    <MonthGrid
      kind="grid"
      label={`${formatMonthLabel(anchor)} calendar`}
      days={monthGridDays(anchor)}
    >
      {(day) => (
        <div
          className={classes(styles.cell, monthStart(day) !== monthStart(anchor) && styles.outside)}
        >
          <time
            className={styles.date}
            dateTime={day}
            aria-current={day === today ? 'date' : undefined}
          >
            {Number(day.slice(8))}
          </time>
          {entries
            .filter(({ scheduled_on }) => scheduled_on === day)
            .map((entry) => (
              <Link
                key={entry.id}
                {...entryLink(entry)}
                className={classes(entryStyles.state, entryStyles.row, styles.entry)}
              >
                <span>
                  {timeOf(entry)}{' '}
                  <strong className={classes(entry.state === 'cancelled' && look.struck)}>
                    {entry.name}
                  </strong>
                </span>
                {entry.task_for && <span className={look.small}>For {entry.task_for.name}</span>}
                <IssueStateBadge entry={entry} />
              </Link>
            ))}
        </div>
      )}
    </MonthGrid>
  );
}
