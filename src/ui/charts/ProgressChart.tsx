import { formatLongDate } from '#/ui/dates/formatLongDate.ts';
import { formatNumber } from '#/ui/kit/formatNumber.ts';
import { Text } from '#/ui/kit/Text.tsx';
import styles from './ProgressChart.module.css';
import { type ProgressPoint, progressPlaces } from './progressPlaces.ts';

/** How a value went over time; the `points` come oldest first. */
export function ProgressChart({ points, label }: { points: ProgressPoint[]; label: string }) {
  const [first, last] = [points[0], points.at(-1)];
  if (!first || !last) return <Text color="subtle">Log a value to start your chart.</Text>;
  const places = progressPlaces(points);
  const values = points.map(({ value }) => value);

  return (
    <figure className={styles.figure}>
      <svg viewBox="0 0 600 160" role="img" aria-label={label}>
        <title>{label}</title>
        <polyline points={places.map(({ x, y }) => `${x},${y}`).join(' ')} />
        {places.map(({ x, y, date, value }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two points may be alike in everything.
          <circle key={index} cx={x} cy={y} r={3}>
            <title>{`${formatLongDate(date)}: ${formatNumber(value)}`}</title>
          </circle>
        ))}
      </svg>
      <figcaption>
        {formatLongDate(first.date)} — {formatLongDate(last.date)} ·{' '}
        {formatNumber(Math.min(...values))}–{formatNumber(Math.max(...values))}
      </figcaption>
    </figure>
  );
}
