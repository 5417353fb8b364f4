import { type Key, type RefCallback, useCallback, useState } from 'react';
import { useStableCallback } from '#/platform/useStableCallback.ts';

/** In milliseconds. */
const rest = 2000;

const presses = ['pointerdown', 'keydown'];

/**
 * Keeps a value as it was when the user began to press in an element, until no press has followed for two
 * seconds: what it places stays where it is, and the next press hits what it was meant for. `area` is a
 * `ref` for that element.
 */
export function useAtRest<Value>(value: Value): { atRest: Value; area: RefCallback<HTMLElement> } {
  const [held, setHeld] = useState<{ value: Value }>();
  const hold = useStableCallback(() => setHeld(held ?? { value }));
  const area = useCallback(
    (element: HTMLElement | null) => {
      let timer: ReturnType<typeof setTimeout>;
      const release = () => setHeld(undefined);
      const press = () => {
        hold();
        clearTimeout(timer);
        timer = setTimeout(release, rest);
      };
      // Not `click`: React misses the change of a checkbox that is drawn again meanwhile.
      for (const type of presses) element?.addEventListener(type, press, true);
      return () => {
        for (const type of presses) element?.removeEventListener(type, press, true);
        clearTimeout(timer);
        release();
      };
    },
    [hold],
  );
  return { atRest: held ? held.value : value, area };
}

/**
 * The rows of a list that a press in it can sort anew or shorten, such as one with ticks: they stay in
 * place until the presses rest. `rows` are those to show then, out of `all`.
 */
export function useRestingOrder<Row>(
  rows: readonly Row[],
  all: readonly Row[],
  keyOf: (row: Row) => Key,
): { rows: readonly Row[]; area: RefCallback<HTMLElement> } {
  const { atRest, area } = useAtRest({ rows, all });
  return { rows: inOrderOf(atRest, { rows, all }, keyOf), area };
}

interface List<Row> {
  rows: readonly Row[];
  all: readonly Row[];
}

/** The newest versions of the rows shown before, without deleted ones, and those added since at the end. */
export function inOrderOf<Row>(
  before: List<Row>,
  now: List<Row>,
  keyOf: (row: Row) => Key,
): readonly Row[] {
  if (before.rows === now.rows) return now.rows;
  const known = new Set(before.all.map(keyOf));
  const newest = new Map(now.all.map((row) => [keyOf(row), row]));
  const added = now.rows.filter((row) => !known.has(keyOf(row)));
  return [...before.rows.flatMap((row) => newest.get(keyOf(row)) ?? []), ...added];
}
