import { onlineManager, type QueryKey } from '@tanstack/react-query';
import { randomId } from '#/platform/randomId.ts';
import { ApiError, ConnectionLost } from './ApiError.ts';
import { type ApiRequestConfig, apiRequest } from './apiRequest.ts';
import { isSame } from './isSame.ts';
import { type Edit, isNameOf, namesOf } from './merging.ts';

/** What a save sends, as plain data: so it can wait on this device, even for the next start. */
export interface Call<Answered = unknown> {
  /** The name of its sender. */
  by: string;
  sent: unknown;
  /** The record that it is about, or the list that something new joins. Such calls are sent in order. */
  about: string;
  /**
   * The names of what it sets, such as "/api/v1/jobs/jobs/1/stage". An addition has none: nothing can
   * replace it.
   */
  sets?: readonly string[] | undefined;
  /** It deletes what it is about: whatever the user has saved there before ends with it. False if it can be restored. */
  deletes?: boolean;
  /** For something new: the query that lists it, and where in its data, as for `listIn`. */
  listedIn?: { key: QueryKey; part?: string | undefined };
  /** The ids in its list, if no query tells them. */
  knownIds?: readonly string[];
  /** How the record will look, where what is sent doesn't tell it: see `drawnAs`. */
  drawn?: { path: string; to: object | null };
  /** It holds a password or a key: never kept on this device. */
  isSecret?: boolean;
  /** Only for the compiler. */
  answered?: Answered;
}

/** What a save remembers from one attempt to the next; plain data too. */
export interface Memory {
  /** When the user pressed, in ms. */
  pressedAt?: number;
  /** Not the first attempt, or it had to wait: others may have changed the record since. Set only by `saves.ts`. */
  isFurther?: boolean;
  /** What was sent last, whatever the answer: more may be typed meanwhile. */
  lastSent?: unknown;
  /** What was sent without an answer, from just before the request: the server may have it. */
  unanswered?: unknown;
  /** The names of what the user has set since. */
  setSince?: string[];
  /** It is sent after those saves, since it was tried again or restored: it leaves alone what they have set. */
  isBehind?: boolean;
  /** The save that had this form before: it is about the same record. */
  follows?: string;
  /** What that form showed where nobody had typed, such as the day's date: opened again later, it still shows that. */
  untouched?: object;
  /** For something new: the ids in its list when it was first pressed, and those that the answer added. */
  knownIds?: string[] | undefined;
  newIds?: string[];
  /** What later saves have added to its list, if their answers didn't tell the ids. */
  addedSince?: unknown[];
  /** What needs no question: values that the user has typed or was shown. */
  settled?: string[];
  /** What the user was asked about: who saves again has answered it. */
  asked?: string[];
  /** For several requests: the answers so far, each with what it belongs to. */
  parts?: { of: unknown; answer: unknown }[];
  /** What else the server has changed with it: to other saves, that is no change from elsewhere. */
  alsoSet?: object;
  /** The record as the user's own last save left it, if the server counts its revisions. */
  ownVersion?: { revision: number } | undefined;
}

/** The version of a record that the user has seen: the one on view at the press, or what their own save has made of it. */
export const lastSeen = <Version extends { revision: number }>(
  onView: Version,
  { ownVersion }: Memory,
): Version =>
  ownVersion && ownVersion.revision > onView.revision ? (ownVersion as Version) : onView;

/**
 * Does a part of a save, unless an earlier attempt has had its answer. `of` is what the part is made of:
 * another file, or another name, is sent anew.
 */
export type Once = <Answered>(of: unknown, work: () => Promise<Answered>) => Promise<Answered>;

type Send<Sent, Answered> = (sent: Sent, memory: Memory, once: Once) => Promise<Answered>;

const senders = new Map<string, Send<never, unknown>>();

/**
 * Names a function that sends, and returns one that describes a call of it. The name is stored on devices:
 * never change it. Its module must be among the `senders` of its app. `send` uses nothing but its arguments,
 * and may be called again after an attempt without an answer. `aboutOf` names the record or list, if it has
 * no path in `url`.
 */
export function sender<Sent, Answered>(
  name: string,
  send: Send<Sent, Answered>,
  aboutOf: (sent: Sent) => string = (sent) => (sent as { url?: string }).url ?? name,
) {
  senders.set(name, send);
  return (sent: Sent): Call<Answered> => ({ by: name, sent, about: withoutZone(aboutOf(sent)) });
}

