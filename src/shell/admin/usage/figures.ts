/**
 * Turns raw usage numbers and dates into English text for display. Dates are read in UTC, so the
 * viewer's time zone does not shift them.
 */
const english = new Intl.NumberFormat('en-US');
const oneDecimal = new Intl.NumberFormat('en-US', { maximumFractionDigits: 1 });

/** 12,345 */
export const formatCount = (count: number): string => english.format(count);

/** Mar 9 */
export const formatUsageDay = (day: string): string =>
  utcDate(day, { month: 'short', day: 'numeric' });

/** Mar 9, 2026 */
export const formatFullDay = (moment: string): string => utcDate(moment, { dateStyle: 'medium' });

function utcDate(moment: string, format: Intl.DateTimeFormatOptions): string {
  const date = new Date(moment);
  // A value that is not a date is shown unchanged.
  if (Number.isNaN(date.getTime())) return moment;
  // The time zone comes last, so that a format cannot override it. '2026-03-09' is midnight UTC
  // and would read Mar 8 in New York.
  return date.toLocaleDateString('en-US', { ...format, timeZone: 'UTC' });
}

const units = ['B', 'KB', 'MB', 'GB', 'TB', 'PB'];

/** 1.5 MB */
export function formatBytes(bytes: number): string {
  // Index 0 matches whatever the size, so there is a unit even for 0; 1,500,000 reaches index 2,
  // hence 1.5 MB.
  const power = units.findLastIndex((_, index) => index === 0 || bytes >= 1000 ** index);
  return `${oneDecimal.format(bytes / 1000 ** power)} ${units[power]}`;
}

/** The mean time of a search: 1.50 s */
export function formatAverageDuration(totalMs: number, searches: number): string {
  // The check avoids 0 / 0, which would print NaN.
  return searches === 0 ? '—' : `${(totalMs / searches / 1000).toFixed(2)} s`;
}
