import {
  dehydrate,
  hashKey,
  hydrate,
  type Mutation,
  type MutationFunctionContext,
  type MutationKey,
  onlineManager,
  type QueryClient,
  type QueryKey,
  useQueryClient,
} from '@tanstack/react-query';
import { useCallback, useSyncExternalStore } from 'react';
import { randomId } from '#/platform/randomId.ts';
import { ApiError, errorText } from './ApiError.ts';
import type { Edit } from './merging.ts';
import { readAgain } from './readAgain.ts';
import {
  forgetSave,
  type StoredSave,
  storedSaves,
  storeSave,
  takeOverSaves,
} from './savesOnDevice.ts';
import {
  type Call,
  deliver,
  gotNoAnswer,
  isGoneWith,
  isSenderKnown,
  type Memory,
  pressNow,
  replaces,
  takeOutReplaced,
} from './senders.ts';
import { apiUrl } from './serverBase.ts';
import { forgetOnUserChange, getAccessToken, userIdOf } from './tokens.ts';
import { holdName, whenNotHeld } from './windowHolds.ts';

/**
 * A save is what one press, or one pause in typing, sends. All saves are mutations of the query library:
 * forms, fields, the shell's notice and the store on this device look into its cache, and keep no lists of
 * their own. A save stays there until it is answered or dismissed.
 */
export type Save = Mutation<unknown, Error, unknown, unknown>;

/** What a save carries as its `meta`: plain data, kept with it on this device. */
export interface SaveFacts {
  id: string;
  /** The form, button or field that it was sent from. */
  source: string;
  /** The record that shows it while it is on its way. */
  drawnIn?: string | undefined;
  /** The server and the user that it belongs to. */
  owner: string;
  /** Missing for work that only this page can do. */
  call?: Call | undefined;
  memory: Memory;
  /** The queries to refetch. */
  changes: readonly QueryKey[];
  /** What the shell says if it fails and nobody else does: the message, and the text that was typed. */
  message: string;
  text?: string | undefined;
  /** Why it failed, in words. */
  reason?: string;
}

/** What belongs to a save only while the page is open that it was sent from. */
export interface PageOfSave {
  work?: (() => Promise<unknown>) | undefined;
  /** The save is pending until this has ended. It can't make it fail. */
  whenAnswered: (answer: unknown) => Promise<void>;
  reasonOf: (failure: Error) => string;
}

const pages = new WeakMap<SaveFacts, PageOfSave>();

export const factsOf = ({ meta }: Pick<Save, 'meta'>) => meta?.save as SaveFacts;

export const currentOwner = () => `${apiUrl('')}:${userIdOf(getAccessToken())}`;
const isOwn = ({ owner }: SaveFacts) => owner === currentOwner();

/** What was not answered yet, or has failed; the oldest first. */
export const unsaved = (cache: QueryClient): Save[] =>
  savesIn(cache).filter(({ state }) => state.status !== 'success');

const savesIn = (cache: QueryClient): Save[] =>
  cache.getMutationCache().findAll({ predicate: ({ meta }) => meta?.save !== undefined });

/** What a component needs to know of the list: drawn again as soon as that changes. */
export function useListOfSaves<Found>(find: (cache: QueryClient) => Found): Found {
  const cache = useQueryClient();
  const follow = useCallback(
    (tell: () => void) => cache.getMutationCache().subscribe(tell),
    [cache],
  );
  return useSyncExternalStore(follow, () => find(cache));
}

let lastPress = 0;

/** Adds a save to the list. It is sent when those before it in its `scope` have ended. */
export function press(
  cache: QueryClient,
  sent: unknown,
  facts: Omit<SaveFacts, 'id' | 'owner'> & { owner?: string },
  page: PageOfSave,
  {
    scope,
    mutationKey,
  }: { scope?: string | undefined; mutationKey?: MutationKey | undefined } = {},
): { save: Save; answer: Promise<unknown> } {
  lastPress = Math.max(lastPress + 1, Date.now());
  const save: SaveFacts = { owner: currentOwner(), ...facts, id: `${lastPress} ${randomId()}` };
  pages.set(save, page);
  save.memory.pressed = pressNow();
  const earlier = savesIn(cache).map(factsOf).filter(isAbout(save.call));
  // Records that were just made, but may not be in their list yet, are known too.
  save.memory.known?.push(...earlier.flatMap(({ memory }) => memory.made ?? []));
  // What the user typed before is no change from elsewhere.
  save.memory.told = [
    ...(save.memory.told ?? []),
    ...earlier.flatMap(({ call }) => valuesOf(call)),
  ];
  const turn = scope ?? save.call?.about;
  const mutation = cache.getMutationCache().build(cache, {
    ...options,
    ...(!save.call && { retry: false }),
    ...(turn !== undefined && { scope: { id: turn } }),
    ...(mutationKey && { mutationKey }),
    meta: { save },
  });
  return { save: mutation, answer: follow(cache, mutation, mutation.execute(sent)) };
}

