/** Times of day (`07:05`), and wall clocks (`2026-03-09T07:05`) as a date-and-time box holds them. */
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

/** Minutes since midnight; seconds after the time are left aside. */
export function clockToMinutes(time: string): number {
  return Number(time.slice(0, 2)) * 60 + Number(time.slice(3, 5));
}

/** Any number of minutes from a midnight: -30 is 23:30. */
export function minutesToClock(minutes: number): string {
  const wrapped = ((Math.round(minutes) % minutesOfDay) + minutesOfDay) % minutesOfDay;
  return `${twoDigits(Math.floor(wrapped / 60))}:${twoDigits(wrapped % 60)}`;
}

/** What the clock shows at a moment, in minutes since midnight. */
export function minuteOfDay(moment: Moment, zone?: string): number {
  return clockToMinutes(formatClockTime(moment, zone));
}

/** Seconds as a stopwatch shows them: "0:07", "75:03". */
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
 * The instant at which the clocks of a zone show a wall clock; the earlier one where they show it
 * twice. Throws a sentence for the user when there is none, a `RangeError` for an unknown zone.
 */
export function zonedWallClockToInstant(wallClock: string, zone: string): string {
  const reading = readAsUtc(wallClock);
  // The browser reads a date out of almost any text.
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
  /** The instant that the box showed at first: it stays exact when the box was not changed. */
  stored?: string | null | undefined;
  /** What it can't lie before: the start, for an end. */
  after?: string | undefined;
}

/**
 * The instant of a wall clock on this device; none for a box that is empty or holds no time. Where
 * the clocks show it twice, it is the earlier one, unless the context speaks for the later.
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

/** When the clocks, put back in autumn, show the same as at this moment; else the moment itself. */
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

/** The parts asked for as the clocks of a zone show them; the device's, without a zone known here. */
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
