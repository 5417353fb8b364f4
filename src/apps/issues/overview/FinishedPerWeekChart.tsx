/*
 * Draws one bar per bucket in a strip that scrolls sideways, with the chosen week spelled out
 * below. Pressing a bar stores its date, and the last week is taken while nothing valid is chosen.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { formatShortDateEnGb } from '#/ui/dates/dates.ts';
import look from '../issues.module.css';
import type { DayCount } from '../records.ts';
import styles from './overview.module.css';

export function FinishedPerWeekChart({ buckets }: { buckets: DayCount[] }) {
  const [chosenDate, setChosenDate] = useState<string>();
  // Looked up by date, so the choice survives a refetch that brings new objects.
  const chosen = buckets.find(({ date }) => date === chosenDate) ?? buckets.at(-1);
  const total = buckets.reduce((sum, { count }) => sum + count, 0);
  // At least 1, so that weeks without any finished issue don't divide 0 by 0. The highest bar
  // takes 65% of the height: with counts of 2 and 8 the bars get 16.25% and 65%. A count of 0
  // still gets a bar of 2%.
  const highest = Math.max(1, ...buckets.map(({ count }) => count));

  const chart = useRef<HTMLDivElement>(null);
  // Scrolls to the last week before the browser paints, so the strip isn't seen jumping. It
  // depends only on the number of weeks, so choosing a week leaves the scroll position alone.
  useLayoutEffect(() => {
    if (buckets.length) chart.current?.scrollTo({ left: chart.current.scrollWidth });
  }, [buckets.length]);

  return (
    <section className={look.stack} aria-label="Finished per week">
      <div>
        <h2 className={look.heading}>Finished per week</h2>
        <p className={look.muted}>
          {total} finished across {buckets.length} weeks
        </p>
      </div>
      <div ref={chart} className={styles.scroller}>
        <fieldset className={styles.weeks} aria-label="Weekly counts">
          {buckets.map(({ date, count }, index) => (
            <button
              key={date}
              type="button"
              className={styles.week}
              aria-label={`${formatShortDateEnGb(date)}: ${count} finished`}
              aria-pressed={date === chosen?.date}
              onClick={() => setChosenDate(date)}
            >
              <span className={styles.count}>{count || ''}</span>
              <span
                className={styles.bar}
                style={{ height: `${Math.max(2, (count / highest) * 65)}%` }}
              />
              <span className={styles.label}>
                {index % 2 ? '\u00a0' : formatShortDateEnGb(date)}
              </span>
            </button>
          ))}
        </fieldset>
      </div>
      {chosen && (
        <p className={look.muted} aria-live="polite">
          Week of {formatShortDateEnGb(chosen.date)} · {chosen.count} finished
        </p>
      )}
    </section>
  );
}
