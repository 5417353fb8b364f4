/*
 * Checks the conversion of moments to days and times, day arithmetic, and the labels built on
 * them. Each test starts with Berlin as the device's zone, and some switch to another midway
 * through `inZone`. Strings without an offset are read in whichever zone is set at that point, so
 * the zone has to be set before a date is created.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import * as dates from './dates.ts';

const deviceZone = process.env.TZ;
const inZone = (zone: string) => {
  process.env.TZ = zone;
};

beforeEach(() => inZone('Europe/Berlin'));
afterEach(() => {
  // Assigning undefined to an environment variable would store the text "undefined", so a variable
  // that was not set has to be deleted.
  if (deviceZone === undefined) delete process.env.TZ;
  else process.env.TZ = deviceZone;
  vi.useRealTimers();
});

// A string with only a date is midnight UTC, hence 19:00 on the day before in New York; one with a
// time but no offset keeps its clock time. Midnight must read 00:00, not 24:00, with and without a
// zone.
test.each([
  ['2025-02-03T23:30:00Z', undefined, '2025-02-04', '00:30'],
  ['2025-02-03T23:00:00Z', undefined, '2025-02-04', '00:00'],
  ['2025-02-03T23:00:00Z', 'Europe/Berlin', '2025-02-04', '00:00'],
  ['2025-02-03T23:30:00Z', 'America/New_York', '2025-02-03', '18:30'],
  ['2025-02-03', 'America/New_York', '2025-02-02', '19:00'],
  ['2025-02-03T07:05:00', undefined, '2025-02-03', '07:05'],
])('%s in zone %s is %s, %s', (moment, zone, day, time) => {
  expect(dates.toIsoDate(moment, zone)).toBe(day);
  expect(dates.formatClockTime(moment, zone)).toBe(time);
});

// Both paths are needed: without a zone the local fields are read after an explicit check, while
// with one the formatter itself throws.
test('an invalid moment throws instead of giving a day', () => {
  for (const zone of [undefined, 'Europe/Berlin']) {
    expect(() => dates.toIsoDate('soon', zone)).toThrow(RangeError);
  }
  expect(() => dates.dayLabel('soon')).toThrow(RangeError);
  expect(() => dates.formatShortDateEnGb('soon')).toThrow(RangeError);
});

describe('days', () => {
  test.each([
    ['2025-02-27', 2, '2025-03-01'],
    ['2024-02-28', 1, '2024-02-29'],
    ['2025-01-01', -1, '2024-12-31'],
  ])('%s plus %i days', (day, count, result) => {
    expect(dates.addDays(day, count)).toBe(result);
  });

  // In São Paulo the clocks went forward at midnight in November 2018, so one day had no 00:00.
  // Calculating from local noon avoids that gap.
  test.each(['Europe/Berlin', 'America/New_York', 'America/Sao_Paulo'])(
    'no clock change in %s skips or repeats one',
    (zone) => {
      inZone(zone);
      // The expected days are counted in UTC, which has no clock changes, so they don't depend on
      // the functions under test.
      const utcDays = Array.from({ length: 366 }, (_, index) =>
        new Date(Date.UTC(2018, 0, 1 + index)).toISOString().slice(0, 10),
      );
      expect(utcDays.map((_, index) => dates.addDays('2018-01-01', index))).toEqual(utcDays);
      expect(utcDays.map((day) => dates.toIsoDate(dates.localNoon(day)))).toEqual(utcDays);
    },
  );

  test('a time skipped by the clocks is an hour later; a repeated one is its first occurrence', () => {
    const instant = (day: string, time: string) => dates.dayTimeToDate(day, time).toISOString();
    expect(instant('2025-02-03', '07:05')).toBe('2025-02-03T06:05:00.000Z');
    expect(instant('2025-03-30', '02:30')).toBe('2025-03-30T01:30:00.000Z');
    expect(instant('2025-10-26', '02:30')).toBe('2025-10-26T00:30:00.000Z');
    expect(dates.toLocalDateTimeValue('2025-02-03T13:05:00Z')).toBe('2025-02-03T14:05');
  });

  // "2025-02-29" and "2025-13-01" have the right shape; only the check through local noon rejects
  // them.
  test('a text from a URL is a day only if the calendar has it', () => {
    const texts = ['2024-02-29', '2025-02-29', '2025-13-01', '2025-2-3', '2025-02-03T12:00', ''];
    expect(texts.filter(dates.isCalendarDay)).toEqual(['2024-02-29']);
  });

  // Noon UTC is already 01:00 on the 10th in Auckland, yet it stands for the 9th. One second later
  // the text is an ordinary instant and gets its local day.
  test('noon UTC means the same day in every zone', () => {
    inZone('Pacific/Auckland');
    expect(dates.dayOfInstant('2026-03-09T12:00:00.000Z')).toBe('2026-03-09');
    expect(dates.dayOfInstant('2026-03-09T12:00:01.000Z')).toBe('2026-03-10');
  });
});

// `minutesBetween` rounds down, but `formatMinutes` rounds to the nearest: 59.5 becomes 60, shown
// as "1h" without a zero part. Negative input counts as 0, which keeps its "0m".
test('minutes and how they are formatted', () => {
  expect(dates.minutesBetween('2025-02-03T10:00:00Z', '2025-02-03T10:01:59Z')).toBe(1);
  expect(dates.minutesBetween('2025-02-03T10:02:00Z', '2025-02-03T10:00:00Z')).toBe(0);
  const texts = [0, 45, 59.4, 59.5, 61, 65, 120, 1500, -3].map(dates.formatMinutes);
  expect(texts).toEqual(['0m', '45m', '59m', '1h', '1h 1m', '1h 5m', '2h', '25h', '0m']);
});

test('labels of a day and its month', () => {
  expect(dates.formatDayLabel('2025-02-03')).toBe('Mon 3 Feb');
  expect(dates.formatDayLabel('2025-09-07')).toBe('Sun 7 Sep');
  expect(dates.formatMonthLabel('2025-02-03')).toBe('February 2025');
  // West of UTC, a day read as midnight UTC would be labelled 2 Feb; formatting it at local noon
  // keeps the 3rd.
  inZone('America/New_York');
  expect(dates.formatShortDateEnGb('2025-02-03')).toBe('3 Feb');
  expect(dates.formatShortDateEnGb('2025-02-03', true)).toBe('3 Feb 2025');
  expect(dates.deviceDateText('2025-02-03', { day: 'numeric' })).toBe('3');
  const clock = { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' } as const;
  expect(dates.deviceDateText('2025-02-03T13:05:00Z', clock)).toBe('08:05');
});

test.each([
  ['2025-02-10T08:00:00', 'Today'],
  ['2025-02-09T23:59:00', 'Yesterday'],
  ['2025-02-03T12:00:00', /3/],
  ['2025-02-11T08:00:00', /11/],
  ['2024-12-31T12:00:00', /2024/],
])('%s seen on 10 February 2025 is %s', (moment, label) => {
  vi.useFakeTimers({ now: new Date('2025-02-10T12:00:00') });
  expect(dates.dayLabel(moment)).toMatch(label);
});

// A moment later than now counts as 0 minutes ago, so 14:30 seen at 14:00 is "Just now".
test.each([
  ['13:59:30', 'Just now'],
  ['13:59:00', '1 minute ago'],
  ['13:01:00', '59 minutes ago'],
  ['13:00:00', '1 hour ago'],
  ['00:00:00', '14 hours ago'],
  ['14:30:00', 'Just now'],
])('%s seen at 14:00 is %s', (time, label) => {
  expect(dates.relativeTimeLabel(`2025-02-10T${time}`, '2025-02-10T14:00:00')).toBe(label);
});

// Calendar days are compared before elapsed time, so 15 minutes across midnight is already
// "Yesterday". That check also precedes the one for the year, so 31 December needs no date on 1
// January.
test.each([
  ['2025-02-09T23:50:00', '2025-02-10T00:05:00', 'Yesterday'],
  ['2025-02-07T12:00:00', '2025-02-10T12:00:00', '7 Feb'],
  ['2024-12-30T12:00:00', '2025-01-02T12:00:00', '30 Dec 2024'],
  ['2024-12-31T12:00:00', '2025-01-01T12:00:00', 'Yesterday'],
])('%s seen at %s is %s', (moment, now, label) => {
  expect(dates.relativeTimeLabel(moment, now)).toBe(label);
});