export interface ChangeSenderOptions<Sent> {
  /** The record's path, if `url` isn't it. By default, what is sent beside `from` and `to` names it. */
  aboutOf?: (sent: Sent) => string;
  /** Fields whose parts mean something only together, such as an amount and its unit. */
  wholes?: readonly string[] | undefined;
}

/** The same for one that changes a record: it sets what differs between `from` and `to`. */
export function changeSender<Sent extends Edit<object>, Answered>(
  name: string,
  send: Send<Sent, Answered>,
  { aboutOf, wholes }: ChangeSenderOptions<Sent> = {},
) {
  const recordOf = ({ from: _from, to: _to, ...record }: Sent) =>
    'url' in record ? String(record.url) : `${name} ${encodeURIComponent(JSON.stringify(record))}`;
  const callOf = sender(name, send, aboutOf ?? recordOf);
  return (sent: Sent): Call<Answered> => setting(callOf(sent), namesOf(sent, wholes));
}

/** A call that sets these parts of the record that it is about, by default all of it. */
export const setting = <Answered>(
  call: Call<Answered>,
  parts?: readonly string[],
): Call<Answered> => ({
  ...call,
  sets: parts?.map((part) => `${call.about}/${part}`) ?? [call.about],
});

/** A call that counts from what is there, such as taking one more: later ones don't replace it. */
export const adding = <Answered>(call: Call<Answered>): Call<Answered> => ({
  ...call,
  sets: undefined,
});

/**
 * An addition that also sets what these names stand for: a purchase ends the search for a thing. Its own name, which
 * nobody else sets, keeps it from being replaced with that.
 */
export const addingAndSetting = <Answered>(
  call: Call<Answered>,
  names: readonly string[],
): Call<Answered> => ({ ...call, sets: [...names, `${call.about}/${randomId()}`] });

/** A call that deletes the record that it is about. */
export const deleting = (call: Call): Call => ({ ...call, deletes: true });

/** A call that makes something new, for whose save the ids are known that this query has. */
export function listedIn<Answered>(
  { queryKey: key }: { queryKey: QueryKey },
  call: Call<Answered>,
  part = (call.sent as { listed?: { part?: string } }).listed?.part,
): Call<Answered> {
  return { ...call, listedIn: { key, part } };
}

/**
 * For a call that doesn't tell by itself what will be shown: the values of the record at a path, null if it will
 * be gone; or those of a new one in the list at that path.
 */
export const drawnAs = <Answered>(
  call: Call<Answered>,
  path: string,
  to: object | null,
): Call<Answered> => ({ drawn: { path, to }, ...call });

/** A record is the same in every time zone. */
const withoutZone = (url: string) => url.replace(/[?&]tz=[^&]*$/, '');

/** Whether pressing the same button once more means the same. */
export const isAgain = (later: Call, earlier: Call): boolean =>
  later.by === earlier.by &&
  later.about === earlier.about &&
  isSame(wishOf(later), wishOf(earlier));

/** Neither what was there before nor what nobody typed, such as this minute. */
function wishOf({ sent }: Call): unknown {
  const { from: _before, besides: _untyped, ...wish } = Object(sent);
  return wish;
}

/** Whether the user has set all of this since. Whoever sets a record sets what is in it. */
export const isSetSince = (
  { setSince = [] }: Memory,
  names: readonly string[] | undefined = [],
): boolean =>
  names.length > 0 && names.every((name) => setSince.some((one) => isNameOf(one, name)));

/** Whether a save leaves alone one part of what it sets: the user has set it since, or something in it. */
export function isLeftAlone(memory: Memory, part: string): boolean {
  const { isBehind, setSince = [] } = memory;
  const name = `${deliveries.get(memory)?.call.about}/${part}`;
  return isBehind === true && setSince.some((one) => isNameOf(one, name) || isNameOf(name, one));
}

/** What this attempt still sets of some fields, if anything; `within` is the part of the record they are in. */
export function leftOf<Fields extends object>(
  to: Fields,
  memory: Memory,
  within = '',
): Partial<Fields> | undefined {
  const left = Object.entries(to).filter(([field]) => !isLeftAlone(memory, within + field));
  return left.length > 0 ? (Object.fromEntries(left) as Partial<Fields>) : undefined;
}

export const isSenderKnown = ({ by }: Call): boolean => senders.has(by);

/** Stores the memory of a save on this device. If the save is over, it never resolves. */
type Keep = () => Promise<void>;

/** Until this resolves, a save may read, but changes nothing. */
type Turn = Promise<unknown> | undefined;

