import {
  type Mutation,
  type MutationKey,
  type MutationOptions,
  onlineManager,
  type QueryClient,
  type QueryKey,
  useQueryClient,
} from '@tanstack/react-query';
import { useCallback, useSyncExternalStore } from 'react';
import { randomId } from '#/platform/randomId.ts';
import { withPatience } from '#/platform/withPatience.ts';
import { ApiError, errorText } from './ApiError.ts';
import { callFrom, memoryFrom } from './earlierSaves.ts';
import { hashOf, isSame } from './isSame.ts';
import { tellOtherWindows } from './queryCache.ts';
import { readAgain } from './readAgain.ts';
import { idsIn, isRecord } from './recognition.ts';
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
  isOffline,
  isSenderKnown,
  isSetSince,
  type Memory,
} from './senders.ts';
import { apiUrl } from './serverBase.ts';
import { getAccessToken, userIdOf } from './tokens.ts';
import { holdName, whenNotHeld } from './windowHolds.ts';

/**
 * A save is what one press, or one pause in typing, sends. All saves are mutations of the query library:
 * forms, fields, the shell's notice and the store on this device look into its cache, and keep no lists of
 * their own. A save stays there until it is answered or dismissed.
 */
export type Save = Mutation<unknown, Error, unknown, unknown>;

/** What a save carries as its `meta`: plain data, kept with it on this device. */
interface SaveFacts {
  id: string;
  /** The form, button or field that it was sent from. */
  source: string;
  /** The server and the user that it belongs to. */
  owner: string;
  /** Missing for work that only this page can do. */
  call?: Call | undefined;
  memory: Memory;
  /** The queries to refetch. */
  changes: readonly QueryKey[];
  /**
   * What the shell says if it fails and nobody else does: the message, by default that of the component that
   * would have shown the failure, and the text that was typed.
   */
  message?: string | undefined;
  text?: string | undefined;
  /** Why it failed, in words. */
  reason?: string;
}

/** What a save has in common with others. */
export interface KindOfSave {
  /** Saves with the same scope are sent one at a time and in order; by default those about the same record. */
  scope?: string | undefined;
  /** Names this kind of save for whoever shows it while it is on its way, or follows it. */
  mutationKey?: MutationKey | undefined;
}

/** What belongs to a save only while the page is open that it was sent from. */
export interface PageOfSave {
  work?: (() => Promise<unknown>) | undefined;
  /** Called whenever it is sent: at the press, and at each "Retry". */
  whenSent?: (save: Save) => void;
  /** The save is pending until this has ended. It can't make it fail. */
  whenAnswered?: (answer: unknown) => Promise<void>;
  /** Turns the server's error into the reason that is shown. */
  reasonOf?: ((refusal: ApiError) => string | undefined) | undefined;
}

export const factsOf = ({ meta }: Pick<Save, 'meta'>) => meta?.save as SaveFacts;

export const currentOwner = () => `${apiUrl('')}:${userIdOf(getAccessToken())}`;
const isOwn = ({ owner }: SaveFacts) => owner === currentOwner();

/** What was not answered yet, or has failed; the oldest first. */
export const unsaved = (cache: QueryClient): Save[] =>
  savesIn(cache).filter(({ state }) => state.status !== 'success');

export const savesIn = (cache: QueryClient): Save[] =>
  cache.getMutationCache().findAll({ predicate: ({ meta }) => meta?.save !== undefined });

/** The saves on the list that are meant. The component is drawn again as soon as one of them changes. */
export function useSaves(isMeant: (save: Save) => boolean): Save[] {
  const cache = useQueryClient();
  const find = () => savesIn(cache).filter(isMeant);
  const stateOf = ({ mutationId, state: { submittedAt, status, isPaused } }: Save) => [
    mutationId,
    submittedAt,
    status,
    isPaused,
  ];
  const subscribe = useCallback(
    (tell: () => void) => cache.getMutationCache().subscribe(tell),
    [cache],
  );
  const state = () => JSON.stringify(find().map(stateOf));
  useSyncExternalStore(subscribe, state, state);
  return find();
}

let lastPress = 0;

/**
 * Adds a save to the list. It is sent when those before it in its `scope` have ended. `isAsked` is false for a text
 * that saves itself: it goes on from what was refused, while a press is a new attempt, with the time of the server.
 */
