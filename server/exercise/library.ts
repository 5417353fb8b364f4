/*
 * Keeps a user's own exercises and routines and offers the built-in exercises next to them. Lists
 * leave archived records out unless asked, while lookups by id still return them, because workouts
 * and plans refer to them by id. Changes first pass a check that treats an archived record like an
 * absent one. A routine is stored after its exercises have been looked up.
 */
import { randomUUID } from 'node:crypto';
import type {
  Category,
  Exercise,
  ExerciseFields,
  Routine,
  RoutineFields,
} from '#/apps/exercise/records.ts';
import { found, Refusal, type Services } from '../family.ts';
import type { Records } from '../store.ts';
import { builtInExercises } from './builtIn.ts';

type StoredRoutine = Routine & { is_archived: boolean };

const byName = (a: { name: string }, b: { name: string }) => a.name.localeCompare(b.name);

/** A user's exercises and routines. Archived ones can't be listed or changed, but still be referenced. */
export class Library {
  private readonly userId: string;
  private readonly own: Records<Exercise>;
  private readonly stored: Records<StoredRoutine>;

  constructor({ store }: Services, userId: string) {
    this.userId = userId;
    this.own = store.records('exercise-exercises', userId);
    this.stored = store.records('exercise-routines', userId);
  }

  /**
   * Without text the name filter lets each exercise through, since every string contains the empty
   * one.
   */
  search(text = '', category?: Category, includeArchived = false): Exercise[] {
    const sought = text.trim().toLowerCase();
    return [...builtInExercises, ...this.own.list()]
      .filter((one) => includeArchived || !one.is_archived)
      .filter((one) => !category || one.category === category)
      .filter((one) => one.name.toLowerCase().includes(sought))
      .sort(byName);
  }

  /**
   * Archived exercises are returned too, so a routine that still names one can be started.
   */
  exercise(id: string): Exercise {
    return found(this.own.get(id) ?? builtInExercises.find(({ uuid }) => uuid === id), 'Exercise');
  }

  addExercise(fields: ExerciseFields): Exercise {
    const uuid = randomUUID();
    return this.own.save(uuid, { ...fields, uuid, user_id: this.userId, is_archived: false });
  }

  changeExercise(id: string, changes: ExerciseFields | { is_archived: true }): Exercise {
    // Archiving comes through here as well, so it is refused for a built-in exercise and for one
    // already archived.
    const exercise = unarchived(this.exercise(id), 'Exercise');
    if (!exercise.user_id) throw new Refusal(403, 'A built-in exercise cannot be changed.');
    return this.own.save(id, { ...exercise, ...changes });
  }

  routines(): Routine[] {
    return this.stored
      .list()
      .filter((routine) => !routine.is_archived)
      .sort(byName);
  }

  routine(id: string): StoredRoutine {
    return found(this.stored.get(id), 'Routine');
  }

  /** Creates a routine, or updates the one with this id. */
  saveRoutine(fields: RoutineFields, id?: string): Routine {
    // A new routine starts from a fresh id, an update from the stored record, whose id and flag
    // survive the spread below.
    const before =
      id === undefined
        ? { uuid: randomUUID(), is_archived: false }
        : unarchived(this.routine(id), 'Routine');
    // The results are dropped: the lookup is there to refuse an unknown exercise before anything
    // is saved.
    for (const target of fields.exercises) this.exercise(target.exercise_id);
    // Targets get new ids at each save, so an id from before an update no longer finds one.
    const exercises = fields.exercises.map((target) => ({ ...target, uuid: randomUUID() }));
    return this.stored.save(before.uuid, { ...before, ...fields, exercises });
  }

  /**
   * The record stays in the store, since sessions and workouts may hold its id.
   */
  archiveRoutine(id: string): void {
    this.stored.save(id, { ...this.routine(id), is_archived: true });
  }
}

/**
 * Handing over undefined makes an archived record fail in the same way as an unknown id.
 */
const unarchived = <Kept extends { is_archived: boolean }>(record: Kept, name: string) =>
  found(record.is_archived ? undefined : record, name);
