import * as z from 'zod/mini';
import { addDays, type Moment, toIsoDate, zonedDateParts } from '#/ui/dates/dates.ts';
import { Refusal, type Request, type Services } from './family.ts';
import { readQuery } from './requests.ts';
import * as field from './schemas.ts';

/** Days in the user's time zone: that of their device, which may differ from this machine's. */

/** The time zone in a request's `tz`. */
export function zoneOf(c: Request, services: Services): string {
  return readQuery(c, zoneQuery).tz ?? services.zone;
}

const zoneQuery = z.object({ tz: z.optional(field.zone) });

/** The day of a moment. Takes microseconds: for years of records, compare with `boundsOfDay` instead. */
export const dayIn = (moment: Moment, zone: string): string => toIsoDate(moment, zone);

/** When clocks show this time: the first of two instants, or an hour later if the time is skipped. */
export function instantAt(day: string, time: string, zone: string): string {
  const shown = Date.parse(`${day}T${time}Z`);
  const early = shown - offsetAt(shown - dayLength, zone);
  const late = shown - offsetAt(shown + dayLength, zone);
  const fits = (moment: number) => moment + offsetAt(moment, zone) === shown;
  return new Date(early === late || fits(early) || !fits(late) ? early : late).toISOString();
}

/** A day lasts from `start` until just before `end`, which can be 23 or 25 hours. */
export function boundsOfDay(day: string, zone: string): { start: string; end: string } {
  return { start: instantAt(day, '00:00', zone), end: instantAt(addDays(day, 1), '00:00', zone) };
}

/** Negative if `to` is earlier than `from`. */
export const daysBetween = (from: string, to: string): number =>
  (Date.parse(to) - Date.parse(from)) / dayLength;

/** Every day from `from` to `to`, including both. */
export function daysFromTo(from: string, to: string): string[] {
  const length = daysBetween(from, to) + 1;
  if (length > mostDays) throw new Refusal(422, 'Ask for at most ten years at once.');
  return Array.from({ length }, (_, index) => addDays(from, index));
}

/** 0 is Monday, 6 is Sunday. */
export const weekdayFromMonday = (day: string): number => (new Date(day).getUTCDay() + 6) % 7;

const dayLength = 86_400_000;
const mostDays = 3660;

/** The zone's offset from UTC, in milliseconds. */
function offsetAt(moment: number, zone: string): number {
  const { year, month, day, hour, minute, second } = zonedDateParts(moment, zone);
  return Date.parse(`${year}-${month}-${day}T${hour}:${minute}:${second}Z`) - moment;
}
