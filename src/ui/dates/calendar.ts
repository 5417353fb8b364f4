/** Weeks and months. A week runs from Monday to Sunday. */
import { addDays, localNoon, toIsoDate } from './dates.ts';

export const weekdayNames = [
  'Monday',
  'Tuesday',
  'Wednesday',
  'Thursday',
  'Friday',
  'Saturday',
  'Sunday',
] as const;

export const weekdayShortNames = ['Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat', 'Sun'] as const;

/** 0 for a Monday, 6 for a Sunday. */
export function weekdayOf(day: string): number {
  return (localNoon(day).getDay() + 6) % 7;
}

export function mondayOf(day: string): string {
  return addDays(day, -weekdayOf(day));
}

export function monthStart(day: string): string {
  return `${day.slice(0, 7)}-01`;
}

export function monthEnd(day: string): string {
  return addDays(addMonths(day, 1), -1);
}

/** The first day of the month `count` months after the given day's. */
export function addMonths(day: string, count: number): string {
  const noon = localNoon(monthStart(day));
  noon.setMonth(noon.getMonth() + count);
  return toIsoDate(noon);
}

/** The number of calendar days from one day to another; negative if `to` is earlier. */
export function daysBetween(from: string, to: string): number {
  return Math.round((localNoon(to).getTime() - localNoon(from).getTime()) / 86_400_000);
}

/** `count` consecutive days, starting with the given one. */
export function daysFrom(first: string, count: number): string[] {
  return Array.from({ length: count }, (_, index) => addDays(first, index));
}

/** The days of the four to six whole weeks that cover the day's month. */
export function monthGridDays(day: string): string[] {
  const first = mondayOf(monthStart(day));
  return daysFrom(first, daysBetween(first, mondayOf(monthEnd(day))) + 7);
}
