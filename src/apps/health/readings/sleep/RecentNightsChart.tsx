/*
 * Draws one row per day on a shared time axis, with midnight of the row's own date as hour 0, so
 * an evening start lies left of it. Each record is first reduced to sorted night segments and
 * naps. All rows together then set the axis range, and every bar is placed through the same scale.
 * Choosing a row passes its date to `onSelect`.
 */
import { formatDayLabel } from '#/ui/dates/dates.ts';
import { useWideScreen } from '#/ui/kit/useWidth.ts';
import { colorTokens } from '#/ui/theme/tokenReferences.ts';
import drawing from '../../Drawing.module.css';
import { DayRow, Drawing } from '../../Drawing.tsx';
import { hourText, multiplesOf } from '../../figures.ts';
import { eventsOfType, type HealthDay } from '../../records.ts';
import { stretchText } from '../last24Hours.ts';
import {
  gapsBetween,
  hoursFromDayStart,
  type Stretch,
  sleepStageColors,
  stretchesOf,
} from './nights.ts';

export interface RecentNightsChartProps {
  /** Oldest first, up to today. */
  days: readonly HealthDay[];
  selected: string;
  onSelect: (date: string) => void;
}

/**
 * The plot height fits seven rows: 7 * 34 + 4 = 242 here and 7 * 22 + 4 = 158 below. Both sizes
 * also keep `barTop + bar / 2` at 15, the centre of the nap strip, which is 6 high from a fixed
 * 12. Changing one of these values alone would move naps off the middle of their row.
 */
const wideSize = { width: 640, row: 34, plot: 242, left: 64, barTop: 7, bar: 16 };
const narrowSize = { width: 320, row: 22, plot: 158, left: 46, barTop: 9, bar: 12 };

/** A week of nights and naps on one time axis. */
export function RecentNightsChart({ days, selected, onSelect }: RecentNightsChartProps) {
  const { width, row, plot, left, barTop, bar } = useWideScreen() ? wideSize : narrowSize;
  const rows = days.map(sleepOf);
  const hoursOf = (end: keyof Stretch) =>
    rows.flatMap(({ date, segments, naps }) =>
      [...segments, ...naps].map((stretch) => hoursFromDayStart(stretch[end], date)),
    );
  // The axis covers at least 0 to 12 and grows in steps of three hours, to match the grid lines. A
  // start at 22:50 is about -1.2 and moves the left edge to -3. The constants also keep the range
  // finite when nothing was recorded.
  const from = Math.floor(Math.min(0, ...hoursOf('started_at')) / 3) * 3;
  const to = Math.ceil(Math.max(12, ...hoursOf('ended_at')) / 3) * 3;
  // Four units stay free at the right. On the wide drawing with a range of -3 to 12, midnight is
  // at 64 + 3 / 15 * 572 = 178.4.
  const xOf = (hours: number) => left + ((hours - from) / (to - from)) * (width - 4 - left);

  // Adding 48 before the remainder keeps labels left of midnight positive: -3 becomes 45 % 24 =
  // 21.
  return (
    <Drawing width={width} height={plot + 24} role="group" label={spokenLabel(rows)}>
      {multiplesOf(3, from, to).map((hours) => (
        <g key={hours}>
          <path className={drawing.grid} d={`M${xOf(hours)} 0V${plot}`} />
          <text x={xOf(hours)} y={plot + 18} textAnchor={hours === to ? 'end' : 'middle'}>
            {hourText((hours + 48) % 24)}
          </text>
        </g>
      ))}
      {rows.map(({ date, segments, naps }, index) => {
        // Relies on the order of `days`: the last one is taken as today.
        const isToday = index === rows.length - 1;
        const y = barTop + index * row;
        const across = ({ started_at, ended_at }: Stretch) => {
          const x = xOf(hoursFromDayStart(started_at, date));
          // At least one unit wide, so a stretch without a recorded end remains visible.
          return { x, width: Math.max(1, xOf(hoursFromDayStart(ended_at, date)) - x) };
        };
        const [first] = segments;
        // One bar runs from the first start to the end of the last segment. The gaps are painted
        // over it afterwards, so they must follow it in the drawing.
        const night = first && { ...first, ended_at: (segments.at(-1) ?? first).ended_at };
        return (
          <DayRow
            key={date}
            date={date}
            y={y + (bar - row) / 2}
            height={row}
            selected={date === selected}
            onSelect={onSelect}
          >
            <text
              y={y + bar / 2}
              dominantBaseline="central"
              className={isToday ? drawing.marked : undefined}
            >
              {formatDayLabel(date).slice(0, 3)}
            </text>
            <g opacity={isToday ? 1 : 0.55}>
              {night && (
                <rect
                  {...across(night)}
                  y={y}
                  height={bar}
                  rx={bar / 2}
                  fill={colorTokens.primary}
                />
              )}
              {gapsBetween(segments).map((gap) => (
                <rect
                  key={gap.started_at}
                  {...across(gap)}
                  y={y}
                  height={bar}
                  fill={sleepStageColors.awake}
                />
              ))}
              {naps.map((nap) => (
                <rect
                  key={nap.started_at}
                  {...across(nap)}
                  y={12 + index * row}
                  height={6}
                  rx={3}
                  fill={colorTokens.fgMuted}
                />
              ))}
            </g>
          </DayRow>
        );
      })}
    </Drawing>
  );
}

/** A range of days may be read with their totals alone: then only the nights are known. */
function sleepOf({ date, events = [], totals }: HealthDay) {
  const segments = totals.sleep?.segments ?? [];
  // A sleep event that isn't among the night's segments counts as a nap.
  const naps = eventsOfType(events, 'sleep').filter(
    (event) => !segments.some(({ uuid }) => uuid === event.uuid),
  );
  return { date, segments: stretchesOf(segments), naps: stretchesOf(naps) };
}

function spokenLabel(rows: ReturnType<typeof sleepOf>[]): string {
  const days = rows.map(({ date, segments, naps }) => {
    const night = segments.map((segment) => stretchText(segment)).join(', ') || 'not recorded';
    return `${formatDayLabel(date)}: ${night}${naps.map((nap) => `; nap ${stretchText(nap)}`).join('')}`;
  });
  return `Recent nights. ${days.join('; ')}`;
}
