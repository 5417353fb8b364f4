import { daysBetween } from '#/ui/dates/calendar.ts';
import { dayOfInstant, deviceDateText } from '#/ui/dates/dates.ts';

/** The format in which a day from a date field is sent. */
export const dayAtNoonUtc = (day: string): string => `${day}T12:00:00.000Z`;

/** The value that an optional date field sends. */
export const dayOrNull = (day: string): string | null => (day ? dayAtNoonUtc(day) : null);

export const monthNameOf = (day: string): string => deviceDateText(day, { month: 'long' });

/** "9 Mar", for a day or an instant. */
export function formatShortDay(dayOrInstant: string): string {
  const day = dayOrInstant.length === 10 ? dayOrInstant : dayOfInstant(dayOrInstant);
  return deviceDateText(day, dayAndMonth);
}

export const formatShortDayTime = (instant: string): string =>
  deviceDateText(instant, { ...dayAndMonth, hour: '2-digit', minute: '2-digit' });

/** "Monday 9 March", for a day or an instant. */
export const formatLongDay = (dayOrInstant: string): string =>
  deviceDateText(dayOrInstant, { weekday: 'long', day: 'numeric', month: 'long' });

const dayAndMonth = { day: 'numeric', month: 'short' } as const;

/** The number of days from today to a use-by date. */
export function dayDifference(instant: string, today: string): number {
  return daysBetween(today, dayOfInstant(instant));
}

/** The earliest first, with missing dates last. */
export function compareDueDates(one: string | null, other: string | null): number {
  if (one === null || other === null) return Number(one === null) - Number(other === null);
  return Date.parse(one) - Date.parse(other);
}

export function dueInWords(instant: string, today: string): string {
  const days = dayDifference(instant, today);
  if (days < 0) return 'past its date';
  return ['today', 'tomorrow'][days] ?? `in ${days} days`;
}

export interface Expiry {
  days: number | null;
  tone: 'none' | 'expired' | 'urgent' | 'soon' | 'fine';
  label: string;
}

export function describeExpiry(instant: string | null | undefined, today: string): Expiry {
  if (!instant) return { days: null, tone: 'none', label: 'No date' };
  const days = dayDifference(instant, today);
  if (days < -1) return { days, tone: 'expired', label: `Expired ${-days} days ago` };
  if (days === -1) return { days, tone: 'expired', label: 'Expired yesterday' };
  if (days === 0) return { days, tone: 'urgent', label: 'Use today' };
  if (days === 1) return { days, tone: 'urgent', label: 'Use by tomorrow' };
  if (days > 30) return { days, tone: 'fine', label: `Until ${formatLastDay(instant, today)}` };
  return { days, tone: days <= 4 ? 'soon' : 'fine', label: `${days} days left` };
}

/** "22 Jan", or "22 Jan 2027" in another year, since a distant date could be mistaken for a past one. */
function formatLastDay(instant: string, today: string): string {
  const day = dayOfInstant(instant);
  const isThisYear = day.slice(0, 4) === today.slice(0, 4);
  return deviceDateText(day, { ...dayAndMonth, ...(!isThisYear && { year: 'numeric' }) });
}
