import { type Mutation, onlineManager, type QueryClient } from '@tanstack/react-query';
import { randomId } from '#/platform/randomId.ts';
import { ApiError, ConnectionLost } from './ApiError.ts';
import {
  isCutOff,
  type KeptDetails,
  type WaitsForConnection,
  type WriteRequest,
  writeOptions,
} from './appData.ts';
import { type FailedSave, reportFailedSave } from './failedSaves.ts';
import {
  forgetWrite,
  isStillHeld,
  type StoredWrite,
  storedWrites,
  storeLastWrites,
  storeWrite,
  takeOverWrites,
} from './keptWriteStore.ts';
import { apiUrl } from './serverBase.ts';
import { forgetOnUserChange, getAccessToken, rememberUser, userIdOf } from './tokens.ts';
import { holdName, whenNotHeld } from './windowHolds.ts';

/** By name, to find the one that sends a write stored before a restart. */
const keptWrites = new Map<string, WriteRequest<object, unknown>>();

/**
 * The request of a write that waits while there is no connection. It is kept on this device until the
 * server has answered, even if the page is closed. So `send` must be defined at the top level of a
 * `client.ts` and use nothing but `sent`, which is plain data. The name is stored on devices: never
 * change it. After a restart nobody knows whether the last attempt succeeded: `again` then looks for the
 * record, so that it is not created twice. Pass true if the write may be repeated because it loads the
 * record first: it is then also kept if the page closes while it is being sent. A single request needs
 * no such care, as it outlives its page.
 */
export function keptWrite<Sent extends object, Answered>(
  name: string,
  send: (sent: Sent) => Promise<Answered>,
  again?: true | ((sent: Sent) => Promise<Answered | undefined>),
): WriteRequest<Sent, Answered> {
  const waits: WaitsForConnection = (cache, sendInTurn, details) => {
    follow(cache);
    return {
      mutationFn: (sent) => unlessSettled(sent as object, () => sendInTurn(sent)),
      // Always try once, even offline: the server may run on this machine.
      networkMode: 'offlineFirst',
      retry: (tries, failure) => gotNoAnswer(failure) && (tries > 0 || isOffline()),
      retryDelay: (tries) => (tries > 0 ? Math.min(15_000, 1000 * 2 ** tries) : 0),
      meta: { kept: { ...details, name }, mayRepeat: again === true },
    };
  };
  const write = Object.assign((sent: Sent) => send(sent), { waits });
  const find = typeof again === 'function' ? again : undefined;
  const sendLater = async (sent: Sent) => (await find?.(sent)) ?? send(sent);
  keptWrites.set(name, Object.assign(sendLater, { waits }) as WriteRequest<object, unknown>);
  return write;
}

/**
 * The same for a change that loads the record first and fails at once without a connection: it is kept
 * only if the page is closed before the server has answered.
 */
export function lastingWrite<Sent extends object, Answered>(
  name: string,
  send: (sent: Sent) => Promise<Answered>,
): WriteRequest<Sent, Answered> {
  const { waits: wait } = keptWrite(name, send, true);
  const waits: WaitsForConnection = (...given) => ({ meta: wait?.(...given).meta });
  return Object.assign((sent: Sent) => send(sent), { waits });
}

/** A proxy's message that it can't reach the server does not count as an answer either. */
const gotNoAnswer = (failure: Error) =>
  failure instanceof ConnectionLost ||
  failure.name === 'TimeoutError' ||
  (failure instanceof ApiError && [502, 503, 504].includes(failure.status));

function isOffline(): boolean {
  // The query library is notified only of changes, and the page may have been opened offline.
  if (navigator.onLine === false) onlineManager.setOnline(false);
  return !onlineManager.isOnline();
}

/** The user who made each write, so that it is never sent as another user. */
const owners = new WeakMap<object, string>();
const currentOwner = () => `${apiUrl('')}:${userIdOf(getAccessToken())}`;

/** The writes waiting in this window, by their variables. */
const waiting = new Map<object, StoredWrite>();

async function unlessSettled<Answered>(
  sent: object,
  send: () => Promise<Answered>,
): Promise<Answered> {
  const owner = owners.get(sent) ?? currentOwner();
  owners.set(sent, owner);
  const write = waiting.get(sent);
  // In a browser without locks, another window may have sent it while this one was suspended.
  if (write && !(await isStillHeld(write))) throw new Error('Another window has saved this.');
  // Its user has signed out: the stored copy is sent after their next sign-in.
  if (owner !== currentOwner()) return new Promise(() => {});
  return send();
}

/** While the name is held, other windows know that this one is open and sends its own writes. */
let holder: { name: string; letGo: () => void } | undefined;

