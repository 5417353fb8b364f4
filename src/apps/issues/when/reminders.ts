/*
 * Turns an issue's date record into texts, checks what was entered for it, and converts it to and
 * from the form in which changes are compared. Reading for a save goes through `appointmentWhen`,
 * which keeps just the editable fields, and `partsOfWhen`, which packs fields that belong together
 * into one string; `whenOfParts` unpacks them again. The checks and the texts share the same
 * defaults for a reminder's time and hours, so what is judged is also what is shown.
 */
import { isClockTime, isTimeZone } from '#/ui/dates/clock.ts';
import { formatClockTime, formatDayLabel, toIsoDate } from '#/ui/dates/dates.ts';
import type { IssueReminder, IssueRepeat, IssueWhen } from '../records.ts';
import { timeOf } from './dateText.ts';

export const mostReminders = 50;

/**
 * Cuts off seconds, so "09:30:00" becomes "09:30"; a reminder without a time counts as 10:00.
 */
export const reminderTime = ({ time }: IssueReminder): string => (time ?? '10:00').slice(0, 5);
/**
 * Only a missing value becomes 24: an explicit 0 stays 0.
 */
export const reminderHours = ({ hours }: IssueReminder): number => hours ?? 24;

/**
 * Both ends are included. NaN, which `typedCount` returns for text that isn't a whole number,
 * fails the integer test.
 */
const isWholeWithin = (value: number, least: number, most: number) =>
  Number.isInteger(value) && value >= least && value <= most;

export function isReminderComplete(reminder: IssueReminder): boolean {
  if (reminder.kind === 'absolute') return Boolean(reminder.at);
  if (reminder.kind === 'saturday_before') return isClockTime(reminderTime(reminder));
  // 87,600 hours are 3,650 days.
  return isWholeWithin(reminderHours(reminder), 0, 87_600);
}

export const isRepeatComplete = (repeat: IssueRepeat | null): boolean =>
  repeat === null || isWholeWithin(repeat.every, 1, 120);

function reminderText(reminder: IssueReminder, zone: string): string {
  if (reminder.kind === 'saturday_before') return `The Saturday before, ${reminderTime(reminder)}`;
  if (reminder.kind === 'hours_before') return `${reminderHours(reminder)} hours before`;
  if (!reminder.at) return 'Choose a date and time';
  return `${dayIn(reminder.at, zone)} · ${formatClockTime(reminder.at, known(zone))}`;
}

/** For a rule, this includes the resulting day. */
export function reminderSummary(reminder: IssueReminder, zone: string): string {
  // A rule such as "24 hours before" gets the day it comes to appended once `resolved_at` is
  // there, while an absolute reminder already names its day.
  const text = reminderText(reminder, zone);
  const { kind, resolved_at } = reminder;
  return kind !== 'absolute' && resolved_at ? `${text} · ${dayIn(resolved_at, zone)}` : text;
}

/**
 * An unrecognised zone becomes undefined, so the date helpers are called without a zone instead of
 * with an invalid one.
 */
const known = (zone: string) => (isTimeZone(zone) ? zone : undefined);
const dayIn = (instant: string, zone: string) => formatDayLabel(toIsoDate(instant, known(zone)));

export function repeatText(repeat: IssueRepeat | null): string {
  if (!repeat) return 'Does not repeat';
  // Units are stored as plurals, so for 1 the last letter is dropped: 1 and "weeks" give "Every 1
  // week", 2 gives "Every 2 weeks".
  return `Every ${repeat.every} ${repeat.every === 1 ? repeat.unit.slice(0, -1) : repeat.unit}`;
}

export function appointmentWhen(issue: IssueWhen): IssueWhen {
  const { scheduled_on, scheduled_time, rough_when, timezone, repeat } = issue;
  // `resolved_at` is computed by the server, and isn't part of what the user can change.
  const reminders = issue.reminders.map(({ resolved_at: _, ...reminder }) => reminder);
  return { scheduled_on, scheduled_time, rough_when, timezone, reminders, repeat };
}

/** What means something only together is one value, so that two changes are never mixed. */
export interface WhenParts extends Pick<IssueWhen, 'rough_when' | 'reminders'> {
  /** "2026-03-09 14:30 Europe/Berlin" */
  date: string;
  /** "2 weeks" */
  repeat: string;
}

/**
 * A missing day or time leaves its place empty but keeps the separating space, so the positions
 * hold: with neither, `date` is two spaces and then the zone. `timeOf` drops seconds, so
 * "14:30:00" and "14:30" yield the same string and don't count as a change.
 */
export function partsOfWhen(issue: IssueWhen): WhenParts {
  const { scheduled_on, scheduled_time, timezone, repeat, ...others } = appointmentWhen(issue);
  return {
    ...others,
    date: [scheduled_on, timeOf(issue), timezone].join(' '),
    repeat: repeat ? `${repeat.every} ${repeat.unit}` : '',
  };
}

/**
 * Undoes `partsOfWhen` by position, turning empty places back into null. An empty `repeat` splits
 * into one empty piece, which leaves `unit` undefined and so gives null.
 */
export function whenOfParts({ date, repeat, ...others }: WhenParts): IssueWhen {
  const [day, time, timezone = ''] = date.split(' ');
  const [every, unit] = repeat.split(' ');
  return {
    ...others,
    scheduled_on: day || null,
    scheduled_time: time || null,
    timezone,
    repeat: unit ? { unit: unit as IssueRepeat['unit'], every: Number(every) } : null,
  };
}

/** An empty box counts as 0, and anything but a whole number as NaN. */
export const typedCount = (text: string): number =>
  /^\d*$/.test(text.trim()) ? Number(text) : Number.NaN;
