import { ApiError, unlessGone } from './ApiError.ts';
import type { ApiRequestConfig } from './apiRequest.ts';
import { readIfAny } from './appData.ts';
import { hashOf, isSame } from './isSame.ts';
import { type Edit, editTo, merged, namesOf, pick } from './merging.ts';
import { idOf, idsIn, isAlike, isRecord, listIn, newRecord } from './recognition.ts';
import {
  askBeforeRepeating,
  askOnce,
  attempt,
  type Call,
  type ChangeSenderOptions,
  changeSender,
  deleting,
  gotNoAnswer,
  isLeftAlone,
  isSettled,
  type Memory,
  type SaveRequest,
  sender,
  setting,
} from './senders.ts';

/** The calls that most saves consist of. What needs more is a `sender` or `changeSender` of its app. */

interface Request extends Pick<SaveRequest, 'url' | 'method' | 'data' | 'pressedAt'> {
  /** For a POST that is idempotent: it sets values, and may as well arrive twice. */
  isRepeatable?: boolean;
}

/** A single request. Without an answer, a POST is only repeated if the user asks for it. */
export function request<Answered = unknown>(sent: Request): Call<Answered> {
  const call = sendRequest(sent) as Call<Answered>;
  if (sent.method === 'POST' && !sent.isRepeatable) return call;
  const fields = Object.keys(sent.data ?? {});
  return setting(call, fields.length > 0 ? fields : undefined);
}

/** An idempotent request: it sets values, and may as well arrive twice. */
export const setValues = <Answered = unknown>(
  method: 'POST' | 'PUT' | 'PATCH',
  url: string,
  data: object = {},
) => request<Answered>({ url, method, data, isRepeatable: true });

const sendRequest = sender('request', async ({ isRepeatable, ...sent }: Request, memory) => {
  if (sent.method === 'POST' && !isRepeatable && memory.unanswered) askBeforeRepeating(memory);
  return attempt(memory, sent);
});

/**
 * Deletes the record at a path. It succeeds too if the record is already gone. `from` has its texts as the user saw
 * them: what was written there since isn't deleted without a question.
 */
export const remove = (url: string, from: object | null = null): Call =>
  deleting(sendRemoval({ url, from }));

const sendRemoval = sender(
  'remove',
  async ({ url, from }: Pick<Action, 'url' | 'from'>, memory) => {
    if (from) await askIfChanged({ read: url, from }, memory);
    return attempt(memory, { url, method: 'DELETE' }).catch(unlessGone);
  },
);

interface Creation extends Pick<SaveRequest, 'url' | 'pressedAt'> {
  method?: 'POST' | 'PUT' | undefined;
  /** Null sends no body. */
  data: object | null;
  /** Sent with it, though nobody typed it: a place at the end of the list. */
  besides?: object | undefined;
  /** The query that lists the new record, if `url` doesn't; `part` as for `listIn`. */
  listed?: { url: string; params?: object | undefined; part?: string } | undefined;
  /** The values sent as the record shows them, if it shows them otherwise. */
  shown?: object | undefined;
  /** How to change the record, with its fields in braces: "PUT /api/v1/wallet/goals/{id}". */
  changedBy?: string | undefined;
}

/**
 * Creates a record. Without an answer, it looks for one that has the values sent and an id that the client
 * didn't know when it was first pressed.
 */
export const create = <Answered = unknown>(sent: Creation) => sendCreation(sent) as Call<Answered>;

/** One of several pages. */
type ReadList = () => Promise<unknown>;

interface OwnWays {
  readList?: ReadList;
  /** For a record that takes more than the values sent: its revision. With DELETE, a new one replaces it. */
  changeFound?: (found: object) => ApiRequestConfig;
}

