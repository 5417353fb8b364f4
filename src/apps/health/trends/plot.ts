import { type BucketFigure, rollingMean, type TrendBucket } from './buckets.ts';

/** The data behind every chart of the page. */
export interface Plot {
  buckets: readonly TrendBucket[];
  /** The same buckets, preceded by as many earlier ones as a rolling mean needs. */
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

/** A share of a slot's width, within limits. */
export const shareOfSlot = (plot: Plot, share: number, least: number, most: number): number =>
  Math.min(most, Math.max(least, slotWidth(plot) * share));

export const barWidthFor = (plot: Plot): number => shareOfSlot(plot, 0.62, 1, 22);

/** A rounded bar in the middle of a slot, between two heights and at least 1 high. */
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

export type Bar = ReturnType<typeof barAt>;

/** A bar as part of a path: this makes a chart one element to style and paint instead of ninety. */
export function barOutline({ x, y, width, height, rx }: Bar): string {
  const ry = Math.min(rx, height / 2);
  const corner = (right: number, down: number) => `a${rx} ${ry} 0 0 1 ${right * rx} ${down * ry}`;
  const across = width - 2 * rx;
  const down = height - 2 * ry;
  return (
    `M${x + rx} ${y}h${across}${corner(1, 1)}v${down}${corner(-1, 1)}` +
    `h${-across}${corner(-1, -1)}v${-down}${corner(1, -1)}Z`
  );
}

/** A dot in the middle of a slot, as part of a path. */
export const dotOutline = (plot: Plot, index: number, y: number, r: number): string =>
  `M${bucketCenterX(plot, index) - r} ${y}a${r} ${r} 0 1 1 ${2 * r} 0a${r} ${r} 0 1 1 ${-2 * r} 0Z`;

/** A single path from the outlines of all buckets. */
export const pathOf = (
  { buckets }: Plot,
  outlineOf: (bucket: TrendBucket, index: number) => string | string[] | false,
): string => buckets.flatMap((bucket, index) => outlineOf(bucket, index) || []).join('');

/** One mean for each shown bucket. */
export function rollingMeans({ buckets, history, weekly }: Plot, figure: BucketFigure) {
  const before = history.length - buckets.length;
  return buckets.map((_, index) => rollingMean(history, before + index, figure, weekly));
}

/** Splits a list at every missing item. */
export function runsOf<Item>(items: readonly (Item | null)[]): Item[][] {
  const runs: Item[][] = [[]];
  for (const item of items) {
    if (item === null) runs.push([]);
    else runs.at(-1)?.push(item);
  }
  return runs.filter((run) => run.length > 0);
}
