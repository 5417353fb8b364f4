import { hashKey, type QueryClient, type QueryKey, useQueryClient } from '@tanstack/react-query';
import { useState, useSyncExternalStore } from 'react';
import {
  screensHaveHeard,
  type WaitsForConnection,
  type WriteOptions,
  type WriteRequest,
  writeOptions,
} from './appData.ts';
import { reportFailedSave } from './failedSaves.ts';
import { createFailureView } from './failureView.ts';
import type { Edit } from './newest.ts';
import { forgetOnUserChange, rememberUser } from './tokens.ts';

export interface QuickChangesOptions<Value>
  extends Pick<
    WriteOptions<object>,
    'changes' | 'spares' | 'scope' | 'mutationKey' | 'networkMode' | 'reasonOf'
  > {
  /** The key of the query that holds the record: each answer is stored there. */
  key: QueryKey;
  /**
   * How to load the latest version of the whole record, and how to send the changed one; `put` is also
   * given the loaded version, and returns the record as stored. Not needed for steps.
   */
  whole?: { read: () => Promise<Value>; put: (changed: Value, read: Value) => Promise<Value> };
  /** For changes of the whole record that wait for the network: a `keptWrite` of its `onNewest`. */
  kept?: WriteRequest<Edit<Value>, Value>;
  /** The shell's message when a change fails and no visible component shows it. */
  failedAfterLeaving?: string;
}

/** A function that returns the changed record, or a step with its own request. */
export type Change<Value> = ((record: Value) => Value) | Step<Value>;

export interface Step<Value> {
  /** Applies the step to the record on screen; without it nothing shows until the server has answered. */
  draw?: (record: Value) => Value;
  send: (base: Value) => Promise<Value>;
  /** For a step that waits for the network: the `keptWrite` that sends the same after a restart. */
  kept?: { by: { waits?: WaitsForConnection | undefined }; sent: object } | undefined;
}

/**
 * For a record that is changed in quick steps. Each change is shown at once, and sent in order, based on
 * the server's latest version; if one fails, only that one is undone. All components with the same `key`
 * share one queue, which continues after they unmount.
 */
export function useQuickChanges<Value>(read: Value, options: QuickChangesOptions<Value>) {
  const cache = useQueryClient();
  const queue = useSyncExternalStore(subscribe, () => queueOf<Value>(options.key));
  const [error, setError] = useState<unknown>(null);
  const [failureView] = useState(() => createFailureView(options.reasonOf));

  const changeAsync = async (change: Change<Value>): Promise<Value> => {
    const isSameUser = rememberUser();
    const send = () => queueChange(cache, read, change, options);
    setError(null);
    try {
      return await send();
    } catch (failure) {
      const {
        failedAfterLeaving: message = failureView.sentence() ?? 'Could not save your last change.',
        reasonOf,
      } = options;
      setError(failure);
      if (!failureView.isSaid())
        reportFailedSave({ message, error: failure, retry: send, isSameUser, reasonOf });
      throw failure;
    }
  };

  return {
    /** The record with all pending changes applied. */
    shown: queue?.shown ?? read,
    isPending: queue !== undefined,
    /** The last failure of this component's changes, until it makes the next one. */
    error,
    failureView,
    change: (change: Change<Value>): void => void changeAsync(change).catch(() => {}),
    /** Resolves with the server's answer, and rejects if this change fails. */
    changeAsync,
  };
}

/** A step that waits for the network. */
export const keptStep = <Sent extends object, Value>(
  by: WriteRequest<Sent, Value>,
  sent: Sent,
  draw: (record: Value) => Value,
): Step<Value> => ({ draw, send: () => by(sent), kept: { by, sent } });

interface Queue<Value> {
  /** The server's last answer. */
  base: Value;
  steps: readonly Step<Value>[];
  shown: Value;
}

const queues = new Map<string, object>();
const listeners = new Set<() => void>();
forgetOnUserChange(() => queues.clear());

export function queueOf<Value>(key: QueryKey): Queue<Value> | undefined {
  return queues.get(hashKey(key)) as Queue<Value> | undefined;
}

/** Adds a change to its record's queue; `read` is used if the cache does not hold the record. */
export async function queueChange<Value>(
  cache: QueryClient,
  read: Value,
  change: Change<Value>,
  {
    key,
    whole,
    kept,
    changes,
    spares,
    scope = hashKey(key),
    mutationKey,
    networkMode,
    failedAfterLeaving: message,
  }: QuickChangesOptions<Value>,
): Promise<Value> {
  const isSameUser = rememberUser();
  const stored = () => cache.getQueryData<Value>(key) ?? queueOf<Value>(key)?.base ?? read;
  const steps = () => queueOf<Value>(key)?.steps ?? [];
  const step =
    typeof change === 'function'
      ? wholeStep(change, queueOf<Value>(key)?.shown ?? stored(), { whole, kept })
      : { ...change };
  const moveOn = (base: Value) => {
    const others = steps().filter((other) => other !== step);
    if (isSameUser()) setQueue(key, base, others);
  };

  const sendInTurn = async () => {
    const base = await step.send(stored());
    if (!isSameUser()) return base;
    // A query that started before this answer would restore the old record.
    await cache.cancelQueries({ queryKey: key, exact: true });
    cache.setQueryData(key, base);
    await screensHaveHeard();
    moveOn(base);
    return base;
  };

  setQueue(key, queueOf<Value>(key)?.base ?? stored(), [...steps(), step]);
  const request: WriteRequest<object, Value> = Object.assign(sendInTurn, step.kept?.by);
  const write = writeOptions(cache, request, {
    changes,
    spares,
    scope,
    mutationKey,
    networkMode,
    failedAfterLeaving: message ? () => ({ message }) : undefined,
    rereadsOncePerBurst: true,
    waitsForReads: false,
  });
  try {
    return await cache
      .getMutationCache()
      .build(cache, write)
      .execute(step.kept?.sent ?? {});
  } catch (failure) {
    // Not undone earlier: a change that waits for the network stays visible until it finally fails.
    moveOn(stored());
    throw failure;
  }
}

function wholeStep<Value>(
  change: (record: Value) => Value,
  shown: Value,
  { whole, kept }: Pick<QuickChangesOptions<Value>, 'whole' | 'kept'>,
): Step<Value> {
  const send = async () => {
    if (!whole) throw new TypeError('A change needs `whole`, or to be a step.');
    const read = await whole.read();
    return whole.put(change(read), read);
  };
  const edit = kept && { by: kept, sent: { from: shown, to: change(shown) } };
  return { draw: change, send, kept: edit };
}

function setQueue<Value>(key: QueryKey, base: Value, steps: readonly Step<Value>[]): void {
  const shown = steps.reduce((record, { draw }) => draw?.(record) ?? record, base);
  if (steps.length) queues.set(hashKey(key), { base, steps, shown });
  else queues.delete(hashKey(key));
  for (const listener of listeners) listener();
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
