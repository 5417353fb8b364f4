import { hashKey } from '@tanstack/react-query';
import { isSame } from './isSame.ts';
import { idOf, isAlike, isRecord } from './recognition.ts';

/** A change of a record, or of some of its fields: before and after the user's edit. */
export interface Edit<Fields> {
  from: Fields;
  to: Fields;
}

/** The change that gives a record these values. */
export const editTo = <Fields extends object>(
  record: Fields,
  to: Partial<Fields>,
): Edit<Partial<Fields>> => ({ from: pick(record, Object.keys(to)), to });

/** Some fields of a record. */
export const pick = <Fields extends object>(record: Fields, fields: readonly string[]) =>
  Object.fromEntries(
    Object.entries(record).filter(([field]) => fields.includes(field)),
  ) as Partial<Fields>;

/** Decides about a value in this field that both sides have changed. */
type Clash = (mine: unknown, theirs: unknown, field: string) => unknown;

/**
 * Applies the user's change of a record, `from` → `to`, to its current version, `now`. Lists are merged
 * row by row. If both sides changed the same value, the user's holds, unless `clash` says otherwise.
 */
export function merged<Fields extends object>(
  from: Partial<Fields>,
  to: Partial<Fields>,
  now: Fields,
  clash: Clash = (mine) => mine,
): Fields {
  const [before, mine, result] = [{ ...from }, { ...to }, { ...now }] as [Values, Values, Values];
  for (const field of Object.keys({ ...before, ...mine })) {
    const clashHere: OwnClash = (mine, theirs) => clash(mine, theirs, field);
    if (field in mine) {
      result[field] = mergedValue(before[field], mine[field], result[field], clashHere);
    } else delete result[field];
  }
  return result as Fields;
}

type Values = Record<string, unknown>;
type OwnClash = (mine: unknown, theirs: unknown) => unknown;

function mergedValue(from: unknown, to: unknown, now: unknown, clash: OwnClash): unknown {
  if (isSame(from, to)) return now;
  if (isSame(from, now)) return to;
  if (isAlike(now, to)) return now;
  // Numbers mean something only together: the steps of a reminder, the days of a week.
  const hasNumbers = [from, to, now].flat().some((row) => typeof row === 'number');
  if (!hasNumbers && Array.isArray(from) && Array.isArray(to) && Array.isArray(now)) {
    return mergedRows(from, to, now, clash);
  }
  return hasParts(from) && hasParts(to) && hasParts(now)
    ? merged(from, to, now, clash)
    : clash(to, now);
}

/** An amount is one value with its unit or currency, and so are "2 to 3 pairs" and "every 2 days". */
const hasParts = (value: unknown): value is object =>
  isRecord(value) && !['amount', 'unit', 'mode'].some((field) => field in value);

function mergedRows(from: unknown[], to: unknown[], now: unknown[], clash: OwnClash): unknown[] {
  const [before, mine, theirs] = [
    rowsByName(from, from),
    rowsByName(to, from),
    rowsByName(now, from),
  ];
  const isChanged = (name: string, rows: Rows) => !isSame(before.get(name), rows.get(name));
  const isWanted = (name: string) => {
    // Without an id, a changed row may as well be a new one: "Remove" only removes what it showed.
    if (!mine.has(name))
      return !before.has(name) || (idOf(before.get(name)) === undefined && isChanged(name, theirs));
    if (theirs.has(name) || !before.has(name)) return true;
    // What was deleted there is kept if the user has just changed it here.
    return isChanged(name, mine) && clash(mine.get(name), undefined) !== undefined;
  };
  const merge = (name: string) => {
    const [old, my, their] = [before.get(name), mine.get(name), theirs.get(name)];
    if (!mine.has(name) || !theirs.has(name)) return my ?? their;
    if (idOf(my) !== undefined) return mergedValue(old ?? their, my, their, clash);
    if (isSame(old, my) || isSame(my, their)) return their;
    return isSame(old, their) ? my : clash(my, their);
  };
  return namesInOrder(before, mine, theirs).filter(isWanted).map(merge);
}

type Rows = ReadonlyMap<string, unknown>;

/** The user's order if they changed it, otherwise the current one. */
function namesInOrder(before: Rows, mine: Rows, theirs: Rows): string[] {
  const known = (rows: Rows, others: Rows) => [...rows.keys()].filter((name) => others.has(name));
  const hasNewOrder = !isSame(known(before, mine), known(mine, before));
  const [leading, following] = hasNewOrder ? [mine, theirs] : [theirs, mine];
  const names = [...leading.keys()];
  let last: string | undefined;
  for (const name of following.keys()) {
    // A row that only the other list has goes after its predecessor there.
    if (!leading.has(name)) names.splice(last === undefined ? 0 : names.indexOf(last) + 1, 0, name);
    last = name;
  }
  return names;
}

/**
 * Names each row by its id. One without an id is the row of `before` that it equals or, if it has changed,
 * the one that had its place.
 */
function rowsByName(list: unknown[], before: unknown[]): Rows {
  const hashes = before.map((row) => hashKey([row]));
  const left = new Set(before.keys());
  const places = list.map((row) => {
    const place = [...left].find((one) => hashes[one] === hashKey([row]));
    if (place !== undefined) left.delete(place);
    return place;
  });
  const rows = new Map<string, unknown>();
  for (const [index, row] of list.entries()) {
    const next = index === 0 ? 0 : (places[index - 1] ?? before.length) + 1;
    if (places[index] === undefined && left.delete(next)) places[index] = next;
    let name = `${idOf(row) ?? places[index] ?? hashKey([row])}`;
    while (rows.has(name)) name += ' again';
    rows.set(name, row);
  }
  return rows;
}
