import { keepPreviousData, type QueryClient } from '@tanstack/react-query';
import { useCallback } from 'react';
import type { PagedResult } from '#/api/apiRequest.ts';
import { change, create, fieldsAt, remove } from '#/api/calls.ts';
import { isSame } from '#/api/isSame.ts';
import type { Edit } from '#/api/merging.ts';
import { type Save, useSaves } from '#/api/saves.ts';
import { listedIn } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { type Addition, type OnTheirWay, useAsLeft, useOnTheirWay } from '#/api/useOnTheirWay.ts';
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
import { deviceTimeZone, toIsoDate } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { byTime, withFinished } from './plan/rules.ts';
import {
  type Category,
  clockOf,
  type Exercise,
  type ExerciseFields,
  type ExerciseHistory,
  type FitnessReminder,
  type FitnessToday,
  knownByExercise,
  type ReminderFields,
  type Routine,
  type RoutineFields,
  routineFields,
  type Workout,
} from './records.ts';

/** All queries and saves, except those of the plan and of a single workout, which have files of their own. */

const byName = (one: { name: string }, other: { name: string }) =>
  one.name.localeCompare(other.name);

const useTodayParams = () => ({ date: useToday(), tz: deviceTimeZone() });

export function useExerciseToday() {
  const { data, ...read } = useFitnessQuery<FitnessToday>('/today', useTodayParams(), true);
  const drawn = useDrawnWorkouts();
  if (!data) return { ...read, data };
  const { date, in_progress_workout: last, planned_sessions, reminders } = data;
  // One that has just ended may not be among the others yet.
  const all = drawn([last ?? [], data.workouts.filter(({ uuid }) => uuid !== last?.uuid)].flat());
  const workouts = all.filter(({ started_at }) => toIsoDate(started_at) === date);
  const hasTrained = workouts.some(({ status }) => status === 'completed');
  return {
    ...read,
    data: {
      date,
      workouts,
      in_progress_workout: all.find(({ status }) => status === 'in_progress') ?? null,
      planned_sessions: withFinished(planned_sessions, workouts),
      reminders: reminders.map((one) => ({
        ...one,
        satisfied: one.satisfied || (one.kind === 'workout' && hasTrained),
      })),
    },
  };
}

export function useExercises(q = '', category?: Category, includeArchived = false) {
  const params = { q, category, include_archived: includeArchived };
  const user_id = useCurrentUser()?.id ?? null;
  const draw = useCallback(
    (read: Exercise[], { list }: OnTheirWay) => {
      const isMeant = ({ name, category: own }: ExerciseFields) =>
        name.toLowerCase().includes(q.toLowerCase()) && [own, undefined].includes(category);
      const made = ({ id: uuid, values }: Addition<ExerciseFields>) =>
        isMeant(values) ? { ...values, uuid, user_id, is_archived: false } : undefined;
      return list(read, { at: `${fitnessRoot}/exercises`, made, inOrder: byName });
    },
    [q, category, user_id],
  );
  const query = fitnessQuery<Exercise[]>('/exercises', params);
  return useAsLeft({ ...query, placeholderData: keepPreviousData }, draw);
}

const exerciseUrl = (id: string) => fitnessRoot + serverPath`/exercises/${id}`;

export function useExercise(id: string) {
  const { data, ...read } = useFitnessQuery<Exercise>(serverPath`/exercises/${id}`);
  const { changed } = useOnTheirWay();
  return { ...read, data: data && (changed(data, exerciseUrl(id)) ?? data) };
}

export const useExerciseHistory = (id: string) =>
  useFitnessQuery<ExerciseHistory>(serverPath`/exercises/${id}/history`);

export function useWorkouts(page = 0) {
  const { data, ...read } = useFitnessQuery<PagedResult<Workout>>('/workouts', { page }, true);
  const drawn = useDrawnWorkouts();
  return { ...read, data: data && { ...data, page_items: drawn(data.page_items) } };
}

/** Ended at the press, also without a network. */
export function useDrawnWorkouts() {
  const { list } = useOnTheirWay();
  return (workouts: Workout[]) =>
    list(workouts, { at: `${fitnessRoot}/workouts` }).map((workout) =>
      workout.status === 'completed' && !workout.ended_at
        ? { ...workout, ended_at: new Date().toISOString() }
        : workout,
    );
}

const routineUrl = (id: string) => fitnessRoot + serverPath`/routines/${id}`;

export const useRoutines = () => useAsLeft(fitnessQuery<Routine[]>('/routines'), routinesAsLeft);

const routinesAsLeft = (read: Routine[], { list, isRemoved }: OnTheirWay) =>
  list<Routine, RoutineFields>(read, {
    at: `${fitnessRoot}/routines`,
    made: ({ id: uuid, values }) => ({
      ...values,
      uuid,
      exercises: knownByExercise(values.exercises),
    }),
    inOrder: byName,
  }).filter(({ uuid }) => !isRemoved(routineUrl(uuid)));

export function useRoutine(id = '') {
  const { data, ...read } = useFitnessQuery<Routine>(id ? serverPath`/routines/${id}` : null);
  const { changed } = useOnTheirWay();
  // Each change names its exercises so.
  const routine = data && { ...data, exercises: knownByExercise(data.exercises) };
  const drawn = routine && changed(routine, routineUrl(id));
  return { ...read, data: drawn === routine ? data : drawn };
}

export function useFitnessReminders() {
  const { data, ...read } = useFitnessQuery<FitnessReminder[]>('/reminders');
  const { list, isRemoved } = useOnTheirWay();
  const at = `${fitnessRoot}/reminders`;
  const made = ({ id: uuid, values }: Addition<ReminderFields>) => ({ ...values, uuid });
  const drawn = data && list(data, { at, made, inOrder: byTime });
  return { ...read, data: drawn?.filter(({ uuid }) => !isRemoved(`${at}/${uuid}`)) };
}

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

const startKey = [...fitnessKeys.all, 'start'];

/** A workout that is being started, wherever that was pressed. */
export const useComingWorkout = (): Save | undefined =>
  useSaves(
    ({ options, state }) => isSame(options.mutationKey, startKey) && state.status === 'pending',
  )[0];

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
      mutationKey: startKey,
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

export const useReminderAction = () =>
  useFitnessSave(
    ({ reminder: { uuid: id, enabled }, action }: ReminderAction) => {
      const url = fitnessRoot + serverPath`/reminders/${id}`;
      if (action === 'delete') return remove(url);
      const edit = { from: { enabled }, to: { enabled: !enabled } };
      return change({
        url,
        method: 'PATCH',
        read: `${fitnessRoot}/reminders`,
        id,
        ...edit,
      });
    },
    { ifFailed: ({ reminder }) => `Could not change “${reminder.label}”.` },
  );
