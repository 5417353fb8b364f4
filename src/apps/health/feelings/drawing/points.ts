import type { LevelPoint } from '../records.ts';

export const minute = 60_000;
export const hour = 60 * minute;

/** A point as the code for drawing uses it, with its instant in whole milliseconds. */
export interface Point {
  at: number;
  value: number;
}

export interface Span {
  from: number;
  to: number;
}

/** It has at least one point, and they are sorted by time. */
export interface Piece {
  points: readonly Point[];
}

export const readPoint = ({ at, value }: LevelPoint): Point => ({ at: Date.parse(at), value });

export const writePoint = ({ at, value }: Point): LevelPoint => ({
  at: new Date(at).toISOString(),
  value,
});

export const clamp = (number: number, least = 0, most = 100): number =>
  Math.min(most, Math.max(least, number));

export const spanOf = (points: readonly Point[]): Span => ({
  from: points[0]?.at ?? Number.NaN,
  to: points.at(-1)?.at ?? Number.NaN,
});

/** Spans that touch also overlap. */
export const overlap = (one: Span, other: Span): boolean =>
  one.from <= other.to && other.from <= one.to;

export const holds = ({ from, to }: Span, at: number): boolean => from <= at && at <= to;

export const byStart = (one: Piece, other: Piece): number =>
  spanOf(one.points).from - spanOf(other.points).from;

export const isSamePoint = (one: Point, other: Point | undefined): boolean =>
  one.at === other?.at && one.value === other.value;

/** One point per instant, the last one listed, sorted by time. */
export const distinctPoints = (points: readonly Point[]): Point[] =>
  [...new Map(points.map((point) => [point.at, point])).values()].sort((a, b) => a.at - b.at);

/** Each item with the one that follows it. */
export function pairsOf<Item>(items: readonly Item[]): [Item, Item][] {
  return items.slice(1).map((next, index) => [items[index] ?? next, next]);
}

export function valueAt(points: readonly Point[], at: number): number | undefined {
  const index = points.findIndex((point) => point.at >= at);
  const after = points[index];
  if (after?.at === at) return after.value;
  const before = points[index - 1];
  if (!before || !after) return undefined;
  return before.value + ((after.value - before.value) * (at - before.at)) / (after.at - before.at);
}

export function clipPoints(points: readonly Point[], from: number, to: number): Point[] {
  const own = spanOf(points);
  const start = Math.max(from, own.from);
  const end = Math.min(to, own.to);
  if (!(start < end)) return [];
  const pointAt = (at: number) => ({ at, value: valueAt(points, at) ?? 0 });
  return [pointAt(start), ...points.filter(({ at }) => start < at && at < end), pointAt(end)];
}

/** Removes a span from the pieces, and any remainder of a cut piece that is shorter than 15 minutes. */
export function cutPieces<Cut extends Piece>(
  pieces: readonly Cut[],
  from: number,
  to: number,
): Cut[] {
  return pieces.flatMap((piece) => {
    const own = spanOf(piece.points);
    if (own.to <= from || own.from >= to) return [piece];
    return [clipPoints(piece.points, own.from, from), clipPoints(piece.points, to, own.to)]
      .filter((points) => spanOf(points).to - spanOf(points).from >= 15 * minute)
      .map((points) => ({ ...piece, points }));
  });
}

/** Groups points that are on the same piece, or less than three hours apart. */
export function groupRuns(
  points: readonly Point[],
  draft?: { pieces: readonly Piece[] },
): Point[][] {
  const pieceAt = new Map(
    draft?.pieces.flatMap((piece) => piece.points.map(({ at }) => [at, piece] as const)),
  );
  const belongTogether = (last: Point, next: Point) =>
    next.at - last.at < 3 * hour ||
    (pieceAt.has(next.at) && pieceAt.get(next.at) === pieceAt.get(last.at));
  const runs: Point[][] = [];
  for (const point of distinctPoints(points)) {
    const run = runs.at(-1);
    const last = run?.at(-1);
    if (run && last && belongTogether(last, point)) run.push(point);
    else runs.push([point]);
  }
  return runs;
}
