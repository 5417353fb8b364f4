/*
 * Draws a bar for each week, scaled to the busiest one, and can mark where an override began. The
 * drawing is 320 units wide with 40 per week, so eight counts fill it. The small form leaves out
 * the mark and the axis.
 */
import { classes } from '#/ui/kit/classes.ts';
import { formatDayMonth } from './records.ts';
import styles from './WeeklyUseBars.module.css';

interface WeeklyUseBarsProps {
  counts: readonly number[];
  firstWeek?: string | undefined;
  /** In weeks since the start of the first one. */
  overrideWeek?: number | null | undefined;
  small?: boolean;
}

export function WeeklyUseBars({ counts, firstWeek, overrideWeek, small }: WeeklyUseBarsProps) {
  const scale = Math.max(1, ...counts);
  // Counts of 2, 0 and 4 give heights of 40, 2 and 80: an empty week keeps a stub.
  const bars = counts.map((count, week) => ({
    count,
    x: 40 * week,
    height: count ? (count / scale) * 80 : 2,
  }));
  // Week 6 of 8 gives 75%. The check against null lets week 0 through, whose line stands at 0%
  // while its label is held at 20%.
  const overrideAt = small || overrideWeek == null ? undefined : (overrideWeek * 100) / 8;
  return (
    <div className={classes(styles.bars, small && styles.small)}>
      <svg
        viewBox="0 0 320 100"
        preserveAspectRatio="none"
        role="img"
        aria-label={`Uses per week, last 8 weeks: ${counts.join(', ')}`}
      >
        {bars.map(({ count, x, height }) => (
          <rect
            key={x}
            className={count ? styles.used : styles.unused}
            x={x}
            y={100 - height}
            width={34}
            height={height}
            rx={count ? 3 : 1}
          />
        ))}
        {overrideAt !== undefined && (
          <line x1={`${overrideAt}%`} x2={`${overrideAt}%`} y1={0} y2={100} />
        )}
      </svg>
      {overrideAt !== undefined && (
        <span className={styles.override} style={{ left: `${Math.max(20, overrideAt)}%` }}>
          Your override
        </span>
      )}
      {firstWeek && !small && (
        <div className={styles.axis}>
          <span>{formatDayMonth(firstWeek, true)}</span>
          <span>This week</span>
        </div>
      )}
    </div>
  );
}