/** Keeps a save on this device until it is answered, and on the list a little longer: its record is known. */
function follow<Answer>(cache: QueryClient, save: Save, answer: Promise<Answer>): Promise<Answer> {
  store(cache, save);
  answer.then(
    () => setTimeout(() => cache.getMutationCache().remove(save), 60_000),
    () => store(cache, save),
  );
  return answer;
}

const isAbout = (call: Call | undefined) => (other: SaveFacts) =>
  call !== undefined && other.call?.about === call.about;

function valuesOf(call: Call | undefined): string[] {
  const { from = {}, to = {} } = (call?.sent ?? {}) as Partial<Edit<object>>;
  return [from, to].flatMap(Object.values).map((value) => hashKey([value]));
}

/** Sends a failed save once more, behind those that wait. */
export function repeat(cache: QueryClient, save: Save): void {
  const saves = cache.getMutationCache();
  if (save.state.status === 'pending') return;
  saves.remove(save);
  saves.add(save);
  follow(cache, save, save.execute(save.state.variables)).catch(() => {});
}

/** Takes a save off the list for good. */
export function dismiss(cache: QueryClient, save: Save): void {
  const saves = cache.getMutationCache();
  saves.remove(save);
  forget(factsOf(save));
  // If it was being sent, others may wait for its end.
  void saves.runNext(save);
}

/** The same for a save just pressed and for one from an earlier start. */
const options = {
  mutationFn: (_sent: unknown, context: MutationFunctionContext) =>
    send(context.client, factsOf(context)),
  // Always try once, even offline: the server may run on this machine.
  networkMode: 'offlineFirst' as const,
  // Without an answer, ask once more; and again whenever the network has been missing.
  retry: (failures: number, failure: Error) =>
    gotNoAnswer(failure) && (failures === 0 || isOffline()),
  // Behind a proxy that has given up, the server may still be at work.
  retryDelay: (_failures: number, failure: Error) => (failure instanceof ApiError ? 5000 : 0),
  gcTime: Number.POSITIVE_INFINITY,
  onSuccess: (
    answer: unknown,
    _sent: unknown,
    _result: unknown,
    context: MutationFunctionContext,
  ) => finish(context.client, factsOf(context), answer),
  onError: (failure: Error, _sent: unknown, _result: unknown, context: MutationFunctionContext) => {
    const { client } = context;
    const save = factsOf(context);
    save.reason = pages.get(save)?.reasonOf(failure) ?? errorText(failure, '');
    // Whatever was refused may have changed elsewhere.
    if (isOwn(save)) for (const queryKey of save.changes) void readAgain(client, { queryKey });
    dismissReplaced(client, save);
  },
};

function isOffline(): boolean {
  // The query library is notified only of changes, and the page may have been opened offline.
  if (globalThis.navigator?.onLine === false) onlineManager.setOnline(false);
  return !onlineManager.isOnline();
}

const onList = (cache: QueryClient, save: SaveFacts) =>
  savesIn(cache).find((one) => factsOf(one) === save);

async function send(cache: QueryClient, save: SaveFacts): Promise<unknown> {
  const { call, memory } = save;
  // It was dismissed, or its user has signed out: then it waits on this device for their next sign-in.
  const isOver = () => !isOwn(save) || !onList(cache, save);
  const never = new Promise<never>(() => {});
  const keep = async () => {
    if (isOver()) return never;
    store(cache, onList(cache, save));
  };
  if (isOver()) return never;
  try {
    const answer = await (call ? deliver(call, memory, keep) : pages.get(save)?.work?.());
    return isOver() ? never : answer;
  } catch (failure) {
    // The second half of a double press must not count as the answer to what the failure asks.
    await new Promise((goOn) => setTimeout(goOn, 300));
    if (isOver()) return never;
    throw failure;
  }
}

