import { type QueryKey, useQueryClient } from '@tanstack/react-query';
import { isSame } from './isSame.ts';
import { type Save, useSaves } from './saves.ts';
import type { Call } from './senders.ts';
import { type CompleteSaveOptions, useSave } from './useSave.ts';

export interface ChangesOptions<Value, Sent> extends Omit<CompleteSaveOptions<Sent>, 'store'> {
  /**
   * The key of the query that holds the record. It is also the default `mutationKey`: all components with the
   * same one share the changes.
   */
  of: QueryKey;
  /** The record with one change. Drawing a change twice makes no difference. */
  draw: (record: Value, sent: Sent) => Value;
}

/**
 * Optimistic changes, for a record that is changed in quick steps: each is shown at once, and sent in its
 * turn. What fails is no longer shown.
 */
export function useChanges<Value extends object, Sent>(
  read: Value,
  callOf: (sent: Sent) => Call,
  { of, draw, ...options }: ChangesOptions<Value, Sent>,
) {
  const cache = useQueryClient();
  const { mutationKey = of } = options;
  const saving = useSave(callOf, {
    waitsForReads: false,
    ...options,
    mutationKey,
    store: (_answer, sent) => {
      // A query that started before this answer would bring the old record back.
      void cache.cancelQueries({ queryKey: of, exact: true });
      cache.setQueryData<Value>(of, (record) => record && draw(record, sent));
    },
  });
  // Drawn at once: the next press may start from what this one has set.
  const saves = useSaves(({ options }) => isSame(options.mutationKey, mutationKey));
  const pending = saves.filter(({ state }) => state.status === 'pending');
  const failures = saves.filter(({ state }) => state.status === 'error');
  const isInTurn = (save: Save) => save.options.scope?.id === options.scope;
  const isSaving = () => cache.isMutating({ predicate: isInTurn }) > 0;
  return {
    ...saving,
    isPending: pending.length > 0,
    shown: pending.reduce((record, { state }) => draw(record, state.variables as Sent), read),
    /** Waits for all that is on its way in the same `scope`, and resolves to whether all of it was saved. */
    allSaved: () =>
      new Promise<boolean>((resolve) => {
        const saves = cache.getMutationCache();
        const waitedFor = saves.findAll({ status: 'pending', predicate: isInTurn });
        const check = () => {
          if (isSaving()) return;
          stop();
          // One that gave way to a later one is off the list.
          resolve(waitedFor.every((one) => one.state.status === 'success' || !saves.has(one)));
        };
        const stop = saves.subscribe(check);
        check();
      }),
    /** For a component that shows the failures of single changes: give `SaveFailure` one of them. */
    failures: failures.map((save) => ({
      sent: save.state.variables as Sent,
      error: save.state.error,
      lastSave: save,
    })),
  };
}
