/**
 * Times of day (`07:05`), and local dates with a time (`2026-03-09T07:05`) as in a datetime-local
 * input.
 */
import {
  formatClockTime,
  keptFormat,
  labelText,
  type Moment,
  toIsoDate,
  toLocalDateTimeValue,
} from './dates.ts';

const minutesOfDay = 1440;

export function isClockTime(text: string): boolean {
  return /^([01]\d|2[0-3]):[0-5]\d$/.test(text);
}

/** For a time that is being typed: a phone's numeric keypad has no colon. */
export const withColon = (typed: string): string => typed.replace(/^(\d\d)(\d\d)$/, '$1:$2');

/** The time that was meant, once it is typed: "08:00" for "8", "08:15" for "815" or "8.15". */
export function typedClockTime(typed: string): string {
  const [, hour = '', minute = '00'] = /^(\d\d?)(?:[:.]?(\d\d))?$/.exec(typed.trim()) ?? [];
  const time = `${hour.padStart(2, '0')}:${minute}`;
  return hour && isClockTime(time) ? time : typed;
}

/** The same for a field that saves itself: there "8" may be half a time, as "123" is of 12:30, and changes nothing. */
export const typedWithMinutes = (typed: string): string =>
  /^(\d\d?|([01]\d|2[0-3])[0-5])$/.test(typed.trim()) ? typed : typedClockTime(typed);

/** Minutes since midnight, ignoring seconds. */
export function clockToMinutes(time: string): number {
  return Number(time.slice(0, 2)) * 60 + Number(time.slice(3, 5));
}

/** Accepts any number of minutes relative to midnight: -30 is 23:30. */
export function minutesToClock(minutes: number): string {
  const wrapped = ((Math.round(minutes) % minutesOfDay) + minutesOfDay) % minutesOfDay;
  return `${twoDigits(Math.floor(wrapped / 60))}:${twoDigits(wrapped % 60)}`;
}

/** The time of day at a moment, in minutes since midnight. */
export function minuteOfDay(moment: Moment, zone?: string): number {
  return clockToMinutes(formatClockTime(moment, zone));
}

/** Seconds as on a stopwatch: "0:07", "75:03". */
export function formatMinSec(seconds: number): string {
  const whole = Math.max(0, Math.floor(seconds));
  return `${Math.floor(whole / 60)}:${twoDigits(whole % 60)}`;
}

const twoDigits = (value: number) => String(value).padStart(2, '0');

export function toZonedWallClock(moment: Moment, zone: string): string {
  return `${toIsoDate(moment, zone)}T${formatClockTime(moment, zone)}`;
}

const dayAndAHalf = 36 * 3_600_000;

/**
 * The instant of a local time in a zone; the earlier one if the time occurs twice. Throws an error with
 * a message for the user if there is none, and a `RangeError` for an unknown zone.
 */
export function zonedWallClockToInstant(wallClock: string, zone: string): string {
  const reading = readAsUtc(wallClock);
  // `Date` accepts almost any text.
  if (!/^\d{4}-\d\d-\d\dT\d\d:\d\d$/.test(wallClock) || Number.isNaN(reading)) {
    throw new Error('Enter a valid date and time.');
  }
  const instant = [reading - dayAndAHalf, reading, reading + dayAndAHalf]
    .map((moment) => reading - (readAsUtc(toZonedWallClock(moment, zone)) - moment))
    .sort((one, other) => one - other)
    .find((candidate) => toZonedWallClock(candidate, zone) === wallClock);
  if (instant === undefined) {
    throw new Error('This local time does not exist in this timezone. Choose another time.');
  }
  return new Date(instant).toISOString();
}

const readAsUtc = (wallClock: string) => Date.parse(`${wallClock}:00Z`);

interface WallClockContext {
  /** The instant that the input showed initially: it stays exact if the input was not changed. */
  stored?: string | null | undefined;
  /** The earliest possible instant: for an end, its start. */
  after?: string | undefined;
}

/**
 * The instant of a local time on this device; undefined if the input is empty or incomplete. If the
 * time occurs twice, it is the earlier one, unless the context requires the later.
 */
export function localDateTimeToInstant(
  wallClock: string,
  { stored, after }: WallClockContext = {},
): string | undefined {
  const moment = new Date(wallClock).getTime();
  if (!wallClock.includes('T') || Number.isNaN(moment)) return undefined;
  if (stored && wallClock === toLocalDateTimeValue(stored)) return stored;
  const again = shownAgainAt(moment);
  const isLater =
    (after && moment <= Date.parse(after)) || (stored && offsetAt(stored) === offsetAt(again));
  return new Date(isLater ? again : moment).toISOString();
}

const offsetAt = (moment: Moment) => new Date(moment).getTimezoneOffset();

/** The second moment with this local time, when clocks go back in autumn; otherwise the moment itself. */
function shownAgainAt(moment: number): number {
  const putBack = offsetAt(moment + 3 * 3_600_000) - offsetAt(moment);
  const again = moment + putBack * 60_000;
  return toLocalDateTimeValue(again) === toLocalDateTimeValue(moment) ? again : moment;
}

/** "Mon 9 Mar, 14:05" */
export function formatWeekdayDateTime(moment: Moment, zone?: string): string {
  const parts = {
    weekday: 'short',
    day: 'numeric',
    month: 'short',
    hour: '2-digit',
    minute: '2-digit',
    hourCycle: 'h23',
  } as const;
  return zonedDateText(moment, parts, zone, 'en-GB');
}

/** The given parts, in a zone; in the device's own if the zone is unknown here. */
export function zonedDateText(
  moment: Moment,
  parts: Intl.DateTimeFormatOptions,
  zone?: string,
  locale?: string,
): string {
  if (!zone || !isTimeZone(zone)) return labelText(locale, moment, parts);
  return keptFormat(locale, { ...parts, timeZone: zone }).format(new Date(moment));
}

export function isTimeZone(name: string): boolean {
  try {
    keptFormat(undefined, { timeZone: name });
    return true;
  } catch {
    return false;
  }
}
