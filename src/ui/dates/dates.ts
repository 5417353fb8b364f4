/**
 * Days, times and their labels. A day is a string (`2026-03-09`) in the device's zone unless another is
 * given. Calculations use local noon, which no clock change skips or repeats.
 */

/** A string with only a date means midnight UTC; with a time but no offset, local time. */
export type Moment = Date | number | string;

/** The device's IANA zone, sent as `tz` with requests whose response depends on the day. */
export function deviceTimeZone(): string | undefined {
  return Intl.DateTimeFormat().resolvedOptions().timeZone || undefined;
}

/** The day of a moment; today by default. */
export function toIsoDate(moment: Moment = Date.now(), zone?: string): string {
  const { year, month, day } = zonedDateParts(moment, zone);
  return `${year}-${month}-${day}`;
}

/** The clock time of a moment, 00:00 to 23:59. */
export function formatClockTime(moment: Moment, zone?: string): string {
  const { hour, minute } = zonedDateParts(moment, zone);
  return `${hour}:${minute}`;
}

/** Day and time of a moment, in the format of a datetime-local input. */
export function toLocalDateTimeValue(moment: Moment): string {
  return `${toIsoDate(moment)}T${formatClockTime(moment)}`;
}

export function localNoon(day: string): Date {
  return new Date(`${day}T12:00:00`);
}

export function addDays(day: string, count: number): string {
  const noon = localNoon(day);
  noon.setDate(noon.getDate() + count);
  return toIsoDate(noon);
}

/** The local moment of a day and a time; a time skipped by the clocks is an hour later. */
export function dayTimeToDate(day: string, time: string): Date {
  const [hours = Number.NaN, minutes = Number.NaN] = time.split(':').map(Number);
  const moment = localNoon(day);
  moment.setHours(hours, minutes, 0, 0);
  return moment;
}

/** Whether a string from outside, such as a URL, is a real calendar day. */
export function isCalendarDay(text: string): boolean {
  if (!/^\d{4}-\d{2}-\d{2}$/.test(text)) return false;
  const noon = localNoon(text);
  return !Number.isNaN(noon.getTime()) && toIsoDate(noon) === text;
}

/** The day that a stored instant represents: a selected day is sent as noon UTC, whatever the zone. */
export function dayOfInstant(instant: string): string {
  const noonUtc = /^(\d{4}-\d{2}-\d{2})T12:00:00(?:\.0+)?(?:Z|\+00:00)$/.exec(instant);
  return noonUtc?.[1] ?? toIsoDate(instant);
}

/** Whole minutes from one moment to another, never below 0. */
export function minutesBetween(from: Moment, to: Moment): number {
  const milliseconds = new Date(to).getTime() - new Date(from).getTime();
  return Math.max(0, Math.floor(milliseconds / 60_000));
}

export interface DurationPart {
  value: number;
  unit: 'h' | 'm';
}

export function splitMinutes(minutes: number): DurationPart[] {
  const whole = Math.max(0, Math.round(minutes));
  const hours = Math.floor(whole / 60);
  const rest = whole % 60;
  const parts: DurationPart[] = [];
  if (hours > 0) parts.push({ value: hours, unit: 'h' });
  if (rest > 0 || hours === 0) parts.push({ value: rest, unit: 'm' });
  return parts;
}

/** "1h 5m" */
export function formatMinutes(minutes: number): string {
  return splitMinutes(minutes)
    .map(({ value, unit }) => `${value}${unit}`)
    .join(' ');
}

export const weekdayNamesFromSunday = [
  'Sunday',
  'Monday',
  'Tuesday',
  'Wednesday',
  'Thursday',
  'Friday',
  'Saturday',
] as const;

export const monthNames = [
  'January',
  'February',
  'March',
  'April',
  'May',
  'June',
  'July',
  'August',
  'September',
  'October',
  'November',
  'December',
] as const;

/** "Mon 3 Feb" */
export function formatDayLabel(day: string): string {
  const noon = localNoon(day);
  const weekday = weekdayNamesFromSunday[noon.getDay()]?.slice(0, 3);
  return `${weekday} ${noon.getDate()} ${monthNames[noon.getMonth()]?.slice(0, 3)}`;
}

/** "February 2025" */
export function formatMonthLabel(day: string): string {
  const noon = localNoon(day);
  return `${monthNames[noon.getMonth()]} ${noon.getFullYear()}`;
}

