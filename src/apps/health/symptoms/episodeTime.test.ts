/*
 * Checks the rules for episode times in tables of local times, all in 2026, and the rows that
 * `hourRows` makes of episodes. The helpers turn short texts such as "03-02 23:30" into instants
 * and back, so the results depend on the time zone of the test run. Several cases sit right at
 * midnight, at the 12-hour limit or at the change of clocks, where a small change to a rule shows
 * first.
 */
import { expect, test } from 'vitest';
import { toLocalDateTimeValue } from '#/ui/dates/dates.ts';
import type { Episode } from '../records.ts';
import {
  correctedEnd,
  correctedTimes,
  episodeCalendarDay,
  overnightEpisodeDay,
  thirtyDayFigures,
} from './episodeTime.ts';
import { hourRows } from './hourRows.ts';

// In Berlin, where the clocks go forward on 29 March 2026.
const at = (local: string) => new Date(`2026-${local.replace(' ', 'T')}`).toISOString();
/**
 * Without an end the episode is open.
 */
const span = (start: string, end?: string) => ({
  started_at: at(start),
  ended_at: end ? at(end) : null,
});
/**
 * Passes null and undefined through, so a missing end can be compared as it is.
 */
const local = (instant: string | null | undefined) =>
  instant && toLocalDateTimeValue(instant).slice(5).replace('T', ' ');

// The last two columns are the overnight and the calendar day. A start at 12:00 is exactly 12
// hours before midnight, so that midnight counts; one at 12:01 has to wait for the next. The night
// of 28 March crosses the 23-hour day, which still counts as a whole one.
test.each([
  ['03-02 23:30', '03-03 10:00', null, 2],
  ['03-02 23:30', '03-04 10:00', 3, 3],
  ['03-02 11:00', '03-02 23:59', null, 1],
  ['03-02 12:00', '03-03 00:00', 2, 2],
  ['03-02 12:01', '03-03 23:59', null, 2],
  ['03-28 08:00', '03-30 00:10', 3, 3],
  ['03-02 08:00', '03-01 08:00', null, 1],
])('started %s, at %s it is day %s overnight and day %s by the calendar', (start, now, ...days) => {
  expect([overnightEpisodeDay, episodeCalendarDay].map((rule) => rule(at(start), at(now)))).toEqual(
    days,
  );
});

// Now is 9 March, 12:00, in each case. So 22:00 for a long open episode means the day before, as
// it hasn't come yet today. The last case was entered only an hour ago: measured from its start of
// 2 March it would be a week long, and 18:00 would land on 8 March.
test.each([
  ['a later time on the same day', span('03-09 08:00', '03-09 10:00'), '11:15', '03-09 11:15'],
  ['an earlier time on the next', span('03-07 22:00', '03-07 23:00'), '06:00', '03-08 06:00'],
  ['the start itself', span('03-09 08:00:30'), '08:00', '03-09 08:00'],
  ['a long episode on its last day', span('03-02 08:00', '03-05 10:00'), '11:00', '03-05 11:00'],
  ['a long open one today', span('03-02 08:00'), '09:00', '03-09 09:00'],
  ['a long open one yesterday', span('03-02 08:00'), '22:00', '03-08 22:00'],
  ['one entered days later', span('03-02 14:00'), '18:00', '03-02 18:00', '03-09 11:00'],
])('a typed end: %s', (_case, episode, time, end, entered = '') => {
  // Undefined lets `correctedEnd` fall back to the episode's own start.
  const knownStart = entered && at(entered);
  const corrected = correctedEnd(episode, time, at('03-09 12:00'), knownStart || undefined);
  const { ended_at } = correctedTimes(episode, { ended_at: corrected });
  expect(local(ended_at)).toBe(end);
  // Both are ISO texts in UTC, so their order as text is their order in time. This catches an end
  // of 08:00:00 for the start at 08:00:30, which looks right in minutes.
  expect(String(ended_at) >= episode.started_at).toBe(true);
});

// An hour earlier on the same day leaves the end alone. A start of 11:00 passes the end at 10:00,
// which moves to the next day. Four days later takes the end along at the same clock time, even
// onto the day when the clocks change. An open episode gets no end.
test.each([
  [span('03-02 22:00', '03-03 06:00'), '03-02 21:00', '03-03 06:00'],
  [span('03-02 08:00', '03-02 10:00'), '03-02 11:00', '03-03 10:00'],
  [span('03-23 08:00', '03-25 10:00'), '03-27 08:00', '03-29 10:00'],
  [span('03-09 08:00'), '02-27 08:00', undefined],
])('moving the start only moves the end if necessary (%#)', (episode, start, end) => {
  const change = correctedTimes(episode, { started_at: at(start) });
  expect([local(change.started_at), local(change.ended_at)]).toEqual([start, end]);
});

// The period starts on 8 February. An episode that ends at its first midnight is outside, while
// one that runs until 00:15 counts with its full 30 minutes; with one of 90, the median is 60.
test.each([
  [[span('01-20 08:00')], { count: 1, usual: null, longest: null, clear: 0 }],
  [[span('02-07 20:00', '02-08 00:00'), span('03-10 08:00')], { count: 0, clear: 30 }],
  [
    [span('02-07 23:45', '02-08 00:15'), span('03-09 08:00', '03-09 09:30')],
    { count: 2, usual: 60, longest: 90, clear: 28 },
  ],
])('the 30 days up to 9 March include what overlaps them (%#)', (episodes, figures) => {
  expect(thirtyDayFigures(episodes, '2026-03-09')).toMatchObject(figures);
});

// The second episode ends at midnight, which gives no row for 4 March.
test('the chart has a row for each day that an episode overlaps, newest first', () => {
  const episodes = [span('03-02 22:00', '03-03 02:00'), span('03-03 21:00', '03-04 00:00')];
  const rows = hourRows(episodes as Episode[], [], [], at('03-09 12:00'));
  expect(rows.map(({ day, from, to }) => [day, from / 60, to / 60])).toEqual([
    ['2026-03-03', 21, 24],
    ['2026-03-03', 0, 2],
    ['2026-03-02', 22, 24],
  ]);

  // With a period, an episode open since January has one row for each of its 30 days and none
  // outside it.
  const period = { from: '2026-02-07', to: '2026-03-08' };
  const days = hourRows([span('01-20 08:00') as Episode], [], [], at('03-09 12:00'), period);
  expect([days.length, days[0]?.day, days.at(-1)?.day]).toEqual([30, period.to, period.from]);
});
