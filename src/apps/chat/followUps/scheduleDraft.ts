import { isTimeZone, toZonedWallClock, zonedWallClockToInstant } from '#/ui/dates/clock.ts';
import type { FollowUpSchedule } from './records.ts';

/** A schedule in its editor: numbers as typed, times as local time in its time zone. */
export interface ScheduleDraft
  extends Omit<FollowUpSchedule, 'every' | 'month_day' | 'starts_at' | 'ends_at' | 'max_runs'> {
  every: string;
  /**
   * Empty for the day of the start.
   */
  monthDay: string;
  start: string;
  ends: 'never' | 'date' | 'count';
  end: string;
  count: string;
  /** A single run starts after a delay, not at `start`. */
  isDelayed: boolean;
  delay: string;
  delayUnit: FollowUpSchedule['interval_unit'];
}

export function draftOfSchedule(schedule: FollowUpSchedule): ScheduleDraft {
  const { every, month_day, starts_at, ends_at, max_runs, ...rest } = schedule;
  // An unknown zone would leave the times without a local form, so they are shown in UTC. The
  // draft still holds the stored zone, not UTC.
  const zone = isTimeZone(schedule.timezone) ? schedule.timezone : 'UTC';
  return {
    ...rest,
    every: String(every),
    monthDay: String(month_day ?? ''),
    start: toZonedWallClock(starts_at, zone),
    ends: ends_at ? 'date' : max_runs ? 'count' : 'never',
    end: ends_at ? toZonedWallClock(ends_at, zone) : '',
    count: String(max_runs ?? ''),
    isDelayed: false,
    delay: '1',
    delayUnit: 'hours',
  };
}

export type Candidate =
  { schedule: FollowUpSchedule; problem?: undefined } | { schedule?: undefined; problem: string };

/** The schedule that a draft describes, or what is wrong with it. A delay counts from `now`. */
export function scheduleOfDraft(draft: ScheduleDraft, now: number): Candidate {
  try {
    // Comes first, so an unreadable time is reported before a failed check of any other field.
    const schedule = readDraft(draft, now);
    const problem = problemOf(draft, schedule);
    return problem ? { problem } : { schedule };
  } catch (error) {
    // The error for an empty time zone has no message, which leads to the general text below.
    const text = error instanceof Error && error.message;
    return { problem: text || 'Enter a valid timezone and date.' };
  }
}

const minutesOfUnit = { minutes: 1, hours: 60, days: 1440 };

function readDraft(draft: ScheduleDraft, now: number): FollowUpSchedule {
  const { every, monthDay, start, ends, end, count, isDelayed, delay, delayUnit, ...rest } = draft;
  const timezone = draft.timezone.trim();
  // An empty time zone would mean that of the device.
  if (!timezone) throw new Error();
  const repeats = draft.frequency !== 'once';
  // A delay of 2 hours is 120 minutes. An invalid one counts as 0 here and is refused in
  // `problemOf`.
  const delayMinutes = (wholeNumber(delay) ?? 0) * minutesOfUnit[delayUnit];
  return {
    ...rest,
    timezone,
    every: wholeNumber(every, 365) ?? 1,
    month_day: wholeNumber(monthDay, 31),
    starts_at: isDelayed
      ? new Date(now + delayMinutes * 60_000).toISOString()
      : zonedWallClockToInstant(start, timezone),
    ends_at: repeats && ends === 'date' ? zonedWallClockToInstant(end, timezone) : null,
    max_runs: repeats && ends === 'count' ? wholeNumber(count) : null,
  };
}

/** The last failing check. Only fields that the editor shows are checked. */
function problemOf(draft: ScheduleDraft, schedule: FollowUpSchedule): string | undefined {
  const { frequency, starts_at, ends_at } = schedule;
  // Both are UTC texts of the same format, so their order as text is their order in time. An equal
  // end is refused too.
  if (ends_at && ends_at <= starts_at) return 'The end must be after the start.';
  if (draft.isDelayed && !wholeNumber(draft.delay)) return 'Enter a positive delay.';
  // The fields below belong to repeats. A single run with `every` at "0" passes, and is saved with
  // 1.
  if (frequency === 'once') return undefined;
  if (draft.ends === 'count' && !schedule.max_runs) return 'Enter a positive run count.';
  if (frequency === 'weekly' && !draft.weekdays.length) return 'Choose at least one weekday.';
  if (!wholeNumber(draft.every, 365)) return 'Every must be between 1 and 365.';
  const showsDay = frequency === 'monthly' && draft.monthly_mode === 'date';
  // An empty day is valid and stays null. For "32" the schedule also has null, so only the typed
  // text tells them apart.
  if (showsDay && draft.monthDay.trim() && !schedule.month_day) {
    return 'Day of month must be between 1 and 31.';
  }
  return undefined;
}

/** From 1 to `most`, or null. */
function wholeNumber(text: string, most = 999_999): number | null {
  // Only digits pass: "1.5", "-3" and an empty text become 0, which is below the range and gives
  // null.
  const number = /^\d+$/.test(text.trim()) ? Number(text) : 0;
  return number >= 1 && number <= most ? number : null;
}
