/*
 * Draws the SVG contents of the charts in the trend rows, with one layer for each sort of data.
 * The layers read the shared plot, map values to heights within their row, and join the outlines
 * of all buckets into a few paths with the helpers of plot.ts. SVG heights grow downwards, so
 * amounts are subtracted from the row's height, while sleep lets later times sit lower. Rolling
 * means come from the plot's longer history, so the first shown buckets have earlier ones to draw
 * on. A missing value leaves a gap instead of counting as zero.
 */
import { minutesToClock } from '#/ui/dates/clock.ts';
import { colorTokens } from '#/ui/theme/tokenReferences.ts';
import { feelingColour } from '../feelingColour.ts';
import { litresText, multiplesOf } from '../figures.ts';
import { doseAdherence, presentOf, sleepSpanMinutes } from './buckets.ts';
import {
  barAt,
  barOutline,
  bucketCenterX,
  dotOutline,
  type LayerProps,
  type Plot,
  pathOf,
  rollingMeans,
  runsOf,
  shareOfSlot,
} from './plot.ts';
import type { TrendRow } from './rows.ts';
import styles from './TrendRowChart.module.css';

/** Each night as a bar from falling asleep down to getting up. */
export function SleepLayer({ plot, height }: LayerProps) {
  const { buckets, weekly, width } = plot;
  const starts = presentOf(buckets.map((bucket) => bucket.sleepStart));
  const ends = presentOf(buckets.map((bucket) => bucket.sleepEnd));
  // The scale runs between full hours: nights from -50 to 405 give -60 to 420. Without any night
  // it is 0 to 240, and the four hours that `bottom` adds at least keep the division in `yOf` from
  // being by zero.
  const top = starts.length > 0 ? Math.floor(Math.min(...starts) / 60) * 60 : 0;
  const bottom = Math.ceil(Math.max(top + 240, ...ends) / 60) * 60;
  const yOf = (minute: number) => 4 + ((minute - top) / (bottom - top)) * (height - 8);
  const guides = multiplesOf(240, top, bottom);
  const bar = (index: number, from: number, to: number) =>
    barOutline(barAt(plot, index, yOf(from), yOf(to)));
  const nights = pathOf(
    plot,
    ({ sleepStart, sleepEnd }, index) =>
      sleepStart !== null && sleepEnd !== null && bar(index, sleepStart, sleepEnd),
  );
  // Only days show naps. Naps don't widen the scale, which is set by the nights, so one that
  // reaches beyond it is left out whole. Taking the bucket's `date` for each nap is right because
  // a bucket that isn't weekly holds a single day.
  const naps = pathOf(plot, ({ date, days }, index) =>
    (weekly ? [] : days.flatMap((day) => day.naps))
      .map((nap) => sleepSpanMinutes(nap, date))
      .filter(([from, to]) => from >= top && to <= bottom)
      .map(([from, to]) => bar(index, from, to)),
  );
  return (
    <>
      <path
        d={guides.map((minute) => `M0 ${yOf(minute)}H${width}`).join('')}
        stroke={colorTokens.border}
        strokeDasharray="2 4"
      />
      <g fill={colorTokens.category0}>
        <UsualSleepWindow plot={plot} yOf={yOf} />
        <path d={nights} />
        <path d={naps} fillOpacity={0.3} />
      </g>
      {guides.map((minute) => (
        <text key={minute} className={styles.guide} x={2} y={yOf(minute) - 3}>
          {minutesToClock(minute)}
        </text>
      ))}
    </>
  );
}

/**
 * A band between the rolling means of falling asleep and getting up. It has to share the caller's
 * `yOf` to line up with the nights.
 */
