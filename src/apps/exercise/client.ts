import type { QueryClient } from '@tanstack/react-query';
import { requestData } from '#/api/appData.ts';
import { madeIn, saysAll } from '#/api/lostAnswers.ts';
import { type Edit, onNewest, readOneOf } from '#/api/newest.ts';
import { serverPath } from '#/api/serverPath.ts';
import {
  fitnessDelete,
  fitnessGet,
  fitnessKeys,
  fitnessQuery,
  fitnessRequest,
  fitnessRoot,
  type PagedResult,
  useFitnessMutation,
  useFitnessQuery,
} from '#/apps/health/shared/fitness.ts';
import { deviceTimeZone } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { sessionFields } from './plan/rules.ts';
import {
  type Category,
  clockOf,
  type Exercise,
  type ExerciseFields,
  type ExerciseHistory,
  type FitnessReminder,
  type FitnessToday,
  knownByExercise,
  type PlanSession,
  type PlanWeek,
  type ReminderFields,
  type Routine,
  type RoutineFields,
  routineFields,
  type SessionFields,
  type Workout,
} from './records.ts';

/** All queries and writes, except the writes of a single workout, which are in `workouts/client.ts`. */

const useTodayParams = () => ({ date: useToday(), tz: deviceTimeZone() });

export const useExerciseToday = () =>
  useFitnessQuery<FitnessToday>('/today', useTodayParams(), true);

export const useExercises = (q = '', category?: Category, includeArchived = false) =>
  useFitnessQuery<Exercise[]>(
    '/exercises',
    { q, category, include_archived: includeArchived },
    true,
  );

export const useExercise = (id: string) => useFitnessQuery<Exercise>(serverPath`/exercises/${id}`);

export const useExerciseHistory = (id: string) =>
  useFitnessQuery<ExerciseHistory>(serverPath`/exercises/${id}/history`);

export const useWorkouts = (page = 0) =>
  useFitnessQuery<PagedResult<Workout>>('/workouts', { page }, true);

export const useWorkout = (id: string) => useFitnessQuery<Workout>(serverPath`/workouts/${id}`);

export const useRoutines = () => useFitnessQuery<Routine[]>('/routines');

export const useRoutine = (id: string | undefined) =>
  useFitnessQuery<Routine>(id ? serverPath`/routines/${id}` : null);

export const usePlan = () => useFitnessQuery<{ sessions: PlanSession[] }>('/plan');

export const usePlanWeek = (monday: string) =>
  useFitnessQuery<PlanWeek>('/plan/week', { week_start: monday, tz: deviceTimeZone() });

export const useFitnessReminders = () => useFitnessQuery<FitnessReminder[]>('/reminders');

/**
 * Sets the workout that Today offers to resume. Today isn't visible during a workout, and refetches only
 * after it has rendered, so it would otherwise show the old one at first.
 */
export const storeRunning = (
  cache: QueryClient,
  running: (before: Workout | null) => Workout | null,
) =>
  cache.setQueriesData<FitnessToday>(
    { predicate: ({ queryKey: [app, , path] }) => app === fitnessKeys.all[0] && path === '/today' },
    (today) => today && { ...today, in_progress_workout: running(today.in_progress_workout) },
  );

const create = <Made>(path: string, data: object) =>
  requestData<Made>({ url: fitnessRoot + path, method: 'POST', data });

export const useStartWorkout = (onStarted: (workout: Workout) => void) =>
  useFitnessMutation(
    (routine_id: string | undefined) =>
      routine_id
        ? create<Workout>('/workouts/from-routine', { routine_id })
        : create<Workout>('/workouts', {}),
    {
      madeIn: madeIn(
        fitnessQuery<FitnessToday>('/today', useTodayParams()),
        ({ in_progress_workout: running }) => (running ? [running] : []),
      ),
      store: (workout, _, cache) => storeRunning(cache, () => workout),
      onSaved: (_, workout) => onStarted(workout),
    },
  );

