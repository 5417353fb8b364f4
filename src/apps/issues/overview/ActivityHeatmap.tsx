/*
 * Shows the counts per day in two forms that share the colour levels of `heat`: cells for all the
 * buckets, and one month's days as buttons. The heatmap's state holds only what the user last
 * chose, and each render checks that choice against the buckets, so new data can't leave it
 * pointing at a missing month or day. The buckets are expected in ascending date order, since the
 * last one stands in for a missing choice.
 */
import { type CSSProperties, memo, useState } from 'react';
import { deviceDateText, formatShortDateEnGb } from '#/ui/dates/dates.ts';
import { classes } from '#/ui/kit/classes.ts';
import { Select } from '#/ui/kit/Select.tsx';
import look from '../issues.module.css';
import type { DayCount } from '../records.ts';
import styles from './overview.module.css';

const sumOf = (buckets: DayCount[]) => buckets.reduce((sum, { count }) => sum + count, 0);
/**
 * Gives the attributes to spread on a day's element or a legend sample. Each action adds one level
 * up to 4, so 3 actions give level 3 and a `--share` of 75%, and 9 actions give level 4 and 100%.
 * The legend passes 0 to 4, which come out as their own levels.
 */
function heat(count: number) {
  const level = Math.min(4, count);
  // The cast is needed because `CSSProperties` doesn't know custom properties such as `--share`.
  const style = { '--share': `${25 * level}%` } as CSSProperties;
  return { className: styles.heat, 'data-level': level, style };
}
const textOf = ({ date, count }: DayCount, between = ': ') =>
  `${formatShortDateEnGb(date, true)}${between}${count} actions`;

/** The activity per day: a whole year at a glance, and one month in detail. */
export function ActivityHeatmap({ buckets }: { buckets: DayCount[] }) {
  // Choosing a month replaces the whole object and so drops the chosen day, and the new month then
  // opens on its last day.
  const [choice, setChoice] = useState<{ month?: string; day?: string }>({});
  // The first seven characters of a date are its year and month, as in 2027-03. A `Set` keeps the
  // order in which values first appear, so the months follow the order of the buckets.
  const months = [...new Set(buckets.map(({ date }) => date.slice(0, 7)))];
  const month = months.find((other) => other === choice.month) ?? months.at(-1);
  const days = buckets.filter(({ date }) => date.slice(0, 7) === month);
  // Undefined only when there are no buckets at all, because a month is listed only if it has a
  // day. It is one of the objects in `days`, which is why the buttons can compare with `===`.
  const chosen = days.find(({ date }) => date === choice.day) ?? days.at(-1);

  return (
    <section className={classes(look.card, look.stack)} aria-label="Activity">
      <div className={look.head}>
        <h2 className={look.heading}>Activity</h2>
        {month && (
          <Select
            size="sm"
            aria-label="Activity month"
            options={months.map((value) => ({
              value,
              label: deviceDateText(`${value}-01`, { month: 'long', year: 'numeric' }),
            }))}
            value={month}
            onChange={(value) => setChoice({ month: value })}
          />
        )}
      </div>
      {!chosen ? (
        <p className={look.muted}>No activity recorded.</p>
      ) : (
        <>
          <div className={styles.views}>
            <Year buckets={buckets} />
            <div className={classes(look.stack, styles.month)}>
              <p className={look.muted}>{sumOf(days)} recorded actions this month</p>
              <fieldset className={styles.days} aria-label="Recorded actions per day">
                {days.map((day) => (
                  <button
                    key={day.date}
                    type="button"
                    {...heat(day.count)}
                    aria-label={textOf(day)}
                    aria-pressed={day === chosen}
                    onClick={() => setChoice({ month, day: day.date })}
                  >
                    {Number(day.date.slice(8))}
                  </button>
                ))}
              </fieldset>
              <p className={look.muted} aria-live="polite">
                {textOf(chosen, ' · ')}
              </p>
            </div>
          </div>
          <p className={classes(look.small, styles.legend)}>
            Less
            {[0, 1, 2, 3, 4].map((level) => (
              <span key={level} {...heat(level)} />
            ))}
            More
          </p>
        </>
      )}
    </section>
  );
}

/**
 * Memoised because choosing a day or month renders the heatmap again while `buckets` stays the
 * same array, so the year's cells needn't be drawn anew.
 */
const Year = memo(function Year({ buckets }: { buckets: DayCount[] }) {
  return (
    <div className={classes(look.stack, styles.year)}>
      <p className={look.muted}>{sumOf(buckets)} recorded actions over the last year</p>
      <div
        className={styles.cells}
        role="img"
        aria-label="Recorded actions per day over the last year"
      >
        {buckets.map((day) => (
          <span key={day.date} {...heat(day.count)} title={textOf(day)} />
        ))}
      </div>
    </div>
  );
});