/** The same inside another sender, which may have its own ways to read the list and to change the record. */
export async function createRecord<Answered>(
  { readList, changeFound, ...sent }: Creation & OwnWays,
  memory: Memory,
): Promise<Answered> {
  if (memory.unanswered && !memory.knownIds && !memory.newIds?.length) {
    // Nothing tells what that attempt has made.
    askBeforeRepeating(memory);
    memory.unanswered = undefined;
  }
  // If the form was changed before its first request, this is what the whole save sends, which names no list.
  const earlier = memory.unanswered as Partial<Creation> | undefined;
  const place = { url: sent.url, listed: sent.listed, data: null };
  const found = earlier && (await findCreated({ ...place, ...earlier }, memory, readList));
  if (!found) return sendNew(sent, memory, readList);
  const { data, shown = data ?? {}, changedBy } = sent;
  if (isSame(earlier.data, data) && isAlike(found, shown)) {
    // A save of several requests goes on from here.
    memory.unanswered = undefined;
    return found as Answered;
  }
  // The form was changed after that attempt.
  const change = changeFound?.(found) ?? changeOf(found, data, changedBy);
  if (!change) {
    memory.unanswered = undefined;
    // The next one is another record.
    memory.follows = undefined;
    throw new Error('The first try was saved after all. Save again to add this one too.');
  }
  if (change.method !== 'DELETE') {
    // The answer to a change need not have the record.
    return { ...found, ...(await attempt<object | undefined>(memory, change, sent)) } as Answered;
  }
  await attempt(memory, change, earlier);
  return sendNew(sent, memory, readList);
}

async function listedWith({ url, listed = { url } }: Creation, readList?: ReadList) {
  const answer = await (readList?.() ?? readIfAny(listed.url, undefined, listed.params));
  return listIn(answer, listed.part);
}

/** What an attempt without an answer has made, if it has arrived. */
async function findCreated(sent: Creation, memory: Memory, readList?: ReadList) {
  const list = await listedWith(sent, readList);
  const known = [...(memory.knownIds ?? [])];
  for (const values of memory.addedSince ?? []) {
    known.push(...idsIn([newRecord(list, values, known)]));
  }
  const { data, besides, shown = data } = sent;
  const found =
    list.find((one) => memory.newIds?.includes(idOf(one) ?? '')) ??
    newRecord(list, { ...shown, ...besides }, known);
  memory.newIds = idsIn([found]);
  return found;
}

async function sendNew<Answered>(
  sent: Creation,
  memory: Memory,
  readList?: ReadList,
): Promise<Answered> {
  const { url, method = 'POST', data, shown = data ?? {}, besides, pressedAt, listed } = sent;
  // Usually the cache knows them. A list that the server can't give keeps nothing from being added to it.
  memory.knownIds ??= await listedWith(sent, readList).then(idsIn, (failure: unknown) => {
    if (gotNoAnswer(failure)) throw failure;
    return undefined;
  });
  const { knownIds } = memory;
  // Of several records, each is looked for among those that came after the last.
  knownIds?.push(...(memory.newIds ?? []));
  memory.newIds = [];
  const request = { url, method, data: data && { ...data, ...besides }, pressedAt };
  const answer = await attempt<Answered>(memory, request, sent).catch(async (failure: unknown) => {
    const find = () => findCreated(sent, memory, readList).catch(() => undefined);
    const arrived = gotNoAnswer(failure) && knownIds && (await find());
    if (!arrived) throw failure;
    memory.unanswered = undefined;
    return arrived as Answered;
  });
  // The answer may also be the whole list, in which others are new too, or have the record in it, or show it
  // in the one that it is in.
  const inList = knownIds && newRecord(listIn(answer, listed?.part), shown, knownIds);
  const parts = isRecord(answer) ? Object.values(answer) : [];
  const isNew = (one: unknown) => ![undefined, ...(knownIds ?? [])].includes(idOf(one));
  const made = [answer, inList, ...parts].filter(isNew);
  // The record that has it may look alike: a thing and its purchase both have a quantity.
  const inPart = listed?.part ? inList : undefined;
  memory.newIds = idsIn([inPart ?? made.find((one) => isAlike(one, shown)) ?? made[0]]);
  return (made[0] ?? answer) as Answered;
}

const sendCreation = sender('create', createRecord);

function changeOf(
  found: object,
  data: object | null,
  changedBy?: string,
): ApiRequestConfig | undefined {
  if (!changedBy) return undefined;
  const [method, path = ''] = changedBy.split(' ');
  const fields = new Map(Object.entries(found));
  const url = path.replaceAll(/\{(\w+)\}/g, (_, name) => encodeURIComponent(fields.get(name)));
  return { url, method: method as 'PUT' | 'PATCH', data };
}

/** Where a record is shown: alone at this path or, with an `id`, in a list. */
interface Place {
  read: string;
  id?: string | number | undefined;
  part?: string | undefined;
  /** Its own path, if `url` or `read` isn't that: several addresses may change the same record. */
  about?: string | undefined;
}

