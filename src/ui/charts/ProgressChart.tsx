/*
 * Plots dated values as a line with a dot for each, above a caption with the first and last date
 * and the lowest and highest value. The places are computed once per `points` array and handed to
 * both the line and the dots. The dots are rendered in chunks, whose number grows over several
 * frames.
 */
import { memo, useMemo } from 'react';
import { formatLongDate } from '#/ui/dates/formatLongDate.ts';
import { formatNumber } from '#/ui/kit/formatNumber.ts';
import { Text } from '#/ui/kit/Text.tsx';
import { useFrameByFrame } from '#/ui/page/useFrameByFrame.ts';
import styles from './ProgressChart.module.css';
import { type ProgressPoint, progressPlaces } from './progressPlaces.ts';

type Places = ReturnType<typeof progressPlaces>;

/** A value over time; the `points` are sorted from oldest to newest. */
export function ProgressChart({ points, label }: { points: ProgressPoint[]; label: string }) {
  // Runs before the early return, as hooks must, so it also gets an empty list. Keeping the same
  // array between renders is what lets the memoized chunks below be skipped.
  const places = useMemo(() => progressPlaces(points), [points]);
  const [first, last] = [points[0], points.at(-1)];
  if (!first || !last)
    return (
      <Text color="subtle" size="sm">
        Log a value to start your chart.
      </Text>
    );
  const values = points.map(({ value }) => value);

  return (
    <figure className={styles.figure}>
      <svg viewBox="0 0 600 160" role="img" aria-label={label}>
        <title>{label}</title>
        <polyline points={places.map(({ x, y }) => `${x},${y}`).join(' ')} />
        <Dots key={places.length} places={places} />
      </svg>
      <figcaption>
        {formatLongDate(first.date)} — {formatLongDate(last.date)} ·{' '}
        <span>
          {formatNumber(Math.min(...values))}–{formatNumber(Math.max(...values))}
        </span>
      </figcaption>
    </figure>
  );
}

const dotsAFrame = 100;

/** The line appears at once. Years of dots would delay a frame, so they are added over several. */
function Dots({ places }: { places: Places }) {
  // Counts chunks, not dots: 250 places need 3, starting at 0, 100 and 200, and the last slice
  // holds just 50.
  const length = useFrameByFrame(Math.ceil(places.length / dotsAFrame));
  const starts = Array.from({ length }, (_, index) => index * dotsAFrame);
  return starts.map((start) => <SomeDots key={start} places={places} start={start} />);
}

/**
 * Memoized so that adding a chunk doesn't render the earlier ones again; their `places` and
 * `start` are unchanged.
 */
const SomeDots = memo(function SomeDots({ places, start }: { places: Places; start: number }) {
  return places.slice(start, start + dotsAFrame).map(({ x, y, date, value }, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: two points may be identical.
    <circle key={index} cx={x} cy={y} r={3}>
      <title>{`${formatLongDate(date)}: ${formatNumber(value)}`}</title>
    </circle>
  ));
});
