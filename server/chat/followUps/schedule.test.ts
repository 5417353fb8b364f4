/*
 * Checks the summary and the next runs that planOf gives for schedules completed by scheduleOf.
 * Most cases start on a 31st at 02:30 in Berlin, a day that many months lack and a time that the
 * clocks skip on 29 March 2026. Runs are compared in local time, which makes shifts by an hour
 * visible.
 */
import { expect, test } from 'vitest';
import type { FollowUpSchedule } from '#/apps/chat/followUps/records.ts';
import { toZonedWallClock } from '#/ui/dates/clock.ts';
import { planOf, scheduleOf } from './schedule.ts';

const timezone = 'Europe/Berlin';
/** Saturday 31 January 2026, 02:30 there. */
const starts_at = '2026-01-31T01:30:00.000Z';

/**
 * The instant is a month and day of 2026 at midnight UTC, and the runs are local times separated
 * by spaces, with an empty text for none. On 29 March the daily case moves to 03:30 and is back at
 * 02:30 the next day, while the one of 24 hours stays at 03:30.
 */
type Case = [summary: string, schedule: Partial<FollowUpSchedule>, after: string, runs: string];

// biome-ignore format: a table.
test.each<Case>([
  ['Once on 31 January 2026 at 02:30', { frequency: 'once' }, '01-01', '01-31T02:30'],
  ['Once on 31 January 2026 at 02:30', { frequency: 'once' }, '02-01', ''],
  ['Every day at 02:30, until 30 March 2026', { ends_at: '2026-03-30T10:00:00.000Z' }, '03-28', '03-28T02:30 03-29T03:30 03-30T02:30'],
  ['Every 24 hours, 59 times', { frequency: 'interval', every: 24, max_runs: 59 }, '03-28', '03-28T02:30 03-29T03:30 03-30T03:30'],
  ['Every 2 weeks on Monday and Sunday at 02:30, 3 times', { frequency: 'weekly', every: 2, weekdays: [0, 6], max_runs: 3 }, '01-01', '02-01T02:30 02-09T02:30 02-15T02:30'],
  ['Every month on day 31 at 02:30, 3 times', { frequency: 'monthly', max_runs: 3 }, '02-01', '03-31T02:30 05-31T02:30'],
  ['Every month on the last day at 02:30, 2 times', { frequency: 'monthly', monthly_mode: 'last_day', max_runs: 2 }, '01-01', '01-31T02:30 02-28T02:30'],
  ['Every month on the fifth Saturday at 02:30, 3 times', { frequency: 'monthly', monthly_mode: 'nth_weekday', ordinal: 5, max_runs: 3 }, '02-01', '05-30T02:30 08-29T02:30'],
  ['Every month on the last Monday at 02:30, once', { frequency: 'monthly', monthly_mode: 'nth_weekday', ordinal: -1, weekday: 0, max_runs: 1 }, '01-01', '02-23T02:30'],
  ['Every 12 months on day 30 at 02:30', { frequency: 'monthly', every: 12, month_day: 30, starts_at: '2026-02-01T01:30:00.000Z' }, '01-01', ''],
])('%s', (summary, given, after, runs) => {
  const schedule = scheduleOf({ frequency: 'daily', starts_at, timezone, ...given });
  const plan = planOf(schedule, `2026-${after}T00:00:00.000Z`);
  expect(plan.summary).toBe(summary);
  // Cutting five characters removes the year and its hyphen: 2026-03-29T03:30 becomes 03-29T03:30.
  expect(plan.next_runs.map((run) => toZonedWallClock(run, timezone).slice(5)).join(' ')).toBe(runs);
});

test('a yearly 29 February only runs in leap years', () => {
  const leapDay = { frequency: 'yearly', starts_at: '2024-02-29T08:00:00.000Z', timezone } as const;
  // The plan starts in January 2026, so the first run of 2024 is already past, and it ends after
  // five runs, in 2044.
  const years = planOf(scheduleOf(leapDay), starts_at).next_runs.map((run) => run.slice(0, 4));
  expect(years).toEqual(['2028', '2032', '2036', '2040', '2044']);
});
