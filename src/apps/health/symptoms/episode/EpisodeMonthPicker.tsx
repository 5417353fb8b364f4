/*
 * A calendar of one month with buttons for its days, where the parent holds the chosen day and
 * this component the month on show. Dates are ISO text, so comparing them as strings puts them in
 * order.
 */
import { useState } from 'react';
import { addMonths, daysFrom, monthEnd, monthStart, weekdayOf } from '#/ui/dates/calendar.ts';
import { addDays, formatDayLabel, formatMonthLabel, toIsoDate } from '#/ui/dates/dates.ts';
import grid from '#/ui/page/MonthGrid.module.css';
import { MonthGrid } from '#/ui/page/MonthGrid.tsx';
import { PeriodNav } from '#/ui/page/PeriodNav.tsx';
import styles from './EpisodeTimeFields.module.css';

/** Selects a day up to today. Its weeks start on Sunday. */
export function EpisodeMonthPicker({
  date,
  onChange,
}: {
  date: string;
  onChange(day: string): void;
}) {
  // `date` sets the month only at first; a later change of it doesn't turn the page.
  const [month, setMonth] = useState(monthStart(date));
  const today = toIsoDate();
  // Days before the 1st in its week, with `weekdayOf` counting from Monday as 0: Wednesday is 2
  // and gives 3, Sunday is 6 and gives 0.
  const blanks = (weekdayOf(month) + 1) % 7;
  // Begins with days of the previous month, which get no button below. With 3 blanks and 30 days,
  // the list has 33.
  const days = daysFrom(addDays(month, -blanks), blanks + Number(monthEnd(month).slice(8)));
  return (
    <div className={styles.picker}>
      <PeriodNav
        label="Month"
        previous={{ label: 'Previous month', onClick: () => setMonth(addMonths(month, -1)) }}
        next={{
          label: 'Next month',
          disabled: month >= monthStart(today),
          onClick: () => setMonth(addMonths(month, 1)),
        }}
      >
        {formatMonthLabel(month)}
      </PeriodNav>
      <MonthGrid label={formatMonthLabel(month)} days={days} initials>
        {(day) =>
          day >= month && (
            <button
              type="button"
              className={grid.day}
              aria-label={formatDayLabel(day)}
              aria-pressed={day === date}
              disabled={day > today}
              onClick={() => onChange(day)}
            >
              {Number(day.slice(8))}
            </button>
          )
        }
      </MonthGrid>
    </div>
  );
}
