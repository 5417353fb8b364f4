import {
  type Mutation,
  type MutationKey,
  type MutationOptions,
  type NetworkMode,
  notifyManager,
  partialMatchKey,
  type QueryClient,
  type QueryKey,
  useMutation,
  useQueryClient,
} from '@tanstack/react-query';
import {
  type RefObject,
  useCallback,
  useEffect,
  useLayoutEffect,
  useReducer,
  useRef,
  useState,
} from 'react';
import { ApiError } from './ApiError.ts';
import { type ApiRequestConfig, apiRequest } from './apiRequest.ts';
import { afterSaving, rememberDrafts } from './drafts.ts';
import { type FailedSave, forgetFailedSave, reportFailedSave } from './failedSaves.ts';
import { createFailureView, type FailureView } from './failureView.ts';
import { type MadeIn, sendOnce } from './lostAnswers.ts';
import { rememberUser } from './tokens.ts';

/** Loads the data at a path of the server, unwrapped from its `data` member. */
export function readData<T>(url: string, signal?: AbortSignal, params?: object): Promise<T> {
  return requestData({ url, method: 'GET', params: { ...params }, signal });
}

/** Any request whose answer is needed, such as a write that returns the new record. */
export async function requestData<T>(request: ApiRequestConfig): Promise<T> {
  const answer = await apiRequest<{ data?: T } | undefined>(request);
  if (answer?.data === undefined) throw new TypeError('The answer holds no data.');
  return answer.data;
}

/** The request that a write sends to the server. */
export interface WriteRequest<Sent, Answered> {
  (sent: Sent): Promise<Answered>;
  /** Only set by `keptWrite`. */
  waits?: WaitsForConnection | undefined;
}

/** Gives the mutation options with which a write waits while there is no connection. */
export type WaitsForConnection = <Sent, Answered>(
  cache: QueryClient,
  send: (sent: Sent) => Promise<Answered>,
  details: KeptDetails<Sent>,
) => Pick<
  MutationOptions<Answered, Error, Sent>,
  'mutationFn' | 'networkMode' | 'retry' | 'retryDelay' | 'meta'
>;

/** Whether a `keptWrite` failed to connect and is waiting to try again. */
export const isCutOff = ({ meta, state }: Pick<Mutation, 'meta' | 'state'>): boolean =>
  meta?.kept !== undefined && state.status === 'pending' && state.failureCount > 0;

export type KeptDetails<Sent> = Pick<
  WriteOptions<Sent>,
  'changes' | 'scope' | 'mutationKey' | 'failedAfterLeaving'
>;

/** Deletes the record at a path. Succeeds too if it is already gone: deleted elsewhere, or a lost answer. */
export async function requestDeletion(url: string, data?: object): Promise<void> {
  try {
    await apiRequest({ url, method: 'DELETE', data });
  } catch (failure) {
    if (!(failure instanceof ApiError && failure.status === 404)) throw failure;
  }
}

