/*
 * Checks the arithmetic behind the heart, sleep, step and freshness displays without rendering
 * anything. Small builders make complete records from the few values a case cares about. Instants
 * are fixed in March 2026 and the zone is UTC, so the expected numbers can be worked out by hand.
 */
import { expect, test } from 'vitest';
import type { DayMeasures, HealthDay, HealthEvent, SleepEvent, SleepNight } from '../records.ts';
import { timeWithDay, watchFreshness } from '../watch/freshness.ts';
import {
  heartScale,
  heartWhileAsleep,
  historyScale,
  rollHeartDay,
  typedEntries,
} from './heart/heartDay.ts';
import { isShortNight, usualNight } from './sleep/nights.ts';
import { humanizeName, shortStepsText, usualSteps } from './steps/steps.ts';

/**
 * Takes a single-digit day only, since the zero before it is fixed: 10 would give the invalid
 * 2026-03-010.
 */
const at = (day: number, time: string) => `2026-03-0${day}T${time}:00.000Z`;
/**
 * The extremes lie 5 beats either side of the average, so a minimum or maximum in a result shows
 * which hour it came from.
 */
const hour = (hour: number, avg: number) => ({
  hour,
  min: avg - 5,
  avg,
  max: avg + 5,
  raised: false,
});
/**
 * `given` is spread last so that a case's own values replace the empty ones.
 */
const measured = (given: Partial<DayMeasures>): DayMeasures => ({
  heart_rate_hours: [],
  heart_rate_latest: null,
  heart_rate_min: null,
  heart_rate_avg: null,
  heart_rate_max: null,
  raised: [],
  steps: null,
  steps_hours: [],
  exercise_sessions: [],
  ...given,
});
function night(started_at: string, ended_at: string, asleep_minutes = 450): SleepNight {
  const segment: SleepEvent = {
    uuid: started_at,
    type: 'sleep',
    revision: 1,
    source: 'watch',
    started_at,
    ended_at,
    details: {},
  };
  return {
    started_at,
    ended_at,
    asleep_minutes,
    awake_minutes: 0,
    details: {},
    segments: [segment],
  };
}
const dayWith = (
  day: number,
  measures: Partial<DayMeasures>,
  sleep: SleepNight | null = null,
): HealthDay => ({
  date: `2026-03-0${day}`,
  timezone: 'UTC',
  events: [],
  totals: { water_ml: 0, coffee_count: 0, sleep },
  coffee_at: [],
  measures: measured(measures),
  symptoms: [],
});

test('today becomes the last 24 hours, with their own figures; other days are unchanged', () => {
  const yesterday = dayWith(8, {
    heart_rate_hours: [hour(14, 150), hour(15, 60)],
    heart_rate_latest: { at: at(8, '13:20'), bpm: 70 },
  });
  const today = dayWith(9, { heart_rate_hours: [hour(14, 71), hour(15, 150)] });
  const now = Date.parse(at(9, '14:20'));
  // At 14:20 the current hour is 14. Yesterday's 15 moves to (15 - 14 + 23) % 24 = 0 and today's
  // 14 to 23, while yesterday's 14 and today's 15 fall outside. The figures come from the two
  // hours kept: 60 - 5 = 55, 71 + 5 = 76, and 65.5 rounded to 66. Yesterday's latest rate, at
  // 13:20, is over 24 hours old.
  expect(rollHeartDay(today, yesterday, now)).toMatchObject({
    startHour: 14,
    day: {
      measures: {
        heart_rate_hours: [hour(0, 60), hour(23, 71)],
        heart_rate_latest: null,
        heart_rate_min: 55,
        heart_rate_avg: 66,
        heart_rate_max: 76,
      },
    },
  });
  expect(rollHeartDay(yesterday, undefined, now)).toEqual({ day: yesterday });
});

test.each([
  [52, 131, { bottom: 50, top: 140, lines: [60, 90, 120] }],
  [58, 61, { bottom: 50, top: 70, lines: [50, 60, 70] }],
  [null, null, { bottom: 50, top: 100, lines: [60, 80, 100] }],
])('the scale of rates from %s to %s', (heart_rate_min, heart_rate_max, scale) => {
  expect(heartScale(measured({ heart_rate_min, heart_rate_max }))).toEqual(scale);
});