interface FitnessList<Fields extends object> {
  path: string;
  /** Parameters of the list query that includes new records. */
  params?: object;
  /** Fetches the latest version of a record. */
  read: (path: string, id: string) => Promise<Fields>;
  method: 'PATCH' | 'PUT';
  /** The fields of a record to send. */
  sent: (record: Fields) => Fields;
  texts: readonly (keyof Fields)[];
}

/** Adds a record to a list, or applies the user's changes to the server's latest version of one. */
function useSaveIn<Fields extends object, Saved extends Fields = Fields>(
  { path, params, read, method, sent, texts }: FitnessList<Fields>,
  id: string | undefined,
  onSaved: (saved: Saved) => void,
) {
  const all = fitnessQuery<Saved[]>(path, params);
  const one = id && path + serverPath`/${id}`;
  const add = ({ to }: Edit<Fields>) => create<Saved>(path, sent(to));
  const change =
    one &&
    onNewest<Fields, Saved>({
      read: () => read(one, id),
      put: (record) => requestData({ url: fitnessRoot + one, method, data: sent(record) }),
      texts,
    });
  return useFitnessMutation<Edit<Fields>, Saved>(change || add, {
    scope: one,
    madeIn: one
      ? undefined
      : madeIn(all, (known, { to }) => known.filter((made) => saysAll(sent(made), sent(to)))),
    onSaved: (_, saved) => onSaved(saved),
  });
}

const exercises: FitnessList<ExerciseFields> = {
  path: '/exercises',
  params: { q: '', include_archived: false },
  read: (path) => fitnessGet(path),
  method: 'PATCH',
  sent: ({ name, category, measurement, muscle_groups, notes }) => ({
    name,
    category,
    measurement,
    muscle_groups,
    notes,
  }),
  texts: ['notes'],
};

export const useSaveExercise = (id: string | undefined, onSaved: () => void) =>
  useSaveIn(exercises, id, onSaved);

export const useArchiveExercise = (onSaved: () => void) =>
  useFitnessMutation((id: string) => fitnessDelete(serverPath`/exercises/${id}`), { onSaved });

const routines: FitnessList<RoutineFields> = {
  path: '/routines',
  async read(path) {
    const routine = await fitnessGet<Routine>(path);
    return { ...routine, exercises: knownByExercise(routine.exercises) };
  },
  method: 'PUT',
  sent: routineFields,
  texts: ['description'],
};

export const useSaveRoutine = (id: string | undefined, onSaved: (routine: Routine) => void) =>
  useSaveIn<RoutineFields, Routine>(routines, id, onSaved);

export const useArchiveRoutine = () =>
  useFitnessMutation((id: string) => fitnessDelete(serverPath`/routines/${id}`));

/** The plan is sent whole, so a change is applied to the server's latest version, not to the cached one. */
export const useChangePlan = (onSaved?: () => void) =>
  useFitnessMutation(
    async (change: (sessions: PlanSession[]) => SessionFields[]) => {
      const { sessions } = await fitnessGet<{ sessions: PlanSession[] }>('/plan');
      return fitnessRequest('/plan', 'PUT', { sessions: change(sessions).map(sessionFields) });
    },
    { scope: 'fitness-plan', onSaved },
  );

const reminders: FitnessList<ReminderFields> = {
  path: '/reminders',
  read: (_, id) => readOneOf<FitnessReminder>(`${fitnessRoot}/reminders`, id),
  method: 'PATCH',
  sent: ({ kind, label, time_of_day, weekdays, timezone, enabled }) => ({
    kind,
    label,
    time_of_day: clockOf(time_of_day),
    weekdays,
    timezone,
    enabled,
  }),
  texts: [],
};

export const useSaveReminder = (id: string | undefined, onSaved: () => void) =>
  useSaveIn(reminders, id, onSaved);

export const useReminderAction = () =>
  useFitnessMutation(({ id, action }: { id: string; action: 'enable' | 'disable' | 'delete' }) => {
    const path = serverPath`/reminders/${id}`;
    return action === 'delete'
      ? fitnessDelete(path)
      : fitnessRequest(path, 'PATCH', { enabled: action === 'enable' });
  });
