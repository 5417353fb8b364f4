import { useRef, useState } from 'react';

/** Tracks which section of a scrolling list is visible, and scrolls to a section. */
export function useSectionJumps<Id extends string>(sections: readonly { id: Id }[], first: Id) {
  const ids = sections.map(({ id }) => id);
  const list = useRef<HTMLDivElement>(null);
  /** The target of the last jump, and the remaining distance. */
  const jump = useRef<{ top: number; distance: number } | null>(null);
  const [chosen, setChosen] = useState(first);

  const distanceTo = (top: number) => Math.abs((list.current?.scrollTop ?? 0) - top);

  // Sections passed during a jump don't count. A scroll in another direction is the user's.
  const followScroll = () => {
    const distance = distanceTo(jump.current?.top ?? 0);
    if (jump.current && distance <= Math.max(jump.current.distance, 1))
      jump.current.distance = distance;
    else markSectionInView();
  };

  const followScrollEnd = () => {
    if (jump.current && distanceTo(jump.current.top) > 1) markSectionInView();
  };

  const markSectionInView = () => {
    jump.current = null;
    if (!list.current) return;
    const { scrollTop, clientHeight, scrollHeight } = list.current;
    const atEnd = scrollTop + clientHeight >= scrollHeight - 1;
    const inView = ids.findLast((id) => atEnd || topOf(list.current, id) <= scrollTop + 28);
    setChosen(inView ?? ids[0] ?? first);
  };

  const goTo = (id: Id, wished: number, behavior: ScrollBehavior) => {
    setChosen(id);
    if (!list.current) return;
    const top = Math.min(wished, list.current.scrollHeight - list.current.clientHeight);
    jump.current = { top, distance: distanceTo(top) };
    list.current.scrollTo({ top, behavior });
  };

  const jumpTo = (id: Id) => {
    const calm = window.matchMedia('(prefers-reduced-motion: reduce)').matches;
    goTo(id, topOf(list.current, id), calm ? 'auto' : 'smooth');
    // Otherwise the next Tab would lead back to the top of the list.
    sectionOf(list.current, id)?.querySelector('button')?.focus({ preventScroll: true });
  };

  return {
    list,
    active: ids.includes(chosen) ? chosen : ids[0],
    scrollHandlers: { onScroll: followScroll, onScrollEnd: followScrollEnd },
    jumpTo,
    startOver: () => goTo(first, 0, 'auto'),
  };
}

/** Each section has its id in `data-section`. */
function sectionOf(list: HTMLElement | null, id: string): HTMLElement | null | undefined {
  return list?.querySelector<HTMLElement>(`[data-section="${id}"]`);
}

function topOf(list: HTMLElement | null, id: string): number {
  return sectionOf(list, id)?.offsetTop ?? 0;
}