test('the history has a line every 30 beats', () => {
  expect(historyScale([44, 150])).toEqual({ bottom: 30, top: 160, lines: [60, 90, 120, 150] });
});

test('the rate while asleep includes the previous evening', () => {
  const hours = [0, 1, 2, 3, 4, 5, 6].map((one) => hour(one, 50));
  const day = dayWith(
    9,
    { heart_rate_hours: [...hours, hour(7, 99)] },
    night(at(8, '23:00'), at(9, '07:00')),
  );
  // Seven hours at 50 and the evening's 60 make 410 / 8 = 51.25. The 99 of hour 7 must stay out,
  // because the night ends at 07:00 exactly.
  expect(heartWhileAsleep(day, dayWith(8, { heart_rate_hours: [hour(23, 60)] }))).toBe(51);
});

test('entries close together alternate between the two rows', () => {
  const events = ['09:00', '08:00', '08:30', '10:20'].map(
    (time): HealthEvent => ({
      uuid: time,
      type: 'coffee',
      revision: 1,
      source: 'app',
      started_at: at(9, time),
      ended_at: null,
      details: { drink: 'Coffee' },
    }),
  );
  // With 14 as the current hour, 08:00 has position 17 and so minute 17 * 60 = 1020. The events
  // are given out of order to show that rows are assigned by time: 08:30 is stacked, 09:00 returns
  // to the first row, and 10:20 is far enough away to stay there.
  const entries = typedEntries({ day: { ...dayWith(9, {}), events }, startHour: 14 });
  expect(entries.map(({ minute, stacked }) => [minute, stacked])).toEqual([
    [1020, false],
    [1050, true],
    [1080, false],
    [1160, false],
  ]);
});

test('the usual night spans midnight, and 90 minutes less is a short one', () => {
  const days = [at(5, '23:30'), at(7, '00:10'), at(7, '22:50')].map((start, index) =>
    dayWith(6 + index, {}, night(start, at(6 + index, '07:00'))),
  );
  // The starts count as -30, 10 and -70 minutes from midnight, with -30 as their median; 07:00 is
  // 420.
  const usual = { asleep: 450, start: -30, end: 420, recorded: 3 };
  expect(usualNight(days, 'UTC')).toEqual(usual);
  expect(usualNight(days.slice(1), 'UTC')).toBeNull();
  // The limit is inclusive: 450 - 90 = 360 is short, 361 is not.
  expect([360, 361].map((asleep) => isShortNight(night('', '', asleep), usual))).toEqual([
    true,
    false,
  ]);
});

test('steps: the usual day needs three counts, and 0 is a count', () => {
  expect(
    [
      [4000, null, 9000],
      [4000, 0, 9000],
    ].map(usualSteps),
  ).toEqual([null, 4000]);
  expect([999, 9000, 12_340].map(shortStepsText)).toEqual(['999', '9k', '12.3k']);
  expect(['strengthTraining', 'outdoor_walk'].map(humanizeName)).toEqual([
    'Strength Training',
    'Outdoor walk',
  ]);
});

test('the newest reading is the latest of any kind; steps alone count by their upload', () => {
  const summary = { sleeps: 0, days: 1, last_day: null, watch_synced_at: at(9, '09:00') };
  const freshness = (day: HealthDay) =>
    watchFreshness({ date: day.date, today: day, heartDay: day, days: [], watchDays: [], summary });
  // The night's end at 07:00 is later than the heart rate at 03:00, and the upload at 09:00 must
  // not replace it.
  const latest = { heart_rate_latest: { at: at(9, '03:00'), bpm: 50 }, steps: 5 };
  expect(freshness(dayWith(9, latest, night(at(8, '23:00'), at(9, '07:00')))).newestAt).toBe(
    at(9, '07:00'),
  );
  // A count of 0 still proves there is a watch, whereas an upload time without any reading does
  // not.
  expect(freshness(dayWith(9, { steps: 0 }))).toEqual({ hasWatch: true, newestAt: at(9, '09:00') });
  expect(freshness(dayWith(9, {}))).toEqual({ hasWatch: false, newestAt: null });
  expect(timeWithDay(at(8, '22:10'), at(9, '09:00'), 'UTC')).toBe('Sun 22:10');
});
