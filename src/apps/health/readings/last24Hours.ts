import { minuteOfDay } from '#/ui/dates/clock.ts';
import { formatClockTime, toIsoDate } from '#/ui/dates/dates.ts';
import { hourText } from '../figures.ts';

/** Today is shown as the last 24 hours: an `hour` is then a position, and 23 the current hour. */
export interface Rolled<Hour> {
  hours: Hour[];
  /** The current hour of the clock; absent for another day, whose positions are its clock hours. */
  startHour?: number | undefined;
}

export function rollToLast24Hours<Hour extends { hour: number }>(
  date: string,
  zone: string | undefined,
  hours: Hour[],
  yesterdays: Hour[],
  now: number,
): Rolled<Hour> {
  if (date !== toIsoDate(now, zone)) return { hours };
  const startHour = Math.floor(minuteOfDay(now, zone) / 60);
  return {
    startHour,
    hours: [
      ...yesterdays.filter(({ hour }) => hour > startHour),
      ...hours.filter(({ hour }) => hour <= startHour),
    ].map((record) => ({ ...record, hour: (record.hour - startHour + 23) % 24 })),
  };
}

export const rollingHourToClock = (position: number, startHour: number | undefined): number =>
  startHour === undefined ? position : (startHour + position + 1) % 24;

export const hourLabel = (hour: number): string => `${hourText(hour)}:00`;

/** The labels below a chart of 24 hours, one every six hours. */
export const hourMarks = (startHour: number | undefined) =>
  [0, 6, 12, 18, 24].map((position) => ({
    position,
    text: hourText(startHour === undefined ? position : (startHour + position) % 24),
  }));

/** "23:10–06:45" */
export function stretchText(
  { started_at, ended_at }: { started_at: string; ended_at: string | null },
  zone?: string,
): string {
  return `${formatClockTime(started_at, zone)}–${formatClockTime(ended_at ?? started_at, zone)}`;
}
