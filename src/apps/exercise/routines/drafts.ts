/*
 * Converts routine targets between their stored form and the texts of the editor. draftsOf and
 * newDraft make drafts, targetOf parses them back, and isSound tells whether the result may be
 * saved.
 */
import { numberText } from '#/apps/health/shared/typedNumber.ts';
import { randomId } from '#/platform/randomId.ts';
import {
  longestName,
  type Routine,
  type RoutineFields,
  routineFields,
  type SetField,
  setFieldText,
  setFieldValue,
  type TargetFields,
} from '../records.ts';

/** A target as typed. The values are texts, so that "0," isn't changed while the user types "0,5". */
export interface TargetDraft extends Record<SetField | 'sets' | 'rest' | 'notes', string> {
  /**
   * Identifies the draft in the editor's list and must be unique there. targetOf drops it, so it
   * is never sent.
   */
  key: string;
  exerciseId: string;
}

/**
 * Starts with 3 sets, since sets may not be blank; the other values may.
 */
export const newDraft = (exerciseId: string): TargetDraft => ({
  key: randomId(),
  exerciseId,
  sets: '3',
  reps: '',
  weight_kg: '',
  duration_seconds: '',
  distance_m: '',
  rest: '',
  notes: '',
});

export const draftsOf = (routine: Routine | undefined): TargetDraft[] =>
  (routine?.exercises ?? []).map((target, index) => ({
    // Every save gives the targets new ids, and a routine may have an exercise twice.
    key: String(index),
    exerciseId: target.exercise_id,
    sets: String(target.target_sets),
    reps: setFieldText('reps', target.target_reps),
    weight_kg: setFieldText('weight_kg', target.target_weight_kg),
    duration_seconds: setFieldText('duration_seconds', target.target_duration_seconds),
    distance_m: setFieldText('distance_m', target.target_distance_m),
    rest: numberText(target.rest_seconds),
    notes: target.notes ?? '',
  }));

/** Invalid values become NaN. */
export function targetOf(draft: TargetDraft): TargetFields {
  // Sets follow the parsing rule of reps. A null becomes 0, which fails the range below and ends
  // as NaN; 100 is kept, 101 is not.
  const sets = setFieldValue('reps', draft.sets) ?? 0;
  return {
    exercise_id: draft.exerciseId,
    target_sets: sets >= 1 && sets <= 100 ? sets : Number.NaN,
    target_reps: setFieldValue('reps', draft.reps),
    target_weight_kg: setFieldValue('weight_kg', draft.weight_kg),
    target_duration_seconds: setFieldValue('duration_seconds', draft.duration_seconds),
    target_distance_m: setFieldValue('distance_m', draft.distance_m),
    rest_seconds: setFieldValue('duration_seconds', draft.rest),
    notes: draft.notes || null,
  };
}

/**
 * Number.isNaN doesn't convert its argument, so ids, notes and null pass. The global isNaN would
 * reject ordinary text.
 */
export const isSound = (target: TargetFields) => !Object.values(target).some(Number.isNaN);

/**
 * The name is cut after the suffix is added, so a long one may lose part of “ copy”.
 */
export const copyOf = (routine: Routine): RoutineFields => ({
  ...routineFields(routine),
  name: `${routine.name} copy`.slice(0, longestName),
});
