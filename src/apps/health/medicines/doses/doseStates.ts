/*
 * Works out what state a dose is in at a given moment, and holds the key, the sorting and the note
 * that go with it. `doseStates` runs `doseState` on each dose with the whole list beside it,
 * because a later dose of the same medicine can end an earlier one. Nothing here reads the clock:
 * callers pass `now` in milliseconds, so a state is as fresh as the render that asked for it.
 */
import { addDays, dayTimeToDate, formatDayLabel, toIsoDate } from '#/ui/dates/dates.ts';
import type { MedicineDose } from '../records.ts';

export type DoseState = 'taken' | 'skipped' | 'missed' | 'later' | 'due' | 'overdue';

export const doseStateWords: Record<DoseState, string> = {
  taken: 'taken',
  skipped: 'skipped',
  due: 'due',
  overdue: 'overdue',
  missed: 'missed',
  later: 'to come',
};

export interface DoseStateEntry {
  key: string;
  dose: MedicineDose;
  state: DoseState;
}

type Doses = readonly MedicineDose[];
type Steps = readonly number[];

/**
 * A pending dose may have no uuid of its own, so the medicine, day and time identify it. The key
 * therefore stays the same when the dose is taken.
 */
export const doseKey = ({ medicine, day, time }: MedicineDose) =>
  [medicine.uuid, day, time ?? ''].join('|');

export const momentOf = (day: string, time: string): number => dayTimeToDate(day, time).getTime();

export const doseStates = (doses: Doses, now: number, steps: Steps): DoseStateEntry[] =>
  doses.map((dose) => ({ key: doseKey(dose), dose, state: doseState(dose, doses, now, steps) }));

/** A dose's state. Until the user has answered it, that depends on the time. */
export function doseState(
  dose: MedicineDose,
  ofItsDay: Doses,
  now: number,
  steps: Steps,
): DoseState {
  const { status, day, time, medicine } = dose;
  if (status !== 'pending') return status;
  // From here on `time` is a string, which the comparisons below need.
  if (!time) return 'taken';
  const today = toIsoDate(now);
  // ISO dates sort as text in calendar order, so `<` is enough here.
  if (day !== today) return day < today ? 'missed' : 'later';
  // Looks at the times alone, not at whether the other dose was answered. An open 08:00 dose is
  // missed from 14:00 on even if the 14:00 dose was skipped. Another dose at the same time doesn't
  // overtake it.
  const isOvertakenBy = (other: MedicineDose) =>
    other.medicine.uuid === medicine.uuid &&
    other.day === day &&
    other.time !== null &&
    other.time > time &&
    momentOf(day, other.time) <= now;
  if (ofItsDay.some(isOvertakenBy)) return 'missed';
  if (now < momentOf(day, time)) return 'later';
  // The deadline itself is already overdue: with an end at 14:30, 14:29 is due and 14:30 is
  // overdue.
  return now < doseDeadline(dose, steps) ? 'due' : 'overdue';
}

/** The end of its window: its "Take by", or else the last call. */
export function doseDeadline({ day, time, until }: MedicineDose, steps: Steps): number {
  if (until) return momentOf(day, until);
  // The steps are minutes that follow one another, so they are added up. Steps of 10, 20 and 40
  // would end an 08:00 dose at 09:10.
  return momentOf(day, time ?? '00:00') + steps.reduce((sum, step) => sum + step, 0) * 60_000;
}

/**
 * Sorts a copy, since `sort` would reorder the caller's list. Doses without a time come first.
 */
export const byTime = (doses: Doses): MedicineDose[] =>
  [...doses].sort((one, other) => (one.time ?? '').localeCompare(other.time ?? ''));

export function previousDoseNote({ previous, day }: MedicineDose, today: string): string | null {
  if (!previous || previous.status === 'taken') return null;
  // "Yesterday" is measured from `today`, but the day is left out when both doses share a day,
  // whichever day that is.
  const dayWords = previous.day === addDays(today, -1) ? 'yesterday' : formatDayLabel(previous.day);
  const place = previous.day === day ? previous.time : `${dayWords} ${previous.time}`;
  return previous.status === 'pending'
    ? `Earlier dose still open (${place})`
    : `Previous dose ${previous.status} (${place})`;
}