async function finish(cache: QueryClient, save: SaveFacts, answer: unknown): Promise<void> {
  for (const one of unsaved(cache)) if (factsOf(one) !== save) settle(cache, save, one);
  // From here on it is saved, whatever happens to the page.
  forget(save);
  const page = pages.get(save);
  if (page) await page.whenAnswered(answer).catch((error) => console.error(error));
  else await Promise.all(save.changes.map((queryKey) => readAgain(cache, { queryKey })));
}

/** What one answer means for another save: it may have become needless, or has to know the new record. */
function settle(cache: QueryClient, { id, call, memory }: SaveFacts, one: Save): void {
  const { made = [], follows } = memory;
  const other = factsOf(one);
  if (!call || !other.call) return;
  const isEarlier = other.id < id;
  if (isEarlier) takeOutReplaced(call, other.call);
  const isReplaced = isEarlier && replaces(call, other.call);
  const isNeedless = isReplaced || isGoneWith(call, other.call) || other.id === follows;
  if (one.state.status === 'error' && isNeedless) {
    dismiss(cache, one);
  } else if (isAbout(call)(other)) {
    // One record answers for one save. This one may be the same form, changed meanwhile.
    if (other.memory.follows === id) other.memory.made = made;
    else other.memory.known?.push(...made);
    store(cache, one);
  }
}

/** A later change that sets the same fields speaks for both, however it ends; a deletion may be refused. */
function dismissReplaced(cache: QueryClient, save: SaveFacts): void {
  const earlier = onList(cache, save);
  const isReplaced = savesIn(cache)
    .map(factsOf)
    .filter(({ id, call }) => id > save.id && call?.by !== 'remove')
    .some(({ call }) => call && save.call && replaces(call, save.call));
  if (earlier && isReplaced) dismiss(cache, earlier);
}

/** While this name is held, other windows know that this one sends its saves itself. */
let holder: { name: string; letGo: () => void } | undefined;

forgetOnUserChange(() => {
  holder?.letGo();
  holder = undefined;
});

function holderOfThisWindow(): string {
  if (!holder) {
    const name = `ostrel-saves:${randomId()}`;
    holder = { name, letGo: holdName(name) };
  }
  return holder.name;
}

const forgotten = new WeakSet<SaveFacts>();

function forget(save: SaveFacts): void {
  forgotten.add(save);
  forgetSave(save.id).catch(() => {});
}

/** If the browser can't store it, it lasts only as long as the page. */
function store(cache: QueryClient, save: Save | undefined): void {
  if (!save) return;
  const facts = factsOf(save);
  const { id, owner, call } = facts;
  if (!call || call.isSecret || forgotten.has(facts)) return;
  const [mutation] = dehydrate(cache, {
    shouldDehydrateMutation: (one) => one === save,
    shouldDehydrateQuery: () => false,
  }).mutations;
  if (mutation) storeSave({ id, owner, holder: holderOfThisWindow(), mutation }).catch(() => {});
}

/**
 * Puts the saves back on the list that closed windows, or this one before a sign-out, have left on this
 * device, and goes on with them. `loadSenders` fetches the code of the apps.
 */
export async function restoreSaves(
  cache: QueryClient,
  loadSenders: () => Promise<unknown>,
): Promise<void> {
  const owner = currentOwner();
  const left = (await storedSaves()).filter((save) => save.owner === owner);
  for (const from of new Set(left.map((save) => save.holder))) {
    if (from === holder?.name) continue;
    // Not awaited: the other window may be open for days.
    whenNotHeld(from, async () => {
      if (owner !== currentOwner()) return;
      const taken = await takeOverSaves(from, holderOfThisWindow());
      const calls = taken.flatMap(
        ({ mutation }) => (mutation.meta?.save as SaveFacts | undefined)?.call ?? [],
      );
      if (!calls.every(isSenderKnown)) await loadSenders();
      if (owner === currentOwner()) goOn(cache, taken);
    });
  }
}

function goOn(cache: QueryClient, taken: StoredSave[]): void {
  const mutations = taken.map(({ mutation }) => mutation);
  hydrate(cache, { mutations }, { defaultOptions: { mutations: options } });
  const ids = new Set(taken.map(({ id }) => id));
  // What is pressed from now on is later, even if the device's clock was set back.
  lastPress = Math.max(lastPress, ...taken.map(({ id }) => Number.parseInt(id, 10)));
  for (const save of unsaved(cache).filter((one) => ids.has(factsOf(one).id))) {
    // The user may have been faster.
    dismissReplaced(cache, factsOf(save));
    if (save.state.status !== 'pending' || !onList(cache, factsOf(save))) continue;
    follow(cache, save, save.continue()).catch(() => {});
  }
}
