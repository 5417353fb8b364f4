import { type QueryClient, useQuery } from '@tanstack/react-query';
import type { PagedResult } from '#/api/apiRequest.ts';
import { change, create, fieldsAt, recordSender, remove } from '#/api/calls.ts';
import type { Edit } from '#/api/merging.ts';
import { listedIn } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useChanges } from '#/api/useChanges.ts';
import { useRemovals } from '#/api/useRemovals.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import {
  fitnessGet,
  fitnessKeys,
  fitnessList,
  fitnessQuery,
  fitnessRoot,
  useFitnessQuery,
  useFitnessSave,
  useSaveIn,
} from '#/apps/health/shared/fitness.ts';
import { deviceTimeZone } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { sessionFields, withoutSession } from './plan/rules.ts';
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

/** All queries and saves, except the saves of a single workout, which are in `workouts/client.ts`. */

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

const routineUrl = (id: string) => fitnessRoot + serverPath`/routines/${id}`;

/** Without those that are being archived. */
export function useRoutines() {
  const { data, ...read } = useFitnessQuery<Routine[]>('/routines');
  const isRemoved = useRemovals();
  return { ...read, data: data?.filter(({ uuid }) => !isRemoved(routineUrl(uuid))) };
}

export const useRoutine = (id: string | undefined) =>
  useFitnessQuery<Routine>(id ? serverPath`/routines/${id}` : null);

export const usePlan = () => useFitnessQuery<{ sessions: PlanSession[] }>('/plan');

const weekQuery = (monday: string) =>
  fitnessQuery<PlanWeek>('/plan/week', { week_start: monday, tz: deviceTimeZone() });

export const usePlanWeek = (monday: string) => useQuery(weekQuery(monday));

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

/**
 * Workouts, routines and the plan are saved in order: only one workout can run, it has what was last changed in its
 * routine, and an archived routine leaves the plan.
 */
export const workoutsScope = `${fitnessRoot}/workouts`;

export function useStartWorkout() {
  const params = useTodayParams();
  return useFitnessSave(
    (routine_id: string | undefined) =>
      listedIn(
        fitnessQuery<FitnessToday>('/today', params),
        create<Workout>({
          url: `${fitnessRoot}/workouts${routine_id ? '/from-routine' : ''}`,
          data: { routine_id },
          listed: { url: `${fitnessRoot}/today`, params, part: 'in_progress_workout' },
          shown: { status: 'in_progress' },
        }),
      ),
    {
      scope: workoutsScope,
      store: (workout, _, cache) => storeRunning(cache, () => workout),
      ifFailed: 'Could not start workout.',
      // The server names the running workout by its id.
      reasonOf: ({ detail }) => detail?.replace(/ \([\da-f-]{36}\)/, ''),
    },
  );
}

const exercises = fitnessList<ExerciseFields>('/exercises', {
  params: () => ({ q: '', include_archived: false }),
  sent: ({ name, category, measurement, muscle_groups, notes }) => ({
    name,
    category,
    measurement,
    muscle_groups,
    notes,
  }),
  texts: ['notes'],
});

export const useSaveExercise = (
  id: string | undefined,
  options: SaveOptions<Edit<ExerciseFields>>,
) => useSaveIn(exercises, id, options);

export const useArchiveExercise = () =>
  useFitnessSave((id: string) => remove(fitnessRoot + serverPath`/exercises/${id}`));

const routines = fitnessList<RoutineFields>('/routines', {
  async read(id) {
    const routine = await fitnessGet<Routine>(serverPath`/routines/${id}`);
    return { ...routine, exercises: knownByExercise(routine.exercises) };
  },
  method: 'PUT',
  sent: routineFields,
  texts: ['description'],
});

export const useSaveRoutine = (
  id: string | undefined,
  options: SaveOptions<Edit<RoutineFields>, Routine>,
) => useSaveIn(routines, id, { scope: workoutsScope, ...options });

export const useArchiveRoutine = () =>
  useFitnessSave(({ uuid }: Routine) => remove(routineUrl(uuid)), {
    scope: workoutsScope,
    ifFailed: ({ name }) => `Could not archive the routine “${name}”.`,
  });

export interface Plan {
  sessions: SessionFields[];
}

const changePlan = recordSender('fitness/plan', (_: Edit<Plan>) => ({
  read: async () => ({ sessions: (await fitnessGet<Plan>('/plan')).sessions.map(sessionFields) }),
  put: (data) => ({ url: `${fitnessRoot}/plan`, method: 'PUT', data }),
}));

/** The plan is sent whole, and each of its sessions gets a new id by that. */
export const useChangePlan = (options?: SaveOptions<Edit<Plan>>) =>
  useFitnessSave(changePlan, { scope: workoutsScope, ...options });

const noWeek: PlanWeek = { completed: 0, planned: 0, days: [] };

/** `shown` has the week without the sessions that are on their way out. */
export const useRemoveSession = (monday: string, sessions: PlanSession[]) =>
  useChanges<PlanWeek, PlanSession>(
    usePlanWeek(monday).data ?? noWeek,
    (removed) =>
      changePlan({
        from: { sessions: sessions.map(sessionFields) },
        to: { sessions: withoutSession(sessions, removed).map(sessionFields) },
      }),
    {
      of: weekQuery(monday).queryKey,
      scope: workoutsScope,
      changes: fitnessKeys.all,
      draw: ({ days, ...week }, removed) => ({
        ...week,
        days: days.map(({ date, sessions }, weekday) => ({
          date,
          sessions: withoutSession(
            sessions.map((session) => ({ ...session, weekday })),
            removed,
          ),
        })),
      }),
    },
  );

const reminderFields = (reminder: ReminderFields): ReminderFields => ({
  kind: reminder.kind,
  label: reminder.label,
  time_of_day: clockOf(reminder.time_of_day),
  weekdays: reminder.weekdays,
  timezone: reminder.timezone,
  enabled: reminder.enabled,
});

const reminders = fitnessList<ReminderFields>('/reminders', {
  read: (id) => fieldsAt({ read: `${fitnessRoot}/reminders`, id }, reminderFields),
  sent: reminderFields,
});

export const useSaveReminder = (
  id: string | undefined,
  options: SaveOptions<Edit<ReminderFields>>,
) => useSaveIn(reminders, id, options);

interface ReminderAction {
  reminder: FitnessReminder;
  action: 'switch' | 'delete';
}

/** `shown` has the reminders as they will be. */
export const useReminderAction = () =>
  useChanges<FitnessReminder[], ReminderAction>(
    useFitnessReminders().data ?? [],
    ({ reminder: { uuid: id, enabled }, action }) => {
      const url = fitnessRoot + serverPath`/reminders/${id}`;
      if (action === 'delete') return remove(url);
      const edit = { from: { enabled }, to: { enabled: !enabled } };
      return change({ url, method: 'PATCH', read: `${fitnessRoot}/reminders`, id, ...edit });
    },
    {
      of: fitnessQuery('/reminders').queryKey,
      changes: fitnessKeys.all,
      draw: (reminders, { reminder: { uuid, enabled }, action }) =>
        reminders.flatMap((one) => {
          if (one.uuid !== uuid) return one;
          return action === 'delete' ? [] : { ...one, enabled: !enabled };
        }),
      ifFailed: ({ reminder }) => `Could not change “${reminder.label}”.`,
    },
  );
