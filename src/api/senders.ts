import { hashKey, onlineManager } from '@tanstack/react-query';
import { ApiError, ConnectionLost } from './ApiError.ts';
import { type ApiRequestConfig, apiRequest } from './apiRequest.ts';
import { isSame } from './isSame.ts';
import { type Edit, hasParts, merged, pick } from './merging.ts';

/** What a save sends, as plain data: so it can wait on this device, even for the next start. */
export interface Call<Answered = unknown> {
  /** The name of its sender. */
  by: string;
  sent: unknown;
  /** The record that it is about, or the list that something new joins. Such calls are sent in order. */
  about: string;
  /** The fields that it sets, so that a later call of all of them makes this one needless. */
  sets?: string[] | undefined;
  /** It holds a password or a key: never kept on this device. */
  isSecret?: boolean;
  /** Only for the compiler. */
  answered?: Answered;
}

/** What a save remembers from one attempt to the next; plain data too. */
export interface Memory {
  pressed?: Press;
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
/** The names of those that change a record. */
const changers = new Set<string>();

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
  changers.add(name);
  return (sent: Sent): Call<Answered> => ({ ...callOf(sent), sets: fieldsSet(sent) });
}

/**
 * Also fields of records inside. None if it changes a list, except for its order: a later change of other
 * rows doesn't replace this one.
 */
function fieldsSet({ from, to }: Edit<object>, within = ''): string[] | undefined {
  const changed = Object.entries(to).map(([field, value]) => {
    const before: unknown = from[field as never];
    if (isSame(before, value)) return [];
    if (Array.isArray(value) && !isReordered(before, value)) return undefined;
    const name = within + field;
    return hasParts(before) && hasParts(value)
      ? fieldsSet({ from: before, to: value }, `${name}.`)
      : [name];
  });
  return changed.includes(undefined) ? undefined : changed.flatMap((fields) => fields ?? []);
}

const isReordered = (before: unknown, rows: unknown[]) =>
  Array.isArray(before) && isSame(hashesOf(before), hashesOf(rows));
const hashesOf = (rows: unknown[]) => rows.map((row) => hashKey([row])).sort();

/** Whether a later call sets all that the earlier one would have set. */
export const replaces = (later: Call, earlier: Call): boolean =>
  later.about === earlier.about &&
  (later.by === 'remove' ||
    Boolean(earlier.sets?.every((field) => later.sets?.includes(field) ?? false)));

/** Takes out of an earlier change what a later one has set: trying it again must not bring that back. */
export function takeOutReplaced(later: Call, earlier: Call): void {
  const { from = {}, to } = earlier.sent as Partial<Edit<object>>;
  const newer = later.sent as Partial<Edit<object>>;
  if (later.about !== earlier.about || !to || !newer.to) return;
  if (![later, earlier].every(({ by }) => changers.has(by))) return;
  const before = pick(newer.from ?? {}, Object.keys(newer.to));
  const now = pick(merged(before, newer.to, from), Object.keys({ ...from, ...to }));
  const all = merged(from, to, now, (_mine, theirs) => theirs);
  const rest = { from: now, to: pick(all, Object.keys(to)) };
  earlier.sent = { ...(earlier.sent as object), ...rest };
  earlier.sets = fieldsSet(rest);
}

/** Whether a call is about something in the record that another one deletes. */
export const isGoneWith = (deletion: Call, call: Call): boolean =>
  deletion.by === 'remove' && call.about.startsWith(`${deletion.about}/`);

/** Whether pressing the same button once more means the same. */
export const isAgain = (later: Call, earlier: Call): boolean =>
  replaces(later, earlier) ||
  (later.about === earlier.about && isSame(wishOf(later), wishOf(earlier)));

function wishOf({ by, sent }: Call): unknown {
  const { from: _before, ...wish } = sent as { from?: unknown; shown?: unknown; data?: unknown };
  return [by, wish.shown ?? wish.data ?? wish];
}

export const isSenderKnown = ({ by }: Call): boolean => senders.has(by);

/** Stores the memory of a save on this device. If the save is over, it never resolves. */
type Keep = () => Promise<void>;

/** The calls under way: here `attempt` finds what `deliver` was given, so that senders needn't pass it on. */
const underWay = new WeakMap<Memory, { sent: unknown; keep: Keep }>();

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
  underWay.set(memory, { sent, keep });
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

/** When the user pressed. */
export interface Press {
  at: number;
  offline: boolean;
}

export const pressNow = (): Press => ({ at: Date.now(), offline: !onlineManager.isOnline() });

/**
 * The time of the press, if its save had to wait until now, or may have been sent before. Otherwise the
 * server sets the time, since its clock is more reliable.
 */
export function instantIfWaited({ pressed, tried }: Memory): string | undefined {
  if (!pressed) return;
  const isLate = pressed.offline || tried !== undefined || Date.now() - pressed.at > 30_000;
  return isLate ? new Date(pressed.at).toISOString() : undefined;
}

export interface SaveRequest extends ApiRequestConfig {
  /** The field for the time of the press, if `data` has none. Only a save that had to wait sends it. */
  pressedAt?: string | undefined;
}

/** Sends a request that changes something, and remembers what may have arrived. */
export async function attempt<Answered>(
  memory: Memory,
  { pressedAt, ...request }: SaveRequest,
  sent = underWay.get(memory)?.sent,
): Promise<Answered> {
  const { tried } = memory;
  if (pressedAt) request.data = { [pressedAt]: instantIfWaited(memory), ...Object(request.data) };
  memory.tried = sent;
  memory.sent = sent;
  // Before the request: the page may close at any moment.
  await underWay.get(memory)?.keep();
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
