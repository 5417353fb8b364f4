/*
 * Gathers what a user has done in one exercise: its sets in each completed workout, the best value
 * there, the best set overall and an estimated one-repetition maximum. The measurement of the
 * exercise picks the single field by which sets are compared, and the same ranking serves the
 * single workouts and the total. The estimate is made for exercises ranked by weight and stays
 * null for the others.
 */
import type {
  Exercise,
  ExerciseHistory,
  Measurement,
  SetField,
  Workout,
  WorkoutSet,
} from '#/apps/exercise/records.ts';

/**
 * A distance with a duration is ranked by distance; the time then merely breaks ties.
 */
const measuredBy: Record<Measurement, SetField> = {
  reps_weight: 'weight_kg',
  reps_only: 'reps',
  duration: 'duration_seconds',
  distance_duration: 'distance_m',
};

/** The history of an exercise in the completed workouts of `all`, in their order. */
export function historyOf(exercise: Exercise, all: Workout[]): ExerciseHistory {
  const field = measuredBy[exercise.measurement];
  const workouts = all.flatMap(({ uuid, title, started_at, status, exercises }) => {
    const entries = exercises.filter(({ exercise_id }) => exercise_id === exercise.uuid);
    if (status !== 'completed' || entries.length === 0) return [];
    // An exercise may stand in a workout more than once, so the sets of its entries are joined.
    const sets = entries.flatMap((entry) => entry.sets);
    return {
      workout_id: uuid,
      title,
      started_at,
      sets,
      best_value: bestOf(sets, field)?.[field] ?? null,
    };
  });
  const best_set = bestOf(
    workouts.flatMap(({ sets }) => sets),
    field,
  );
  return { best_set, estimated_1rm: field === 'weight_kg' ? epley(best_set) : null, workouts };
}

/** Among equal sets, the one with more repetitions, then the faster one. */
function bestOf(sets: WorkoutSet[], field: SetField): WorkoutSet | null {
  // Positive when a ranks above b: with 60 kg each, 8 repetitions against 6 give 0, then 2. Time
  // is subtracted the other way round because less is better. Two missing times give NaN, which is
  // not above 0, so the earlier set stays.
  const lead = (a: WorkoutSet, b: WorkoutSet) =>
    (a[field] ?? 0) - (b[field] ?? 0) ||
    (a.reps ?? 0) - (b.reps ?? 0) ||
    (b.duration_seconds ?? Infinity) - (a.duration_seconds ?? Infinity);
  return sets
    .filter((set) => set.completed && !set.is_warmup && set[field] !== null)
    .reduce<WorkoutSet | null>((best, set) => (!best || lead(set, best) > 0 ? set : best), null);
}

/**
 * For 60 kg and 8 repetitions this gives 60 * (1 + 8 / 30) = 76. A single repetition is the
 * maximum itself, where the formula would add a thirtieth.
 */
function epley(set: WorkoutSet | null): number | null {
  if (!set?.weight_kg || !set.reps) return null;
  return set.reps === 1 ? set.weight_kg : Math.round(set.weight_kg * (1 + set.reps / 30) * 10) / 10;
}
