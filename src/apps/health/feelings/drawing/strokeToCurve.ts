import { median } from '../../figures.ts';
import { type PolylinePoint, simplifyPolyline } from '../../simplifyPolyline.ts';
import { clamp, minute, type Point, pairsOf } from './points.ts';

/** In minutes, like every `t` here, which counts from the start of the window. */
const shortestStroke = 15;
const binWidth = 5;
const wobble = 2;
const smoothingReach = 45;

/** Turns a shaky stroke into a clean curve; null if it is too short. */
export function strokeToCurve(
  samples: readonly Point[],
  start: number,
  end: number,
): Point[] | null {
  const stroke = samples.map(({ at, value }) => ({ t: (at - start) / minute, v: value }));
  if (covered(stroke) < shortestStroke) return null;
  const length = (end - start) / minute;
  const points = resample(splitStrokePasses(stroke), length);
  if (covered(points) < shortestStroke) return null;
  return simplifyPolyline(smoothCurve(points), length).map(({ t, v }) => ({
    at: Math.round(start + t * minute),
    value: v,
  }));
}

/** Splits a stroke where it turns back in time. Going back only a little doesn't start a new pass. */
export function splitStrokePasses([first, ...rest]: readonly PolylinePoint[]): PolylinePoint[][] {
  if (!first) return [];
  let pass = [first];
  const passes = [pass];
  let direction = 0;
  let furthest = first;
  for (const point of rest) {
    if (direction === 0 && Math.abs(point.t - first.t) > wobble) {
      direction = Math.sign(point.t - first.t);
    }
    const ahead = (point.t - furthest.t) * direction;
    if (ahead < -wobble) {
      pass = [furthest, point];
      passes.push(pass);
      direction = -direction;
      furthest = point;
    } else {
      pass.push(point);
      if (ahead >= 0) furthest = point;
    }
  }
  const standing: PolylinePoint[][] = [];
  for (const next of passes) {
    const before = standing.at(-1);
    if (before && covered(next) < shortestStroke) before.push(...next);
    else standing.push(next);
  }
  return standing;
}

interface Fit extends PolylinePoint {
  trust: number;
  fitted: number;
}

/**
 * Fits a straight line around each point, in three rounds that give outliers less and less weight. The
 * points must be sorted by time.
 */
export function smoothCurve(points: readonly PolylinePoint[]): PolylinePoint[] {
  const fits: Fit[] = points.map(({ t, v }) => ({ t, v, trust: 1, fitted: v }));
  for (let round = 0; round < 3; round++) {
    let first = 0;
    let end = 0;
    for (const fit of fits) {
      // Only the points within reach: comparing a whole day with itself takes longer than a frame.
      while ((fits[first] ?? fit).t <= fit.t - smoothingReach) first++;
      while ((fits[end]?.t ?? Infinity) < fit.t + smoothingReach) end++;
      fit.fitted = fitAt(fit, fits.slice(first, end));
    }
    const usual = median(fits.map(({ v, fitted }) => Math.abs(v - fitted))) ?? 0;
    const limit = 6 * (usual > 1e-9 ? usual : 1);
    for (const fit of fits) {
      const off = Math.abs(fit.v - fit.fitted) / limit;
      fit.trust = off < 1 ? (1 - off ** 2) ** 2 : 0;
    }
  }
  return fits.map(({ t, fitted }) => ({ t, v: clamp(fitted) }));
}

function fitAt(own: PolylinePoint, neighbours: readonly Fit[]): number {
  const sum = { weight: 0, d: 0, v: 0, dd: 0, dv: 0 };
  for (const { t, v, trust } of neighbours) {
    const d = t - own.t;
    const weight = (1 - (Math.abs(d) / smoothingReach) ** 3) ** 3 * trust;
    sum.weight += weight;
    sum.d += weight * d;
    sum.v += weight * v;
    sum.dd += weight * d * d;
    sum.dv += weight * d * v;
  }
  if (sum.weight === 0) return own.v;
  const meanD = sum.d / sum.weight;
  const meanV = sum.v / sum.weight;
  const spread = sum.dd / sum.weight - meanD ** 2;
  const slope = spread > 1e-9 ? (sum.dv / sum.weight - meanD * meanV) / spread : 0;
  return meanV - slope * meanD;
}

/** One point every five minutes: the mean of the last pass there. */
function resample(passes: readonly PolylinePoint[][], length: number): PolylinePoint[] {
  const bins = new Map<number, { pass: PolylinePoint[]; sum: number; count: number }>();
  for (const pass of passes) {
    for (const [from, to] of pairsOf(pass)) {
      const steps = Math.max(1, Math.ceil(Math.abs(to.t - from.t) / (binWidth / 2)));
      for (let step = 0; step <= steps; step++) {
        const index = Math.round((from.t + ((to.t - from.t) * step) / steps) / binWidth);
        const v = from.v + ((to.v - from.v) * step) / steps;
        const bin = bins.get(index);
        const { sum, count } = bin?.pass === pass ? bin : { sum: 0, count: 0 };
        bins.set(index, { pass, sum: sum + v, count: count + 1 });
      }
    }
  }
  return [...bins]
    .sort(([one], [other]) => one - other)
    .map(([index, { sum, count }]) => ({ t: clamp(index * binWidth, 0, length), v: sum / count }))
    .filter(({ t }, index, all) => t > (all[index - 1]?.t ?? -1));
}

function covered(points: readonly PolylinePoint[]): number {
  const times = points.map(({ t }) => t);
  return Math.max(...times) - Math.min(...times);
}
