import { type ReactNode, useEffect, useRef, useState } from 'react';

const step = 100;

/**
 * How many entries of a long list to draw: the first of them at once, more whenever `end`, drawn
 * after the last one, comes near the view.
 */
export function useGrowingList(length: number, atLeast = 0): { shown: number; end: ReactNode } {
  const [wished, setWished] = useState(step);
  const shown = Math.min(length, Math.max(wished, atLeast));
  const isWhole = shown === length;
  return {
    shown,
    end: isWhole ? null : <ListEnd key={shown} onNear={() => setWished(shown + step)} />,
  };
}

function ListEnd({ onNear }: { onNear: () => void }) {
  const element = useRef<HTMLDivElement>(null);
  const near = useRef(onNear);
  useEffect(() => {
    near.current = onNear;
  });
  useEffect(() => {
    const observer = new IntersectionObserver(
      ([entry]) => entry?.isIntersecting && near.current(),
      { rootMargin: '1000px' },
    );
    if (element.current) observer.observe(element.current);
    return () => observer.disconnect();
  }, []);
  return <div ref={element} />;
}
