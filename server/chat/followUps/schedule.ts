/*
 * Turns a schedule into a sentence and its next few runs, without storing anything. Candidate
 * instants are produced one by one, and planOf drops those that are too early and stops at the end
 * date or when it has enough. Intervals are counted in fixed lengths of time. Daily to yearly
 * schedules go through a recurrence rule that yields days, to which the local time of the start is
 * then added.
 */
import { RRuleTemporal } from 'rrule-temporal';
import type { FollowUpPreview, FollowUpSchedule } from '#/apps/chat/followUps/records.ts';
import { weekdayNames } from '#/ui/dates/calendar.ts';
import { toZonedWallClock } from '#/ui/dates/clock.ts';
import { addDays, monthNames } from '#/ui/dates/dates.ts';
import { dayIn, instantAt, weekdayFromMonday } from '../../days.ts';

const shownRuns = 5;
/**
 * A day is a fixed 24 hours here, so the local time of an interval in days shifts when the clocks
 * change.
 */
const unitLengths = { minutes: 60_000, hours: 3_600_000, days: 86_400_000 };

/** The description of a schedule and its first runs after an instant, for both the preview and saving. */
export function planOf(schedule: FollowUpSchedule, after: string): FollowUpPreview {
  const { starts_at, ends_at } = schedule;
  const next_runs: string[] = [];
  // The generator may have no end of its own; leaving the loop is what stops it.
  for (const run of runsOf(schedule, after)) {
    // A run at exactly the end still counts.
    if (ends_at && run > ends_at) break;
    // push returns the new length, so the loop ends with the fifth run.
    if (run > after && next_runs.push(run) === shownRuns) break;
  }
  const [day = '', time = ''] = toZonedWallClock(starts_at, schedule.timezone).split('T');
  return { summary: patternText(schedule, day, time) + endText(schedule), next_runs };
}

/** In order, from a little before `after`. The count of a schedule includes all runs since its start. */
function* runsOf(schedule: FollowUpSchedule, after: string): Generator<string> {
  const { frequency, starts_at, timezone } = schedule;
  if (frequency === 'once') yield starts_at;
  else if (frequency === 'interval') {
    const step = schedule.every * unitLengths[schedule.interval_unit];
    const start = Date.parse(starts_at);
    // Jumps over the steps already passed instead of counting them out. If 2.5 steps have gone by,
    // this is 2, a run that planOf still drops, and 3 is the first one kept. Before the start it
    // is 0.
    const passed = Math.max(0, Math.floor((Date.parse(after) - start) / step));
    // The count is the position since the start, so with max_runs at 3 the last one is 2, however
    // late the plan begins.
    for (let count = passed; count < (schedule.max_runs ?? Infinity); count += 1) {
      yield new Date(start + count * step).toISOString();
    }
  } else {
    // The rule only computes days, so that no run is lost in an hour that the clocks skip.
    const [firstDay = '', time = ''] = toZonedWallClock(starts_at, timezone).split('T');
    const rule = new RRuleTemporal({ rruleString: ruleText(schedule, firstDay) });
    // nextDay looks strictly after the day it gets, so it begins with yesterday; otherwise a run
    // later today would be missed.
    let day = nextDay(rule, addDays(dayIn(after, timezone), -1));
    for (; day; day = nextDay(rule, day)) yield instantAt(day, time, timezone);
  }
}

function nextDay(rule: RRuleTemporal, after: string): string | undefined {
  try {
    // A plain date is read as midnight UTC, which matches the start of the rule, so the day passed
    // in is not returned again.
    const day = rule.next(new Date(after))?.toPlainDate();
    // Later years are written with a sign and six digits, which would break the slicing and
    // comparing of dates as text.
    return day && day.year < 10_000 ? day.toString() : undefined;
  } catch {
    // The library gives up on a rule that never applies, such as every 30 February.
    return undefined;
  }
}

const dayCodes = ['MO', 'TU', 'WE', 'TH', 'FR', 'SA', 'SU'];

/**
 * The rule starts at midnight UTC on the first local day. From 31 January 2026, monthly and three
 * times, it reads FREQ=MONTHLY;INTERVAL=1;WKST=MO;COUNT=3;BYMONTHDAY=31. Weeks start on Monday, so
 * with every second week, Sunday 1 February still belongs to the week of 26 January.
 */
