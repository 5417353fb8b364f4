/*
 * Checks the conversions between local days and instants on dates where clocks change, and the
 * limits of a range of days.
 */
import { expect, test } from 'vitest';
import { boundsOfDay, daysFromTo, instantAt } from './days.ts';

test.each([
  ['2026-03-09', '07:30', 'Asia/Kathmandu', '2026-03-09T01:45'],
  ['2026-03-29', '02:30', 'Europe/Berlin', '2026-03-29T01:30'], // skipped
  ['2026-03-29', '12:00', 'Europe/Berlin', '2026-03-29T10:00'],
  ['2026-10-25', '02:30', 'Europe/Berlin', '2026-10-25T00:30'], // shown twice
  ['2026-11-01', '23:00', 'America/New_York', '2026-11-02T04:00'],
])('%s at %s in %s', (day, time, zone, instant) => {
  expect(instantAt(day, time, zone)).toBe(`${instant}:00.000Z`);
});

// The length is measured between the two bounds, so a wrong offset at either end shows up as a
// wrong number of hours.
test.each([
  ['2026-03-29', 'Europe/Berlin', 23],
  ['2026-10-25', 'Europe/Berlin', 25],
  ['2026-09-06', 'America/Santiago', 23], // has no midnight
  ['2026-09-05', 'America/Santiago', 24],
])('%s in %s has %i hours', (day, zone, hours) => {
  const { start, end } = boundsOfDay(day, zone);
  expect((Date.parse(end) - Date.parse(start)) / 3_600_000).toBe(hours);
});

test('a range of days includes both ends, and has a maximum length', () => {
  expect(daysFromTo('2028-02-28', '2028-03-01')).toEqual([
    '2028-02-28',
    '2028-02-29',
    '2028-03-01',
  ]);
  // The length comes to -8 + 1 = -7, which `Array.from` treats as 0.
  expect(daysFromTo('2026-03-09', '2026-03-01')).toEqual([]);
  expect(() => daysFromTo('1900-01-01', '2100-01-01')).toThrow('at most ten years');
});
