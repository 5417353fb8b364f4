import { type Query, type QueryClient, type QueryKey, useQueryClient } from '@tanstack/react-query';
import { unlessGone } from '#/api/ApiError.ts';
import { useIsShown } from '#/api/appData.ts';
import { changeRecord, create, mergeIntoNewest, remove, setValues } from '#/api/calls.ts';
import { type Edit, editTo, pick } from '#/api/merging.ts';
import { attempt, changeSender, drawnAs, instantIfWaited, listedIn } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useChanges } from '#/api/useChanges.ts';
import { newLast, type OnTheirWay, useAsLeft } from '#/api/useOnTheirWay.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import {
  fitnessGet,
  fitnessKeys,
  fitnessQuery,
  fitnessRoot,
  useFitnessSave,
} from '#/apps/health/shared/fitness.ts';
import { runningKey, storeRunning } from '../client.ts';
import {
  type EntryMove,
  type Exercise,
  inPlace,
  type Routine,
  type SetChanges,
  type Workout,
  type WorkoutDetails,
  type WorkoutExercise,
  type WorkoutSet,
  withMovedEntry,
  withSet,
} from '../records.ts';

/** The saves of a single workout. They are sent in order: "Add set" waits for the field that it blurs. */

const pathOf = (id: string) => serverPath`/workouts/${id}`;
const urlOf = (id: string) => fitnessRoot + pathOf(id);
const entryUrl = (id: string, entry: string) => urlOf(id) + serverPath`/exercises/${entry}`;
const setUrl = (id: string, entry: string, set: string) =>
  entryUrl(id, entry) + serverPath`/sets/${set}`;

const scopeOf = (id: string) => `fitness-workout-${id}`;

/**
 * For "Last time", the page fetches each exercise's whole history, which no save of this workout changes.
 * While the page is open, the histories are only marked as stale, not refetched at every tick.
 */
function useTurnOf(id: string) {
  const isShown = useIsShown();
  return {
    scope: scopeOf(id),
    spares: ([, , path]: QueryKey) => isShown.current && String(path).endsWith('/history'),
  };
}

export const useWorkout = (id: string) =>
  useAsLeft(fitnessQuery<Workout>(pathOf(id)), workoutAsLeft, urlOf(id));

type NewEntry = Pick<WorkoutExercise, 'exercise_id' | 'exercise_name' | 'measurement'>;

function workoutAsLeft(read: Workout, { everywhere, list }: OnTheirWay): Workout {
  const workout = everywhere(read);
  const exercises = list<WorkoutExercise, NewEntry>(workout.exercises, {
    at: `${urlOf(read.uuid)}/exercises`,
    made: ({ id: uuid, values }) => ({ ...values, uuid, sets: [] }),
    inOrder: newLast,
  }).map((entry) => {
    const sets = list(entry.sets, {
      at: `${entryUrl(read.uuid, entry.uuid)}/sets`,
      made: ({ id: uuid }) => ({ ...newSet, uuid }),
      inOrder: newLast,
    });
    return sets === entry.sets ? entry : { ...entry, sets: sets.map(inPlace) };
  });
  return { ...workout, exercises };
}

/** The server decides what a new set starts with. */
const newSet = {
  position: 0,
  is_warmup: false,
  completed: false,
  reps: null,
  weight_kg: null,
  distance_m: null,
  duration_seconds: null,
};

export interface SetChange {
  entryId: string;
  /** The set as it is shown. */
  set: WorkoutSet;
  /** Null removes it. */
  to: SetChanges | null;
}

/** The sets of all exercises in a workout. */
const allSets = 'exercises.sets';

/** A set that was removed on another device needs no change any more. */
const changeSet = changeSender('fitness/set', (sent: Parameters<typeof changeRecord>[0], memory) =>
  changeRecord(sent, memory).catch(unlessGone),
);

/** Changes to sets show at once and are sent in order. If one fails, only that change is reverted. */
export const useSetChanges = (workout: Workout) =>
  useChanges<Workout, SetChange>(
    workout,
    ({ entryId, set, to }) => {
      const url = setUrl(workout.uuid, entryId, set.uuid);
      if (!to) return remove(url);
      const place = { read: urlOf(workout.uuid), id: set.uuid, part: allSets };
      return changeSet({ url, method: 'PATCH', ...place, ...editTo<SetChanges>(set, to) });
    },
    {
      of: fitnessQuery(pathOf(workout.uuid)).queryKey,
      changes: fitnessKeys.all,
      ...useTurnOf(workout.uuid),
      draw: (shown, { entryId, set, to }) => withSet(shown, entryId, set.uuid, to),
      ifFailed: ({ to }) => (to ? 'Could not save your last set.' : 'Could not remove a set.'),
    },
  );

/** Each move and removal shows at once, so that the next one can build on it. */
export const useEntryOrder = (workout: Workout) => {
  const of = fitnessQuery(pathOf(workout.uuid)).queryKey;
  return useChanges<Workout, EntryMove>(
    workout,
    ({ entryId, position }) => {
      const url = entryUrl(workout.uuid, entryId);
      return position === undefined ? remove(url) : setValues('PATCH', url, { position });
    },
    {
      of,
      mutationKey: [...of, 'order'],
      changes: fitnessKeys.all,
      ...useTurnOf(workout.uuid),
      draw: withMovedEntry,
      ifFailed: 'Could not change the list of your exercises.',
    },
  );
};

