import { useState } from 'react';
import { isSame } from '#/api/isSame.ts';
import { randomId } from '#/platform/randomId.ts';

/**
 * Rows that have no id, and may be equal, each with a key. It stays the same while the row is edited, and
 * while others are added, moved or removed. `partOf` is what tells rows apart, if not all of a row does.
 */
export function useKeyedRows<Row>(
  rows: readonly Row[],
  partOf: (row: Row) => unknown = (row) => row,
): { row: Row; key: string }[] {
  const parts = rows.map(partOf);
  const [known, setKnown] = useState(() => keysOf(parts, []));
  const isKnown = isSame(
    known.map(({ part }) => part),
    parts,
  );
  const keys = isKnown ? known : keysOf(parts, known);
  if (!isKnown) setKnown(keys);
  return rows.map((row, index) => ({ row, key: keys[index]?.key ?? '' }));
}

interface Known {
  part: unknown;
  key: string;
}

/** An edited row keeps the key of its place. Of equal rows, the first is taken for the removed one. */
export function keysOf(parts: readonly unknown[], before: readonly Known[]): Known[] {
  const free = new Set(before);
  const take = (known: Known | undefined) => (known && free.delete(known) ? known.key : undefined);
  // While none is removed, a row that becomes equal to another one must not take its key.
  const hasAll = parts.length >= before.length;
  const stay = parts.map((part, index) =>
    hasAll && isSame(before[index]?.part, part) ? take(before[index]) : undefined,
  );
  const found = parts
    .map((part, index) => ({ part, key: stay[index] }))
    .toReversed()
    .map(({ part, key }) => key ?? take([...free].findLast((known) => isSame(known.part, part))))
    .toReversed();
  return parts.map((part, index) => ({
    part,
    key: found[index] ?? take(before[index]) ?? randomId(),
  }));
}
