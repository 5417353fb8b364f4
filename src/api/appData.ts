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

/** Reads what a path of the server holds, out of the `data` that it comes in. */
export function readData<T>(url: string, signal?: AbortSignal, params?: object): Promise<T> {
  return requestData({ url, method: 'GET', params: { ...params }, signal });
}

/** Any request whose answer is needed: the record that a write made, say. */
export async function requestData<T>(request: ApiRequestConfig): Promise<T> {
  const answer = await apiRequest<{ data?: T } | undefined>(request);
  if (answer?.data === undefined) throw new TypeError('The answer holds no data.');
  return answer.data;
}

/** What a write asks of the server. */
export interface WriteRequest<Sent, Answered> {
  (sent: Sent): Promise<Answered>;
  /** Only a `keptWrite` has it. */
  waits?: WaitsForConnection | undefined;
}

/** What it takes for a write to wait while there is no connection. */
export type WaitsForConnection = <Sent, Answered>(
  cache: QueryClient,
  send: (sent: Sent) => Promise<Answered>,
  details: KeptDetails<Sent>,
) => Pick<
  MutationOptions<Answered, Error, Sent>,
  'mutationFn' | 'networkMode' | 'retry' | 'retryDelay' | 'meta'
>;

/** Whether a `keptWrite` found no connection, and waits for one. */
export const isCutOff = ({ meta, state }: Pick<Mutation, 'meta' | 'state'>): boolean =>
  meta?.kept !== undefined && state.status === 'pending' && state.failureCount > 0;

export type KeptDetails<Sent> = Pick<
  WriteOptions<Sent>,
  'changes' | 'scope' | 'mutationKey' | 'failedAfterLeaving'
>;

/** Deletes what a path holds. Once it is gone, by another device or a lost answer, that is done. */
export async function requestDeletion(url: string, data?: object): Promise<void> {
  try {
    await apiRequest({ url, method: 'DELETE', data });
  } catch (failure) {
    if (!(failure instanceof ApiError && failure.status === 404)) throw failure;
  }
}

export interface WriteOptions<Sent, Answered = unknown> {
  /** A key, or a list of keys: every read whose key begins so is made again. */
  changes: QueryKey | readonly QueryKey[];
  /** Those of them that the server can't answer again: the reads of a record that this deletes. */
  deletes?: QueryKey | undefined;
  /** Those of them that this write has no bearing on: they count as old, but stay as they are on view. */
  spares?: ((read: QueryKey, sent: Sent) => boolean) | undefined;
  /**
   * Writes with the same scope, such as the record's path, go out one at a time in the order made:
   * `request` runs when its turn has come. A single press may take its revision from the cache then.
   * A text edited over a while brings the one its edit began from, or it overwrites a newer text.
   */
  scope?: string | undefined;
  /** While one is under way `mutate` sends no other, whichever button or key asks for it. */
  single?: boolean | undefined;
  /** For a write that makes what must not stand there twice: where it is found if its answer is lost. */
  madeIn?: MadeIn<Sent, Answered> | undefined;
  /** For who follows a kind of writes from elsewhere. */
  mutationKey?: MutationKey | undefined;
  /** With "online" it waits while the device is offline; otherwise it fails at once. */
  networkMode?: NetworkMode | undefined;
  /** Puts the answer into the cache, before anything is read again. */
  store?: ((answer: Answered, sent: Sent, cache: QueryClient) => void) | undefined;
  /** The reads are made again after a failure too: a conflict means that they are old. */
  rereadsAfterFailure?: boolean | undefined;
  /** Of the writes that wait in one scope only the last reads again, however it ends. */
  rereadsOncePerBurst?: boolean | undefined;
  /** With false it is done when the server has answered, and the reads follow by themselves. */
  waitsForReads?: boolean | undefined;
  /**
   * A failure that no piece on view says is said by the shell. This gives its words, where they are
   * better than the screen's own, and what was typed.
   */
  failedAfterLeaving?: FailureWords<Sent> | undefined;
  /** Of a piece that says the failures of several writes. */
  failureView?: FailureView | undefined;
  /** Why nobody needs to hear of its failure. */
  staysSilent?: string | undefined;
  /** How that notice words the server's refusal. */
  reasonOf?: FailedSave['reasonOf'];
  /** Called when it is done, also when the piece that sent it has gone by then. */
  onSaved?: ((sent: Sent, answer: Answered) => void) | undefined;
}

export type FailureWords<Sent> = (
  sent: Sent,
) => Partial<Pick<FailedSave, 'message' | 'text' | 'key'>>;

/**
 * One write of an app. It is pending until the screens on view show what it changed, so that a dialog
 * closes onto fresh numbers. A failed one changes nothing, and is always said: by `WriteFailure`, a
 * dialog that is given the write, or the shell when they have gone.
 */
export function useWrite<Sent = void, Answered = unknown>(
  request: WriteRequest<Sent, Answered>,
  options: WriteOptions<Sent, Answered>,
) {
  const cache = useQueryClient();
  // The user may have gone on while the reads were made: only the latest step knows what is on view.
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
      // A piece shows the latest press only: of one record that counts, others failed each for itself.
      // A view that was given says each.
      const isLatest =
        scope !== undefined || failureView !== ownView || latestPress.current === isSameUser;
      if (!error || (isLatest && failureView.isSaid())) return;
      const retry = () => cache.getMutationCache().build(cache, write).execute(sent);
      reportFailedSave({ ...said, error, retry, isSameUser, reasonOf });
    },
  });
  return { ...mutation, failureView, ...usePendingAtOnce(mutation.mutateAsync, options.single) };
}

/** The query library says `isPending` in its next round: too late for half of a double click. */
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

/** The same write as the query library takes it, for sending one outside of a screen. */
export function writeOptions<Sent, Answered>(
  cache: QueryClient,
  request: WriteRequest<Sent, Answered>,
  options: Omit<WriteOptions<Sent, Answered>, 'failureView' | 'staysSilent' | 'single'> & {
    /** Tells its presses from those of others. */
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
      // By now the cache may hold what another user sees.
      if (isSameUser()) store?.(answer, sent, cache);
      await readAgain(cache, options, sent, deletes);
      onSaved?.(sent, answer);
      if (deletes) forgetOnceLeft(cache, deletes);
    },
    onError: async (_failure: Error, sent: Sent) => {
      if (options.rereadsAfterFailure || options.rereadsOncePerBurst) {
        // The failure is said at once: what made the write fail may hold up the reads as well.
        await readAgain(cache, { ...options, waitsForReads: false }, sent);
      }
    },
  };
}

/** Not before: a page that still shows the record would ask for it again. */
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

/** Whether the piece that calls this is still there to say that something failed. */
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

/** Whether another write waits behind the one of this scope that is ending. */
function isFollowed(cache: QueryClient, scope: string | undefined): boolean {
  if (scope === undefined) return false;
  return cache.isMutating({ predicate: ({ options }) => options.scope?.id === scope }) > 1;
}

/** The screens hear of a change in the cache only in its next round. */
export function screensHaveHeard(): Promise<void> {
  return new Promise((resolve) => notifyManager.schedule(resolve));
}
