import { hashOf, isSame } from './isSame.ts';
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

interface Merging {
  /** Decides about a value that both sides have changed. By default, the user's holds. */
  clash?: (mine: unknown, theirs: unknown, field: string) => unknown;
  /**
   * Whether a list may have rows of another device, as by default. If not, a removed row goes whatever it
   * says: an earlier change of it may have failed.
   */
  isChangedElsewhere?: (list: string) => boolean;
  /** What a name stands for stays as it is: the user has set it, or something in it, since. */
  isSetSince?: (name: string) => boolean;
  /** Fields, also of records inside, whose parts mean something only together: an amount and its unit. */
  wholes?: readonly string[];
}

/**
 * Applies the user's change of a record, `from` → `to`, to its current version, `now`. Records inside are
 * merged field by field, and lists row by row. If both sides changed the same value, the user's holds,
 * unless `clash` says otherwise.
 */
export const merged = <Fields extends object>(
  from: Partial<Fields>,
  to: Partial<Fields>,
  now: Fields,
  {
    clash = (mine) => mine,
    isChangedElsewhere = () => true,
    isSetSince = () => false,
    wholes = [],
  }: Merging = {},
): Fields =>
  mergedFields(from, to, now, '', { clash, isChangedElsewhere, isSetSince, wholes }) as Fields;

/**
 * The names of what a change sets: "trackers/coffee" in a record, "tags/<id>/label" in a list. A row
 * without an id has two names: what it said before the change and after it, as "<before>|<after>".
 */
export function namesOf<Fields extends object>(
  { from, to }: Edit<Fields>,
  wholes: readonly string[] = [],
): string[] {
  const within = (before: unknown, after: unknown, name: string): string[] => {
    if (isSame(before, after)) return [];
    if (!isWhole(name, wholes) && isRecord(before) && isRecord(after)) {
      return Object.keys({ ...before, ...after }).flatMap((field) =>
        within(before[field], after[field], nameIn(name, field)),
      );
    }
    if (!hasRows(before) || !hasRows(after)) return [name];
    const [old, mine] = [rowsByName(before, before), rowsByName(after, before)];
    const rows = [...new Set([...old.keys(), ...mine.keys()])].flatMap((row) => {
      const [was, is] = [old.get(row), mine.get(row)];
      return within(was, is, nameOfRow(name, was, is));
    });
    return hasNewOrder(old, mine) ? [...rows, orderOf(name)] : rows;
  };
  // `from` may be the whole record.
  const fields = Object.entries(to) as [keyof Fields & string, unknown][];
  return fields.flatMap(([field, value]) => within(from[field], value, field));
}

/** Whether a name stands for the same as another one, or for what that is in. */
export function isNameOf(whole: string, part: string): boolean {
  const inner = part.split('/').map((step) => step.split('|'));
  return whole
    .split('/')
    .every((step, at) => step.split('|').some((name) => inner[at]?.includes(name)));
}

const isWhole = (name: string, wholes: readonly string[]) =>
  wholes.includes(name.slice(name.lastIndexOf('/') + 1));

const nameIn = (name: string, part: string) => (name ? `${name}/${part}` : part);
function nameOfRow(list: string, before: unknown, after: unknown): string {
  const versions = [before, after].filter((row) => row !== undefined);
  const names = versions.map((row) => idOf(row) ?? encodeURIComponent(hashOf(row)));
  return nameIn(list, [...new Set(names)].join('|'));
}
const orderOf = (list: string) => nameIn(list, 'order');

type Values = Record<string, unknown>;

function mergedFields(
  from: object,
  to: object,
  now: object,
  name: string,
  merging: Required<Merging>,
): object {
  const [before, mine, result] = [{ ...from }, { ...to }, { ...now }] as [Values, Values, Values];
  for (const field of Object.keys({ ...before, ...mine })) {
    const [was, is, now] = [before[field], mine[field], result[field]];
    result[field] = mergedValue(was, is, now, nameIn(name, field), merging);
  }
  return result;
}

