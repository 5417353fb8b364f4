/*
 * Draws episodes as bars over the 24 hours of a day. `hourRows` splits the episodes into rows by
 * day, each with its medicines, and the chart turns their minutes into positions within the
 * measured width of its element. The same drawing serves two forms: a compact one, which is a
 * single labelled image, and a full one, in which each row is a link with a label of its own. The
 * legend is a separate component, to be placed by whoever shows the chart.
 */
import { Link } from 'react-router';
import { minuteOfDay } from '#/ui/dates/clock.ts';
import { formatClockTime, formatDayLabel } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { useElementWidth } from '#/ui/kit/useWidth.ts';
import type { Episode } from '../records.ts';
import type { Remedy, RemedyUse } from '../remedies/records.ts';
import styles from './EpisodesByHourChart.module.css';
import { type HourRow, hourRows } from './hourRows.ts';
import { episodePath } from './paths.ts';
import { intensityWord } from './records.ts';
import look from './symptoms.module.css';

export interface EpisodesByHourChartProps {
  episodes: readonly Episode[];
  uses: readonly RemedyUse[] | undefined;
  remedies: readonly Remedy[] | undefined;
  /** The period to show, which episodes may extend beyond. */
  period?: { from: string; to: string };
  /** A single image. Otherwise, each row links to its episode. */
  compact?: boolean;
}

/**
 * In pixels: `left` is the room for the day's label, `row` the height of a row, and `bar` the
 * thickness of its bar, which has to stay below `row` for a gap between days.
 */
const full = { left: 70, row: 40, bar: 20 };
const small = { left: 52, row: 26, bar: 16 };

/** A long episode doesn't fit into a card. */
const mostCompactRows = 30;

/** One row for each day of each episode, with a dot where a medicine was taken. */
export function EpisodesByHourChart(props: EpisodesByHourChartProps) {
  // Uses and remedies may still be undefined while they are being read. The bars are drawn without
  // them.
  const { episodes, uses = [], remedies = [], compact = false } = props;
  const [ref, width] = useElementWidth();
  const allRows = hourRows(episodes, uses, remedies, useNow(), props.period);
  // Cut before anything is measured or told, so the height, the drawing and the image's label all
  // cover the same rows.
  const rows = compact ? allRows.slice(0, mostCompactRows) : allRows;
  const size = compact ? small : full;
  const bottom = rows.length * size.row;
  // Midnight is at `left`, and minute 1440 ends 4 pixels before the right edge. In a full chart
  // 374 wide, noon is at 70 + 0.5 × 300 = 220.
  const xOf = (minute: number) => size.left + (minute / 1440) * (width - size.left - 4);
  const told = rows.map((row) => `${formatDayLabel(row.day)}: ${timesText(row.episode)}`);

  // A bar is at least 2 pixels wide, so that an episode of a few minutes stays visible. Its
  // opacity grows with the peak: 5 gives 0.25 + 0.375 = 0.625, and 10 gives 1. Without a peak it
  // is 0.3.
  const drawRow = ({ episode: { peak }, day, from, to, medicines }: HourRow, index: number) => {
    const middle = (index + 0.5) * size.row;
    return (
      <>
        <rect className={styles.ground} y={index * size.row} width={width} height={size.row} />
        <text y={middle} dominantBaseline="central">
          {formatDayLabel(day).split(' ', 2).join(' ')}
        </text>
        <rect
          className={styles.bar}
          x={xOf(from)}
          y={middle - size.bar / 2}
          width={Math.max(2, xOf(to) - xOf(from))}
          height={size.bar}
          rx={size.bar / 2}
          opacity={peak ? 0.25 + (peak / 10) * 0.75 : 0.3}
        />
        {medicines.map(({ uuid, used_at }) => (
          <circle
            key={uuid}
            className={styles.dose}
            cx={xOf(minuteOfDay(used_at))}
            cy={middle}
            r={4}
          >
            <title>{`medicine · ${formatClockTime(used_at)}`}</title>
          </circle>
        ))}
      </>
    );
  };

  return (
    <div ref={ref} className={look.chart}>
      <svg
        role={compact ? 'img' : 'group'}
        aria-label={compact ? `Recent episodes. ${told.join('; ')}` : 'Episodes by hour of day'}
        height={bottom + 24}
      >
        {[0, 6, 12, 18, 24].map((hour) => (
          <g key={hour} transform={`translate(${xOf(hour * 60)})`}>
            <line y2={bottom} />
            <text y={bottom + 17} textAnchor={hour === 24 ? 'end' : 'middle'}>
              {String(hour).padStart(2, '0')}
            </text>
          </g>
        ))}
        {rows.map((row, index) => {
          // An episode over several days has several rows, so its uuid alone would not be a unique
          // key: the day is added.
          const { episode, day } = row;
          const worst = episode.peak ? intensityWord(episode.peak) : 'intensity not recorded';
          return compact ? (
            <g key={episode.uuid + day}>{drawRow(row, index)}</g>
          ) : (
            <Link
              key={episode.uuid + day}
              className={styles.link}
              to={episodePath({ uuid: episode.symptom_uuid }, episode)}
              aria-label={`${formatDayLabel(day)}, ${timesText(episode)}, ${worst}`}
            >
              {drawRow(row, index)}
            </Link>
          );
        })}
      </svg>
    </div>
  );
}

export function EpisodeChartLegend() {
  return (
    <p className={styles.legend}>
      <span className={styles.strength}>mild → strong</span>
      <span>● medicine</span>
    </p>
  );
}

/**
 * The times are those of the whole episode, not of the row's part: each of its days is told with
 * the same text.
 */
const timesText = ({ started_at, ended_at }: Episode) =>
  `${formatClockTime(started_at)}–${ended_at ? formatClockTime(ended_at) : 'ongoing'}`;
