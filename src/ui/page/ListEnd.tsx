import { useEffect, useEffectEvent, useRef } from 'react';

export interface ListEndProps {
  /** How far from the view counts as near: "200px", "50%". */
  within: string;
  onNear: () => void;
}

/** Drawn after a list's last entry, it tells when it comes near the view. */
export function ListEnd({ within, onNear }: ListEndProps) {
  const element = useRef<HTMLDivElement>(null);
  const near = useEffectEvent(onNear);
  useEffect(() => {
    const observer = new IntersectionObserver(
      (entries) => entries.at(-1)?.isIntersecting && near(),
      // The second is for a list in a box that scrolls by itself.
      { rootMargin: within, scrollMargin: within },
    );
    if (element.current) observer.observe(element.current);
    return () => observer.disconnect();
  }, [within]);
  return <div ref={element} />;
}
