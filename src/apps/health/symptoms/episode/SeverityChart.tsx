/*
 * Draws a bar for each reading, placed by its time between the episode's start and its end, or now
 * while it is open. Height and opacity both grow with the intensity. The same readings are told as
 * text in the label of the image.
 */
import { formatClockTime } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { useElementWidth } from '#/ui/kit/useWidth.ts';
import type { Episode } from '../../records.ts';
import look from '../symptoms.module.css';

/** All readings of an episode that is counted in hours. */
export function SeverityChart({ episode }: { episode: Episode }) {
  const [ref, width] = useElementWidth();
  const now = useNow();
  const readings = episode.details.intensity_updates;
  // The hooks have to run before this return. Past it there is at least one reading, so the
  // maximum below is finite.
  if (readings.length === 0) return null;

  const start = Date.parse(episode.started_at);
  const end = episode.ended_at ? Date.parse(episode.ended_at) : now;
  // Six units for each step and six to spare: a highest reading of 8 gives 54, and 78 with the
  // room for the times.
  const top = Math.max(...readings.map((reading) => reading.intensity)) * 6 + 6;
  const height = top + 24;
  // With few readings the chart is lower. Only the bars shrink: the times below them keep their size.
  const shownHeight = readings.length <= 3 ? Math.min(64, height) : height;
  const baseline = shownHeight - 24;
  // Half of each reading's share of the width, kept from 2 to 14: at a width of 316, 30 readings
  // get bars of 5.
  const barWidth = Math.min(14, Math.max(2, (width - 16) / readings.length / 2));
  const xOf = (at: string) => {
    // At least one millisecond, so that an episode ending at its start doesn't divide by zero.
    // Readings outside the span are drawn at its edges.
    const share = (Date.parse(at) - start) / Math.max(1, end - start);
    return 8 + Math.min(1, Math.max(0, share)) * (width - 16);
  };
  const told = readings.map(({ at, intensity }) => `${formatClockTime(at)}, ${intensity} of 10`);

  return (
    <div ref={ref} className={look.chart}>
      <svg role="img" aria-label={`Severity readings: ${told.join('; ')}`} height={shownHeight}>
        <line x2={width} y1={baseline} y2={baseline} />
        {readings.map(({ at, intensity }, index) => {
          // Scaled to the lowered chart: with a baseline of 40 and a top of 54, a reading of 8 is
          // about 36 high.
          const barHeight = (intensity * 6 * baseline) / top;
          return (
            <rect
              // biome-ignore lint/suspicious/noArrayIndexKey: readings are only ever added.
              key={index}
              x={xOf(at) - barWidth / 2}
              y={baseline - barHeight}
              width={barWidth}
              height={barHeight}
              rx={2}
              fill="var(--color-danger)"
              opacity={0.25 + intensity * 0.075}
            >
              <title>{`${formatClockTime(at)} · ${intensity} of 10`}</title>
            </rect>
          );
        })}
        <text y={baseline + 17}>{formatClockTime(start)}</text>
        <text x={width} y={baseline + 17} textAnchor="end">
          {formatClockTime(end)}
        </text>
      </svg>
    </div>
  );
}