/** The calls on their way: here `attempt` finds what `deliver` was given, so that senders needn't pass it on. */
const deliveries = new WeakMap<Memory, { call: Call; keep: Keep; turn: Turn }>();

export async function deliver(call: Call, memory: Memory, keep: Keep, turn?: Turn) {
  const send = senders.get(call.by);
  if (!send) throw new Error('This version can no longer save that.');
  const once: Once = async (of, work) => {
    const done = partOf(memory, of);
    if (done) return done.answer as never;
    const answer = await work();
    memory.parts = [...(memory.parts ?? []), { of, answer }];
    await keep();
    return answer;
  };
  deliveries.set(memory, { call, keep, turn });
  return send(call.sent as never, memory, once);
}

/** A part that has had its answer. */
export const partOf = ({ parts }: Memory, of: unknown) =>
  parts?.find((part) => isSame(part.of, of));

export const isSettled = ({ settled = [], asked = [] }: Memory, about: string): boolean =>
  [...settled, ...asked].includes(about);

/** Fails with a question, but only once: a user who saves again has answered it. */
export function askOnce(memory: Memory, question: Error, about = [question.message]): void {
  if (about.every((one) => isSettled(memory, one))) return;
  memory.asked = [...(memory.asked ?? []), ...about];
  throw question;
}

const mayBeSaved = 'It may have been saved already: look before you try again.';

/** For what can't be found out. */
export const askBeforeRepeating = (memory: Memory) => askOnce(memory, new Error(mayBeSaved));

/** A proxy's message that it can't reach the server is no answer. An upload that got none fails with a status of 0. */
export const gotNoAnswer = (failure: unknown): boolean =>
  failure instanceof ConnectionLost ||
  (failure instanceof ApiError && [0, 502, 503, 504].includes(failure.status)) ||
  (failure instanceof Error && ['TimeoutError', 'AbortError'].includes(failure.name));

export function isOffline(): boolean {
  // The query library is notified only of changes, and the page may have been opened offline.
  if (globalThis.navigator?.onLine === false) onlineManager.setOnline(false);
  return !onlineManager.isOnline();
}

/** Resolves if the server answers. Without a network, one request tells it for all reads and saves. */
export function inReach(): Promise<unknown> {
  reaching ??= apiRequest({
    url: '/api/v1/iam/health',
    method: 'GET',
    signal: AbortSignal.timeout(10_000),
  }).finally(() => {
    reaching = undefined;
  });
  return reaching;
}

let reaching: Promise<unknown> | undefined;

/** Outside the list of saves: sends once more what got no answer. Only for what may as well arrive twice. */
export const repeatIfUnanswered = <Answered>(send: () => Promise<Answered>): Promise<Answered> =>
  send().catch((failure) => {
    if (!gotNoAnswer(failure)) throw failure;
    return send();
  });

/**
 * The time of the press, if its save had to wait until now, or may have been sent before. Otherwise the
 * server sets the time, since its clock is more reliable.
 */
export function instantIfWaited(memory: Memory): string | undefined {
  const { pressedAt = Date.now(), isFurther } = memory;
  return isFurther ? new Date(pressedAt).toISOString() : undefined;
}

export interface SaveRequest extends ApiRequestConfig {
  /** The field for the time of the press, if `data` has none. Only a save that had to wait sends it. */
  pressedAt?: string | undefined;
}

/** Sends a request that changes something, and remembers what may have arrived. */
export async function attempt<Answered>(
  memory: Memory,
  { pressedAt, ...request }: SaveRequest,
  sent = deliveries.get(memory)?.call.sent,
): Promise<Answered> {
  const { unanswered } = memory;
  if (pressedAt) request.data = { [pressedAt]: instantIfWaited(memory), ...Object(request.data) };
  memory.lastSent = sent;
  await deliveries.get(memory)?.turn;
  // The server may run on this machine. Otherwise nothing leaves it, so that nothing is taken for sent.
  if (isOffline()) await inReach();
  memory.unanswered = sent;
  // Before the request: the page may close at any moment.
  await deliveries.get(memory)?.keep();
  try {
    const answer = await apiRequest<{ data?: Answered } | undefined>(request);
    memory.unanswered = undefined;
    return answer?.data as Answered;
  } catch (failure) {
    if (gotNoAnswer(failure)) memory.asked = memory.asked?.filter((about) => about !== mayBeSaved);
    // A refusal says nothing about an earlier attempt, which may even arrive later.
    else memory.unanswered = unanswered;
    throw failure;
  }
}