forgetOnUserChange(() => {
  holder?.letGo();
  holder = undefined;
  for (const sent of waiting.keys()) owners.set(sent, 'a later sign-in');
  waiting.clear();
});

function holderOfThisWindow(): string {
  if (!holder) {
    const name = `ostrel-kept-writes:${randomId()}`;
    holder = { name, letGo: holdName(name) };
  }
  return holder.name;
}

type AnyMutation = Mutation<unknown, Error, unknown, unknown>;

const followed = new WeakSet<QueryClient>();

/** Stores each write as soon as it has to wait, with everything queued behind it. */
function follow(cache: QueryClient): void {
  if (followed.has(cache)) return;
  followed.add(cache);
  const mutations = cache.getMutationCache();
  const underWay = () =>
    mutations.findAll({ status: 'pending', predicate: ({ meta }) => !!meta?.kept });
  mutations.subscribe(({ type, mutation }) => {
    if (type !== 'updated' || !mutation.meta?.kept) return;
    if (mutation.state.status !== 'pending') forget(mutation);
    const all = underWay();
    if (!all.some(isCutOff)) return;
    for (const one of all) if (isCutOff(one) || one.state.isPaused) keep(one);
  });

  let isClosing = false;
  const keepLast = () => {
    const left = underWay().filter(
      ({ state, meta }) =>
        !waiting.has(state.variables as object) && (state.isPaused || meta?.mayRepeat === true),
    );
    if (isClosing && left.length > 0) storeLastWrites(left.map(storedForm), holderOfThisWindow());
  };
  globalThis.window?.addEventListener('pagehide', () => {
    isClosing = true;
    keepLast();
  });
  globalThis.window?.addEventListener('pageshow', () => {
    // The page was restored from the back/forward cache, and sends all that itself.
    if (isClosing) storeLastWrites([], holderOfThisWindow());
    isClosing = false;
  });
  // Follows `pagehide`, and makes the visible fields save what was typed.
  globalThis.window?.addEventListener('visibilitychange', keepLast);
}

function keep(mutation: AnyMutation): void {
  const write = storedForm(mutation);
  if (waiting.has(write.sent)) return;
  waiting.set(write.sent, write);
  // If the browser can't store it, it waits only as long as the page is open.
  storeWrite(write).catch(() => waiting.delete(write.sent));
}

function storedForm({ mutationId, state, meta }: AnyMutation): StoredWrite {
  const sent = state.variables as object;
  const kept = meta?.kept as KeptDetails<object> & { name: string };
  const held = holderOfThisWindow();
  return {
    id: [state.submittedAt, mutationId, held],
    owner: currentOwner(),
    holder: held,
    name: kept.name,
    sent,
    scope: kept.scope,
    changes: kept.changes,
    mutationKey: kept.mutationKey,
    failure: kept.failedAfterLeaving?.(sent) ?? {},
  };
}

function forget({ state }: AnyMutation): void {
  const write = waiting.get(state.variables as object);
  if (!write) return;
  waiting.delete(write.sent);
  forgetWrite(write).catch(() => {});
}

/**
 * Sends the writes that were still waiting when their window was closed, in their original order. An
 * open window sends its own; this one takes them over when that window closes.
 */
export async function sendKeptWrites(
  cache: QueryClient,
  reasonOf: FailedSave['reasonOf'],
): Promise<void> {
  const owner = currentOwner();
  const holders = new Set((await storedWrites(owner)).map((write) => write.holder));
  for (const from of holders) {
    const takeOver = async () => {
      if (owner !== currentOwner() || from === holder?.name) return;
      const isMeant = (write: StoredWrite) =>
        write.owner === owner && write.holder === from && keptWrites.has(write.name);
      const writes = await takeOverWrites(isMeant, holderOfThisWindow());
      for (const write of writes) sendAgain(cache, write, reasonOf);
    };
    // Not awaited: the other window may be open for days.
    whenNotHeld(from, takeOver);
  }
}

function sendAgain(cache: QueryClient, write: StoredWrite, reasonOf: FailedSave['reasonOf']): void {
  const request = keptWrites.get(write.name);
  if (!request) return;
  const { sent, failure } = write;
  const options = {
    ...writeOptions(cache, request, {
      ...write,
      failedAfterLeaving: () => failure,
      rereadsAfterFailure: true,
      rereadsOncePerBurst: true,
    }),
    retry: (_tries: number, failure: Error) => gotNoAnswer(failure),
  };
  const isSameUser = rememberUser();
  const send = () => cache.getMutationCache().build(cache, options).execute(sent);
  waiting.set(sent, write);
  send().catch((error: unknown) => {
    const message = 'Could not save a change that waited for the network.';
    reportFailedSave({ message, ...failure, error, retry: send, isSameUser, reasonOf });
  });
}