/** Undefined if it isn't there any more. */
async function recordAt({ read, id, part }: Place): Promise<object | undefined> {
  const answer = await readIfAny<object>(read).catch(unlessGone);
  if (!answer || id === undefined) return answer ?? undefined;
  return listIn(answer, part).find((one) => idOf(one) === String(id));
}

/** A deletion that had to wait reads first what it deletes. What the user has typed there is no change from elsewhere. */
export async function askIfChanged(
  { from, ...place }: Place & Pick<Action, 'from'>,
  memory: Memory,
) {
  const now = from && memory.isFurther && (await recordAt(place));
  if (!from || !now) return;
  const isSeen = (field: string) => isAsSeen(field, from, now, memory);
  if (!Object.keys(from).every(isSeen)) askOnce(memory, new Error(newerElsewhere));
}

/** Whether a value is the one that the user saw or has typed. The server may show that in its own way. */
function isAsSeen(field: string, from: object, now: object, memory: Memory): boolean {
  const is = now[field as never];
  return isAlike(is, from[field as never]) || isSettled(memory, hashOf([field, is]));
}

/** What the server takes of a record, for `recordSender`. */
export async function fieldsAt<Shown, Fields>(place: Place, fieldsOf: (record: Shown) => Fields) {
  const record = await recordAt(place);
  return record && fieldsOf(record as Shown);
}

interface Action extends Place {
  url: string;
  method?: 'POST' | 'PUT' | 'DELETE';
  data?: object;
  /** Some values of the record before the action, and after it; null while there is none. */
  from: object | null;
  to: object | null;
}

/** Does something to a record, such as using up food. What it sets there tells whether it was done. */
export const act = <Answered = unknown>(sent: Action): Call<Answered> =>
  setting(sendAction(sent) as Call<Answered>, sent.to ? Object.keys(sent.to) : undefined);

const recordIn = ({ url, read = url, id, about }: Partial<Place> & { url: string }) =>
  about ?? (id === undefined ? read : url);

const doAction = async (sent: Action, memory: Memory) => {
  const { url, method = 'POST', data, from, to } = sent;
  const earlier = memory.unanswered as Action | undefined;
  const read = () => recordAt({ ...sent, ...earlier });
  const put = () => attempt(memory, { url, method, data });
  if (!earlier) {
    if (to) {
      // Of a record that is gone meanwhile, the server knows whether this makes it anew.
      const readOrMake = async () => (await read()) ?? from ?? {};
      const edit = { from: from ?? {}, to };
      return mergeIntoNewest({ read: readOrMake, put, setsFields: true }, edit, memory);
    }
    // What is to go may be gone already, and another one may stand in its place.
    await askIfChanged(sent, memory);
    return put().catch(unlessGone);
  }
  const now = await read();
  const is = (one: object | null) =>
    now && one ? isAlike(now, one) : !now && isSame(one ?? {}, {});
  if (is(earlier.to) && isSame(earlier.data, data)) return now;
  if (is(earlier.to) || !is(earlier.from)) askBeforeRepeating(memory);
  return put();
};
const sendAction = sender('act', doAction, recordIn);

interface Change extends Edit<object>, Partial<Place> {
  /** Takes the changed fields (PATCH), all fields of `to` (POST) or the whole record (PUT). */
  url: string;
  method: 'PUT' | 'PATCH' | 'POST';
  /** What it takes instead, if that has other names; null if it takes no body. */
  data?: object | null | undefined;
  texts?: readonly string[] | undefined;
  wholes?: readonly string[] | undefined;
}

/** Sets fields of a record that the server takes as it shows them. */
export const change = <Answered = unknown>(sent: Change): Call<Answered> =>
  setting(sendChange(sent) as Call<Answered>, namesOf(sent, sent.wholes));

/** The same inside another `changeSender`. */
export async function changeRecord(sent: Change, memory: Memory): Promise<unknown> {
  const { url, method, read = url, data, from, to, texts, wholes } = sent;
  const fields = Object.keys(to).filter(
    (field) =>
      method === 'POST' || memory.unanswered || !isSame(from[field as never], to[field as never]),
  );
  const bodyOf = (record: object) => (method === 'PUT' ? record : pick(record, fields));
  const put = (record: object) =>
    attempt(memory, { url, method, data: data === undefined ? bodyOf(record) : data });
  const isLong = (field: string) => texts?.includes(field) || Array.isArray(to[field as never]);
  const setsFields = data !== undefined || (method !== 'PUT' && !Object.keys(to).some(isLong));
  const readNewest = () => recordAt({ ...sent, read });
  return mergeIntoNewest(
    { read: readNewest, put, texts, wholes, setsFields },
    editTo(from, to),
    memory,
  );
}

