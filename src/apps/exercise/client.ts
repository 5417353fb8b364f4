import type { QueryClient } from '@tanstack/react-query';
import { requestData } from '#/api/appData.ts';
import { serverPath } from '#/api/serverPath.ts';
import {
  fitnessDelete,
  fitnessGet,
  fitnessKeys,
  fitnessRequest,
  fitnessRoot,
  type PagedResult,
  useFitnessMutation,
  useFitnessQuery,
} from '#/apps/health/shared/fitness.ts';
import { deviceTimeZone, toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { sessionFields } from './plan/rules.ts';
import type {
  Category,
  Exercise,
  ExerciseFields,
  ExerciseHistory,
  FitnessReminder,
  FitnessToday,
  PlanSession,
  PlanWeek,
  ReminderFields,
  Routine,
  RoutineFields,
  SessionFields,
  Workout,
} from './records.ts';

/** Every read, and the writes outside of one workout; those are in `workouts/client.ts`. */

export const useExerciseToday = () =>
  useFitnessQuery<FitnessToday>(
    '/today',
    { date: toIsoDate(useNow()), tz: deviceTimeZone() },
    true,
  );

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
 * Today is not on view while a workout is, and its next read comes only after it is drawn: `running`
 * is what it offers to resume until then.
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
      store: (workout, _, cache) => storeRunning(cache, () => workout),
      onSaved: (_, workout) => onStarted(workout),
    },
  );

export const useSaveExercise = (id: string | undefined, onSaved: () => void) =>
  useFitnessMutation(
    (fields: ExerciseFields) =>
      id
        ? fitnessRequest(serverPath`/exercises/${id}`, 'PATCH', fields)
        : fitnessRequest('/exercises', 'POST', fields),
    { onSaved },
  );

export const useArchiveExercise = (onSaved: () => void) =>
  useFitnessMutation((id: string) => fitnessDelete(serverPath`/exercises/${id}`), { onSaved });

export const useSaveRoutine = (id: string | undefined, onSaved: () => void) =>
  useFitnessMutation(
    (fields: RoutineFields) =>
      id
        ? fitnessRequest(serverPath`/routines/${id}`, 'PUT', fields)
        : fitnessRequest('/routines', 'POST', fields),
    { onSaved },
  );

export const useCreateRoutine = (onCreated: (routine: Routine) => void) =>
  useFitnessMutation((fields: RoutineFields) => create<Routine>('/routines', fields), {
    onSaved: (_, routine) => onCreated(routine),
  });

export const useArchiveRoutine = () =>
  useFitnessMutation((id: string) => fitnessDelete(serverPath`/routines/${id}`));

/** The plan is written whole, so a change is made to what the server holds now, not to the cache. */
export const useChangePlan = (onSaved?: () => void) =>
  useFitnessMutation(
    async (change: (sessions: PlanSession[]) => SessionFields[]) => {
      const { sessions } = await fitnessGet<{ sessions: PlanSession[] }>('/plan');
      return fitnessRequest('/plan', 'PUT', { sessions: change(sessions).map(sessionFields) });
    },
    { scope: 'fitness-plan', onSaved },
  );

export const useSaveReminder = (id: string | undefined, onSaved: () => void) =>
  useFitnessMutation(
    (fields: ReminderFields) =>
      id
        ? fitnessRequest(serverPath`/reminders/${id}`, 'PATCH', fields)
        : fitnessRequest('/reminders', 'POST', fields),
    { onSaved },
  );

export const useReminderAction = () =>
  useFitnessMutation(({ id, action }: { id: string; action: 'enable' | 'disable' | 'delete' }) => {
    const path = serverPath`/reminders/${id}`;
    return action === 'delete'
      ? fitnessDelete(path)
      : fitnessRequest(path, 'PATCH', { enabled: action === 'enable' });
  });
