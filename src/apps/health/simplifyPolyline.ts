export interface PolylinePoint {
  t: number;
  /** From 0 to 100. */
  v: number;
}

const tolerance = 0.8;

/**
 * Simplifies a line (Douglas–Peucker), with `t` scaled so that `span` is 100 long. For a curve over time,
 * distances are measured to the "line" through two kept points. A stroke can turn back on itself, so
 * there they are measured to the "segment" between them.
 */
export function simplifyPolyline<Point extends PolylinePoint>(
  points: readonly Point[],
  span: number,
  measureTo: 'line' | 'segment' = 'line',
): Point[] {
  const scaled = points.map(({ t, v }) => ({ t: (t * 100) / span, v }));
  const kept = new Set([0, points.length - 1]);
  const stretches: [number, number][] = [[0, points.length - 1]];
  // The loop also visits the stretches that it adds.
  for (const [first, last] of stretches) {
    const from = scaled[first];
    const to = scaled[last];
    if (!from || !to) continue;
    let farthest = { index: -1, distance: tolerance };
    for (let index = first + 1; index < last; index++) {
      const distance = distanceTo(measureTo, from, to, scaled[index] ?? from);
      if (distance > farthest.distance) farthest = { index, distance };
    }
    if (farthest.index < 0) continue;
    kept.add(farthest.index);
    stretches.push([first, farthest.index], [farthest.index, last]);
  }
  return points.filter((_point, index) => kept.has(index));
}

function distanceTo(
  shape: 'line' | 'segment',
  from: PolylinePoint,
  to: PolylinePoint,
  point: PolylinePoint,
): number {
  const chordT = to.t - from.t;
  const chordV = to.v - from.v;
  const offsetT = point.t - from.t;
  const offsetV = point.v - from.v;
  const squaredLength = chordT ** 2 + chordV ** 2;
  const along = offsetT * chordT + offsetV * chordV;
  if (squaredLength === 0 || (shape === 'segment' && along < 0)) {
    return Math.hypot(offsetT, offsetV);
  }
  if (shape === 'segment' && along > squaredLength) {
    return Math.hypot(point.t - to.t, point.v - to.v);
  }
  return Math.abs(chordV * offsetT - chordT * offsetV) / Math.sqrt(squaredLength);
}