function ruleText(schedule: FollowUpSchedule, firstDay: string): string {
  const { frequency, every, max_runs, monthly_mode } = schedule;
  const { monthDay, weekday } = monthlyDays(schedule, firstDay);
  // All three are built and one is picked below. An ordinal of -1 with weekday 0 gives BYDAY=-1MO,
  // the last Monday.
  const monthly = {
    date: `BYMONTHDAY=${monthDay}`,
    last_day: 'BYMONTHDAY=-1',
    nth_weekday: `BYDAY=${schedule.ordinal}${dayCodes[weekday]}`,
  };
  // Parts that don't apply are null or false and are filtered out. The weekday codes are joined by
  // commas as the array becomes text: [0, 6] gives MO,SU.
  const parts = [
    `FREQ=${frequency.toUpperCase()};INTERVAL=${every};WKST=MO`,
    max_runs && `COUNT=${max_runs}`,
    frequency === 'weekly' && `BYDAY=${schedule.weekdays.map((day) => dayCodes[day])}`,
    frequency === 'monthly' && monthly[monthly_mode],
    frequency === 'yearly' &&
      `BYMONTH=${Number(firstDay.slice(5, 7))};BYMONTHDAY=${Number(firstDay.slice(8))}`,
  ];
  return `DTSTART:${firstDay.replaceAll('-', '')}T000000Z\nRRULE:${parts.filter(Boolean).join(';')}`;
}

/**
 * Fields left at null follow the first day: Saturday 31 January gives 31 and 5. A weekday of 0 is
 * a real choice, Monday, and is kept.
 */
const monthlyDays = ({ month_day, weekday }: FollowUpSchedule, firstDay: string) => ({
  monthDay: month_day ?? Number(firstDay.slice(8)),
  weekday: weekday ?? weekdayFromMonday(firstDay),
});

function patternText(schedule: FollowUpSchedule, day: string, time: string): string {
  const each = (unit: string) =>
    schedule.every === 1 ? `Every ${unit}` : `Every ${schedule.every} ${unit}s`;
  switch (schedule.frequency) {
    case 'once':
      return `Once on ${dateText(day)} at ${time}`;
    case 'interval':
      // Cuts the plural ending, which is put back for more than one: 'hours' gives 'Every hour' or
      // 'Every 24 hours'.
      return each(schedule.interval_unit.slice(0, -1));
    case 'daily':
      return `${each('day')} at ${time}`;
    case 'weekly': {
      const days = inWords.format(schedule.weekdays.map((weekday) => weekdayNames[weekday] ?? ''));
      // One week reads 'Every Monday and Sunday', two read 'Every 2 weeks on Monday and Sunday'.
      return `${schedule.every === 1 ? 'Every' : `${each('week')} on`} ${days} at ${time}`;
    }
    case 'monthly':
      return `${each('month')} on ${dayOfMonthText(schedule, day)} at ${time}`;
    case 'yearly':
      // Removes the space and the year, so 29 February 2024 becomes 29 February.
      return `${each('year')} on ${dateText(day).slice(0, -5)} at ${time}`;
  }
}

function dayOfMonthText(schedule: FollowUpSchedule, firstDay: string): string {
  const { monthDay, weekday } = monthlyDays(schedule, firstDay);
  if (schedule.monthly_mode === 'date') return `day ${monthDay}`;
  if (schedule.monthly_mode === 'last_day') return 'the last day';
  // An ordinal of -1 looks up index -2, finds nothing and becomes 'last'.
  const place = ['first', 'second', 'third', 'fourth', 'fifth'][schedule.ordinal - 1] ?? 'last';
  return `the ${place} ${weekdayNames[weekday]}`;
}

function endText({ frequency, ends_at, max_runs, timezone }: FollowUpSchedule): string {
  if (frequency === 'once') return '';
  // The end is an instant, so its day depends on the schedule's time zone.
  const until = ends_at ? `, until ${dateText(dayIn(ends_at, timezone))}` : '';
  return until + (max_runs ? `, ${max_runs === 1 ? 'once' : `${max_runs} times`}` : '');
}

const inWords = new Intl.ListFormat('en-GB');

/**
 * Number drops the leading zero, so 2026-02-01 becomes 1 February 2026.
 */
const dateText = (day: string) =>
  `${Number(day.slice(8))} ${monthNames[Number(day.slice(5, 7)) - 1]} ${day.slice(0, 4)}`;

/** A schedule with default values for all fields that its frequency doesn't use. */
export const scheduleOf = (
  given: Pick<FollowUpSchedule, 'frequency' | 'starts_at' | 'timezone'> & Partial<FollowUpSchedule>,
): FollowUpSchedule => ({
  every: 1,
  interval_unit: 'hours',
  weekdays: [weekdayFromMonday(dayIn(given.starts_at, given.timezone))],
  monthly_mode: 'date',
  month_day: null,
  ordinal: 1,
  weekday: null,
  ends_at: null,
  max_runs: null,
  ...given,
});
