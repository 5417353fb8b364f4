import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';

const step = 40;

export interface GrowingListOptions {
  /** What the list holds: another text, such as another search, starts from the top again. */
  of?: string;
  /** An entry that has to be drawn at once, by its place in the list. */
  reach?: number;
}

/**
 * How many entries of a long list to draw: the first of them at once, more whenever `end`, drawn
 * after the last one, comes near the view. Make the entries `memo` components, so that those already
 * drawn cost nothing when more come.
 */
export function useGrowingList(
  length: number,
  { of = '', reach = -1 }: GrowingListOptions = {},
): { shown: number; end: ReactNode } {
  const [wish, setWish] = useState({ of, count: step });
  const wished = wish.of === of ? wish.count : step;
  const shown = Math.min(length, Math.max(wished, reach + 1));
  const isWhole = shown === length;
  return {
    shown,
    end: isWhole ? null : (
      <ListEnd key={shown} onNear={() => setWish({ of, count: shown + step })} />
    ),
  };
}

function ListEnd({ onNear }: { onNear: () => void }) {
  const element = useRef<HTMLDivElement>(null);
  const near = useEffectEvent(onNear);
  useEffect(() => {
    const observer = new IntersectionObserver(([entry]) => entry?.isIntersecting && near(), {
      rootMargin: '1000px',
    });
    if (element.current) observer.observe(element.current);
    return () => observer.disconnect();
  }, []);
  return <div ref={element} />;
}