function mergedValue(
  from: unknown,
  to: unknown,
  now: unknown,
  name: string,
  merging: Required<Merging>,
): unknown {
  const { clash, isSetSince, wholes } = merging;
  if (isSame(from, to)) return now;
  const hasArrived = isAlike(now, to) && !isAlike(now, from);
  if (hasArrived) return now;
  if (hasRows(from) && hasRows(to) && hasRows(now)) return mergedRows(from, to, now, name, merging);
  const hasParts = !isWhole(name, wholes) && isRecord(from) && isRecord(to) && isRecord(now);
  if (hasParts) return mergedFields(from, to, now, name, merging);
  if (isSetSince(name)) return now;
  if (isSame(from, now)) return to;
  return isAlike(now, to) ? now : clash(to, now, name);
}

/** Numbers mean something only together: the steps of a reminder, the days of a week. */
const hasRows = (value: unknown): value is unknown[] =>
  Array.isArray(value) && !value.some((row) => typeof row === 'number');

function mergedRows(
  from: unknown[],
  to: unknown[],
  now: unknown[],
  list: string,
  merging: Required<Merging>,
): unknown[] {
  const [before, mine, theirs] = [
    rowsByName(from, from),
    rowsByName(to, from),
    rowsByName(now, from),
  ];
  const clash = (my: unknown, their: unknown) => merging.clash(my, their, list);
  const isChanged = (name: string, rows: Rows) => !isSame(before.get(name), rows.get(name));
  const nameOf = (name: string) => nameOfRow(list, before.get(name), mine.get(name));
  const isWanted = (name: string) => {
    if (isChanged(name, mine) && merging.isSetSince(nameOf(name))) return theirs.has(name);
    if (!mine.has(name)) {
      // Without an id, a changed row may as well be a new one: "Remove" only removes what it showed.
      const mayBeAnother = idOf(before.get(name)) === undefined && isChanged(name, theirs);
      return !before.has(name) || (mayBeAnother && merging.isChangedElsewhere(list));
    }
    if (theirs.has(name) || !before.has(name)) return true;
    // What was deleted there is kept if the user has just changed it here.
    return isChanged(name, mine) && clash(mine.get(name), undefined) !== undefined;
  };
  const merge = (name: string) => {
    const [old, my, their] = [before.get(name), mine.get(name), theirs.get(name)];
    if (!mine.has(name) || !theirs.has(name)) return my ?? their;
    return mergedValue(old ?? their, my, their, nameOf(name), merging);
  };
  const isReorderedElsewhere = hasNewOrder(before, theirs) && hasNewOrder(mine, theirs);
  const isReordered =
    hasNewOrder(before, mine) &&
    !merging.isSetSince(orderOf(list)) &&
    !(isReorderedElsewhere && clash(to, now) !== to);
  const names = isReordered ? namesInOrder(mine, theirs) : namesInOrder(theirs, mine);
  return names.filter(isWanted).map(merge);
}

type Rows = ReadonlyMap<string, unknown>;

function hasNewOrder(before: Rows, mine: Rows): boolean {
  const known = (rows: Rows, others: Rows) => [...rows.keys()].filter((name) => others.has(name));
  return !isSame(known(before, mine), known(mine, before));
}

function namesInOrder(leading: Rows, following: Rows): string[] {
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
  const hashes = before.map((row) => hashOf(row));
  const left = new Set(before.keys());
  const places = list.map((row) => {
    const hash = hashOf(row);
    const place = [...left].find((one) => hashes[one] === hash);
    if (place !== undefined) left.delete(place);
    return place;
  });
  const rows = new Map<string, unknown>();
  for (const [index, row] of list.entries()) {
    const next = index === 0 ? 0 : (places[index - 1] ?? before.length) + 1;
    if (places[index] === undefined && left.delete(next)) places[index] = next;
    let name = `${idOf(row) ?? places[index] ?? hashOf(row)}`;
    while (rows.has(name)) name += ' again';
    rows.set(name, row);
  }
  return rows;
}