export function press(
  cache: QueryClient,
  sent: unknown,
  facts: Omit<SaveFacts, 'id' | 'owner'> & { owner?: string },
  page: PageOfSave,
  { scope, mutationKey = [] }: KindOfSave = {},
  isAsked = true,
): { save: Save; answer: Promise<unknown> } {
  lastPress = Math.max(lastPress + 1, Date.now());
  const save: SaveFacts = { owner: currentOwner(), ...facts, id: `${lastPress} ${randomId()}` };
  // What is known of earlier attempts stays; otherwise it is a new save.
  const isNew = { pressedAt: Date.now(), lastSent: undefined, setSince: [], isBehind: false };
  // What the user has typed is no change from elsewhere: the server may have it, though no answer came.
  const settled = [...(save.memory.settled ?? []), ...valuesOf(save.call)];
  save.memory = { ...save.memory, ...isNew, settled };
  if (isAsked) save.memory.isFurther = false;
  save.memory.isFurther ||= save.memory.unanswered !== undefined || isOffline();
  save.memory.knownIds ??= save.call?.knownIds && [...save.call.knownIds];
  const earlier = savesIn(cache);
  const mutation: Save = cache.getMutationCache().build(cache, {
    ...optionsFor(page),
    scope: { id: scope ?? save.call?.about ?? save.id },
    mutationKey,
    meta: { save },
  });
  for (const one of earlier) noteLaterSave(cache, one, mutation);
  return { save: mutation, answer: follow(cache, mutation, mutation.execute(sent)) };
}

/** Two saves of the same thing have to know of each other. Neither changes what the other one sends. */
function noteLaterSave(cache: QueryClient, earlier: Save, later: Save): void {
  const [one, other] = [factsOf(earlier), factsOf(later)];
  if (!one.call || !other.call) return;
  const { settled = [], ownVersion } = other.memory;
  noteWhatIsMade(cache, one, other);
  const isAboutSame = one.call.about === other.call.about;
  if (isAboutSame) other.memory.ownVersion = newer(ownVersion, one.memory.ownVersion);
  // Whoever goes on from what was read before it, as after a reload, has not seen what it has saved.
  if (earlier.state.status === 'success') return;
  // What the user typed before is no change from elsewhere.
  if (isAboutSame) other.memory.settled = [...settled, ...valuesOf(one.call)];
  const { sets } = other.call;
  if (sets && areInTurn(earlier, later)) {
    one.memory.setSince = [...(one.memory.setSince ?? []), ...sets];
    store(earlier);
  }
  // Not at once: its notice may stand above what is being pressed.
  const drop = () => earlier.state.status === 'error' && dismiss(cache, earlier);
  if (earlier.state.status === 'error' && isNeedless(cache, earlier)) setTimeout(drop, 300);
}

/** What one save has made is not what another looks for, though it may not be listed yet, or `one` has failed since. */
function noteWhatIsMade(cache: QueryClient, one: SaveFacts, other: SaveFacts): void {
  if (!one.call || !other.call || !areInOneList(one.call, other.call)) return;
  const { newIds = other.memory.newIds } = one.memory;
  // It may be the same form, which was opened again with its page.
  if (isLaterVersion(cache, other.memory, one)) other.memory.newIds = newIds;
  else other.memory.knownIds?.push(...idsMadeBy(one.memory));
}

/** Whether what both make is found in the same list. They may be sent to different addresses. */
const areInOneList = (one: Call, other: Call) =>
  one.about === other.about || (one.listedIn !== undefined && isSame(one.listedIn, other.listedIn));

/** Of several records, each is the answer to a part. */
const idsMadeBy = ({ newIds = [], parts = [] }: Memory) => [
  ...newIds,
  ...idsIn(parts.map(({ answer }) => answer)),
];

export const areInTurn = (one: Save, other: Save) =>
  one.options.scope?.id === other.options.scope?.id;

const valuesOf = (call: Call | undefined): string[] => {
  const { from, to }: { from?: object | null; to?: object | null } = Object(call?.sent);
  return [from, to].flatMap((record) => Object.entries(record ?? {})).map(hashOf);
};

const newer = (one: Memory['ownVersion'], other: Memory['ownVersion']) =>
  (other?.revision ?? 0) > (one?.revision ?? 0) ? other : one;

