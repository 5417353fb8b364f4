import { hashKey } from '@tanstack/react-query';
import { wasRejected } from './ApiError.ts';
import { readData } from './appData.ts';
import { isSame } from './isSame.ts';
import { saysAll } from './lostAnswers.ts';
import { forgetOnUserChange } from './tokens.ts';

/** A change of a record, or of some of its fields: before and after the user's edit. */
export interface Edit<Fields> {
  from: Fields;
  to: Fields;
}

export interface WholeRecord<Fields extends object, Answered> {
  /** The record as the server has it now. */
  read: () => Promise<Fields>;
  put: (record: Fields) => Promise<Answered>;
  /** Long texts: one that was changed on both sides is overwritten only if the user saves again. */
  texts?: readonly (keyof Fields)[];
}

/**
 * The request of a write that sends a whole record. The copy on screen may be minutes old, so the write
 * first loads the latest version and applies only the user's changes to it.
 */
export const onNewest =
  <Fields extends object, Answered>({ read, put, texts = [] }: WholeRecord<Fields, Answered>) =>
  async ({ from, to }: Edit<Partial<Fields>>): Promise<Answered> => {
    const now = await read();
    const start = afterLostChanges({ from, to }, now);
    for (const text of texts) refuseToOverwrite(start[text], to[text], now[text]);
    const changed = merged(start, to, now);
    try {
      return await put(changed);
    } catch (failure) {
      for (const field of wasRejected(failure) ? [] : changedFields({ from, to })) {
        lostChanges.push({ field, from: from[field], to: to[field], sent: changed[field] });
      }
      throw failure;
    }
  };

/** The latest version of a record that the server provides only as part of a list. */
export async function readOneOf<Listed extends { id: unknown } | { uuid: unknown }>(
  listUrl: string,
  id: unknown,
): Promise<Listed> {
  const listed = await readData<Listed[]>(listUrl);
  const found = listed.find((one) => ('uuid' in one ? one.uuid : one.id) === id);
  if (!found) throw new Error('This is no longer there.');
  return found;
}

/** The two texts of each conflict already shown: a user who saves again wants their own. */
const saidConflicts = new Set<string>();

/** A conflict that only the user can resolve: never retried automatically. */
export class ChangedElsewhere extends Error {
  /** Identifies the two texts. Created again after a reload, it still counts as shown. */
  readonly texts: string;

  constructor(message: string, texts: string) {
    super(message);
    this.texts = texts;
    saidConflicts.add(texts);
  }
}

/** The changes sent from here whose answer was lost, field by field. */
let lostChanges: { field: string; from: unknown; to: unknown; sent: unknown }[] = [];
forgetOnUserChange(() => {
  saidConflicts.clear();
  lostChanges = [];
});

/**
 * A form that is sent again after a lost answer still has the values from before the first attempt as
 * `from`. If the server did store that attempt, it is not a change from another device: start from it.
 */
function afterLostChanges<Fields extends object>(
  { from, to }: Edit<Partial<Fields>>,
  now: Fields,
): Partial<Fields> {
  const start = { ...from };
  for (const field of changedFields({ from, to })) {
    const lost = lostChanges.findLast(
      (change) => change.field === field && saysAll({ field: now[field] }, { field: change.sent }),
    );
    if (!lost) continue;
    const isText = typeof now[field] === 'string';
    start[field] = (
      isText ? now[field] : mergedParts(lost.from, lost.to, from[field])
    ) as Fields[typeof field];
  }
  return start;
}

const changedFields = <Fields extends object>({ from, to }: Edit<Partial<Fields>>) =>
  (Object.keys(to) as (keyof Fields & string)[]).filter((field) => !isSame(from[field], to[field]));

/** The server trims texts. */
const wordsOf = (text: unknown) => String(text ?? '').trim();

/** For a text that the user changed from `from` to `to`, while the stored record has `now`. */
export function refuseToOverwrite(from: unknown, to: unknown, now: unknown): void {
  const [before, mine, theirs] = [wordsOf(from), wordsOf(to), wordsOf(now)];
  if (before === mine || before === theirs || mine === theirs) return;
  const texts = hashKey([to, now]);
  if (saidConflicts.delete(texts)) return;
  throw new ChangedElsewhere(
    `This text was changed somewhere else too. Save again to put yours in its place. It now reads: “${now ?? ''}”`,
    texts,
  );
}

/**
 * Applies the user's change of a record, `from` → `to`, to its current version, `now`. If both sides
 * changed a value, the user's wins; lists are merged item by item.
 */
export function merged<Value>(from: Partial<Value>, to: Partial<Value>, now: Value): Value {
  return mergedParts(from, to, now) as Value;
}

function mergedParts(from: unknown, to: unknown, now: unknown): unknown {
  if (isSame(from, to)) return now;
  if (Array.isArray(from) && Array.isArray(to) && Array.isArray(now)) {
    return mergedList(from, to, now);
  }
  if (!isRecord(from) || !isRecord(to) || !isRecord(now)) return to;
  const result = { ...now };
  for (const field of Object.keys({ ...from, ...to })) {
    if (field in to) result[field] = mergedParts(from[field], to[field], now[field]);
    else delete result[field];
  }
  return result;
}

function mergedList(from: unknown[], to: unknown[], now: unknown[]): unknown[] {
  const [before, mine, theirs] = [byIdentity(from), byIdentity(to), byIdentity(now)];
  const isWanted = (id: string) => {
    if (!mine.has(id)) return !before.has(id);
    // Drop an item that was deleted elsewhere, unless the user has just changed it.
    return theirs.has(id) || !isSame(before.get(id), mine.get(id));
  };
  const stillThere = (ids: Iterable<string>, other: Map<string, unknown>) =>
    [...ids].filter((id) => other.has(id));
  const hasNewOrder = !isSame(stillThere(before.keys(), mine), stillThere(mine.keys(), before));
  const [leading, following] = hasNewOrder ? [mine, theirs] : [theirs, mine];

  const ids = [...leading.keys()];
  let last: string | undefined;
  for (const id of following.keys()) {
    // An item that only the other list has goes after its predecessor there.
    if (!leading.has(id)) ids.splice(last === undefined ? 0 : ids.indexOf(last) + 1, 0, id);
    last = id;
  }
  return ids
    .filter(isWanted)
    .map((id) =>
      mine.has(id) && theirs.has(id)
        ? mergedParts(before.get(id) ?? theirs.get(id), mine.get(id), theirs.get(id))
        : (mine.get(id) ?? theirs.get(id)),
    );
}

/** An item without an id is identified by its contents; equal ones are numbered. */
function byIdentity(list: unknown[]): Map<string, unknown> {
  const items = new Map<string, unknown>();
  for (const item of list) {
    const id = isRecord(item) ? (item.uuid ?? item.id) : undefined;
    const name = hashKey([id ?? item]);
    let count = 0;
    while (items.has(name + count)) count += 1;
    items.set(name + count, item);
  }
  return items;
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
