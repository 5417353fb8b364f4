/*
 * Turns points into the text of SVG paths and polylines. The scales are applied first, so slopes
 * and tangents are in chart units. Each place needs a larger x than the one before, since slopes
 * divide by the difference.
 */
import { type Point, pairsOf } from './points.ts';

export interface Place {
  x: number;
  y: number;
}

/** The place of an instant and of a value in a chart. */
export interface Scales {
  x: (at: number) => number;
  y: (value: number) => number;
}

/** A smooth path through places sorted by x, without overshooting between them. */
export function monotonePath(places: readonly Place[]): string {
  const [first] = places;
  if (!first) return '';
  const knots = places.map((place) => ({ ...place, tangent: 0 }));
  const segments = pairsOf(knots).map(([from, to]) => ({
    from,
    to,
    slope: (to.y - from.y) / (to.x - from.x),
  }));
  for (const [index, knot] of knots.entries()) {
    // An end knot has one segment and uses its slope for both sides; a lone place gets 0.
    const before = (segments[index - 1] ?? segments[index])?.slope ?? 0;
    const after = segments[index]?.slope ?? before;
    knot.tangent = before * after > 0 ? (before + after) / 2 : 0;
  }
  for (const { from, to, slope } of segments) {
    // Keeps the two tangents, relative to the slope, within a radius of 3: ratios of 3 and 4 have
    // length 5 and are scaled by 0.6. Neighbouring segments share a knot, but a factor is at most
    // 1, so later scaling only flattens it.
    const factor =
      slope === 0 ? 0 : Math.min(1, 3 / Math.hypot(from.tangent / slope, to.tangent / slope));
    from.tangent *= factor;
    to.tangent *= factor;
  }
  const curves = segments.map(({ from, to }) => {
    const d = (to.x - from.x) / 3;
    return `C${from.x + d},${from.y + d * from.tangent} ${to.x - d},${to.y - d * to.tangent} ${to.x},${to.y}`;
  });
  return `M${first.x},${first.y}${curves.join('')}`;
}

export const curvePath = (points: readonly Point[], { x, y }: Scales): string =>
  monotonePath(points.map(({ at, value }) => ({ x: x(at), y: y(value) })));

/** The `points` of a polyline. */
export const placesText = (points: readonly Point[], { x, y }: Scales): string =>
  points.map(({ at, value }) => `${x(at).toFixed(1)},${y(value).toFixed(1)}`).join(' ');
