/*
 * Holds the record types of the exercise app, with functions that turn records into text and paths
 * or into changed copies. Text typed for a set becomes a stored value through `setFieldValue`, and
 * `setFieldText` turns it back; distances are stored in metres but typed in kilometres. The
 * functions that change a workout return a new one and leave the old one as it was.
 */
import { typedNumber } from '#/apps/health/shared/typedNumber.ts';
import { formatNumber } from '#/ui/kit/formatNumber.ts';

/**
 * The type below is derived from this list, so a category that is added here is allowed there too.
 */
export const categories = ['strength', 'cardio', 'mobility', 'other'] as const;
export type Category = (typeof categories)[number];

/**
 * A new measurement also needs an entry in `setKindFields`. The compiler won't ask for it, and
 * without it `fieldsOfKind` gives no fields.
 */
export const measurements = ['reps_weight', 'reps_only', 'duration', 'distance_duration'] as const;
export type Measurement = (typeof measurements)[number];

export interface ExerciseFields {
  name: string;
  category: Category;
  measurement: Measurement;
  muscle_groups: string[];
  notes: string | null;
}

export interface Exercise extends ExerciseFields {
  uuid: string;
  /** Null for exercises from the built-in library. */
  user_id: string | null;
  is_archived: boolean;
}

export type SetField = 'reps' | 'weight_kg' | 'duration_seconds' | 'distance_m';
/**
 * All four keys are there for every set. Null means that there is no value, which differs from 0:
 * a weight of 0 is still shown.
 */
export type SetValues = Record<SetField, number | null>;

export interface WorkoutSet extends SetValues {
  uuid: string;
  /**
   * Counted from 0 within the entry's sets; `withSet` renumbers it.
   */
  position: number;
  is_warmup: boolean;
  completed: boolean;
}
/**
 * The id is what a set is found by, and the position follows from the order, so neither can be
 * changed this way.
 */
export type SetChanges = Partial<Omit<WorkoutSet, 'uuid' | 'position'>>;

export interface WorkoutExercise {
  /** The id of this entry, not of the exercise. */
  uuid: string;
  /**
   * The id that the picker compares with an exercise's `uuid` to put recent ones first.
   */
  exercise_id: string;
  exercise_name: string;
  measurement: Measurement;
  sets: WorkoutSet[];
}

export interface WorkoutDetails {
  title: string | null;
  started_at: string;
  ended_at: string | null;
  notes: string | null;
  perceived_effort: number | null;
}

export interface Workout extends WorkoutDetails {
  uuid: string;
  status: 'in_progress' | 'completed';
  exercises: WorkoutExercise[];
}

export interface HistoryEntry {
  workout_id: string;
  title: string | null;
  started_at: string;
  best_value: number | null;
  sets: WorkoutSet[];
}

export interface ExerciseHistory {
  best_set: WorkoutSet | null;
  estimated_1rm: number | null;
  /** Newest first. */
  workouts: HistoryEntry[];
}

/**
 * The key type spells out `target_reps`, `target_weight_kg`, `target_duration_seconds` and
 * `target_distance_m`, so a new `SetField` demands a target as well. `routineFields` lists them by
 * hand and has to be kept in step.
 */
export interface TargetFields extends Record<`target_${SetField}`, number | null> {
  exercise_id: string;
  target_sets: number;
  rest_seconds: number | null;
  notes: string | null;
}

export interface RoutineTarget extends TargetFields {
  uuid: string;
}

export interface RoutineFields {
  name: string;
  description: string | null;
  exercises: TargetFields[];
}

/** The fields of a routine that are sent. */
export const routineFields = ({ name, description, exercises }: RoutineFields): RoutineFields => ({
  name,
  description,
  exercises: exercises.map((target) => ({
    exercise_id: target.exercise_id,
    target_sets: target.target_sets,
    target_reps: target.target_reps,
    target_weight_kg: target.target_weight_kg,
    target_duration_seconds: target.target_duration_seconds,
    target_distance_m: target.target_distance_m,
    rest_seconds: target.rest_seconds,
    notes: target.notes,
  })),
});

