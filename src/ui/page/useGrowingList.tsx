import { type Key, type ReactNode, useState } from 'react';
import { ListEnd } from './ListEnd.tsx';
import styles from './useGrowingList.module.css';

export interface GrowingListOptions {
  /** Identifies the list's contents: a new value, such as another search, starts from the top again. */
  of?: string;
  /** The index of an entry that must be rendered at once, with some entries after it. */
  reach?: number;
  /** How many entries are added per frame: fewer than 20 if each is a whole card. */
  step?: number;
  /**
   * The entries' keys, if `of` changes with every letter typed: the entries that stay are not
   * re-created.
   */
  keys?: readonly Key[];
}

/**
 * How many entries of a long list to render: about a screenful at first, and more whenever `end`,
 * rendered after the last one, is about to scroll into view. Give each entry, or group of entries, the
 * class `part`, and make the entries `memo` components, so that those already rendered cost next to
 * nothing.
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

/** About two screens, since the entries that stay are re-rendered too. */
const keptAtMost = 40;

/** How many of the first entries can be shown with at most `step` new ones. */
function countWithFewNew(keys: readonly Key[], drawn: Key[] | undefined, step: number): number {
  const old = new Set(drawn);
  const places = keys.slice(0, keptAtMost).flatMap((key, place) => (old.has(key) ? [] : place));
  return places[step] ?? Math.max(step, keptAtMost);
}