/** Another attempt would do nothing: the user has set all of it since, or its form has sent it once more. */
function isNeedless(cache: QueryClient, save: Save): boolean {
  const { id, call, memory } = factsOf(save);
  const isSentAgain = savesIn(cache).some((one) => factsOf(one).memory.follows === id);
  return isSentAgain || isSetSince(memory, call?.sets);
}

/** Keeps a save on this device until it is answered, and on the list a little longer: its record is known. */
function follow<Answer>(cache: QueryClient, save: Save, answer: Promise<Answer>): Promise<Answer> {
  store(save);
  const facts = factsOf(save);
  ends.set(facts, new Promise((resolve) => endings.set(facts, resolve)));
  answer.then(
    () => setTimeout(() => cache.getMutationCache().remove(save), 60_000),
    () => store(save).then(endings.get(facts)),
  );
  return answer;
}

/** For what is saved in a way of its own: the shell says that it failed, and "Retry" does it `again`. */
export function reportFailure(
  cache: QueryClient,
  failure: unknown,
  facts: Pick<SaveFacts, 'source' | 'message' | 'text'>,
  again: () => Promise<unknown>,
): void {
  const reason = errorText(failure, '');
  const own = { id: randomId(), owner: currentOwner(), memory: {}, changes: [], reason };
  const options = { ...optionsFor({ work: again }), meta: { save: { ...facts, ...own } } };
  cache.getMutationCache().build(cache, options, {
    status: 'error',
    error: failure as Error | null,
    failureReason: null,
    failureCount: 1,
    submittedAt: Date.now(),
    isPaused: false,
    context: undefined,
    data: undefined,
    variables: undefined,
  });
}

/** Sends a failed save once more, behind those that wait. */
export function repeat(cache: QueryClient, save: Save): void {
  const saves = cache.getMutationCache();
  if (save.state.status !== 'error') return;
  if (isNeedless(cache, save)) {
    dismiss(cache, save);
    return;
  }
  factsOf(save).memory.isBehind = true;
  saves.remove(save);
  saves.add(save);
  follow(cache, save, save.execute(save.state.variables)).catch(() => {});
}

/** Takes a save off the list for good: earlier ones no longer leave alone what it was to set. */
export function dismiss(cache: QueryClient, save: Save): void {
  const saves = cache.getMutationCache();
  const { id, call } = factsOf(save);
  saves.remove(save);
  forget(factsOf(save));
  const isEarlier = (one: Save) => areInTurn(one, save) && factsOf(one).id < id;
  for (const earlier of savesIn(cache).filter(isEarlier)) {
    const { setSince = [] } = factsOf(earlier).memory;
    const names = call?.sets?.filter((name) => setSince.includes(name)) ?? [];
    for (const name of names) setSince.splice(setSince.indexOf(name), 1);
    if (names.length > 0) store(earlier);
  }
  // If it was being sent, others may wait for its end.
  void saves.runNext(save);
}

const optionsFor = (page: PageOfSave): MutationOptions<unknown, Error, unknown, unknown> => ({
  mutationFn: (_sent, context) => send(context.client, factsOf(context), page.work),
  onMutate: (_sent, context) => {
    const save = onList(context.client, factsOf(context));
    if (save) page.whenSent?.(save);
  },
  // Always try once, even offline: the server may run on this machine.
  networkMode: 'offlineFirst',
  retry: !page.work && onceMore(),
  // Behind a proxy that has given up, the server may still be at work. And a network that is said to be back may
  // take a moment until it works.
  retryDelay: (failures, failure) => {
    if (failure instanceof ApiError && failure.status > 0) return 5000;
    return failures === 0 || isOffline() ? 0 : 2000;
  },
  gcTime: Number.POSITIVE_INFINITY,
  onSuccess: async (answer, _sent, _result, context) => {
    const { client } = context;
    const save = factsOf(context);
    if (isVersion(answer)) save.memory.ownVersion = answer;
    for (const one of unsaved(client)) if (factsOf(one) !== save) applyAnswer(client, save, one);
    // From here on it is saved, whatever happens to the page.
    forget(save);
    tellOtherWindows(save.changes);
    await page.whenAnswered?.(answer).catch((error) => console.error(error));
  },
  onError: (failure, _sent, _result, context) => {
    const { client } = context;
    const save = factsOf(context);
    const { reasonOf } = page;
    save.reason =
      (reasonOf && failure instanceof ApiError ? reasonOf(failure) : errorText(failure, '')) ?? '';
    // Whatever was refused may have changed elsewhere.
    if (isOwn(save)) for (const queryKey of save.changes) void readAgain(client, { queryKey });
    const failed = onList(client, save);
    if (failed && isNeedless(client, failed)) dismiss(client, failed);
  },
});