function UsualSleepWindow({ plot, yOf }: { plot: Plot; yOf: (minute: number) => number }) {
  const nights = plot.buckets.flatMap(({ days }) => days).filter((day) => day.sleep);
  // Counts days with sleep, not buckets, so the year view needs seven nights too, not seven weeks.
  if (nights.length < 7) return null;
  const ends = rollingMeans(plot, 'sleepEnd');
  const edges = rollingMeans(plot, 'sleepStart').map((start, index) => {
    const end = ends[index];
    const x = bucketCenterX(plot, index);
    return start === null || end == null
      ? null
      : { start: `${x} ${yOf(start)}`, end: `${x} ${yOf(end)}` };
  });
  // Each run becomes a closed shape: along the starts from left to right, then back along the
  // reversed ends. Without the reversal the outline would cross itself. A bucket without a mean
  // ends the run, so no band spans the gap.
  const bands = runsOf(edges).map(
    (run) =>
      `M${[...run.map(({ start }) => start), ...run.map(({ end }) => end).reverse()].join('L')}Z`,
  );
  // biome-ignore lint/a11y/noInteractiveElementToNoninteractiveRole: a path is not interactive.
  return <path role="img" aria-label="Usual sleep window" d={bands.join('')} fillOpacity={0.12} />;
}

export function HeartLayer({ plot, height }: LayerProps) {
  const { buckets } = plot;
  // The scale reaches down to 45 or lower and spans at least 30, so it is 45 to 75 when nothing
  // was recorded and `yOf` never divides by zero.
  const lowest = Math.min(45, ...presentOf(buckets.map(({ low }) => low)));
  const highest = Math.max(lowest + 30, ...presentOf(buckets.map(({ high }) => high)));
  const yOf = (bpm: number) => height - 3 - ((bpm - lowest) / (highest - lowest)) * (height - 6);
  const width = shareOfSlot(plot, 0.5, 1, 8);
  // `high` goes first because the larger value has the smaller y, and `barAt` expects the top edge
  // before the bottom one.
  const ranges = pathOf(
    plot,
    ({ low, high }, index) =>
      low !== null &&
      high !== null &&
      barOutline(barAt(plot, index, yOf(high), yOf(low), 4, width)),
  );
  return (
    <>
      <path d={ranges} fill={colorTokens.danger} fillOpacity={0.3} />
      <TrendLine
        plot={plot}
        values={rollingMeans(plot, 'heart')}
        yOf={yOf}
        colour={colorTokens.danger}
      />
    </>
  );
}

const amountColours = {
  steps: colorTokens.primary,
  water: colorTokens.info,
  coffee: colorTokens.warning,
};

export function AmountLayer({
  plot,
  height,
  kind,
}: LayerProps & { kind: keyof typeof amountColours }) {
  const { buckets, weekly, waterGoal } = plot;
  const colour = amountColours[kind];
  // The 1 avoids a division by zero when all amounts are zero or missing. The goal's extra tenth
  // keeps its line below the top of the scale: a goal of 2000 makes the scale at least 2200.
  const top = Math.max(
    1,
    kind === 'water' ? waterGoal * 1.1 : 0,
    ...buckets.map((bucket) => bucket[kind] ?? 0),
  );
  const yOf = (amount: number) => height - 2 - (amount / top) * (height - 6);
  const radius = Math.min(shareOfSlot(plot, 0.3, 0, 3.4), (height - 4) / Math.max(2, top * 2.8));

  // A week's coffee is a mean and can be a fraction, which whole dots can't show, so weeks go on
  // to the bars below.
  if (kind === 'coffee' && !weekly) {
    // Closer together if a day has too many for the row's height.
    const step = Math.min(2 * radius + 2, (height - 4 - 2 * radius) / Math.max(1, top - 1));
    // Cup 0 is the lowest. With a height of 40, a maximum of 10 cups and slots wide enough, the
    // radius is 36 / 28 = 1.29 and the step 3.71, so the tenth dot's upper edge is at 2.
    const cups = pathOf(plot, ({ coffee }, index) =>
      multiplesOf(1, 0, (coffee ?? 0) - 1).map((cup) =>
        dotOutline(plot, index, height - radius - 2 - cup * step, radius),
      ),
    );
    return <path d={cups} fill={colour} />;
  }
  // A recorded zero still gives a bar 1 high, the least that `barAt` allows, whereas null gives
  // none.
  const bars = pathOf(
    plot,
    ({ [kind]: amount }, index) =>
      amount !== null && barOutline(barAt(plot, index, yOf(amount), height - 2, 3)),
  );
  // Later elements paint over earlier ones: the bars cover the goal's line, but its label and the
  // steps' mean stay on top.
  return (
    <>
      {kind === 'water' && (
        <path
          d={`M0 ${yOf(waterGoal)}H${plot.width}`}
          stroke={colorTokens.fgMuted}
          strokeDasharray="3 4"
        />
      )}
      <path d={bars} fill={colour} fillOpacity={kind === 'steps' ? 0.45 : 0.85} />
      {kind === 'water' && (
        <text className={styles.guide} x={2} y={yOf(waterGoal) - 3}>
          {litresText(waterGoal)} L
        </text>
      )}
      {kind === 'steps' && (
        <TrendLine plot={plot} values={rollingMeans(plot, 'steps')} yOf={yOf} colour={colour} />
      )}
    </>
  );
}

