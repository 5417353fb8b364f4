import type { KeyboardEvent, ReactNode } from 'react';
import { weekdayOf, weekdayShortNames } from '#/ui/dates/calendar.ts';
import { formatDayLabel } from '#/ui/dates/dates.ts';
import { classes } from '#/ui/kit/classes.ts';
import styles from './MonthGrid.module.css';

export interface MonthGridProps {
  label: string;
  /** Whole weeks, mostly from a Monday on: `monthGridDays`, or `daysFrom` for a strip. */
  days: readonly string[];
  /**
   * What it is to a screen reader: a `group` of links or buttons that name their own days, a `grid`
   * whose framed cells hold entries, or one picture (`img`) of which `label` says everything.
   */
  kind?: 'group' | 'grid' | 'img';
  /** Heads the columns with "M" in place of "Mon". */
  initials?: boolean;
  className?: string | undefined;
  /** Fills a day's cell. `day` of MonthGrid.module.css is the look of a small one. */
  children: (day: string) => ReactNode;
}

/** Days under their weekdays, a row a week. The arrow keys go from day to day. */
export function MonthGrid({
  label,
  days,
  kind = 'group',
  initials = false,
  className,
  children,
}: MonthGridProps) {
  const inGrid = (role: string, name?: string) => kind === 'grid' && { role, 'aria-label': name };
  const weekdays = days.slice(0, 7).map((day) => weekdayShortNames[weekdayOf(day)] ?? '');
  const weekStarts = days.filter((_, index) => index % 7 === 0);
  return (
    <div
      className={classes(styles.month, kind === 'grid' && styles.framed, className)}
      {...{ role: kind, 'aria-label': label, onKeyDown: moveByArrow }}
    >
      <div className={styles.week} {...inGrid('row')}>
        {weekdays.map((name) => (
          <div key={name} className={styles.weekday} {...inGrid('columnheader')}>
            <span aria-hidden="true">{initials ? name[0] : name}</span>
            <span className="visuallyHidden">{name}</span>
          </div>
        ))}
      </div>
      {weekStarts.map((first, week) => (
        <div key={first} className={styles.week} {...inGrid('row')}>
          {days.slice(week * 7, week * 7 + 7).map((day) => (
            <div
              key={day}
              data-day={day}
              className={styles.cell}
              {...inGrid('gridcell', formatDayLabel(day))}
            >
              {children(day)}
            </div>
          ))}
        </div>
      ))}
    </div>
  );
}

const arrowSteps: Record<string, number> = {
  ArrowLeft: -1,
  ArrowRight: 1,
  ArrowUp: -7,
  ArrowDown: 7,
};

/** To the next day that way which has something to press. */
function moveByArrow(event: KeyboardEvent<HTMLElement>): void {
  const step = arrowSteps[event.key];
  if (!step || event.altKey || event.ctrlKey || event.metaKey) return;
  const cells = [...event.currentTarget.querySelectorAll('[data-day]')];
  const from = cells.findIndex((cell) => cell.contains(document.activeElement));
  if (from < 0) return;
  event.preventDefault();
  for (let index = from + step; cells[index]; index += step) {
    const control = cells[index]?.querySelector<HTMLElement>('a[href], button:enabled');
    if (!control) continue;
    control.focus();
    return;
  }
}