/** "Today", "Yesterday", or the date in the device's locale. */
export function dayLabel(moment: Moment, today = toIsoDate()): string {
  const day = toIsoDate(moment);
  if (day === today) return 'Today';
  if (day === addDays(today, -1)) return 'Yesterday';
  const withYear = day.slice(0, 4) !== today.slice(0, 4);
  return deviceDateText(new Date(moment), {
    weekday: 'short',
    ...dayAndMonth,
    ...(withYear && year),
  });
}

/**
 * The given parts in the device's locale: `{ day: 'numeric', month: 'short' }`. A day is formatted at
 * local noon, anything else as a moment.
 */
export function deviceDateText(dayOrMoment: Moment, parts: Intl.DateTimeFormatOptions): string {
  return labelText(undefined, dayOrMoment, parts);
}

/** "5 minutes ago", "Yesterday", "3 Feb" */
export function relativeTimeLabel(moment: Moment, now: Moment = Date.now()): string {
  const day = toIsoDate(moment);
  const today = toIsoDate(now);
  if (day === today) {
    const minutes = minutesBetween(moment, now);
    if (minutes < 1) return 'Just now';
    return minutes < 60 ? ago(minutes, 'minute') : ago(Math.floor(minutes / 60), 'hour');
  }
  if (day === addDays(today, -1)) return 'Yesterday';
  return formatShortDateEnGb(moment, day.slice(0, 4) !== today.slice(0, 4));
}

/** "3 Feb" or "3 Feb 2025"; a day is formatted at local noon, anything else as a moment. */
export function formatShortDateEnGb(dayOrMoment: Moment, withYear = false): string {
  return labelText('en-GB', dayOrMoment, { ...dayAndMonth, ...(withYear && year) });
}

const ago = (count: number, unit: string) => `${count} ${unit}${count === 1 ? '' : 's'} ago`;

type DatePart = 'year' | 'month' | 'day' | 'hour' | 'minute' | 'second';

/** Year, month, day, hour, minute and second of a moment, in the given zone or the device's. */
export function zonedDateParts(moment: Moment, zone?: string): Record<DatePart, string> {
  const date = new Date(moment);
  if (zone) {
    const parts = zoneFormat(zone).formatToParts(date);
    return Object.fromEntries(parts.map(({ type, value }) => [type, value])) as Record<
      DatePart,
      string
    >;
  }
  if (Number.isNaN(date.getTime())) throw new RangeError('Invalid time value');
  // Formatting in the device's zone takes longer than reading a date's local fields.
  return {
    year: String(date.getFullYear()).padStart(4, '0'),
    month: twoDigits(date.getMonth() + 1),
    day: twoDigits(date.getDate()),
    hour: twoDigits(date.getHours()),
    minute: twoDigits(date.getMinutes()),
    second: twoDigits(date.getSeconds()),
  };
}

const twoDigits = (value: number) => String(value).padStart(2, '0');

const dayAndMonth = { day: 'numeric', month: 'short' } as const;
const year = { year: 'numeric' } as const;

export function labelText(
  locale: string | undefined,
  dayOrMoment: Moment,
  parts: Intl.DateTimeFormatOptions,
): string {
  const isDay = typeof dayOrMoment === 'string' && dayOrMoment.length === 10;
  const date = isDay ? localNoon(dayOrMoment) : new Date(dayOrMoment);
  // The same date and time in UTC, so that a cached formatter stays right if the device changes its
  // zone.
  const shown = Date.UTC(
    date.getFullYear(),
    date.getMonth(),
    date.getDate(),
    date.getHours(),
    date.getMinutes(),
  );
  return keptFormat(locale, { ...parts, timeZone: 'UTC' }).format(shown);
}

function zoneFormat(timeZone: string): Intl.DateTimeFormat {
  return keptFormat('en-GB', {
    timeZone,
    year: 'numeric',
    month: '2-digit',
    day: '2-digit',
    hour: '2-digit',
    minute: '2-digit',
    second: '2-digit',
    hourCycle: 'h23',
  });
}

const formats = new Map<string, Intl.DateTimeFormat>();

/** Creating a formatter takes longer than rendering the row that needs it. */
export function keptFormat(locale: string | undefined, options: Intl.DateTimeFormatOptions) {
  const key = JSON.stringify([locale, options]);
  const known = formats.get(key);
  if (known) return known;
  const format = new Intl.DateTimeFormat(locale, options);
  formats.set(key, format);
  return format;
}
