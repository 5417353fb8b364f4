import { simplifyPolyline } from '../../simplifyPolyline.ts';
import {
  clamp,
  distinctPoints,
  holds,
  hour,
  minute,
  type Point,
  pairsOf,
  spanOf,
  valueAt,
} from './points.ts';

type Curve = readonly Point[];

/** Makes a drawn curve pass through the values that were set with a press. */
export const fitToDots = (curve: Curve, dots: Curve): Curve =>
  blendIntoDots(simplifyKeepingDots(pullTowardDots(curve, dots), dots), dots);

const pullReach = 90 * minute;
const pullSteps = Array.from({ length: 19 }, (_, step) => step * 10 * minute - pullReach);

function pullTowardDots(curve: Curve, dots: Curve): Curve {
  return shifted(curve, dots, pullSteps, (at, gaps) => {
    let shift = 0;
    for (const gap of gaps) {
      const distance = Math.abs(at - gap.at) / pullReach;
      if (distance < 1) shift += gap.value * Math.cos((Math.PI / 2) * distance) ** 2;
    }
    return shift;
  });
}

function simplifyKeepingDots(curve: Curve, dots: Curve): Curve {
  const { from, to } = spanOf(curve);
  const dotTimes = new Set(dots.map(({ at }) => at));
  const line = curve.map(({ at, value }) => ({ t: at, v: value }));
  const anchors = curve.flatMap(({ at }, index) =>
    at === from || at === to || dotTimes.has(at) ? [index] : [],
  );
  const kept = pairsOf(anchors).flatMap(([first, last]) =>
    simplifyPolyline(line.slice(first, last + 1), Math.max(to - from, 6 * hour)),
  );
  return distinctPoints(kept.map(({ t, v }) => ({ at: t, value: v })));
}

function blendIntoDots(curve: Curve, dots: Curve): Curve {
  const blended = shifted(curve, dots, [-hour, 0, hour], (at, gaps) => {
    const distanceOf = (gap: Point) => Math.abs(at - gap.at);
    const nearest = gaps.reduce((best, gap) => (distanceOf(gap) < distanceOf(best) ? gap : best));
    return nearest.value * Math.max(0, 1 - distanceOf(nearest) / hour);
  });
  // The dot itself: the sum may differ from it by a rounding error.
  return blended.map((point) => dots.find(({ at }) => at === point.at) ?? point);
}

/**
 * The curve moved by `shiftAt`, with additional points at `offsets` around each dot in its span. A gap is
 * how far a dot lies above the curve.
 */
function shifted(
  curve: Curve,
  dots: Curve,
  offsets: readonly number[],
  shiftAt: (at: number, gaps: Point[]) => number,
): Curve {
  const span = spanOf(curve);
  const curveAt = (at: number) => valueAt(curve, at) ?? 0;
  const gaps = distinctPoints(dots)
    .filter(({ at }) => holds(span, at))
    .map(({ at, value }) => ({ at, value: value - curveAt(at) }));
  if (gaps.length === 0) return curve;
  const around = gaps.flatMap(({ at }) => offsets.map((offset) => at + offset));
  return [...new Set([...curve.map(({ at }) => at), ...around])]
    .filter((at) => holds(span, at))
    .sort((one, other) => one - other)
    .map((at) => ({ at, value: clamp(curveAt(at) + shiftAt(at, gaps)) }));
}
