/*
 * Checks the geometry of moving a widget: which spots exist, and which one a point or an arrow key
 * selects.
 */
import { expect, test } from 'vitest';
import { dropSpots, nearestSpot, neighbourSpot } from './dropSpots.ts';

const size = (columns: number, height = 100) => ({ columns, height });

test('there is a drop spot for every place that a position in the list leads to', () => {
  // Two thirds, two thirds and one third, which fills the gap beside the first.
  const spots = dropSpots([size(8), size(8), size(4)], 2);
  // Indexes 1 and 2 both lead to column 8 at the top; 2 is kept, as the widget already has it.
  expect(spots).toEqual([
    { index: 0, column: 0, top: 0 },
    { index: 2, column: 8, top: 0 },
  ]);
  expect(dropSpots([size(6), size(12, 50), size(6)], 0)).toEqual([
    { index: 0, column: 0, top: 0 },
    { index: 1, column: 0, top: 50 },
    { index: 2, column: 6, top: 50 },
  ]);
});

test('finds the nearest spot, and the next one in the direction of an arrow key', () => {
  // Three spots at the top, in columns 0, 4 and 8, and two at 100 px.
  const spots = dropSpots([size(4), size(4), size(4), size(4), size(4)], 0);
  const [first, second, third, fourth] = spots;
  // The second spot is at x = 4 * 80 = 320, about 36 px away.
  expect(nearestSpot(spots, { x: 350, y: 20 }, 80)).toBe(second);
  if (!first || !third) throw new Error('There are five spots');
  expect(neighbourSpot(spots, first, 'ArrowRight', 80)).toBe(second);
  expect(neighbourSpot(spots, first, 'ArrowDown', 80)).toBe(fourth);
  expect(neighbourSpot(spots, third, 'ArrowRight', 80)).toBe(undefined);
});
