/** Weeks and months of days. A week runs from Monday to Sunday. */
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

/** The first day of the month that lies `count` months after the day's. */
export function addMonths(day: string, count: number): string {
  const noon = localNoon(monthStart(day));
  noon.setMonth(noon.getMonth() + count);
  return toIsoDate(noon);
}

/** Calendar days from one day to another; negative when that one is earlier. */
export function daysBetween(from: string, to: string): number {
  return Math.round((localNoon(to).getTime() - localNoon(from).getTime()) / 86_400_000);
}

/** `count` days in a row, beginning with the one given. */
export function daysFrom(first: string, count: number): string[] {
  return Array.from({ length: count }, (_, index) => addDays(first, index));
}

/** The days of the four to six whole weeks that hold the day's month. */
export function monthGridDays(day: string): string[] {
  const first = mondayOf(monthStart(day));
  return daysFrom(first, daysBetween(first, mondayOf(monthEnd(day))) + 7);
}
