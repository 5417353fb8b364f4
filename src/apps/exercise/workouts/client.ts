import type { QueryClient, QueryKey } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import { useIsShown, type WriteOptions } from '#/api/appData.ts';
import { madeIn, saysAll } from '#/api/lostAnswers.ts';
import { type Edit, onNewest } from '#/api/newest.ts';
import { queueOf, useQuickChanges } from '#/api/quickChanges.ts';
import { serverPath } from '#/api/serverPath.ts';
import {
  fitnessDelete,
  fitnessGet,
  fitnessKeys,
  fitnessQuery,
  fitnessRequest,
  useFitnessMutation,
} from '#/apps/health/shared/fitness.ts';
import { storeRunning } from '../client.ts';
import {
  hasPart,
  type Routine,
  type SetChanges,
  type Workout,
  type WorkoutDetails,
  withSet,
} from '../records.ts';

/** The writes of one workout. They share a scope, so that "Add set" waits for the field that it blurs. */

const pathOf = (id: string) => serverPath`/workouts/${id}`;
const entryPath = (id: string, entry: string) => serverPath`/workouts/${id}/exercises/${entry}`;
const setPath = (id: string, entry: string, set: string) =>
  entryPath(id, entry) + serverPath`/sets/${set}`;

/**
 * For "Last time", the page fetches each exercise's whole history, which no write of this workout changes.
 * While the page is open, the histories are only marked as stale, not refetched at every tick.
 */
function useTurnOf(id: string) {
  const isShown = useIsShown();
  return {
    scope: `fitness-workout-${id}`,
    spares: ([, , path]: QueryKey) => isShown.current && String(path).endsWith('/history'),
  };
}

/** Changes to sets show at once and are sent in order. If one fails, only that change is reverted. */
export function useSetUpdate(workout: Workout) {
  const id = workout.uuid;
  const key = fitnessQuery(pathOf(id)).queryKey;
  const { shown, isPending, changeAsync, failureView } = useQuickChanges(workout, {
    key,
    changes: fitnessKeys.all,
    ...useTurnOf(id),
    mutationKey: ['fitness', 'sets', id],
    failedAfterLeaving: 'Could not save your last set.',
  });
  // Kept until the same value is retried or saved, or its set is gone. Another change that succeeds must
  // not hide it.
  const [failure, setFailure] = useState<{ of: string; setId: string; error: unknown } | null>(
    null,
  );
  const lastSave = useRef<Promise<boolean>>(null);

  const update = (entryId: string, setId: string, changes: SetChanges) => {
    const of = [setId, ...Object.keys(changes)].join();
    const draw = (base: Workout) => withSet(base, entryId, setId, changes);
    const send = async (base: Workout) => {
      await fitnessRequest(setPath(id, entryId, setId), 'PATCH', changes);
      return draw(base);
    };
    const forgetFailure = () => setFailure((last) => (last?.of === of ? null : last));
    forgetFailure();
    lastSave.current = changeAsync({ draw, send }).then(
      () => {
        forgetFailure();
        return true;
      },
      (error: unknown) => {
        setFailure({ of, setId, error });
        return false;
      },
    );
  };
  /** Continues once the pending change is saved. If that fails, the user has to see the failure first. */
  const afterSaving = async (goOn: () => void) => {
    if (!queueOf(key) || (await lastSave.current)) goOn();
  };
  const error = failure && hasPart(shown, failure.setId) ? failure.error : null;
  return { shown, isPending, update, afterSaving, error, failureView };
}

export type EntryAction =
  | { kind: 'move'; position: number }
  | { kind: 'remove' }
  | { kind: 'addSet' }
  | { kind: 'removeSet'; setId: string };

type Asked = EntryAction & { entryId: string };

export function useEntryAction(workout: Workout) {
  const id = workout.uuid;
  const write = useFitnessMutation(
    (action: Asked) => {
      const entry = entryPath(id, action.entryId);
      switch (action.kind) {
        case 'move':
          return fitnessRequest(entry, 'PATCH', { position: action.position });
        case 'remove':
          return fitnessDelete(entry);
        case 'addSet':
          return fitnessRequest(`${entry}/sets`, 'POST');
        case 'removeSet':
          return fitnessDelete(setPath(id, action.entryId, action.setId));
      }
    },
    {
      ...useTurnOf(id),
      rereadsAfterFailure: true,
      madeIn: madeIn(
        fitnessQuery<Workout>(pathOf(id)),
        ({ exercises }, { kind, entryId }: Asked) =>
          (kind === 'addSet' && exercises.find(({ uuid }) => uuid === entryId)?.sets) || [],
      ),
    },
  );
  // If the entry or set was removed on another device, its failure is no longer relevant.
  const { variables: last } = write;
  const isOver = last && !hasPart(workout, last.kind === 'removeSet' ? last.setId : last.entryId);
  return { ...write, error: isOver ? null : write.error };
}

const storeEndOf = (id: string) => (_answer: unknown, _sent: unknown, cache: QueryClient) =>
  storeRunning(cache, (running) => (running?.uuid === id ? null : running));

export function useAddEntry(id: string, onSaved: () => void) {
  const workout = fitnessQuery<Workout>(pathOf(id));
  return useFitnessMutation(
    (exercise_id: string) => fitnessRequest(`${pathOf(id)}/exercises`, 'POST', { exercise_id }),
    {
      ...useTurnOf(id),
      madeIn: madeIn(workout, ({ exercises }, sent: string) =>
        exercises.filter(({ exercise_id }) => exercise_id === sent),
      ),
      onSaved,
    },
  );
}

/** Applies the user's changes of the details to the server's latest version of the workout. */
function useDetailsWrite(
  id: string,
  put: (details: WorkoutDetails) => Promise<unknown>,
  options: Partial<WriteOptions<Edit<Partial<WorkoutDetails>>>>,
) {
  const read = () => fitnessGet<Workout>(pathOf(id));
  const request = onNewest<WorkoutDetails, unknown>({ read, put, texts: ['notes'] });
  return useFitnessMutation(request, { ...useTurnOf(id), ...options });
}

export const useEditWorkout = (id: string, onSaved: () => void) =>
  useDetailsWrite(
    id,
    ({ title, notes, perceived_effort, started_at, ended_at }) => {
      const details = { title, notes, perceived_effort, started_at, ended_at };
      return fitnessRequest(pathOf(id), 'PATCH', details);
    },
    { onSaved },
  );

export const useFinishWorkout = (id: string, onSaved: () => void) =>
  useDetailsWrite(
    id,
    ({ notes, perceived_effort }) =>
      fitnessRequest(`${pathOf(id)}/finish`, 'POST', { notes, perceived_effort }),
    { store: storeEndOf(id), onSaved },
  );

export function useSaveAsRoutine(id: string, onSaved: () => void) {
  const routines = fitnessQuery<Routine[]>('/routines');
  return useFitnessMutation(
    (name: string) => fitnessRequest(`${pathOf(id)}/save-as-routine`, 'POST', { name }),
    {
      madeIn: madeIn(routines, (all, sent: string) =>
        all.filter((one) => saysAll(one, { name: sent })),
      ),
      onSaved,
    },
  );
}

export const useDeleteWorkout = (id: string, onSaved: () => void) =>
  useFitnessMutation(() => fitnessDelete(pathOf(id)), {
    ...useTurnOf(id),
    deletes: fitnessQuery(pathOf(id)).queryKey,
    store: storeEndOf(id),
    onSaved,
  });
