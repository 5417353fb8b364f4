import { hashKey } from '@tanstack/react-query';
import { ApiError, ConnectionLost } from './ApiError.ts';
import { type ApiRequestConfig, apiRequest } from './apiRequest.ts';
import { isSame } from './isSame.ts';
import { isRecord } from './recognition.ts';

/** What a save sends, as plain data: so it can wait on this device, even for the next start. */
export interface Call<Answered = unknown> {
  /** The name of its sender. */
  by: string;
  sent: unknown;
  /** Only for the compiler. */
  answered?: Answered;
}

/** What a save remembers from one attempt to the next; plain data too. */
export interface Memory {
  /** It was sent without an answer, so the server may have it. */
  mayBeThere?: boolean;
  /** The user asks for this attempt, knowing how the last one ended. */
  isAsked?: boolean;
  /** For something new: the ids that the client knew before, and the values sent. */
  known?: string[];
  made?: object;
  /** For a change: hashes of the values from elsewhere that the user was told about. */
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
 * never change it. Its module must be among the `senders` of its app.
 *
 * `send` uses nothing but its arguments. It may be called again, also after an attempt without an answer.
 * If it changes a record, its argument has the new values in `to`, and what identifies the record beside it.
 */
export function sender<Sent, Answered>(name: string, send: Send<Sent, Answered>) {
  senders.set(name, send);
  return (sent: Sent): Call<Answered> => ({ by: name, sent });
}

export const isSenderKnown = ({ by }: Call): boolean => senders.has(by);

/** `keep` stores the memory on this device. */
export async function deliver(
  { by, sent }: Call,
  memory: Memory,
  keep: () => void,
): Promise<unknown> {
  const send = senders.get(by);
  if (!send) throw new Error('This version can no longer save that.');
  const once: Once = async (part, work) => {
    memory.answers ??= {};
    if (!(part in memory.answers)) {
      memory.answers[part] = await work();
      keep();
    }
    return memory.answers[part] as never;
  };
  try {
    return await send(sent as never, memory, once);
  } finally {
    memory.isAsked = false;
  }
}

/** What a call is about apart from the values it sets: a record, or the list that something new joins. */
export function subjectOf({ by, sent }: Call): string {
  if (!isRecord(sent)) return by;
  const { from: _from, to: _to, data: _data, ...subject } = sent;
  return typeof sent.url === 'string' ? sent.url : hashKey([by, subject]);
}

/** The fields that a call sets; undefined if it adds to what is there, as a new record or row does. */
function fieldsSet({ by, sent }: Call): string[] | undefined {
  const { from, to, data, method, sets } = (isRecord(sent) ? sent : {}) as Record<string, never>;
  if (by === 'create' || (method === 'POST' && !sets)) return undefined;
  // An action whose result is not what was sent, such as using some more.
  if (to !== undefined && data !== undefined && !isSame(to, data)) return undefined;
  const values: object = to ?? data ?? {};
  const changed = Object.entries(values).filter(([field, value]) => !isSame(from?.[field], value));
  return changed.some(([, value]) => Array.isArray(value))
    ? undefined
    : changed.map(([field]) => field);
}

/** Whether pressing once more means the same: a record that was to be made, or values to be set. */
export function isRepeated(later: Call | undefined, earlier: Call | undefined): boolean {
  if (!later || !earlier) return false;
  const wish = ({ by, sent }: Call) =>
    isRecord(sent) && sent.shown ? [by, sent.url, sent.shown] : [by, sent];
  return isSame(wish(later), wish(earlier)) || covers(later, earlier);
}

/** Whether one call sets all that another one would have set: there is no need to send the other. */
export function covers(later: Call, earlier: Call): boolean {
  const [fields, old] = [fieldsSet(later), fieldsSet(earlier)];
  if (!fields || !old || subjectOf(later) !== subjectOf(earlier)) return false;
  return (
    later.by === 'remove' || (later.by === earlier.by && old.every((one) => fields.includes(one)))
  );
}

/** A proxy's message that it can't reach the server is no answer, nor is one that nobody is signed in. */
export const gotNoAnswer = (failure: unknown): boolean =>
  failure instanceof ConnectionLost ||
  (failure instanceof ApiError && [401, 502, 503, 504].includes(failure.status)) ||
  (failure instanceof Error && ['TimeoutError', 'AbortError'].includes(failure.name));

/** Sends a request that changes something, and remembers whether it may have arrived. */
export async function attempt<Answered>(
  memory: Memory,
  request: ApiRequestConfig,
): Promise<Answered> {
  const mayBeThere = memory.mayBeThere ?? false;
  memory.mayBeThere = true;
  try {
    const answer = await apiRequest<{ data?: Answered } | undefined>(request);
    memory.mayBeThere = false;
    return answer?.data as Answered;
  } catch (failure) {
    // A refusal says nothing about an earlier attempt, which may even arrive later.
    memory.mayBeThere = mayBeThere || gotNoAnswer(failure);
    throw failure;
  }
}
