/*
 * Checks that a past day is kept, while a future, impossible, misformatted or missing one gives
 * today.
 */
import { expect, test } from 'vitest';
import { dayOfParam } from './dateParam.ts';

test.each([
  ['2026-03-08', '2026-03-08'],
  ['2026-03-10', '2026-03-09'],
  ['2025-02-30', '2026-03-09'],
  ['3.1.2026', '2026-03-09'],
  [null, '2026-03-09'],
])('?date=%s on 2026-03-09 means %s', (value, day) => {
  expect(dayOfParam(value, '2026-03-09')).toBe(day);
});