/** Without an answer, ask once more; and again whenever the network has been missing. */
function onceMore() {
  let wasOffline = false;
  return (failures: number, failure: Error): boolean => {
    const isFirst = failures === 0 || wasOffline;
    wasOffline = isOffline();
    return gotNoAnswer(failure) && (isFirst || wasOffline);
  };
}

const onList = (cache: QueryClient, save: SaveFacts) =>
  savesIn(cache).find((one) => factsOf(one) === save);

/**
 * Resolve once a save has its answer, though the screens are still being read again, or has failed: what was pressed
 * after it may wait for that.
 */
const ends = new WeakMap<SaveFacts, Promise<void>>();
const endings = new WeakMap<SaveFacts, () => void>();

/** Resolves three seconds after the first of what had to wait, or was left by a closed page, is sent; undefined until then. */
let patience: Promise<void> | undefined = Promise.resolve();
onlineManager.subscribe(() => {
  patience = undefined;
});

/**
 * What had to wait for the network may read at once, but changes something only after the saves before it: it may count
 * on them. After three seconds the rest goes at once, in the same order.
 */
function turnOf(cache: QueryClient, save: SaveFacts): Promise<unknown> {
  const all = unsaved(cache).map(factsOf);
  const before = all.slice(0, all.indexOf(save)).map((one) => ends.get(one));
  // Not as soon as the network is back: a hidden page sends nothing yet.
  if (save.memory.isFurther && !isOffline())
    patience ??= new Promise((goOn) => setTimeout(goOn, 3000));
  return Promise.race([Promise.all(before), patience]);
}

async function send(
  cache: QueryClient,
  save: SaveFacts,
  work?: () => Promise<unknown>,
): Promise<unknown> {
  const { call, memory } = save;
  // It was dismissed, or its user has signed out: then it waits on this device for their next sign-in.
  const isOver = () => !isOwn(save) || !onList(cache, save);
  const never = new Promise<never>(() => {});
  const keep = async () => {
    // A page that is closing sends nothing that the next one wouldn't know of. But a browser's store may hang.
    await withPatience(store(onList(cache, save)), 1000);
    if (isOver()) return never;
  };
  if (isOver()) return never;
  const turn = turnOf(cache, save);
  for (const one of savesIn(cache))
    if (factsOf(one) !== save) noteWhatIsMade(cache, factsOf(one), save);
  // It may have waited for others, with a line that is hardly one.
  memory.isFurther ||= Date.now() - (memory.pressedAt ?? 0) > 30_000;
  try {
    const answer = await (call ? deliver(call, memory, keep, turn) : work?.());
    return isOver() ? never : answer;
  } catch (failure) {
    memory.isFurther = true;
    // The second half of a double press must not count as the answer to what a failure asks. And a page that is being
    // left, which ends its requests itself, is gone by then: it has not failed, and the next page goes on.
    await new Promise((goOn) => setTimeout(goOn, 300));
    if (isOver()) return never;
    throw failure;
  }
}

const isVersion = (answer: unknown): answer is { revision: number } =>
  isRecord(answer) && typeof answer.revision === 'number';

/** What one answer means for another save. */
function applyAnswer(cache: QueryClient, save: SaveFacts, one: Save): void {
  const { id, call, memory } = factsOf(one);
  if (!call || !save.call) return;
  const isInside = `${call.about}/`.startsWith(`${save.call.about}/`);
  // What was changed in a record before it was deleted is needless.
  if (save.call.deletes && isInside && id < save.id) {
    dismiss(cache, one);
    return;
  }
  const { newIds, ownVersion, alsoSet = {} } = save.memory;
  if (call.about === save.call.about) {
    memory.ownVersion = newer(memory.ownVersion, ownVersion);
    memory.settled = [...(memory.settled ?? []), ...Object.entries(alsoSet).map(hashOf)];
  } else if (!areInOneList(call, save.call)) return;
  const made = idsMadeBy(save.memory);
  // One record answers for one save. This one may be the same form, changed meanwhile.
  if (isLaterVersion(cache, memory, save)) memory.newIds = newIds;
  else if (newIds && made.length === 0) {
    const { data, shown = data } = save.memory.lastSent as { data?: unknown; shown?: unknown };
    memory.addedSince = [...(memory.addedSince ?? []), shown];
  } else memory.knownIds?.push(...made);
  store(one);
}

