import { ApiError, ConnectionLost } from './ApiError.ts';
import { type ApiRequestConfig, apiRequest } from './apiRequest.ts';
import { isSame } from './isSame.ts';
import { type Edit, merged, pick } from './merging.ts';

/** What a save sends, as plain data: so it can wait on this device, even for the next start. */
export interface Call<Answered = unknown> {
  /** The name of its sender. */
  by: string;
  sent: unknown;
  /** The record that it is about, or the list that something new joins. Such calls are sent in order. */
  about: string;
  /**
   * The values that it sets, so that a later call can replace them: true for the `to` or the `data` that it
   * sends, or an object if these have other names.
   */
  sets?: object | boolean | undefined;
  /** It holds a password or a key: never kept on this device. */
  isSecret?: boolean;
  /** Only for the compiler. */
  answered?: Answered;
}

/** What a save remembers from one attempt to the next; plain data too. */
export interface Memory {
  /** When the user pressed, in ms. */
  pressedAt?: number;
  /** What was sent without an answer, from just before the request: the server may have it. */
  tried?: unknown;
  /** What was sent last, whatever the answer: more may be typed meanwhile. */
  sent?: unknown;
  /** The save that had this form before: it is about the same record. */
  follows?: string;
  /** For something new: the ids in its list when it was first pressed, and those that the answer added. */
  known?: string[] | undefined;
  made?: string[];
  /** What the user knows: hashes of the values that are there, and what a failure has asked. */
  told?: string[];
  /** For several requests: the answers so far. */
  answers?: Record<string, unknown>;
}

/** Does a part of a save, unless an earlier attempt has had its answer. */
export type Once = <Answered>(part: string, work: () => Promise<Answered>) => Promise<Answered>;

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
  return (sent: Sent): Call<Answered> => ({ by: name, sent, about: aboutOf(sent) });
}

/** The same for one that changes a record, which the sent values identify beside `from` and `to`. */
export function changer<Sent extends Edit<object>, Answered>(
  name: string,
  send: Send<Sent, Answered>,
) {
  const aboutOf = ({ from: _from, to: _to, ...record }: Sent) =>
    'url' in record ? String(record.url) : `${name} ${JSON.stringify(record)}`;
  const callOf = sender(name, send, aboutOf);
  return (sent: Sent): Call<Answered> => ({ ...callOf(sent), sets: true });
}

/**
 * What is left of an earlier change after a later one, if anything: trying it again must not bring back what
 * was set since.
 */
export function restOf(earlier: Call, later: Call): Call | undefined {
  if (earlier.about !== later.about || !earlier.sets || !later.sets) return earlier;
  const [{ from, to }, newer] = [editOf(earlier), editOf(later)];
  const newerFrom = pick(newer.from, Object.keys(newer.to));
  // Lists and records with parts are merged; any other value replaces the one before.
  const isReplaced = ([field, value]: [string, unknown]) =>
    !(field in newerFrom) ||
    (!(value instanceof Object) && !isSame(newerFrom[field as never], value));
  const replaced = Object.fromEntries(Object.entries(newer.to).filter(isReplaced));
  const since = (record: object) =>
    pick({ ...merged(newerFrom, newer.to, record), ...replaced }, Object.keys(to));
  const rest = { from: since(from), to: since(to) };
  if (isSame(rest.from, rest.to)) return undefined;
  if (earlier.sets !== true) return earlier;
  const sent = earlier.sent as object;
  return { ...earlier, sent: { ...sent, ...('to' in sent ? rest : { data: rest.to }) } };
}

function editOf({ sent, sets }: Call): Edit<object> {
  const { data = {}, from = {}, to = data } = sent as Partial<Edit<object>> & { data?: object };
  return typeof sets === 'object' ? { from: {}, to: sets } : { from, to };
}

/** Whether pressing the same button once more means the same. */
export const isAgain = (later: Call, earlier: Call): boolean =>
  !restOf(earlier, later) ||
  (later.about === earlier.about && isSame(wishOf(later), wishOf(earlier)));

function wishOf({ by, sent }: Call): unknown {
  const { from: _before, ...wish } = sent as { from?: unknown; shown?: unknown; data?: unknown };
  return [by, wish.shown ?? wish.data ?? wish];
}

export const isSenderKnown = ({ by }: Call): boolean => senders.has(by);

/** Stores the memory of a save on this device. If the save is over, it never resolves. */
type Keep = () => Promise<void>;

/** The calls on their way: here `attempt` finds what `deliver` was given, so that senders needn't pass it on. */
const deliveries = new WeakMap<Memory, { sent: unknown; keep: Keep }>();

export async function deliver({ by, sent }: Call, memory: Memory, keep: Keep): Promise<unknown> {
  const send = senders.get(by);
  if (!send) throw new Error('This version can no longer save that.');
  const once: Once = async (part, work) => {
    memory.answers ??= {};
    if (!(part in memory.answers)) {
      memory.answers[part] = await work();
      await keep();
    }
    return memory.answers[part] as never;
  };
  deliveries.set(memory, { sent, keep });
  return send(sent as never, memory, once);
}

/** Fails with a question, but only once: a user who saves again has answered it. */
export function askOnce(memory: Memory, question: Error, about = question.message): void {
  const { told = [] } = memory;
  if (told.includes(about)) return;
  memory.told = [...told, about];
  throw question;
}

const noAnswer = 'No answer came. It may have been saved: look before you try again.';

/** For what can't be found out. */
export const askBeforeRepeating = (memory: Memory) => askOnce(memory, new Error(noAnswer));

/** A proxy's message that it can't reach the server is no answer. */
export const gotNoAnswer = (failure: unknown): boolean =>
  failure instanceof ConnectionLost ||
  (failure instanceof ApiError && [502, 503, 504].includes(failure.status)) ||
  (failure instanceof Error && ['TimeoutError', 'AbortError'].includes(failure.name));

/**
 * The time of the press, if its save had to wait until now, or may have been sent before. Otherwise the
 * server sets the time, since its clock is more reliable.
 */
export function instantIfWaited({ pressedAt = Date.now(), tried }: Memory): string | undefined {
  const isLate = tried !== undefined || Date.now() - pressedAt > 30_000;
  return isLate ? new Date(pressedAt).toISOString() : undefined;
}

export interface SaveRequest extends ApiRequestConfig {
  /** The field for the time of the press, if `data` has none. Only a save that had to wait sends it. */
  pressedAt?: string | undefined;
}

/** Sends a request that changes something, and remembers what may have arrived. */
export async function attempt<Answered>(
  memory: Memory,
  { pressedAt, ...request }: SaveRequest,
  sent = deliveries.get(memory)?.sent,
): Promise<Answered> {
  const { tried } = memory;
  if (pressedAt) request.data = { [pressedAt]: instantIfWaited(memory), ...Object(request.data) };
  memory.tried = sent;
  memory.sent = sent;
  // Before the request: the page may close at any moment.
  await deliveries.get(memory)?.keep();
  try {
    const answer = await apiRequest<{ data?: Answered } | undefined>(request);
    memory.tried = undefined;
    return answer?.data as Answered;
  } catch (failure) {
    if (gotNoAnswer(failure)) memory.told = memory.told?.filter((about) => about !== noAnswer);
    // A refusal says nothing about an earlier attempt, which may even arrive later.
    else memory.tried = tried;
    throw failure;
  }
}
