import { Link } from 'react-router';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { formatHoursShort, formatLongDay, formatShortWeekday, formatTracked } from '../formats.ts';
import type { TimeReport } from '../records.ts';
import styles from '../time.module.css';
import week from './week.module.css';
import { weekAverage } from './week.ts';

export function WeekDaysChart({ report }: { report: TimeReport }) {
  const { days } = report;
  const today = toIsoDate();
  const scale = Math.max(1, ...days.map((day) => day.total_seconds));
  const { seconds, counted } = weekAverage(report, today);
  return (
    <div className={styles.tight}>
      <ul className={week.days}>
        {days.map(({ date, total_seconds: total }) => (
          <li key={date}>
            <Link
              className={week.day}
              to={`/time/day?date=${date}`}
              aria-label={`${formatLongDay(date)}: ${formatTracked(total)}`}
            >
              <span className={week.track}>
                <span
                  className={week.bar}
                  data-empty={total === 0}
                  style={{ height: `${(100 * total) / scale}%` }}
                />
              </span>
              <span className={date === today ? week.today : undefined}>
                {formatShortWeekday(date)}
              </span>
              <span className={styles.small}>{formatHoursShort(total)}</span>
            </Link>
          </li>
        ))}
      </ul>
      <p className={styles.muted}>
        {formatTracked(seconds)} a day on average
        {counted < days.length && `, over ${counted} of ${days.length} days`}.
      </p>
    </div>
  );
}
