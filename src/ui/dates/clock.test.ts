/*
 * Checks the reading and writing of clock times, and the conversion between local times and
 * instants. The device's zone is set to Berlin before each test, so the cases around its clock
 * changes give the same result on any machine; other zones are passed as arguments.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import * as clock from './clock.ts';

beforeEach(() => vi.stubEnv('TZ', 'Europe/Berlin'));
afterEach(() => vi.unstubAllEnvs());

// -30 wraps to 1410, which is 23:30. Rounding comes before wrapping, so 1439.6 becomes 1440 and
// then 0, not "24:00".
test.each([
  [425, '07:05'],
  [-30, '23:30'],
  [1439.6, '00:00'],
])('%d minutes after midnight the clock shows %s', (minutes, time) => {
  expect(clock.minutesToClock(minutes)).toBe(time);
});

test('the minute of the day is that of the given time zone', () => {
  expect(clock.minuteOfDay('2026-03-09T23:30:00Z')).toBe(30);
  expect(clock.minuteOfDay('2026-03-09T23:30:00Z', 'Asia/Kolkata')).toBe(300);
});

// "123" may still become "12:30", so it stays; "815" can't be the start of a four-digit time, as
// there is no hour 81.
test.each([
  ['8', '8'],
  ['123', '123'],
  ['815', '08:15'],
  ['1:30', '01:30'],
])('in a field that saves itself, "%s" means "%s"', (typed, time) => {
  expect(clock.typedWithMinutes(typed)).toBe(time);
});

// Text that gives no valid time is returned as typed: "24:00" fits the pattern but fails
// `isClockTime`, and "8:1" lacks a digit.
test.each([
  ['8', '08:00'],
  ['815', '08:15'],
  ['0815', '08:15'],
  ['8:15', '08:15'],
  ['8.15', '08:15'],
  ['24:00', '24:00'],
  ['8:1', '8:1'],
  ['', ''],
])('a time typed as "%s" means "%s"', (typed, time) => {
  expect(clock.typedClockTime(typed)).toBe(time);
});

test.each([
  [75.9, '1:15'],
  [4503, '75:03'],
  [-2, '0:00'],
])('%d seconds are formatted as %s', (seconds, text) => {
  expect(clock.formatMinSec(seconds)).toBe(text);
});

test.each([
  ['2026-07-01T09:00', 'America/New_York', '2026-07-01T13:00:00.000Z'],
  ['2026-03-29T03:00', 'Europe/Berlin', '2026-03-29T01:00:00.000Z'],
  ['2026-10-25T02:30', 'Europe/Berlin', '2026-10-25T00:30:00.000Z'],
])('%s in %s is %s', (wallClock, zone, instant) => {
  expect(clock.zonedWallClockToInstant(wallClock, zone)).toBe(instant);
});

test.each([
  ['2026-03-29T02:30', 'Europe/Berlin', /does not exist/],
  ['', 'Europe/Berlin', /valid date and time/],
  ['2026-03-09T09:00', 'Mars/Olympus', /time zone/],
])('"%s" in %s is not an instant', (wallClock, zone, reason) => {
  expect(() => clock.zonedWallClockToInstant(wallClock, zone)).toThrow(reason);
});

test.each([
  ['2026-03-09T14:05', '2026-03-09T13:05:00.000Z'],
  ['2026-03-09', undefined],
  ['', undefined],
])('an input with "%s" gives %s', (wallClock, instant) => {
  expect(clock.localDateTimeToInstant(wallClock)).toBe(instant);
});

// On this day 02:50 is both 00:50Z and 01:50Z. A stored instant selects the occurrence with its
// own offset, and is returned with its seconds if the input still shows it. An `after` at or past
// the first occurrence selects the second; 03:10 occurs once, so it stays before its `after`.
test.each([
  ['02:50', {}, '00:50:00.000'],
  ['02:50', { stored: '2026-10-25T00:40:20.000Z' }, '00:50:00.000'],
  ['02:50', { stored: '2026-10-25T01:40:20.000Z' }, '01:50:00.000'],
  ['02:40', { stored: '2026-10-25T01:40:20.000Z' }, '01:40:20.000'],
  ['02:10', { after: '2026-10-25T00:30:00.000Z' }, '01:10:00.000'],
  ['03:10', { after: '2026-10-25T03:30:00.000Z' }, '02:10:00.000'],
])('where the hour after 2 comes twice, "%s" with %o is %s', (time, context, instant) => {
  expect(clock.localDateTimeToInstant(`2026-10-25T${time}`, context)).toBe(
    `2026-10-25T${instant}Z`,
  );
});

test.each([
  ['America/New_York', /^Mon,? 9 Mar, 09:05$/],
  ['Mars/Olympus', /^Mon,? 9 Mar, 14:05$/],
])('an instant is formatted for %s', (zone, text) => {
  expect(clock.formatWeekdayDateTime('2026-03-09T13:05:00Z', zone)).toMatch(text);
});
