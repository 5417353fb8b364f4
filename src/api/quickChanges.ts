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
  /** The read that holds the record: each answer is stored there. */
  key: QueryKey;
  /**
   * How the whole record is read as the server has it, and how it is sent, with the read one beside it;
   * `put` gives the record as it then is. Steps need none.
   */
  whole?: { read: () => Promise<Value>; put: (changed: Value, read: Value) => Promise<Value> };
  /** For changes of the whole that wait for the network: a `keptWrite` of its `onNewest`. */
  kept?: WriteRequest<Edit<Value>, Value>;
  /** What the shell's notice says when a change fails and no piece on view says so. */
  failedAfterLeaving?: string;
}

/** A function that says what to make of the record, or a step with a request of its own. */
export type Change<Value> = ((record: Value) => Value) | Step<Value>;

export interface Step<Value> {
  /** Without it nothing is drawn ahead. */
  draw?: (record: Value) => Value;
  send: (base: Value) => Promise<Value>;
  /** For one that waits for the network: the `keptWrite` that does the same at a later start. */
  kept?: { by: { waits?: WaitsForConnection | undefined }; sent: object } | undefined;
}

/**
 * A record that is changed in quick steps. Each change is drawn at once and made in its turn, on the
 * record as the server has it then; one that fails is taken back alone. All pieces that name the same `key`
 * share one queue, which runs on when they are gone.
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
    /** The record with all changes that are still under way. */
    shown: queue?.shown ?? read,
    isPending: queue !== undefined,
    /** The last failure of this piece's changes, until it makes the next. */
    error,
    failureView,
    change: (change: Change<Value>): void => void changeAsync(change).catch(() => {}),
    /** Gives the server's answer, and fails when this change does. */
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
  /** What the server said last. */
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

/** Adds a change to its record's queue; `read` stands in while the cache does not hold the record. */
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
    // A read that began before this answer would put the old record back.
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
    // Not at the first try: what waits for the network is drawn until then.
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
