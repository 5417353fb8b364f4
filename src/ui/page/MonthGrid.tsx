import type { KeyboardEvent, ReactNode } from 'react';
import { weekdayOf, weekdayShortNames } from '#/ui/dates/calendar.ts';
import { formatDayLabel } from '#/ui/dates/dates.ts';
import { classes } from '#/ui/kit/classes.ts';
import styles from './MonthGrid.module.css';

export interface MonthGridProps {
  label: string;
  /** Whole weeks, usually starting on Monday: `monthGridDays`, or `daysFrom` for a strip. */
  days: readonly string[];
  /**
   * Its role for screen readers: a `group` of links or buttons that name their own days, a `grid` whose
   * framed cells hold entries, or a single picture (`img`) fully described by `label`.
   */
  kind?: 'group' | 'grid' | 'img';
  /** Heads the columns with "M" instead of "Mon". */
  initials?: boolean;
  className?: string | undefined;
  /** Renders a day's cell. For a small one, use `day` of MonthGrid.module.css. */
  children: (day: string) => ReactNode;
}

/** Days under their weekdays, one week per row. The arrow keys move between days. */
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

/** Moves the focus to the next day in that direction that has a link or a button. */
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
