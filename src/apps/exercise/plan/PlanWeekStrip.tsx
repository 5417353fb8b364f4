/*
 * Moves between weeks and picks one of the seven days. It keeps no state: the Monday and the
 * selected day come in as props, and a press only reports a new Monday or the index of a day.
 */
import { daysFrom, weekdayNames } from '#/ui/dates/calendar.ts';
import { addDays, deviceDateText } from '#/ui/dates/dates.ts';
import { PeriodNav } from '#/ui/page/PeriodNav.tsx';
import styles from './PlanWeekStrip.module.css';

interface PlanWeekStripProps {
  /**
   * Needs the form yyyy-mm-dd: the day's number is cut out from position 8, so 2026-03-09 shows as
   * 9.
   */
  monday: string;
  /** The only weekday shown, or null for the whole week. */
  selected: number | null;
  /**
   * Gets a date seven days away from `monday`, so it stays a Monday.
   */
  onWeek: (monday: string) => void;
  onDay: (weekday: number) => void;
}

const shortDate = (day: string) => deviceDateText(day, { month: 'short', day: 'numeric' });

/**
 * No index equals null, so for the whole week no button appears pressed.
 */
export function PlanWeekStrip({ monday, selected, onWeek, onDay }: PlanWeekStripProps) {
  return (
    <div className={styles.strip}>
      <PeriodNav
        label="Plan week"
        previous={{ label: 'Previous week', onClick: () => onWeek(addDays(monday, -7)) }}
        next={{ label: 'Next week', onClick: () => onWeek(addDays(monday, 7)) }}
      >
        Week of {shortDate(monday)}
      </PeriodNav>
      <fieldset aria-label="Days of the week" className={styles.days}>
        {daysFrom(monday, 7).map((day, weekday) => (
          <button
            key={day}
            type="button"
            aria-label={`${weekdayNames[weekday]}, ${shortDate(day)}`}
            aria-pressed={weekday === selected}
            onClick={() => onDay(weekday)}
          >
            <small>{weekdayNames[weekday]?.slice(0, 2)}</small>
            {Number(day.slice(8))}
          </button>
        ))}
      </fieldset>
    </div>
  );
}
