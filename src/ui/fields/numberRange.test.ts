/*
 * Checks the parsing of typed text alone, then the range check that builds on it, comparing
 * messages word for word.
 */
import { expect, test } from 'vitest';
import { numberProblem, readNumber } from './numberRange.ts';

test.each([
  ['2,5', 2.5],
  [' 0.25 ', 0.25],
  ['.5', 0.5],
  ['-3', -3],
  ['1.000,5', undefined],
  ['1e3', undefined],
  ['', undefined],
])('%j is read as %s', (text, number) => {
  expect(readNumber(text)).toBe(number);
});

test('a number must be in range and match the step', () => {
  const tenths = { min: 0, max: 2, step: 0.1 };
  // 0.3 / 0.1 gives 2.9999999999999996, so this passes only because steps are compared with a
  // tolerance; both bounds count as in range.
  expect(['0', '0.3', '1,7', '2'].map((text) => numberProblem(text, tenths))).toEqual(
    Array(4).fill(undefined),
  );
  expect(numberProblem('0.35', tenths)).toBe('Enter a number from 0 to 2, in steps of 0.1.');
  expect(numberProblem('3', { min: 0, max: 2 })).toBe('Enter a whole number from 0 to 2.');
  // Here, a comma can only stand between thousands.
  expect(numberProblem('2,000', { min: 1, max: 5000 })).toBe(
    'Enter a whole number from 1 to 5000.',
  );
});
