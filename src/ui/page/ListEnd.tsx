import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';

export interface ListEndProps {
  /** How far from the visible area counts as near: "200px", "50%". */
  within: string;
  /** The element that scrolls the list. Only newer browsers find it by themselves. */
  view?: RefObject<Element | null>;
  onNear: () => void;
}

/** Rendered at an end of a list; calls `onNear` when that end is about to scroll into view. */
export function ListEnd({ within, view, onNear }: ListEndProps) {
  const element = useRef<HTMLDivElement>(null);
  const near = useEffectEvent(onNear);
  useEffect(() => {
    const observer = new IntersectionObserver(
      (entries) => entries.at(-1)?.isIntersecting && near(),
      view
        ? { root: view.current, rootMargin: within }
        : // `scrollMargin` is for a list that scrolls inside its own box.
          { rootMargin: within, scrollMargin: within },
    );
    if (element.current) observer.observe(element.current);
    return () => observer.disconnect();
  }, [within, view]);
  return <div ref={element} />;
}
