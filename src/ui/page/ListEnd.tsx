import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';

export interface ListEndProps {
  /** How far from the view counts as near: "200px", "50%". */
  within: string;
  /** The box in which the list scrolls. Only newer browsers find it by themselves. */
  view?: RefObject<Element | null>;
  onNear: () => void;
}

/** Placed at an end of a list, it reports when that end comes near the view. */
export function ListEnd({ within, view, onNear }: ListEndProps) {
  const element = useRef<HTMLDivElement>(null);
  const near = useEffectEvent(onNear);
  useEffect(() => {
    const observer = new IntersectionObserver(
      (entries) => entries.at(-1)?.isIntersecting && near(),
      view
        ? { root: view.current, rootMargin: within }
        : // The second is for a list in a box that scrolls by itself.
          { rootMargin: within, scrollMargin: within },
    );
    if (element.current) observer.observe(element.current);
    return () => observer.disconnect();
  }, [within, view]);
  return <div ref={element} />;
}
