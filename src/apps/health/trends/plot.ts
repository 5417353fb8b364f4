import { type BucketFigure, rollingMean, type TrendBucket } from './buckets.ts';

/** What every chart of the page is drawn from. */
export interface Plot {
  buckets: readonly TrendBucket[];
  /** The same, after as many buckets of the period before as a rolling mean needs. */
  history: readonly TrendBucket[];
  weekly: boolean;
  /** In px. */
  width: number;
  waterGoal: number;
}

export interface LayerProps {
  plot: Plot;
  height: number;
}

export const slotWidth = ({ buckets, width }: Plot): number => width / buckets.length;

export const bucketCenterX = (plot: Plot, index: number): number => (index + 0.5) * slotWidth(plot);

/** A share of a slot's width, kept within limits. */
export const shareOfSlot = (plot: Plot, share: number, least: number, most: number): number =>
  Math.min(most, Math.max(least, slotWidth(plot) * share));

export const barWidthFor = (plot: Plot): number => shareOfSlot(plot, 0.62, 1, 22);

/** A `<rect>` in the middle of a slot, from one height down to another and at least 1 high. */
export function barAt(
  plot: Plot,
  index: number,
  top: number,
  bottom: number,
  radius = 4,
  width = barWidthFor(plot),
) {
  return {
    x: bucketCenterX(plot, index) - width / 2,
    y: top,
    width,
    height: Math.max(1, bottom - top),
    rx: Math.min(radius, width / 2),
  };
}

/** One for each shown bucket. */
export function rollingMeans({ buckets, history, weekly }: Plot, figure: BucketFigure) {
  const before = history.length - buckets.length;
  return buckets.map((_, index) => rollingMean(history, before + index, figure, weekly));
}

/** Cuts a list at every missing item. */
export function runsOf<Item>(items: readonly (Item | null)[]): Item[][] {
  const runs: Item[][] = [[]];
  for (const item of items) {
    if (item === null) runs.push([]);
    else runs.at(-1)?.push(item);
  }
  return runs.filter((run) => run.length > 0);
}
