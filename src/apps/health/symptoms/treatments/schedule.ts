/*
 * Converts a treatment's schedule to the strings of its editor and back, and checks the result.
 * `scheduleDraft` fills the form, `scheduleOf` reads it without judging, and `scheduleProblem`
 * then names the first thing wrong, so it must run before saving. The places that a schedule can
 * be limited to are worked out here as well.
 */
import { isClockTime } from '#/ui/dates/clock.ts';
import type { TreatmentSchedule } from '../../remedies/records.ts';
import { bodyPlaces } from '../places/bodyPlaces.ts';
import { type SymptomFields, whereTags } from '../records.ts';

/** A schedule in its editor, with the numbers as typed. */
export interface ScheduleDraft extends Omit<TreatmentSchedule, 'every' | 'stop_after_days'> {
  every: string;
  stop_after_days: string;
}

export const mostTimes = 6;

const firstSchedule: TreatmentSchedule = {
  mode: 'every',
  every: 1,
  weekdays: [],
  times: ['09:00'],
  places: null,
  stop_after_days: null,
  reminder_level: null,
};

/**
 * No limit becomes an empty string, which `scheduleOf` reads as `null` again.
 */
export function scheduleDraft(given: TreatmentSchedule | null | undefined): ScheduleDraft {
  const { every, stop_after_days, ...rest } = given ?? firstSchedule;
  return { ...rest, every: String(every), stop_after_days: String(stop_after_days ?? '') };
}

/**
 * An empty `every` becomes 0 and words become NaN; `scheduleProblem` refuses both.
 */
export function scheduleOf({ every, stop_after_days, ...rest }: ScheduleDraft): TreatmentSchedule {
  const limit = stop_after_days.trim() ? Number(stop_after_days) : null;
  return { ...rest, every: Number(every), stop_after_days: limit };
}

/** Why a schedule can't be saved. */
export function scheduleProblem(schedule: TreatmentSchedule): string | undefined {
  const { mode, every, weekdays, times, stop_after_days } = schedule;
  // Refuses NaN, fractions such as 2.5, zero and negative numbers.
  const isCount = (days: number) => Number.isSafeInteger(days) && days >= 1;
  if (!isCount(every) || every > 60) return 'Every N days takes 1 to 60.';
  if (mode === 'weekdays' && weekdays.length === 0) return 'Choose a weekday.';
  if (!times.every(isClockTime)) return 'Enter each time as HH:MM.';
  if (new Set(times).size < times.length) return 'Two times are the same.';
  if (stop_after_days !== null && !isCount(stop_after_days)) return 'Stop after 1 day or more.';
  return undefined;
}

/** The places that a treatment can be for, by key: those of the body, then the symptom's own. */
export function offeredPlaces(symptom: SymptomFields): Map<string, string> {
  const offered = new Map(bodyPlaces.map(({ key, name }) => [key, name]));
  for (const { label } of whereTags(symptom)) {
    // Labels that differ only in case share a key, so of "Scalp" and "scalp" the first one is
    // offered.
    const key = label.toLowerCase();
    if (!offered.has(key) && !bodyPlaces.some(({ name }) => name === label))
      offered.set(key, label);
  }
  return offered;
}
