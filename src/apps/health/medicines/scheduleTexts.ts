/*
 * Puts a medicine's schedule, course and daily amount into short texts. The schedule line joins
 * the times with the days, and the daily total is worked out as a number first so that other code
 * can calculate with it. Functions return null where there is nothing to say.
 */
import { daysBetween, weekdayShortNames } from '#/ui/dates/calendar.ts';
import { formatDayLabel } from '#/ui/dates/dates.ts';
import { dotted } from '#/ui/kit/texts.ts';
import { amountText, amountWithUnit } from './amounts.ts';
import type { Medicine, MedicineDays, MedicineTime, MedicineUnit } from './records.ts';

export function daysText(days: MedicineDays): string {
  if (days.mode === 'daily') return 'Every day';
  if (days.mode === 'interval') return `Every ${days.every} days`;
  // The position in weekdayShortNames is the weekday's number, so the names come out in calendar
  // order, however days.weekdays is sorted.
  return weekdayShortNames.filter((_name, day) => days.weekdays.includes(day)).join(', ');
}

/** "1 tablet · 08:00, 20:00", or each time with its own amount. */
export function timesText(times: readonly MedicineTime[], unit: MedicineUnit): string | null {
  const [first] = times;
  if (!first) return null;
  return times.every(({ amount }) => amount === first.amount)
    ? dotted(amountWithUnit(first.amount, unit), times.map(({ time }) => time).join(', '))
    : times.map(({ time, amount }) => `${time} ${amountWithUnit(amount, unit)}`).join(', ');
}

export function scheduleText({ kind, times, unit, days }: Medicine): string {
  if (kind === 'as_needed') return 'As needed';
  // For a daily schedule the second part is false, which dotted leaves out.
  return dotted(timesText(times, unit), days.mode !== 'daily' && daysText(days));
}

export function courseText({ starts_on, ends_on }: Medicine, day: string): string | null {
  if (!ends_on) return null;
  const end = formatDayLabel(ends_on);
  if (day < starts_on) return `Starts ${formatDayLabel(starts_on)} · ends ${end}`;
  if (day > ends_on) return `Ended ${end}`;
  // Both end dates count, hence the added 1: a course from 1 to 10 March has 10 days, and 3 March
  // is day 3.
  const length = daysBetween(starts_on, ends_on) + 1;
  return `Day ${daysBetween(starts_on, day) + 1} of ${length} · ends ${end}`;
}

/** Null unless the medicine is taken every day. */
export const dailyTotal = ({ kind, days, times }: Medicine): number | null =>
  kind === 'scheduled' && days.mode === 'daily'
    ? times.reduce((sum, { amount }) => sum + amount, 0)
    : null;

export function dailyTotalText(medicine: Medicine): string | null {
  const total = dailyTotal(medicine);
  // A total of 0 gives no text either, just like null.
  return total ? `${amountText(total)} a day` : null;
}
