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

  const goTo = (id: Id, top: number, behavior: ScrollBehavior) => {
    jumpedAt.current = performance.now();
    setChosen(id);
    list.current?.scrollTo({ top, behavior });
  };

  const jumpTo = (id: Id) => {
    const calm = window.matchMedia('(prefers-reduced-motion: reduce)').matches;
    goTo(id, topOf(list.current, id), calm ? 'auto' : 'smooth');
    // The next Tab would otherwise lead back to the top of the list.
    sectionOf(list.current, id)?.querySelector('button')?.focus({ preventScroll: true });
  };

  return {
    list,
    active: ids.includes(chosen) ? chosen : ids[0],
    followScroll,
    jumpTo,
    startOver: () => goTo(first, 0, 'auto'),
  };
}

/** Each section carries its id as `data-section`. */
function sectionOf(list: HTMLElement | null, id: string): HTMLElement | null | undefined {
  return list?.querySelector<HTMLElement>(`[data-section="${id}"]`);
}

function topOf(list: HTMLElement | null, id: string): number {
  return sectionOf(list, id)?.offsetTop ?? 0;
}
