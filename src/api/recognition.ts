/** The id by which the server knows a record. */
export function idOf(value: unknown): string | undefined {
  const { uuid, id } = (isRecord(value) ? value : {}) as { uuid?: unknown; id?: unknown };
  const found = uuid ?? id;
  return found == null ? undefined : String(found);
}

/**
 * The records of a list in an answer or in the cache: the answer itself, or the first list in it. `part` is
 * for another one, also inside the records of a list, or inside the one with this id: "options",
 * "levels.dots", "exercises.<id>.sets".
 */
export function listIn(answer: unknown, part?: string): object[] {
  if (part !== undefined) {
    const inside = (values: unknown[], step: string) =>
      values.flat().flatMap((value) => {
        if (idOf(value) === step) return [value];
        return isRecord(value) ? (value[step] ?? []) : [];
      });
    return listIn(part.split('.').reduce(inside, [answer]));
  }
  const list = isRecord(answer) ? Object.values(answer).find(Array.isArray) : answer;
  if (!Array.isArray(list)) return [];
  // A query that loads page by page has a list of such answers.
  return list.flatMap((one) => (isRecord(one) && idOf(one) === undefined ? listIn(one) : one));
}

/**
 * Data in which each record with such an id, wherever it stands, is as `draw` gives it, or missing if that gives
 * nothing; the same object if none changes. An id that is a number doesn't count: records of other kinds may have the
 * same.
 */
export const withRecords = (data: unknown, ids: Ids, draw: DrawRecord): unknown =>
  drawnIn(data, ids, draw) ?? data;

type Ids = Pick<ReadonlySet<string>, 'has'>;
type DrawRecord = (record: object, id: string) => object | undefined;

/** It may go through tens of thousands of records after a save, and so copies only what changes. */
function drawnIn(data: unknown, ids: Ids, draw: DrawRecord): unknown {
  if (Array.isArray(data)) {
    let rows: unknown[] | undefined;
    for (let at = 0; at < data.length; at += 1) {
      const left = drawnIn(data[at], ids, draw);
      if (left !== data[at]) rows ??= data.slice(0, at);
      if (left !== undefined) rows?.push(left);
    }
    return rows ?? data;
  }
  if (!isRecord(data)) return data;
  const id = data.uuid ?? data.id;
  let record: typeof data | undefined = data;
  if (typeof id === 'string' && ids.has(id)) record = draw(data, id) as typeof record;
  for (const field in record) {
    const value: unknown = record[field];
    if (typeof value !== 'object' || value === null) continue;
    const left: unknown = drawnIn(value, ids, draw) ?? value;
    if (left !== value) record = { ...record, [field]: left };
  }
  return record;
}

export const idsIn = (list: readonly unknown[]): string[] => list.flatMap((one) => idOf(one) ?? []);

/**
 * The record with these values whose id was not known. Of several, the oldest belongs to the save that was
 * pressed first.
 */
export function newRecord(list: readonly object[], values: unknown, known: readonly string[]) {
  const alike = list.filter((one) => !known.includes(idOf(one) ?? '') && isAlike(one, values));
  // In a list with the newest first, they stand before all that was known.
  const isOldestFirst = list
    .slice(0, list.indexOf(alike[0] ?? {}))
    .some((one) => idOf(one) === known[0]);
  return alike.at(isOldestFirst ? 0 : -1);
}

/**
 * Whether a record has every value that was sent, as far as it shows them: the server may trim texts, write
 * numbers and times in its own way, and show an amount with its currency.
 */
export function isAlike(shown: unknown, sent: unknown): boolean {
  if (Array.isArray(shown) && Array.isArray(sent)) {
    return shown.length === sent.length && sent.every((item, index) => isAlike(shown[index], item));
  }
  if (isRecord(shown) && isRecord(sent)) {
    // An undefined value was not sent.
    const fields = Object.keys(sent).filter((field) => field in shown && sent[field] !== undefined);
    return fields.length > 0 && fields.every((field) => isAlike(shown[field], sent[field]));
  }
  if (isRecord(shown)) {
    return Object.values(shown).some((part) => part != null && isAlike(part, sent));
  }
  if ((shown ?? '') === (sent ?? '')) return true;
  const [one, other] = [String(shown).trim(), String(sent).trim()];
  return (
    one.toLowerCase() === other.toLowerCase() ||
    // A time of day may come back with seconds.
    one === `${other}:00` ||
    (one !== '' && other !== '' && Number(one) === Number(other)) ||
    // A time without a zone may be read as one in UTC.
    (/^\d{4}-/.test(one) && [other, `${other}Z`].some((at) => Date.parse(at) === Date.parse(one)))
  );
}

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
