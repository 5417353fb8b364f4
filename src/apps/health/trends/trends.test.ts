/*
 * Checks the periods, figures, changes, buckets and rows on small made-up days, without drawing
 * anything. `daysWith` fills in whatever a case leaves out, and the helpers below build single
 * records that all belong to the id `x`. The current time and today's date are passed in as fixed
 * values, so the results don't depend on when the tests run.
 */
import { expect, test } from 'vitest';
import { daysFrom } from '#/ui/dates/calendar.ts';
import { levelMode, rollingMean, symptomBucketMinutes, trendBuckets } from './buckets.ts';
import { periodText, readTrendPeriod, reportPrompt } from './period.ts';
import type { HealthTrends, TrendDay } from './records.ts';
import { type TrendRow, trendChange, trendFigure, trendRows } from './rows.ts';

const nothing = {
  sleep: null,
  naps: [],
  heart_rate_avg: null,
  heart_rate_min: null,
  heart_rate_max: null,
  steps: null,
  water_ml: null,
  coffee_count: null,
  levels: {},
  medicines: [],
  as_needed: [],
  episodes: [],
};
/** Starts on Monday 2 February. Instants without an offset are local. */
const daysWith = (...given: Partial<TrendDay>[]): TrendDay[] =>
  daysFrom('2026-02-02', given.length).map((date, index) => ({
    date,
    ...nothing,
    ...given[index],
  }));
/**
 * The id has to be the `x` of the episodes and doses below, or no record would be found for the
 * row.
 */
const row = (kind: TrendRow['kind']): TrendRow => ({ id: 'x', kind, name: '', href: '' });
/**
 * The start doubles as the uuid, so listing the same episode on two days gives one episode, not
 * two.
 */
const episode = (started_at: string, ended_at: string | null) => ({
  episodes: [{ uuid: started_at, symptom_uuid: 'x', started_at, ended_at, grouped_labels: [] }],
});
const doses = (planned: number, taken: number) => ({
  medicines: [{ medicine_uuid: 'x', planned, taken }],
});
/**
 * Local time, like the episodes, so the differences in minutes hold in any zone without a clock
 * change between them. It is the eighth day of `daysWith`.
 */
const now = new Date('2026-02-09T06:00').getTime();

// An unknown range gives 30 days, not the fallback of 14, which is for a missing one. An end that
// doesn't exist, is in the future or is too early becomes today.
test.each([
  ['range=7&end=2026-02-30', 30, '8 Feb – today'],
  ['range=14&end=2027-01-01', 14, '24 Feb – today'],
  ['end=2026-01-02', 14, '20 Dec 2025 – 2 Jan 2026'],
  ['range=year&end=2025-03-01', 365, '2 Mar 2024 – 1 Mar 2025'],
  ['range=year&end=2024-02-29', 366, '1 Mar 2023 – 29 Feb 2024'],
  ['range=year&end=0001-01-01', 365, '10 Mar 2025 – today'],
])('the period of ?%s', (search, days, text) => {
  const period = readTrendPeriod(new URLSearchParams(search), '2026-03-09', '14');
  expect([period.range.days, periodText(period, '2026-03-09')]).toEqual([days, text]);
});

test('the report gives its dates in full', () => {
  expect(reportPrompt('2026-02-03', '2026-03-04')).toBe(
    'Write a report on my health from 3 February 2026 to 4 March 2026.',
  );
});

/**
 * Begins on the evening before the first day, so its start is negative: -50 minutes, shown as
 * 23:10.
 */
const night = { started_at: '2026-02-01T23:10', ended_at: '2026-02-02T06:45', asleep_minutes: 430 };

