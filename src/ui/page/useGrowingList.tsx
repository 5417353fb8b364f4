import { type Key, type ReactNode, useState } from 'react';
import { ListEnd } from './ListEnd.tsx';
import styles from './useGrowingList.module.css';

export interface GrowingListOptions {
  /** What the list holds: another text, such as another search, starts from the top again. */
  of?: string;
  /** An entry that has to be drawn at once, with some after it, by its place in the list. */
  reach?: number;
  /** How many are drawn in one frame: fewer than 20, where an entry is a whole card. */
  step?: number;
  /** The entries' keys, where `of` changes at every letter: those that stay are not made anew. */
  keys?: readonly Key[];
}

/**
 * How many entries of a long list to draw: about a screen of them at once, more whenever `end`, drawn
 * after the last one, comes near the view. Give each entry, or each group of them, the class `part`,
 * and make the entries `memo` components: then those already drawn cost next to nothing.
 */
export function useGrowingList(
  length: number,
  { of = '', reach = -1, step = 20, keys }: GrowingListOptions = {},
): { shown: number; part: string | undefined; end: ReactNode } {
  const [wish, setWish] = useState({ of, count: step, keys });
  if (keys && wish.of !== of) {
    setWish({ of, count: countWithFewNew(keys, wish.keys?.slice(0, wish.count), step), keys });
  }
  const wished = wish.of === of ? wish.count : step;
  const shown = Math.min(length, Math.max(wished, reach + step));
  const isWhole = shown === length;
  return {
    shown,
    part: styles.part,
    end: isWhole ? null : (
      <ListEnd key={shown} within="50%" onNear={() => setWish({ of, count: shown + step, keys })} />
    ),
  };
}

/** About two screens: what stays is drawn again, too. */
const keptAtMost = 40;

/** How many of the first entries can be shown by making no more than `step` new ones. */
function countWithFewNew(keys: readonly Key[], drawn: Key[] | undefined, step: number): number {
  const old = new Set(drawn);
  const places = keys.slice(0, keptAtMost).flatMap((key, place) => (old.has(key) ? [] : place));
  return places[step] ?? Math.max(step, keptAtMost);
}