const sendChange = sender('change', changeRecord, recordIn);

interface NewestRecord<Fields extends object, Put> {
  /** The record as the server has it now, in the fields that it takes. */
  read: () => Promise<Fields | undefined>;
  put: (record: Fields) => Put;
  /** Long texts: one that was changed on both sides is overwritten only if the user saves again. */
  texts?: readonly string[] | undefined;
  wholes?: readonly string[] | undefined;
  /** The server itself sets these fields of the newest record: it is only read if an answer is missing. */
  setsFields?: boolean;
}

/**
 * Names a change of a record that is sent otherwise than it is shown: whole, or in other fields. A field that `to`
 * leaves out is removed.
 */
export const recordSender = <Sent extends Edit<object>, Fields extends object>(
  name: string,
  recordOf: (sent: Sent, memory: Memory) => NewestRecord<Fields, ApiRequestConfig>,
  options: ChangeSenderOptions<Sent> = {},
) => {
  const callOf = changeSender(
    name,
    (sent: Sent, memory) => {
      const { put, ...record } = recordOf(sent, memory);
      const send = (changed: Fields) => attempt<never>(memory, put(changed));
      const { wholes } = options;
      return mergeIntoNewest(
        { wholes, ...record, put: send },
        sent as Edit<Partial<Fields>>,
        memory,
      );
    },
    options,
  );
  return (sent: Sent) => {
    const without = Object.fromEntries(Object.keys(sent.from).map((field) => [field, undefined]));
    return callOf({ ...sent, to: { ...without, ...sent.to } });
  };
};

/**
 * Applies the user's change to the newest version of a record. A further attempt leaves alone what the user
 * has set since. A value that is then neither the old nor the new one comes from elsewhere: it stays, and the
 * user is told.
 */
export async function mergeIntoNewest<Fields extends object, Answered>(
  { read, put, texts = [], wholes, setsFields }: NewestRecord<Fields, Promise<Answered>>,
  { from, to }: Edit<Partial<Fields>>,
  memory: Memory,
): Promise<Answered> {
  const earlier = memory.unanswered as Edit<Fields> | undefined;
  const isFirst = !memory.isFurther;
  if (setsFields && isFirst) return put(to as Fields);
  const now = await read();
  if (!now) throw new ApiError('Not found', 404, 'This is no longer there.');
  const start = { ...from };
  for (const field of Object.keys(earlier?.to ?? {}) as (keyof Fields)[]) {
    // The attempt without an answer has saved it. What is still wished is left as it is: the server may show more of it
    // than was sent.
    const hasArrived =
      isAlike(now[field], earlier?.to[field]) && !isSame(now[field], earlier?.from?.[field]);
    if (hasArrived) start[field] = isSame(earlier?.to[field], to[field]) ? to[field] : now[field];
  }
  const isSeen = (name: string) => isAsSeen(name.replace(/\/.*/, ''), from, now, memory);
  let question = '';
  const asked: string[] = [];
  const changed = merged(start, to, now, {
    wholes,
    isChangedElsewhere: (name) => !isSeen(name),
    isSetSince: (name) => isLeftAlone(memory, name),
    clash: (mine, theirs, name) => {
      const isText = texts.includes(name.replace(/\/.*/, ''));
      const about = hashOf([name, theirs]);
      if ((isFirst && !isText) || isSeen(name) || isSettled(memory, about)) return mine;
      asked.push(about);
      question ||= changedElsewhere;
      if (isText) question += ` It now reads: “${theirs ?? ''}”`;
      return mine;
    },
  });
  // One question for all: who saves again has answered it.
  if (question) askOnce(memory, new Error(question), asked);
  // There is nothing left to do.
  if (!isFirst && isSame(changed, now)) return now as unknown as Answered;
  return put(changed);
}

const newerElsewhere = 'This was changed somewhere else since. Try again if it is to go.';

const changedElsewhere =
  'This was changed somewhere else too. Save again to put yours in its place.';