export interface WriteOptions<Sent, Answered = unknown> {
  /** A query key, or a list of them: every query whose key starts with one is refetched. */
  changes: QueryKey | readonly QueryKey[];
  /** Those of them that would fail if refetched: the queries of the record that this deletes. */
  deletes?: QueryKey | undefined;
  /** Those of them that this write does not affect: marked as stale, but not refetched while in use. */
  spares?: ((read: QueryKey, sent: Sent) => boolean) | undefined;
  /**
   * Writes with the same scope, such as the record's path, are sent one at a time and in order:
   * `request` runs when its turn comes. A single press may take its revision from the cache then.
   * A text edited over a while must send the revision its edit began from, or it overwrites a newer text.
   */
  scope?: string | undefined;
  /** `mutate` does nothing while this write is pending, whichever button or key calls it. */
  single?: boolean | undefined;
  /** For a write that must not create its record twice: where to look for it if the answer is lost. */
  madeIn?: MadeIn<Sent, Answered> | undefined;
  /** For code elsewhere that observes this kind of write. */
  mutationKey?: MutationKey | undefined;
  /** With "online" it waits while the device is offline; otherwise it fails at once. */
  networkMode?: NetworkMode | undefined;
  /** Puts the answer into the cache, before anything is refetched. */
  store?: ((answer: Answered, sent: Sent, cache: QueryClient) => void) | undefined;
  /** Refetches after a failure too: a conflict means that the cached data is stale. */
  rereadsAfterFailure?: boolean | undefined;
  /** Of the writes queued in one scope, only the last refetches, whether it succeeds or fails. */
  rereadsOncePerBurst?: boolean | undefined;
  /** If false, the write is done as soon as the server answers, and does not wait for the refetches. */
  waitsForReads?: boolean | undefined;
  /**
   * The shell shows a failure that no visible component shows. This gives the shell its message, if
   * the screen's own is not good enough there, and the text that was typed.
   */
  failedAfterLeaving?: FailureWords<Sent> | undefined;
  /** For a component that shows the failures of several writes. */
  failureView?: FailureView | undefined;
  /** The reason why the user need not know about a failure, which is then not shown. */
  staysSilent?: string | undefined;
  /** Turns the server's error into the reason that is shown. */
  reasonOf?: FailedSave['reasonOf'];
  /** Called when the write is done, even if its component has unmounted by then. */
  onSaved?: ((sent: Sent, answer: Answered) => void) | undefined;
}

export type FailureWords<Sent> = (
  sent: Sent,
) => Partial<Pick<FailedSave, 'message' | 'text' | 'key'>>;

/**
 * One write of an app. It is pending until the visible screens show the change, so that a dialog
 * closes onto fresh data. A failed write changes nothing, and its failure is always shown: by
 * `WriteFailure`, by a dialog that is given the write, or by the shell when neither is visible.
 */
export function useWrite<Sent = void, Answered = unknown>(
  request: WriteRequest<Sent, Answered>,
  options: WriteOptions<Sent, Answered>,
) {
  const cache = useQueryClient();
  // The user may have moved on during the refetches: only the latest callback knows the current state.
  const latest = useRef(options.onSaved);
  useLayoutEffect(() => {
    latest.current = options.onSaved;
  });
  const [ownView] = useState(() => createFailureView(options.reasonOf));
  const failureView = options.failureView ?? ownView;
  const failedAfterLeaving = (sent: Sent) => ({
    message: failureView.sentence() ?? 'Could not save your last change.',
    ...options.failedAfterLeaving?.(sent),
  });
  const write = writeOptions(cache, request, {
    ...options,
    form: ownView,
    failedAfterLeaving,
    onSaved: (sent, answer) => afterSaving(sent, () => latest.current?.(sent, answer)),
  });
  const latestPress = useRef<() => boolean>(undefined);
  const mutation = useMutation({
    ...write,
    onMutate: (sent) => {
      rememberDrafts(sent);
      latestPress.current = rememberUser();
      return latestPress.current;
    },
    onSettled: (_answer, error, sent, isSameUser) => {
      const { staysSilent, reasonOf, scope } = options;
      if (staysSilent || !isSameUser) return;
      const said = failedAfterLeaving(sent);
      if (!error && said.key !== undefined) forgetFailedSave(said.key);
      // A component shows only the failure of its latest press. That is enough for writes to one record;
      // otherwise the shell reports the earlier ones. A `failureView` from outside shows them all.
      const isLatest =
        scope !== undefined || failureView !== ownView || latestPress.current === isSameUser;
      if (!error || (isLatest && failureView.isSaid())) return;
      const retry = () => cache.getMutationCache().build(cache, write).execute(sent);
      reportFailedSave({ ...said, error, retry, isSameUser, reasonOf });
    },
  });
  return { ...mutation, failureView, ...usePendingAtOnce(mutation.mutateAsync, options.single) };
}

/** The query library sets `isPending` in its next batch, which is too late to stop a double click. */
function usePendingAtOnce<Given extends unknown[], Answered>(
  send: (...given: Given) => Promise<Answered>,
  single = false,
) {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const underWay = useRef(0);
  const mutateAsync = useCallback(
    (...given: Given) => {
      underWay.current += 1;
      const answer = send(...given).finally(() => {
        underWay.current -= 1;
      });
      redraw();
      return answer;
    },
    [send],
  );
  const mutate = useCallback(
    (...given: Given) => {
      // The failure is in the write's `error`.
      if (!single || underWay.current === 0) mutateAsync(...given).catch(() => {});
    },
    [mutateAsync, single],
  );
  return { mutate, mutateAsync };
}

