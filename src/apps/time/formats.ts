/*
 * Formats tracked seconds, instants and days as short text for display. Durations share one
 * rounding step, and dates all go through `deviceDateText`.
 */
import { addDays, deviceDateText } from '#/ui/dates/dates.ts';

/**
 * Drops started minutes, so 119 s is 1, and treats negative time as 0.
 */
const wholeMinutes = (seconds: number) => Math.floor(Math.max(0, seconds) / 60);

/** "1h 05m" */
export function formatTracked(seconds: number): string {
  const minutes = wholeMinutes(seconds);
  return minutes < 60
    ? `${minutes}m`
    : `${Math.floor(minutes / 60)}h ${String(minutes % 60).padStart(2, '0')}m`;
}

/** "1.5h" */
export function formatHoursShort(seconds: number): string {
  const minutes = wholeMinutes(seconds);
  // Rounds to tenths of an hour, which are six minutes: 95 minutes gives 16 tenths, "1.6h". Less
  // than an hour stays in minutes.
  return minutes < 60 ? `${minutes}m` : `${Math.round(minutes / 6) / 10}h`;
}

export const formatClock = (instant: string) =>
  deviceDateText(instant, { hour: '2-digit', minute: '2-digit' });
export const formatLongDay = (day: string) =>
  deviceDateText(day, { weekday: 'long', day: 'numeric', month: 'long' });
export const formatShortWeekday = (day: string) => deviceDateText(day, { weekday: 'short' });
export const deviceDateLabel = (instant: string) =>
  deviceDateText(instant, { dateStyle: 'medium', timeStyle: 'short' });

export function formatWeekRange(monday: string): string {
  const parts = { day: 'numeric', month: 'short' } as const;
  // Monday plus six days is Sunday. Only this end carries the year.
  const end = deviceDateText(addDays(monday, 6), { ...parts, year: 'numeric' });
  return `${deviceDateText(monday, parts)} – ${end}`;
}
