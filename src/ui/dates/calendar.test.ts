/*
 * Checks week, month and day arithmetic on date strings, in a fixed zone that has clock changes.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { addMonths, daysBetween, mondayOf, monthGridDays } from './calendar.ts';

beforeEach(() => vi.stubEnv('TZ', 'Europe/Berlin'));
afterEach(() => vi.unstubAllEnvs());

test.each([
  ['2026-03-15', '2026-03-09'],
  ['2026-03-09', '2026-03-09'],
  ['2026-01-01', '2025-12-29'],
])('the week of %s starts on %s', (day, monday) => {
  expect(mondayOf(day)).toBe(monday);
});

// Counted from the first of the month: 31 January moved on by a month would otherwise overflow
// into March.
test.each([
  ['2026-01-31', 1, '2026-02-01'],
  ['2026-01-15', -2, '2025-11-01'],
])('%s plus %i months is the month of %s', (day, count, first) => {
  expect(addMonths(day, count)).toBe(first);
});

// Noon to noon is 47 hours in the first case, or 1.96 days, and -49 in the second, so the quotient
// has to be rounded.
test.each([
  ['2026-03-28', '2026-03-30', 2],
  ['2026-10-26', '2026-10-24', -2],
])('from %s to %s, across a clock change, it is %i days', (from, to, count) => {
  expect(daysBetween(from, to)).toBe(count);
});

test.each([
  ['2027-02-14', 28, '2027-02-01', '2027-02-28'],
  ['2026-03-31', 42, '2026-02-23', '2026-04-05'],
  ['2026-10-01', 35, '2026-09-28', '2026-11-01'],
])('the month of %s is shown as %i days, %s to %s', (day, count, first, last) => {
  const days = monthGridDays(day);
  expect([days.length, days[0], days.at(-1)]).toEqual([count, first, last]);
});
