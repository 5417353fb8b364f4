import { type ReactNode, useState } from 'react';
import { ListEnd } from './ListEnd.tsx';
import styles from './useGrowingList.module.css';

export interface GrowingListOptions {
  /** What the list holds: another text, such as another search, starts from the top again. */
  of?: string;
  /** An entry that has to be drawn at once, with some after it, by its place in the list. */
  reach?: number;
  /** How many are drawn in one frame: fewer than 20, where an entry is a whole card. */
  step?: number;
}

/**
 * How many entries of a long list to draw: about a screen of them at once, more whenever `end`, drawn
 * after the last one, comes near the view. Give each entry, or each group of them, the class `part`,
 * and make the entries `memo` components: then those already drawn cost next to nothing.
 */
export function useGrowingList(
  length: number,
  { of = '', reach = -1, step = 20 }: GrowingListOptions = {},
): { shown: number; part: string | undefined; end: ReactNode } {
  const [wish, setWish] = useState({ of, count: step });
  const wished = wish.of === of ? wish.count : step;
  const shown = Math.min(length, Math.max(wished, reach + step));
  const isWhole = shown === length;
  return {
    shown,
    part: styles.part,
    end: isWhole ? null : (
      <ListEnd key={shown} within="50%" onNear={() => setWish({ of, count: shown + step })} />
    ),
  };
}