// Days without a record don't lower a mean: 0 and 10 with a gap give 5. A day with no planned
// doses isn't among the "2 days" either.
test.each<[TrendRow['kind'], Partial<TrendDay>[], boolean, object]>([
  ['sleep', [{ sleep: night }, {}], false, { number: 430, detail: '23:10 to 06:45' }],
  ['steps', [{ steps: 0 }, {}, { steps: 10 }], false, { number: 5, unit: 'a day' }],
  ['water', [{ water_ml: 1500 }], true, { number: 1.5, unit: 'L' }],
  ['medicine', [doses(2, 2), doses(2, 1), doses(0, 0)], false, { number: 1, unit: 'of 2 days' }],
  ['medicine', [doses(2, 1)], true, { detail: 'Missed' }],
  [
    'needed',
    [{ as_needed: ['A', 'B'] }, { as_needed: ['A'] }],
    true,
    { number: 2, detail: 'A, B' },
  ],
  [
    'symptom',
    [episode('2026-02-01T23:00', '2026-02-02T01:00')],
    false,
    { number: 0, unit: 'episodes' },
  ],
  ['symptom', [episode('2026-02-01T23:00', '2026-02-02T01:00')], true, { number: 120 }],
])('the figure of %s, case %#', (kind, days, single, figure) => {
  // Compares only the fields that a case names.
  expect(trendFigure(row(kind), daysWith(...days), now, single)).toMatchObject(figure);
});

test('a change counts from half of the last digit shown', () => {
  const water = (ml: number) =>
    trendChange(row('water'), daysWith({ water_ml: ml }), daysWith({ water_ml: 1500 }), now);
  // The differences are 0.02, which is too small, then -0.05, which is just enough, and 0.1.
  expect([1520, 1450, 1600].map(water)).toEqual([null, -0.05, 0.1]);
  expect(
    trendChange(row('symptom'), daysWith(episode('2026-02-02T08:00', null)), daysWith({}), now),
  ).toBeNull();
});

test('a day counts its episodes in full, a week the parts within it', () => {
  // Open from Sunday 22:00 until `now` on Monday at 06:00, which is 480 minutes.
  const open = episode('2026-02-08T22:00', null);
  const days = daysWith({}, {}, {}, {}, {}, {}, open, open);
  const minutes = (weekly: boolean) =>
    trendBuckets(days, weekly).map((bucket) => symptomBucketMinutes(bucket, 'x', weekly, now));
  // All 480 minutes belong to Sunday, where it started; Monday lists it too but gets 0.
  expect(minutes(false).slice(-2)).toEqual([480, 0]);
  // Midnight splits it into 120 minutes for the first week and 360 for the second, which has just
  // one day.
  expect(minutes(true)).toEqual([120, 360]);
});

test('rolling means cover seven days, and the smaller of two modes wins', () => {
  const history = trendBuckets(
    daysWith({ steps: 99 }, { steps: 2 }, {}, {}, {}, {}, {}, { steps: 4 }),
    false,
  );
  // Day 6 has no steps itself, so it has no mean. The window of day 7 starts at day 1, which
  // leaves out the 99: (2 + 4) / 2 = 3.
  expect([6, 7].map((index) => rollingMean(history, index, 'steps', false))).toEqual([null, 3]);
  expect(levelMode([60, 40, 60, 40, 70])).toBe(40);
});

test('anything archived or switched off only has a row if it has records', () => {
  // The open episode keeps `x` although it is archived, and 0 steps are still a record. `y`, the
  // level and the medicine have nothing here.
  const days = daysWith({ ...episode('2026-02-02T08:00', null), steps: 0, as_needed: ['A'] });
  const answer: HealthTrends = {
    first_day: null,
    days,
    symptoms: ['x', 'y'].map((uuid, order) => ({ uuid, name: uuid, order, archived: true })),
    levels: [{ uuid: 'level', name: '', archived: true, colour: null }],
    medicines: [{ uuid: 'medicine', name: '' }],
    settings: { trackers: { water: true, coffee: false, sleep: false }, water_goal_ml: 1 },
  };
  // Water has no records but its tracker is on, which is enough. The order is checked as well.
  expect(trendRows(answer, days).map(({ id }) => id)).toEqual(['x', 'steps', 'water', 'needed']);
});
