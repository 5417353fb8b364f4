/*
 * Pins down the median for empty, unsorted, even-sized and too-short lists, and the rounding of
 * litres.
 */
import { expect, test } from 'vitest';
import { litresText, median } from './figures.ts';

test.each([
  [[], 1, null],
  [[100, 9, 20], 1, 20],
  [[90, 30], 1, 60],
  [[90, 30], 3, null],
])('the median of %j with at least %i numbers is %s', (numbers, minimumCount, middle) => {
  expect(median(numbers, minimumCount)).toBe(middle);
});

test('litres have at most three decimals and no trailing zeros', () => {
  // 1833.33 ml is rounded to 1833 ml first, which gives 1.833.
  expect([0, 250, 1500, 2000, 1833.33].map(litresText).join(' ')).toBe('0 0.25 1.5 2 1.833');
});
