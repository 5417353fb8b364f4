import type { IssueReminder, IssueRepeat, IssueWhen } from '#/apps/issues/records.ts';
import { reminderHours, reminderTime } from '#/apps/issues/when/reminders.ts';
import { addMonths, monthEnd } from '#/ui/dates/calendar.ts';
import { addDays } from '#/ui/dates/dates.ts';
import { instantAt, weekdayFromMonday } from '../days.ts';

/** Removes a time without a day, and computes when each reminder is due. */
export function resolvedWhen(when: IssueWhen): IssueWhen {
  const { scheduled_on, rough_when, timezone, repeat } = when;
  const scheduled_time = scheduled_on && when.scheduled_time;
  const reminders = when.reminders.map((reminder) => ({
    ...reminder,
    resolved_at: fallsAt(reminder, when),
  }));
  return { scheduled_on, scheduled_time, rough_when, timezone, reminders, repeat };
}

/** Used by reminders "hours before" a day without a time. */
const startOfDay = '09:00';

function fallsAt(reminder: IssueReminder, when: IssueWhen): string | null {
  const { scheduled_on: day, scheduled_time, timezone } = when;
  if (reminder.kind === 'absolute') return reminder.at ?? null;
  if (!day) return null;
  if (reminder.kind === 'saturday_before') {
    const daysBack = (weekdayFromMonday(day) + 2) % 7 || 7;
    return instantAt(addDays(day, -daysBack), reminderTime(reminder), timezone);
  }
  const start = Date.parse(instantAt(day, scheduled_time ?? startOfDay, timezone));
  return new Date(start - reminderHours(reminder) * 3_600_000).toISOString();
}

/** If the month is too short, its last day. */
export function dayAfterRepeat(day: string, { unit, every }: IssueRepeat): string {
  if (unit === 'weeks') return addDays(day, 7 * every);
  const month = addMonths(day, every);
  return addDays(month, Math.min(Number(day.slice(8)), Number(monthEnd(month).slice(8))) - 1);
}

/** As shown in the activity: "2026-03-09 14:30 (Europe/Berlin)". */
export function dateText({ scheduled_on, scheduled_time, rough_when, timezone }: IssueWhen) {
  if (!scheduled_on) return rough_when || null;
  return scheduled_time ? `${scheduled_on} ${scheduled_time} (${timezone})` : scheduled_on;
}