export function LevelLayer({ plot, height, row }: LayerProps & { row: TrendRow }) {
  const colour = feelingColour(row.colour);
  // A bucket has no key for a level that none of its days recorded. Without `?? null`, undefined
  // would pass the checks for null and put NaN into the paths.
  const values = plot.buckets.map(({ levels }) => levels[row.id] ?? null);
  // Fixed at 0 to 100, so rows can be compared: at a height of 40, a value of 75 is at 34 - 0.75 *
  // 28 = 13.
  const yOf = (value: number) => height - 6 - (value / 100) * (height - 12);
  const dots = values.map((value, index) =>
    value === null ? '' : dotOutline(plot, index, yOf(value), 3),
  );
  return (
    <>
      <TrendLine plot={plot} values={values} yOf={yOf} colour={colour} />
      <path d={dots.join('')} fill={colour} />
    </>
  );
}

/** A day with a missed dose is a hollow dot; a week's opacity is the share of its days taken. */
export function MedicineLayer({ plot, height, row }: LayerProps & { row: TrendRow }) {
  const r = shareOfSlot(plot, 0.3, 1.5, 4.5);
  const dot = (index: number) => dotOutline(plot, index, height / 2, r);
  if (row.kind === 'needed') {
    const dots = pathOf(
      plot,
      ({ days }, index) => days.some((day) => day.as_needed.length > 0) && dot(index),
    );
    return <path d={dots} fill={colorTokens.fgSubtle} />;
  }
  // Dots that look the same are collected into one path. The share is NaN if nothing was planned,
  // but then it isn't used.
  const dotsByShare = new Map<number, string>();
  for (const [index, { days }] of plot.buckets.entries()) {
    const { planned, taken } = doseAdherence(days, row.id);
    const share = taken / planned;
    if (planned > 0) dotsByShare.set(share, (dotsByShare.get(share) ?? '') + dot(index));
  }
  // A single day's share is either 0 or 1. For a week, 4 of 7 days gives an opacity of 0.66, and 0
  // still leaves a visible 0.2.
  return [...dotsByShare].map(([share, dots]) =>
    plot.weekly || share === 1 ? (
      <path key={share} d={dots} fill={colorTokens.primary} fillOpacity={0.2 + 0.8 * share} />
    ) : (
      <path key={share} d={dots} fill="none" stroke={colorTokens.fgMuted} strokeWidth={1.4} />
    ),
  );
}

interface TrendLineProps {
  plot: Plot;
  /**
   * One for each shown bucket, in the same order, as the index decides the x position.
   */
  values: readonly (number | null)[];
  yOf: (value: number) => number;
  colour: string;
}

/** Interrupted wherever a value is missing. */
function TrendLine({ plot, values, yOf, colour }: TrendLineProps) {
  const points = values.map((value, index) =>
    value === null ? null : `${bucketCenterX(plot, index)} ${yOf(value)}`,
  );
  // A run of one point has no segment to paint. `LevelLayer` adds dots, so a lone level is still
  // seen.
  const runs = runsOf(points).map((run) => `M${run.join('L')}`);
  return (
    <path d={runs.join('')} fill="none" stroke={colour} strokeWidth={1.5} strokeLinejoin="round" />
  );
}