export const useSetAction = ({ uuid: id }: Pick<Workout, 'uuid'>) =>
  useFitnessSave(
    ({ entryId }: Pick<SetChange, 'entryId'>) =>
      listedIn(
        fitnessQuery(pathOf(id)),
        create({
          url: `${entryUrl(id, entryId)}/sets`,
          data: {},
          // Another exercise may get a set meanwhile.
          listed: { url: urlOf(id), part: `exercises.${entryId}.sets` },
          shown: { completed: false },
        }),
      ),
    useTurnOf(id),
  );

export function useAddEntry(id: string) {
  const cache = useQueryClient();
  return useFitnessSave((exercise_id: string) => {
    const url = `${urlOf(id)}/exercises`;
    const call = create({ url, data: { exercise_id }, listed: { url: urlOf(id) } });
    // Whoever picks an exercise has its list.
    const lists = cache.getQueriesData<Exercise[]>({ predicate: isExerciseList });
    const picked = lists.flatMap(([, list = []]) => list).find(({ uuid }) => uuid === exercise_id);
    const { name: exercise_name, measurement } = picked ?? {};
    return listedIn(fitnessQuery(pathOf(id)), drawnAs(call, url, { exercise_name, measurement }));
  }, useTurnOf(id));
}

const isExerciseList = ({ queryKey: [, , path] }: Query) => path === '/exercises';

const detailsOf = ({ title, notes, perceived_effort, started_at, ended_at }: WorkoutDetails) => ({
  title,
  notes,
  perceived_effort,
  started_at,
  ended_at,
});

type DetailsEdit = Edit<Partial<WorkoutDetails & Pick<Workout, 'status'>>>;

/** Only its status tells that a workout is finished. */
const finished = ({ from, to }: DetailsEdit): DetailsEdit => ({
  from: { ...from, status: 'in_progress' },
  to: { ...to, status: 'completed' },
});

const saveDetails = changeSender(
  'fitness/workout',
  ({ id, finishes, ...changes }: DetailsEdit & { id: string; finishes: boolean }, memory) =>
    mergeIntoNewest(
      {
        read: async () => {
          const workout = await fitnessGet<Workout>(pathOf(id));
          return { ...detailsOf(workout), status: workout.status };
        },
        put: async ({ status: _, ...details }) => {
          const url = urlOf(id);
          const edit = (data: object) => attempt<Workout>(memory, { url, method: 'PATCH', data });
          if (!finishes) return edit(details);
          const data = pick(details, ['notes', 'perceived_effort']);
          const end = { url: `${url}/finish`, method: 'POST', data } as const;
          const finished = await attempt<Workout>(memory, end);
          // The server ends it when it is told. If that had to wait, it ended when the user pressed.
          const ended_at = details.ended_at ?? instantIfWaited(memory);
          const isLate = ended_at && Date.parse(details.started_at) < Date.parse(ended_at);
          return isLate ? edit({ ...details, ended_at }) : finished;
        },
        texts: ['notes'],
      },
      changes,
      memory,
    ),
  { aboutOf: ({ id }) => urlOf(id) },
);

export const useSaveWorkout = (
  { uuid: id }: Workout,
  mode: 'finish' | 'edit',
  options: SaveOptions<DetailsEdit>,
) => {
  const finishes = mode === 'finish';
  return useFitnessSave(
    (edit: DetailsEdit) => {
      if (!finishes) return saveDetails({ id, finishes, ...edit });
      const { notes, perceived_effort } = edit.to;
      const finishing = saveDetails({ id, finishes, ...finished(edit) });
      // It is in progress until the server has answered.
      return drawnAs(finishing, urlOf(id), { notes, perceived_effort });
    },
    {
      ...useTurnOf(id),
      ...(finishes && endOf(id, { status: 'completed' })),
      ifFailed: 'Could not save workout.',
      textOf: ({ to }) => to.notes,
      ...options,
    },
  );
};

/** For a save that ends the workout in progress. `left` is how its page shows it, which may not be read again. */
const endOf = (id: string, left: Partial<Workout> = {}) => ({
  mutationKey: runningKey,
  store: (_answer: unknown, _sent: unknown, cache: QueryClient) => {
    storeRunning(cache, (running) => (running?.uuid === id ? null : running));
    cache.setQueryData<Workout>(
      fitnessQuery(pathOf(id)).queryKey,
      (workout) => workout && { ...workout, ...left },
    );
  },
});

export const useSaveAsRoutine = (id: string, options: SaveOptions<{ name: string }>) =>
  useFitnessSave(
    (data: { name: string }) =>
      listedIn(
        fitnessQuery<Routine[]>('/routines'),
        create({
          url: `${urlOf(id)}/save-as-routine`,
          data,
          listed: { url: `${fitnessRoot}/routines` },
        }),
      ),
    {
      scope: scopeOf(id),
      ifFailed: ({ name }) => `Could not save the routine “${name}”.`,
      ...options,
    },
  );

export const useDeleteWorkout = ({ uuid: id, status, notes }: Workout) =>
  useFitnessSave<void>(() => remove(urlOf(id), { notes }), {
    ...useTurnOf(id),
    ...(status === 'in_progress' && endOf(id)),
    deletes: fitnessQuery(pathOf(id)).queryKey,
    source: `delete ${urlOf(id)}`,
  });
