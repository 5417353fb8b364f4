/** The id by which the server knows a record. */
export function idOf(value: unknown): string | undefined {
  const { uuid, id } = (isRecord(value) ? value : {}) as { uuid?: unknown; id?: unknown };
  const found = uuid ?? id;
  return found == null ? undefined : String(found);
}

/** The records in an answer, also those inside others. */
export function recordsIn(answer: unknown): Record<string, unknown>[] {
  if (typeof answer !== 'object' || answer === null) return [];
  const inside = Object.values(answer).flatMap(recordsIn);
  return isRecord(answer) && idOf(answer) !== undefined ? [answer, ...inside] : inside;
}

/**
 * The record with these values whose id was not known. Of several, the oldest belongs to the save that was
 * pressed first.
 */
export function newRecord(records: Record<string, unknown>[], values: object, known: string[]) {
  const isKnown = (record: object) => known.includes(idOf(record) ?? '');
  const alike = records.filter((one) => !isKnown(one) && isAlike(one, values));
  const isNewestFirst = !records[0] || !isKnown(records[0]);
  return alike.at(isNewestFirst ? -1 : 0);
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
    const fields = Object.keys(sent).filter((field) => field in shown);
    return fields.length > 0 && fields.every((field) => isAlike(shown[field], sent[field]));
  }
  if (isRecord(shown))
    return Object.values(shown).some((part) => part != null && isAlike(part, sent));
  if ((shown ?? '') === (sent ?? '')) return true;
  const [one, other] = [String(shown).trim(), String(sent).trim()];
  return (
    one.toLowerCase() === other.toLowerCase() ||
    (one !== '' && other !== '' && Number(one) === Number(other)) ||
    // A time without a zone may be read as one in UTC.
    (/^\d{4}-/.test(one) && [other, `${other}Z`].map(Date.parse).includes(Date.parse(one)))
  );
}

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
