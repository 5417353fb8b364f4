/*
 * Starts, changes and finishes a user's workouts. Each change reads the stored workout, builds a
 * new object from it and saves it whole, so a refused change leaves the stored one as it was. A
 * workout begins either empty or with sets laid out from a routine. Sets are renumbered whenever
 * one is added or removed. Going the other way, a workout can be turned into a routine.
 */
import { randomUUID } from 'node:crypto';
import {
  type Routine,
  type RoutineFields,
  type SetChanges,
  type TargetFields,
  type Workout,
  type WorkoutDetails,
  type WorkoutExercise,
  type WorkoutSet,
  withSet,
} from '#/apps/exercise/records.ts';
import { moved } from '#/ui/kit/moved.ts';
import { found, Refusal, type Services } from '../family.ts';
import type { Records } from '../store.ts';
import { Library } from './library.ts';

/**
 * The routine id is what the plan matches sessions by; it is null for a workout that was started
 * empty.
 */
export type StoredWorkout = Workout & { routine_id: string | null };
type Template = RoutineFields & { uuid: string };

/** A user's workouts, of which at most one is in progress. */
export class Workouts {
  /**
   * A function, so that the clock is read at each use and not once when the object is made.
   */
  private readonly now: () => string;
  private readonly library: Library;
  private readonly stored: Records<StoredWorkout>;

  constructor(services: Services, userId: string) {
    this.now = () => services.now().toISOString();
    this.library = new Library(services, userId);
    this.stored = services.store.records('exercise-workouts', userId);
  }

  /** Newest first. */
  list(): StoredWorkout[] {
    // Sorting is stable, so workouts with the same start stay in the reversed order of the store.
    return this.stored
      .list()
      .reverse()
      .sort((a, b) => Date.parse(b.started_at) - Date.parse(a.started_at));
  }

  get(id: string): StoredWorkout {
    return found(this.stored.get(id), 'Workout');
  }

  running(): StoredWorkout | undefined {
    return this.stored.list().find(({ status }) => status === 'in_progress');
  }

  start(routineId?: string): StoredWorkout {
    // Nothing is awaited between this check and the save, so no other request in the same process
    // can start a workout in between.
    const running = this.running();
    if (running) throw new Refusal(409, `A workout is already in progress (${running.uuid}).`);
    return this.save(
      this.laidOut(routineId === undefined ? undefined : this.library.routine(routineId)),
    );
  }

  /** Adds a workout done exactly as its routine says, for the sample and the benchmark. */
  addCompleted(routine: Template, details: Partial<WorkoutDetails>): StoredWorkout {
    // The details replace the start time set by laidOut, and the status comes last so that they
    // can't change it. As the result is completed, a workout in progress is no obstacle.
    return this.save({ ...this.laidOut(routine, true), ...details, status: 'completed' });
  }

  edit(id: string, details: WorkoutDetails): Workout {
    const workout = this.get(id);
    // It may have been finished on another device while its details were being edited.
    const ended_at = workout.status === 'completed' ? (details.ended_at ?? workout.ended_at) : null;
    // Compared as text, so both times need the same ISO form. An end equal to the start is
    // accepted.
    if (ended_at && ended_at < details.started_at)
      throw new Refusal(422, 'A workout cannot end before it starts.');
    return this.save({ ...workout, ...details, ended_at });
  }

  finish(id: string, outcome: Pick<Workout, 'notes' | 'perceived_effort'>): Workout {
    const workout = this.get(id);
    // The start may have been edited to a time still to come; the workout then ends when it
    // starts, with a length of zero.
    const end = Math.max(Date.parse(this.now()), Date.parse(workout.started_at));
    // Finishing again keeps the first end, while notes and effort are replaced.
    const ended_at = workout.ended_at ?? new Date(end).toISOString();
    return this.save({ ...workout, ...outcome, ended_at, status: 'completed' });
  }

  saveAsRoutine(id: string, name: string): Routine {
    return this.library.saveRoutine({
      name,
      description: null,
      exercises: this.get(id).exercises.map(targetOf),
    });
  }

  remove(id: string): void {
    this.stored.remove(this.get(id).uuid);
  }

  addEntry(id: string, exerciseId: string): Workout {
    const workout = this.get(id);
    // The entry has no sets yet; the first one added to it will be blank.
    return this.save({
      ...workout,
      exercises: [...workout.exercises, this.newEntry(exerciseId, [])],
    });
  }

  moveEntry(id: string, entryId: string, position: number): Workout {
    const { workout, entry } = this.entry(id, entryId);
    // Finding the index by identity works because the entry was taken from this very array.
    return this.save({
      ...workout,
      exercises: moved(workout.exercises, workout.exercises.indexOf(entry), position),
    });
  }

  removeEntry(id: string, entryId: string): Workout {
    const { workout, entry } = this.entry(id, entryId);
    return this.save({ ...workout, exercises: workout.exercises.filter((one) => one !== entry) });
  }