/** Every save gives the targets new ids, so changes from two devices are merged by exercise. */
export const knownByExercise = (targets: readonly TargetFields[]): RoutineTarget[] =>
  targets.map((target) => ({ ...target, uuid: target.exercise_id }));

export interface Routine extends RoutineFields {
  uuid: string;
  /**
   * Narrowed to targets with ids. Those ids are left out again by `routineFields` when a routine
   * is sent.
   */
  exercises: RoutineTarget[];
}

export interface SessionFields {
  /** 0 is Monday. */
  weekday: number;
  routine_id: string;
  /**
   * Null if no time is set. It may be “18:00” or “18:00:00”, so cut it with `clockOf` before
   * comparing.
   */
  time_of_day: string | null;
  label: string | null;
}

export interface PlanSession extends SessionFields {
  uuid: string;
}

/**
 * The weekday is left out because the place in `PlanWeek.days` gives it.
 */
export interface WeekSession extends Omit<PlanSession, 'weekday'> {
  /**
   * Once set, the session counts as done and links to this workout, whatever its date.
   */
  completed_workout_id: string | null;
}

export interface PlanWeek {
  completed: number;
  planned: number;
  /**
   * The index is the weekday, 0 for Monday, so days must not be filtered or sorted before it is
   * used.
   */
  days: { date: string; sessions: WeekSession[] }[];
}

export const reminderKinds = ['workout', 'meal', 'weigh_in', 'custom'] as const;

export interface ReminderFields {
  kind: (typeof reminderKinds)[number];
  label: string;
  time_of_day: string;
  /** Bit 0 is Monday. */
  weekdays: number;
  timezone: string;
  enabled: boolean;
}

export interface FitnessReminder extends ReminderFields {
  uuid: string;
}

export interface FitnessToday {
  date: string;
  in_progress_workout: Workout | null;
  planned_sessions: WeekSession[];
  workouts: Workout[];
  reminders: (FitnessReminder & { satisfied: boolean })[];
}

/**
 * The limit of the label inputs, and the length to which a copied routine's name is cut.
 */
export const longestName = 128;

/**
 * Encoding keeps a character such as `/` or `?` in an id from changing the path.
 */
export const workoutPath = (id: string) => `/exercise/workouts/${encodeURIComponent(id)}`;
export const exercisePath = (id: string) => `/exercise/exercises/${encodeURIComponent(id)}`;
export const routinePath = (id: string) => `/exercise/routines/${encodeURIComponent(id)}/edit`;

/**
 * `||` replaces an empty title as well as null.
 */
export const workoutTitle = ({ title }: { title: string | null }) => title || 'Workout';
/**
 * “weigh_in” becomes “weigh in”.
 */
export const inWords = (name: string) => name.replaceAll('_', ' ');

/** The server may send times with seconds. */
export const clockOf = (time: string) => time.slice(0, 5);

/** "18:00 Push day" */
export const sessionText = (session: WeekSession, unlabelled = 'Planned session') =>
  `${clockOf(session.time_of_day ?? '')} ${session.label || unlabelled}`.trimStart();

/**
 * Keyed by any string and partial, so looking up an unknown measurement is typed as possibly
 * undefined, which `fieldsOfKind` turns into an empty list.
 */
const setKindFields: Partial<Record<string, readonly SetField[]>> = {
  reps_weight: ['reps', 'weight_kg'],
  reps_only: ['reps'],
  duration: ['duration_seconds'],
  distance_duration: ['distance_m', 'duration_seconds'],
};
export const fieldsOfKind = (kind: Measurement) => setKindFields[kind] ?? [];

export const setFieldLabels: Record<SetField, string> = {
  reps: 'Reps',
  weight_kg: 'Weight (kg)',
  duration_seconds: 'Duration (s)',
  distance_m: 'Distance (km)',
};

/**
 * For these fields `setFieldValue` refuses any text with a point or comma, even “8.0”.
 */