/** The same write as options for the query library, to send one outside a component. */
export function writeOptions<Sent, Answered>(
  cache: QueryClient,
  request: WriteRequest<Sent, Answered>,
  options: Omit<WriteOptions<Sent, Answered>, 'failureView' | 'staysSilent' | 'single'> & {
    /** Identifies the component that sends it. */
    form?: object;
  },
) {
  const { deletes, scope, madeIn, mutationKey, networkMode, store, onSaved } = options;
  const isSameUser = rememberUser();
  const send = (sent: Sent) =>
    madeIn ? sendOnce(cache, request, madeIn, sent, options.form) : request(sent);
  return {
    mutationFn: send,
    ...(scope !== undefined && { scope: { id: scope } }),
    ...(mutationKey && { mutationKey }),
    ...(networkMode && { networkMode }),
    ...request.waits?.(cache, send, options),
    onSuccess: async (answer: Answered, sent: Sent) => {
      // By now the cache may belong to another user.
      if (isSameUser()) store?.(answer, sent, cache);
      await readAgain(cache, options, sent, deletes);
      onSaved?.(sent, answer);
      if (deletes) forgetOnceLeft(cache, deletes);
    },
    onError: async (_failure: Error, sent: Sent) => {
      if (options.rereadsAfterFailure || options.rereadsOncePerBurst) {
        // Show the failure at once: whatever made the write fail may delay the refetches too.
        await readAgain(cache, { ...options, waitsForReads: false }, sent);
      }
    },
  };
}

/** Not earlier: a page that still shows the record would request it again. */
function forgetOnceLeft(cache: QueryClient, queryKey: QueryKey): void {
  const reads = cache.getQueryCache();
  const forget = () => {
    cache.removeQueries({ queryKey, type: 'inactive' });
    if (reads.findAll({ queryKey }).length === 0) stop();
  };
  const stop = reads.subscribe(({ type }) => {
    if (type === 'observerRemoved') forget();
  });
  forget();
}

/** Whether the calling component is still mounted, and so can show a failure. */
export function useIsShown(): RefObject<boolean> {
  const isShown = useRef(true);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);
  return isShown;
}

type Rereading<Sent> = Pick<
  WriteOptions<Sent>,
  'changes' | 'spares' | 'scope' | 'rereadsOncePerBurst' | 'waitsForReads'
>;

async function readAgain<Sent>(
  cache: QueryClient,
  { changes, spares, scope, rereadsOncePerBurst, waitsForReads = true }: Rereading<Sent>,
  sent: Sent,
  except?: QueryKey,
): Promise<void> {
  const keys = isListOfKeys(changes) ? changes : [changes];
  const isChanged = ({ queryKey }: { queryKey: QueryKey }) =>
    keys.some((key) => partialMatchKey(queryKey, key)) &&
    !(except && partialMatchKey(queryKey, except));
  if (spares) void cache.invalidateQueries({ predicate: isChanged, refetchType: 'none' });
  const reads = cache.invalidateQueries({
    predicate: (read) => isChanged(read) && !spares?.(read.queryKey, sent),
    refetchType: rereadsOncePerBurst && isFollowed(cache, scope) ? 'none' : 'active',
  });
  if (waitsForReads) await reads;
  await screensHaveHeard();
}

const isListOfKeys = (changes: QueryKey): changes is readonly QueryKey[] =>
  changes.every(Array.isArray);

/** Whether another write of this scope is queued behind the one that is ending. */
function isFollowed(cache: QueryClient, scope: string | undefined): boolean {
  if (scope === undefined) return false;
  return cache.isMutating({ predicate: ({ options }) => options.scope?.id === scope }) > 1;
}

/** Resolves once the components have been notified of a cache change, which happens in its next batch. */
export function screensHaveHeard(): Promise<void> {
  return new Promise((resolve) => notifyManager.schedule(resolve));
}
