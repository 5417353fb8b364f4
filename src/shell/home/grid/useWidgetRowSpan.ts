import { type RefObject, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { gridRowSpan, gridRowsForHeight } from './gridRules.ts';

/** Gives the element to measure, and how many grid rows it takes: none on a phone. */
export function useWidgetRowSpan(
  minRows: number | undefined,
  phone: boolean,
): [content: RefObject<HTMLDivElement | null>, rowSpan: number | undefined] {
  const content = useRef<HTMLDivElement>(null);
  const [contentRows, setContentRows] = useState(1);
  useLayoutEffect(() => {
    const element = content.current;
    if (!element || phone) return;
    const measure = () => setContentRows(gridRowsForHeight(element.offsetHeight));
    measure();
    // Placed anew within the same frame: a widget that grows never covers the one below.
    const observer = new ResizeObserver(() => {
      const top = element.matches(':focus-within') ? element.getBoundingClientRect().top : null;
      flushSync(measure);
      // Grown out of its gap, it may land far away: who is working in it comes along.
      if (top !== null && element.getBoundingClientRect().top !== top) {
        element.scrollIntoView({ block: 'nearest' });
      }
    });
    observer.observe(element);
    return () => observer.disconnect();
  }, [phone]);
  return [content, phone ? undefined : gridRowSpan(contentRows, minRows)];
}
