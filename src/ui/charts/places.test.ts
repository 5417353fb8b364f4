/*
 * Checks the arithmetic that turns a pointer's x into a slot, and dated values into plot
 * coordinates.
 */
import { expect, test } from 'vitest';
import { progressPlaces } from './progressPlaces.ts';
import { slotAt } from './slots.ts';

// Each slot is 10 wide. The right edge, 340, would be slot 24 and is held at 23.
test.each([
  [-50, 240, 0],
  [109.9, 240, 0],
  [110, 240, 1],
  [340, 240, 23],
  [110, 0, undefined],
])('x = %d in 24 slots from 100 on, %d wide, is slot %s', (x, width, slot) => {
  expect(slotAt(x, { left: 100, width }, 24)).toBe(slot);
});

// In the last case x = 156 is 12 + 576 / 4, one day of four. That needs local noon on 2 March to
// be 11:00 UTC.
test.each<[string, Record<string, number>, string]>([
  ['one point', { '2026-03-01': 80 }, '12,140'],
  ['equal values', { '2026-03-01': 80, '2026-03-09': 80 }, '12,140 588,140'],
  [
    'days and instants by their time',
    { '2026-03-01': 80, '2026-03-02T11:00:00Z': 80.5, '2026-03-05': 80.25 },
    '12,140 156,20 588,80',
  ],
])('places %s', (_, values, expected) => {
  const places = progressPlaces(Object.entries(values).map(([date, value]) => ({ date, value })));
  expect(places.map(({ x, y }) => `${x},${y}`).join(' ')).toBe(expected);
});