  /** The new set copies the values of the last one. */
  addSet(id: string, entryId: string): Workout {
    // Spreading the missing last set of an empty entry adds nothing, so the new set is blank.
    // After a finished warm-up of 40 kg, it has 40 kg but is neither completed nor a warm-up. The
    // copied id is replaced in newSet and the copied position in changeSets.
    return this.changeSets(id, entryId, (sets) => [
      ...sets,
      newSet({ ...sets.at(-1), completed: false, is_warmup: false }),
    ]);
  }

  changeSet(id: string, entryId: string, setId: string, changes: SetChanges): Workout {
    const { workout, entry } = this.entry(id, entryId);
    // Looking up the set first refuses an unknown id before the change is applied.
    return this.save(withSet(workout, entryId, setOf(entry.sets, setId).uuid, changes));
  }

  removeSet(id: string, entryId: string, setId: string): Workout {
    // setOf has to refuse an unknown set here: indexOf would give -1, and toSpliced would then
    // remove the last set.
    return this.changeSets(id, entryId, (sets) =>
      sets.toSpliced(sets.indexOf(setOf(sets, setId)), 1),
    );
  }

  private changeSets(id: string, entryId: string, change: (sets: WorkoutSet[]) => WorkoutSet[]) {
    const { workout, entry } = this.entry(id, entryId);
    const changed = { ...entry, sets: numbered(change(entry.sets)) };
    return this.save({
      ...workout,
      exercises: workout.exercises.map((one) => (one === entry ? changed : one)),
    });
  }

  /**
   * Returns the entry together with the workout it was read from. Callers compare entries by
   * identity, so both must come from the same read.
   */
  private entry(id: string, entryId: string) {
    const workout = this.get(id);
    return {
      workout,
      entry: found(
        workout.exercises.find(({ uuid }) => uuid === entryId),
        'Exercise',
      ),
    };
  }

  private newEntry(exercise_id: string, sets: WorkoutSet[]): WorkoutExercise {
    // Name and measurement are copied into the entry, so renaming the exercise later leaves this
    // workout as it was.
    const { name, measurement } = this.library.exercise(exercise_id);
    return {
      uuid: randomUUID(),
      exercise_id,
      exercise_name: name,
      measurement,
      sets: numbered(sets),
    };
  }

  /**
   * The completed argument concerns the sets alone; the workout itself is in progress until the
   * caller says otherwise. Without a routine it has no title and no entries.
   */
  private laidOut(routine: Template | undefined, completed = false): StoredWorkout {
    return {
      uuid: randomUUID(),
      routine_id: routine?.uuid ?? null,
      title: routine?.name ?? null,
      status: 'in_progress',
      started_at: this.now(),
      ended_at: null,
      notes: null,
      perceived_effort: null,
      exercises: (routine?.exercises ?? []).map((target) =>
        this.newEntry(target.exercise_id, setsOf(target, completed)),
      ),
    };
  }

  private save(workout: StoredWorkout): StoredWorkout {
    return this.stored.save(workout.uuid, workout);
  }
}

const setOf = (sets: WorkoutSet[], id: string) =>
  found(
    sets.find(({ uuid }) => uuid === id),
    'Set',
  );

/**
 * Positions run from 0 without gaps: when the middle one of three sets is removed, the last goes
 * from 2 to 1.
 */
const numbered = (sets: WorkoutSet[]) => sets.map((set, position) => ({ ...set, position }));

/**
 * The new id comes after the given values, so a copied set never shares the id of its source.
 * Position 0 holds until the sets are numbered.
 */
const newSet = (given: SetChanges): WorkoutSet => ({
  position: 0,
  is_warmup: false,
  completed: false,
  reps: null,
  weight_kg: null,
  duration_seconds: null,
  distance_m: null,
  ...given,
  uuid: randomUUID(),
});

/**
 * Each set is made by a call of its own and so has its own id. The targets are filled in as
 * values, so a set done as planned just needs to be marked completed.
 */
const setsOf = (target: TargetFields, completed: boolean) =>
  Array.from({ length: target.target_sets }, () =>
    newSet({
      completed,
      reps: target.target_reps,
      weight_kg: target.target_weight_kg,
      duration_seconds: target.target_duration_seconds,
      distance_m: target.target_distance_m,
    }),
  );

/**
 * The last set that is no warm-up gives the values: after 60, 60 and 55 kg the target is three
 * sets of 55 kg. The count is kept within 1 and 100, so an entry without such sets becomes one set
 * with empty targets. Sets that were not completed count as well.
 */
function targetOf({ exercise_id, sets }: WorkoutExercise): TargetFields {
  const working = sets.filter((set) => !set.is_warmup);
  const last = working.at(-1);
  return {
    exercise_id,
    target_sets: Math.min(100, Math.max(1, working.length)),
    target_reps: last?.reps ?? null,
    target_weight_kg: last?.weight_kg ?? null,
    target_duration_seconds: last?.duration_seconds ?? null,
    target_distance_m: last?.distance_m ?? null,
    rest_seconds: null,
    notes: null,
  };
}