/** Whether a save is the same form as another one, which may have been changed and sent several times in between. */
const isLaterVersion = (cache: QueryClient, { follows }: Memory, save: SaveFacts): boolean =>
  follows === save.id ||
  savesIn(cache).some((one) => {
    const { id, memory } = factsOf(one);
    return id === follows && isLaterVersion(cache, memory, save);
  });

/** While this name is held, other windows know that this one sends what it has stored itself. */
export const thisWindow = `ostrel-saves:${randomId()}`;
holdName(thisWindow);

const forgotten = new WeakSet<SaveFacts>();

function forget(save: SaveFacts): void {
  forgotten.add(save);
  endings.get(save)?.();
  forgetSave(save.id).catch(() => {});
}

/** If the browser can't store it, it lasts only as long as the page. */
export async function store(save: Save | undefined): Promise<void> {
  if (!save) return;
  const facts = factsOf(save);
  const { id, owner, call } = facts;
  if (!call || call.isSecret || forgotten.has(facts)) return;
  const { state, meta, options } = save;
  const mutation = { state, meta, scope: options.scope, mutationKey: options.mutationKey };
  await storeSave({ id, owner, holder: thisWindow, mutation }).catch(() => {});
}

/**
 * Puts the saves back on the list that closed windows, or this one before a sign-out, have left on this
 * device, and goes on with them. `loadSenders` fetches the code of the apps.
 */
export async function restoreSaves(
  cache: QueryClient,
  loadSenders: () => Promise<unknown>,
  whenRead?: (save: Save) => void,
): Promise<void> {
  const owner = currentOwner();
  const takeOver = async (from: string) => {
    if (owner !== currentOwner()) return;
    const taken = (await takeOverSaves(from, thisWindow)).filter((save) => save.owner === owner);
    const calls = taken.flatMap(({ mutation }) => factsOf(mutation).call ?? []);
    if (!calls.every(isSenderKnown)) await loadSenders();
    if (owner === currentOwner()) goOn(cache, taken, whenRead);
  };
  const left = (await storedSaves()).filter((save) => save.owner === owner);
  for (const from of new Set(left.map(({ holder }) => holder))) {
    if (from === thisWindow) void takeOver(from);
    // Not awaited: the other window may be open for days.
    else whenNotHeld(from, () => takeOver(from));
  }
}

function goOn(cache: QueryClient, taken: StoredSave[], whenRead = (_: Save) => {}): void {
  const pressed = savesIn(cache);
  const known = new Set(pressed.map((save) => factsOf(save).id));
  const restored = taken
    .filter(({ id }) => !known.has(id))
    .map(({ mutation: { state, ...options } }) => {
      const save = factsOf(options);
      save.memory = { ...memoryFrom(save.memory, save.call?.sent), isFurther: true };
      save.call &&= callFrom(save.call);
      const whenAnswered = async () => {
        await Promise.all(save.changes.map((queryKey) => readAgain(cache, { queryKey })));
        whenRead(mutation);
      };
      const all = { ...optionsFor({ whenAnswered }), ...options };
      const mutation: Save = cache.getMutationCache().build(cache, all, state);
      return mutation;
    });
  // What is pressed from now on is later, even if the device's clock was set back.
  lastPress = Math.max(lastPress, ...taken.map(({ id }) => Number.parseInt(id, 10)));
  if (restored.length > 0) patience = undefined;
  for (const save of restored) {
    const { id, memory } = factsOf(save);
    // The user may have been faster, and another window may have left older ones.
    for (const one of pressed) {
      const isLater = factsOf(one).id > id;
      if (isLater && areInTurn(save, one)) memory.isBehind = true;
      noteLaterSave(cache, isLater ? save : one, isLater ? one : save);
    }
    const { status } = save.state;
    if ((status === 'error' || memory.isBehind) && isNeedless(cache, save)) dismiss(cache, save);
    else if (status === 'pending') follow(cache, save, save.continue()).catch(() => {});
  }
}
