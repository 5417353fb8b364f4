/*
 * Draws a stacked bar chart in which each day is a button, with a line of text giving the figures
 * of the selected day. Hovering, focusing or clicking a bar sets the chosen day, and the selected
 * point derived from it decides the pressed state, the tab stop and the text. The arrow keys
 * merely move the focus, and the focus handler then does the selecting.
 */
import { type KeyboardEvent, useState } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import styles from './DailyBarChart.module.css';
import { formatCount, formatUsageDay } from './figures.ts';

interface DailyBarChartProps {
  title: string;
  series: readonly { label: string; color: 'primary' | 'secondary' | 'danger' }[];
  /** Each point has one value per series. */
  points: readonly DailyPoint[];
}

interface DailyPoint {
  day: string;
  /**
   * In the order of `series`: the index alone links a value to its label and colour.
   */
  values: readonly number[];
}

/** One stacked bar per day. The values of the hovered or focused day are shown as text below. */
export function DailyBarChart({ title, series, points }: DailyBarChartProps) {
  // Holds the day rather than an index, so the selection stays on the same day if the points
  // change.
  const [chosenDay, setChosenDay] = useState<string>();
  // The tallest day's sum is 100% of the height. For the points [3, 1] and [0, 2] it is 4, so the
  // first bar has parts of 75% and 25% and the second one of 50%. The 1 avoids dividing by zero
  // when all values are zero, and gives a finite scale when there are no points.
  const highest = Math.max(1, ...points.map(sumOf));
  // Falls back to the last point when nothing is chosen or the chosen day is no longer in the
  // data. It is undefined only without points.
  const selected = points.find(({ day }) => day === chosenDay) ?? points.at(-1);
  const describe = ({ day, values }: DailyPoint) => {
    const parts = series.map(
      ({ label }, index) => `${formatCount(values[index] ?? 0)} ${label.toLowerCase()}`,
    );
    return `${formatUsageDay(day)}: ${parts.join(', ')}`;
  };

  return (
    <figure aria-label={title} className={styles.chart}>
      <div className={styles.legend}>
        {series.map(({ label, color }) => (
          <span key={label}>
            <span className={classes(styles.swatch, styles[color])} />
            {label}
          </span>
        ))}
      </div>
      <div className={styles.axis}>
        <span>{title} · daily</span>
        <span>Scale: 0–{formatCount(highest)}</span>
      </div>
      <div className={styles.plot}>
        {points.map((point) => (
          <button
            key={point.day}
            type="button"
            className={styles.day}
            aria-label={describe(point)}
            aria-pressed={point === selected}
            // Only one bar is in the tab order; the arrow keys move between the days.
            tabIndex={point === selected ? 0 : -1}
            onKeyDown={moveToNeighbour}
            onPointerEnter={() => setChosenDay(point.day)}
            onFocus={() => setChosenDay(point.day)}
            onClick={() => setChosenDay(point.day)}
          >
            {series.map(({ label, color }, index) => (
              <span
                key={label}
                className={styles[color]}
                style={{ height: `${((point.values[index] ?? 0) / highest) * 100}%` }}
              />
            ))}
          </button>
        ))}
      </div>
      <div className={styles.axis}>
        {[points[0], points.at(-1)].map((point, index) => (
          <span key={index === 0 ? 'first' : 'last'}>{point && formatUsageDay(point.day)}</span>
        ))}
      </div>
      <p className={styles.detail} aria-live="polite">
        {selected ? describe(selected) : 'No recorded activity.'}
      </p>
    </figure>
  );
}

const sumOf = ({ values }: DailyPoint) => values.reduce((sum, value) => sum + value, 0);

/**
 * Relies on the day buttons being direct siblings. At either end the sibling is null, and for
 * other keys the result is false or null, so the check below leaves the focus where it is.
 */
function moveToNeighbour({ key, currentTarget }: KeyboardEvent<HTMLButtonElement>): void {
  const neighbour =
    key === 'ArrowLeft'
      ? currentTarget.previousElementSibling
      : key === 'ArrowRight' && currentTarget.nextElementSibling;
  if (neighbour instanceof HTMLElement) neighbour.focus();
}
