import { useRef, useState } from 'react';

/** A smooth scroll to a section is over by then; until it is, the sections it passes don't count. */
const jumpMilliseconds = 800;

/** Follows which section of a scrolling list is in view, and goes to one. */
export function useSectionJumps<Id extends string>(sections: readonly { id: Id }[], first: Id) {
  const ids = sections.map(({ id }) => id);
  const list = useRef<HTMLDivElement>(null);
  const jumpedAt = useRef(Number.NEGATIVE_INFINITY);
  const [chosen, setChosen] = useState(first);

  const followScroll = () => {
    if (!list.current || performance.now() - jumpedAt.current < jumpMilliseconds) return;
    const { scrollTop, clientHeight, scrollHeight } = list.current;
    const atEnd = scrollTop + clientHeight >= scrollHeight - 1;
    const inView = ids.findLast((id) => atEnd || topOf(list.current, id) <= scrollTop + 28);
    setChosen(inView ?? ids[0] ?? first);
  };

  const jumpTo = (id: Id) => {
    jumpedAt.current = performance.now();
    setChosen(id);
    const calm = window.matchMedia('(prefers-reduced-motion: reduce)').matches;
    list.current?.scrollTo({ top: topOf(list.current, id), behavior: calm ? 'auto' : 'smooth' });
  };

  return { list, active: ids.includes(chosen) ? chosen : ids[0], followScroll, jumpTo };
}

/** Each section carries its id as `data-section`. */
function topOf(list: HTMLElement | null, id: string): number {
  return list?.querySelector<HTMLElement>(`[data-section="${id}"]`)?.offsetTop ?? 0;
}