export const isWholeField = (field: SetField) => field === 'reps' || field === 'duration_seconds';

/** A stored value as shown in its field, with metres converted to kilometres. */
export function setFieldText(field: SetField, value: number | null): string {
  if (value === null) return '';
  // Rounds to whole millimetres before dividing, which keeps stray decimals out of the text: 2500
  // m become 2,500,000, then 2.5.
  return String(field === 'distance_m' ? Math.round(value * 1000) / 1e6 : value);
}

/** The value to store for a field's text: null if it is empty, NaN if it is invalid. */
export function setFieldValue(field: SetField, text: string): number | null {
  const value = typedNumber(text);
  // Null must leave here: in the multiplication below it would count as 0, and an empty distance
  // would be stored as 0 m.
  if (value === null) return null;
  // "1,000" is not 1.
  if (isWholeField(field) && /[.,]/.test(text)) return Number.NaN;
  // Rounds to whole millimetres, as 1.005 can't be held exactly: 1.005 km become 1,005,000, then
  // 1005 m. NaN passes through as NaN.
  return field === 'distance_m' ? Math.round(value * 1e6) / 1000 : value;
}

/** Joins short facts so that a line can only wrap between them, never within one. */
export const inOneLine = (facts: string[]) =>
  facts.map((fact) => fact.replaceAll(' ', '\u00a0')).join('\u00a0· ');

/** "8 reps × 60 kg" */
export function setSummary({ reps, weight_kg, distance_m, duration_seconds }: SetValues): string {
  // Compared with null so that a 0 is kept; a missing value leaves false, which the filter drops.
  // 2500 m in 1200 s give “2.5 km × 1,200 s”.
  const parts = [
    reps !== null && `${formatNumber(reps)} reps`,
    weight_kg !== null && `${formatNumber(weight_kg)} kg`,
    distance_m !== null && `${formatNumber(distance_m / 1000)} km`,
    duration_seconds !== null && `${formatNumber(duration_seconds)} s`,
  ];
  return parts.filter(Boolean).join(' × ') || 'Empty set';
}

export interface EntryMove {
  /**
   * The `uuid` of the workout's entry, not the `exercise_id`.
   */
  entryId: string;
  /** Undefined for one that is removed. */
  position?: number | undefined;
}

/** The workout with one exercise at another place, or without it. */
export function withMovedEntry(workout: Workout, { entryId, position }: EntryMove): Workout {
  // An unknown id leaves `moved` empty, so the order stays as it was whatever the position.
  const others = workout.exercises.filter(({ uuid }) => uuid !== entryId);
  const moved = workout.exercises.filter(({ uuid }) => uuid === entryId);
  // The position counts in the list without the moved entry: taking A out of A, B, C and putting
  // it at 2 gives B, C, A.
  const exercises = position === undefined ? others : others.toSpliced(position, 0, ...moved);
  return { ...workout, exercises };
}

/**
 * Used directly in `map`, which passes the index as the position. A set that is already in place
 * is returned as the same object.
 */
export const inPlace = (set: WorkoutSet, position: number) =>
  set.position === position ? set : { ...set, position };

/**
 * The workout with one set changed or, with null, without it. Everything else stays the same object, so it isn't
 * re-rendered.
 */
export function withSet<Shown extends Workout>(
  workout: Shown,
  entryId: string,
  setId: string,
  changes: SetChanges | null,
): Shown {
  // Meant for `flatMap`: the empty array makes the set disappear, while a set that is returned
  // stays as one item.
  const changed = (set: WorkoutSet) => {
    if (set.uuid !== setId) return set;
    return changes ? { ...set, ...changes } : [];
  };
  // Renumbering comes after the removal, so positions have no gap: without the second of three
  // sets, the third goes from 2 to 1 and the first remains the same object.
  const exercises = workout.exercises.map((entry) =>
    entry.uuid === entryId ? { ...entry, sets: entry.sets.flatMap(changed).map(inPlace) } : entry,
  );
  return { ...workout, exercises };
}
