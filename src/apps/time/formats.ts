import { addDays, keptFormat, localNoon } from '#/ui/dates/dates.ts';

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
  return minutes < 60 ? `${minutes}m` : `${Math.round(minutes / 6) / 10}h`;
}

const dayText = (day: string, parts: Intl.DateTimeFormatOptions) =>
  keptFormat(undefined, parts).format(localNoon(day));

export const formatClock = (instant: string) =>
  keptFormat(undefined, { hour: '2-digit', minute: '2-digit' }).format(new Date(instant));
export const formatLongDay = (day: string) =>
  dayText(day, { weekday: 'long', day: 'numeric', month: 'long' });
export const formatShortWeekday = (day: string) => dayText(day, { weekday: 'short' });
export const deviceDateLabel = (instant: string) =>
  keptFormat(undefined, { dateStyle: 'medium', timeStyle: 'short' }).format(new Date(instant));

export function formatWeekRange(monday: string): string {
  const parts = { day: 'numeric', month: 'short' } as const;
  return `${dayText(monday, parts)} – ${dayText(addDays(monday, 6), { ...parts, year: 'numeric' })}`;
}
