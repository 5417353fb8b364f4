import { type QueryClient, useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import type { PagedResult } from '#/api/apiRequest.ts';
import { change, create, fieldsAt, remove } from '#/api/calls.ts';
import { isSame } from '#/api/isSame.ts';
import type { Edit } from '#/api/merging.ts';
import { dismiss, factsOf, type Save, useSaves } from '#/api/saves.ts';
import { listedIn } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { getAccessToken, userIdOf } from '#/api/tokens.ts';
import { newLast, type OnTheirWay, useAsLeft } from '#/api/useOnTheirWay.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import {
  fitnessGet,
  fitnessKeys,
  fitnessList,
  fitnessPart,
  fitnessQuery,
  fitnessRoot,
  rowsAsLeft,
  useFitnessQuery,
  useFitnessSave,
  useSaveIn,
} from '#/apps/health/shared/fitness.ts';
import { deviceTimeZone } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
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

const useTodayParams = () => ({ date: useToday(), tz: deviceTimeZone() });

export const useExerciseToday = () =>
  useAsLeft(fitnessPart<FitnessToday>('/today', useTodayParams()), todayAsLeft);

/** A workout that is being deleted can't be resumed. */
function todayAsLeft(read: FitnessToday, { everywhere, isRemoved }: OnTheirWay): FitnessToday {
  const today = everywhere(read);
  const running = today.in_progress_workout;
  const isGone = running && isRemoved(`${fitnessRoot}/workouts/${running.uuid}`);
  return isGone ? { ...today, in_progress_workout: null } : today;
}

/** New exercises join the whole list; only the server knows which ones a search finds. */
export const useExercises = (q = '', category?: Category, includeArchived = false) =>
  useAsLeft(
    fitnessPart<Exercise[]>('/exercises', { q, category, include_archived: includeArchived }),
    includeArchived ? withArchived : q || category ? undefined : exercisesAsLeft,
  );

/** One that is being archived stays in this list. */
const withArchived = (read: Exercise[], { changed }: OnTheirWay) =>
  read.map((one) => changed(one, exerciseUrl(one.uuid)) ?? one);

const exercisesAsLeft = rowsAsLeft<Exercise, ExerciseFields>('/exercises', ({ id, values }) => ({
  ...values,
  uuid: id,
  user_id: userIdOf(getAccessToken()) ?? null,
  is_archived: false,
}));

export const useExercise = (id: string) => useFitnessQuery<Exercise>(serverPath`/exercises/${id}`);

/** Nothing is drawn into it: that would go through years of sets at every tick. */
export const useExerciseHistory = (id: string) =>
  useQuery(fitnessQuery<ExerciseHistory>(serverPath`/exercises/${id}/history`));

export const useWorkouts = (page = 0) =>
  useAsLeft(fitnessPart<PagedResult<Workout>>('/workouts', { page }));

const routineUrl = (id: string) => fitnessRoot + serverPath`/routines/${id}`;

export const useRoutines = () => useAsLeft(fitnessQuery<Routine[]>('/routines'), routinesAsLeft);

const routinesAsLeft = rowsAsLeft<Routine>('/routines', undefined, { inOrder: newLast });

export const useRoutine = (id: string | undefined) =>
  useFitnessQuery<Routine>(id ? serverPath`/routines/${id}` : null);

export const useFitnessReminders = () =>
  useAsLeft(fitnessQuery<FitnessReminder[]>('/reminders'), remindersAsLeft);

const remindersAsLeft = rowsAsLeft<FitnessReminder>('/reminders');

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
 * Routines, the plan and the start of a workout are saved in order: it has what was last changed in its routine, and
 * an archived routine leaves the plan.
 */
export const routinesScope = `${fitnessRoot}/routines`;

/** The key of saves that start a workout or end the one in progress: there is only one. */
export const runningKey = [...fitnessKeys.all, 'running'];

/** Such a save that is on its way, wherever it was pressed. */
export const useComingWorkout = (): Save | undefined =>
  useSaves(
    ({ options, state }) => isSame(options.mutationKey, runningKey) && state.status === 'pending',
  )[0];

const runningWorkout = `${fitnessRoot}/today/in_progress_workout`;

/** A start that was refused is over once the user is in the running workout, whichever link has led there. */
export function useEndRefusedStart(isRunning: boolean): void {
  const cache = useQueryClient();
  const [refused] = useSaves(
    (save) => save.state.status === 'error' && factsOf(save).call?.sets?.[0] === runningWorkout,
  );
  useEffect(() => {
    if (isRunning && refused) dismiss(cache, refused);
  }, [cache, isRunning, refused]);
}

export function useStartWorkout() {
  const params = useTodayParams();
  return useFitnessSave(
    (routine_id: string | undefined) => {
      const call = create<Workout>({
        url: `${fitnessRoot}/workouts${routine_id ? '/from-routine' : ''}`,
        data: { routine_id },
        listed: { url: `${fitnessRoot}/today`, params, part: 'in_progress_workout' },
        shown: { status: 'in_progress' },
      });
      // The next start takes the place of one that was refused.
      const listed = listedIn(fitnessQuery<FitnessToday>('/today', params), call);
      return { ...listed, sets: [runningWorkout] };
    },
    {
      scope: routinesScope,
      mutationKey: runningKey,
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

const exerciseUrl = (id: string) => fitnessRoot + serverPath`/exercises/${id}`;

export const useArchiveExercise = (options?: SaveOptions<string>) =>
  useFitnessSave((id: string) => remove(exerciseUrl(id)), options);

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
) => useSaveIn(routines, id, { scope: routinesScope, ...options });

export const useArchiveRoutine = () =>
  useFitnessSave(({ uuid }: Routine) => remove(routineUrl(uuid)), {
    scope: routinesScope,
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
      return change({ url, method: 'PATCH', read: `${fitnessRoot}/reminders`, id, ...edit });
    },
    { ifFailed: ({ reminder }) => `Could not change “${reminder.label}”.` },
  );
