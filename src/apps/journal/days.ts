import {
  addDays,
  dayLabel,
  dayTimeToDate,
  deviceDateText,
  localNoon,
  toIsoDate,
} from '#/ui/dates/dates.ts';

/** The first and the last millisecond of a local day, which may have 23 or 25 hours. */
export function dayBounds(day: string): { since: string; until: string } {
  const next = dayTimeToDate(addDays(day, 1), '00:00');
  return {
    since: dayTimeToDate(day, '00:00').toISOString(),
    until: new Date(next.getTime() - 1).toISOString(),
  };
}

/** "Today", "Yesterday", "Mon, Feb 2" */
export const journalDayLabel = (day: string): string => dayLabel(localNoon(day.slice(0, 10)));

/** "Monday, February 2", with the year if it isn't the current one. */
export function longDayLabel(day: string): string {
  const withYear = day.slice(0, 4) !== toIsoDate().slice(0, 4);
  return deviceDateText(day, {
    weekday: 'long',
    day: 'numeric',
    month: 'long',
    ...(withYear && { year: 'numeric' }),
  });
}

export const localTimeLabel = (instant: string): string =>
  deviceDateText(instant, { hour: 'numeric', minute: '2-digit' });
