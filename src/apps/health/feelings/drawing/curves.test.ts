/*
 * Checks the way from pen samples to stored lines and to a drawn path: strokes become curves,
 * curves cut into a draft, and a draft becomes a plan for saving. The helpers turn minutes into
 * milliseconds and back, so times in the expectations are minutes too.
 */
import { describe, expect, test } from 'vitest';
import { fitToDots } from './fitToDots.ts';
import {
  addStroke,
  draftFromLines,
  editByHandles,
  type LevelDraft,
  planStretchSave,
} from './levelDraft.ts';
import { monotonePath } from './monotonePath.ts';
import { minute, type Piece, spanOf, valueAt, writePoint } from './points.ts';
import { smoothCurve, splitStrokePasses, strokeToCurve } from './strokeToCurve.ts';

/** Written as [minute, value]. */
const points = (...pairs: [number, number][]) =>
  pairs.map(([at, value]) => ({ at: at * minute, value }));
const flat = (from: number, to: number, value = 50) => points([from, value], [to, value]);
/**
 * The uuid is the start minute, so a test can name a line by it, such as '280'.
 */
const line = (from: number, to: number) => ({
  uuid: `${from}`,
  points: flat(from, to).map(writePoint),
  arrived: 'told',
});
const spans = (pieces: readonly Piece[]) =>
  pieces.map((piece) => spanOf(piece.points)).map(({ from, to }) => [from / minute, to / minute]);
const stroke = (draft: LevelDraft, from: number, to: number) =>
  addStroke(draft, flat(from, to, 80), [], { input: 'pen', samples: [] });

describe('a stroke', () => {
  const curveOf = (...pairs: [number, number][]) =>
    strokeToCurve(points(...pairs), 0, 600 * minute);

  test('under 15 minutes makes no curve', () => {
    expect(curveOf([10, 50])).toBeNull();
    expect(curveOf([10, 50], [24, 60])).toBeNull();
    expect(spans([{ points: curveOf([10, 50], [25, 60]) ?? [] }])).toEqual([[10, 25]]);
  });

  test('that goes back over itself keeps what was drawn last', () => {
    // The stroke runs to minute 400 at 20, then back to 200 at 80. Minute 300 lies on both passes,
    // minute 100 only on the first.
    const curve = curveOf([0, 20], [400, 20], [400, 80], [200, 80]) ?? [];
    expect(valueAt(curve, 100 * minute)).toBeCloseTo(20, 0);
    expect(valueAt(curve, 300 * minute)).toBeCloseTo(80, 0);
  });

  // Going back 30 minutes starts a pass that repeats the turning point, 60. Going back 1 is within
  // the wobble of 2. Going back 10 starts a pass too, but one under 15 minutes, so it is joined to
  // the one before and 60 appears twice.
  test.each([
    [
      [0, 60, 30],
      [
        [0, 60],
        [60, 30],
      ],
    ],
    [[0, 60, 59, 90], [[0, 60, 59, 90]]],
    [[0, 60, 50], [[0, 60, 60, 50]]],
  ])('through %j is split into the passes %j', (times, passes) => {
    const split = splitStrokePasses(times.map((t) => ({ t, v: 0 })));
    expect(split.map((pass) => pass.map(({ t }) => t))).toEqual(passes);
  });

  test('is smoothed, ignoring a single outlier', () => {
    // Most points fit exactly, so the median error is practically 0 and the limit becomes 6. The
    // outlier is off by more than 50 and has no weight from the second round on.
    const slipped = Array.from({ length: 60 }, (_, at) => ({ t: at * 5, v: at === 30 ? 100 : 40 }));
    for (const { v } of smoothCurve(slipped)) expect(v).toBeCloseTo(40, 5);
  });

  test('passes through a pressed dot, but is unchanged 90 minutes away', () => {
    // The dot at 303 lies 40 above the curve. At 258, half of the reach away, the shift is 40 ·
    // cos²(45°) = 20, which gives 70. The dot at 700 is outside the curve and is ignored.
    const curve = fitToDots(flat(0, 600), points([303, 90], [700, 0]));
    expect(valueAt(curve, 303 * minute)).toBe(90);
    expect(valueAt(curve, 258 * minute)).toBeCloseTo(70, -0.5);
    expect(Math.abs((valueAt(curve, 200 * minute) ?? 0) - 50)).toBeLessThan(0.8);
  });

  // The cut is ten minutes wider than the stroke on either side. In the second case 0 to 14 is too
  // short to remain, while 285 to 300 is just long enough.
  test.each([
    [
      100,
      200,
      [
        [0, 90],
        [210, 300],
        [100, 200],
      ],
    ],
    [
      24,
      275,
      [
        [285, 300],
        [24, 275],
      ],
    ],
  ])('from %d to %d leaves %j', (from, to, left) => {
    expect(spans(stroke(draftFromLines([line(0, 300)]), from, to).pieces)).toEqual(left);
  });
});

test('placed points form one piece unless they are three hours apart', () => {
  // From 120 to 300 is exactly three hours, and only a smaller gap joins points.
  const placed = editByHandles(draftFromLines([]), points([0, 10], [120, 20], [300, 30]), []);
  expect(spans(placed.pieces)).toEqual([
    [0, 120],
    [300, 300],
  ]);
  // Unchanged points must return the very same draft, not an equal copy.
  expect(editByHandles(placed, points([0, 10], [120, 20], [300, 30]), [])).toBe(placed);

  const long = draftFromLines([line(0, 400), line(700, 800)]);
  // 0 and 400 stay joined despite their distance, because they were on one piece. The untouched
  // piece comes first, as rebuilt ones are appended.
  const moved = editByHandles(long, [...points([0, 10], [400, 50]), ...flat(700, 800)], []);
  expect(spans(moved.pieces)).toEqual([
    [700, 800],
    [0, 400],
  ]);
  expect(moved.pieces.map(({ arrived }) => arrived)).toEqual(['told', 'drawn']);
});

describe('a save', () => {
  const known = [line(0, 300), line(600, 700)];

  test('only replaces the lines that were changed, and keeps those saved elsewhere', () => {
    // The stroke touches the known line, so all of 0 to 300 is replaced. The stored line from 280
    // reaches into that: it is deleted, and its part after 300 is saved again.
    const plan = planStretchSave(
      stroke(draftFromLines(known), 100, 200),
      [line(280, 400), line(600, 700)],
      known,
    );
    expect(plan.remove.map(({ uuid }) => uuid)).toEqual(['280']);
    expect(spans(plan.save)).toEqual([
      [0, 90],
      [100, 200],
      [210, 300],
      [300, 400],
    ]);
  });

  test('creates nothing to replace a removed line', () => {
    const plan = planStretchSave(editByHandles(draftFromLines(known), flat(600, 700), []), known);
    expect(plan).toEqual({ remove: [known[0]], save: [] });
  });
});

test('a path is flat at a peak', () => {
  const path = monotonePath([
    { x: 0, y: 9 },
    { x: 3, y: 0 },
    { x: 6, y: 3 },
  ]);
  // The slopes are -3 and 1. Their signs differ, so the middle tangent is 0 and the control points
  // beside it are at height 0.
  expect(path).toBe('M0,9C1,6 2,0 3,0C4,0 5,2 6,3');
});
