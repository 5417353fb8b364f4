import { isCalendarDay, labelText, localNoon } from './dates.ts';

/** "March 9, 2026", of a day or of an instant in the device's zone. */
export function formatLongDate(dayOrInstant: string): string {
  const date = isCalendarDay(dayOrInstant) ? localNoon(dayOrInstant) : new Date(dayOrInstant);
  return Number.isNaN(date.getTime())
    ? dayOrInstant
    : labelText('en-US', date, { dateStyle: 'long' });
}
