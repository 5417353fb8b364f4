/*
 * Checks which points of a stroke are kept for storing, and the exact path data traced from small
 * dots. The expected paths depend on the grid of 256 cells, drawn at two units per cell, and on
 * where tracing starts.
 */
import { expect, test } from 'vitest';
import type { Stroke } from './records.ts';
import { finishedPoints, strokeOutline } from './strokes.ts';

const points = (...pairs: [number, number][]) => pairs.map(([x, y]) => ({ x, y }));

test.each([
  ['a tap is a dot', points([0.5, 0.5], [0.5, 0.5]), 1],
  ['a straight line keeps only its ends', points([0, 0], [0.2, 0.201], [0.4, 0.4], [0.4, 0.4]), 2],
  ['back and forth keeps its width', points([0.4, 0.5], [0.9, 0.5], [0.1, 0.5], [0.5, 0.5]), 4],
  ['a closed ring stays one', points([0.2, 0.2], [0.8, 0.2], [0.5, 0.8], [0.2, 0.2]), 4],
])('%s', (_case, drawn, kept) => {
  expect(finishedPoints(drawn)).toHaveLength(kept);
});

/** On the grid of the outline, at a corner of its cells. */
const dot = (tool: Stroke['tool'], column: number, cells: number): Stroke => ({
  tool,
  width: cells / 256,
  points: [{ x: column / 256, y: 20 / 256 }],
});

/**
 * A dot 2 cells wide at corner (10, 20) has radius 1 and fills columns 9 and 10 of rows 19 and 20.
 * Their corners run from 9 to 11 and 19 to 21, doubled in the path.
 */
const square = 'M18,38L22,38L22,42L18,42Z';

test.each([
  ['a filled block', [dot('pencil', 10, 2)], square],
  ['at the border', [dot('pencil', 0, 2)], 'M0,38L2,38L2,42L0,42Z'],
  [
    'two patches',
    [dot('pencil', 10, 2), dot('pencil', 256, 2)],
    `${square}M510,38L512,38L512,42L510,42Z`,
  ],
  ['an eraser after the pencil', [dot('pencil', 10, 2), dot('eraser', 10, 9)], ''],
  ['an eraser before the pencil', [dot('eraser', 10, 9), dot('pencil', 10, 2)], square],
])('the outline of %s', (_case, strokes, outline) => {
  expect(strokeOutline(strokes)).toBe(outline);
});
