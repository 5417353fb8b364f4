import { type RefObject, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { gridRowSpan, gridRowsForHeight } from './gridRules.ts';

/** Returns a ref for the element to measure, and the number of grid rows it needs: undefined on a phone. */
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
    // Updates the layout within the same frame, so that a growing widget never covers the one below.
    const observer = new ResizeObserver(() => {
      const top = element.matches(':focus-within') ? element.getBoundingClientRect().top : null;
      flushSync(measure);
      // A widget that no longer fits into its place may move far away: follow it if it has the focus.
      if (top !== null && element.getBoundingClientRect().top !== top) {
        element.scrollIntoView({ block: 'nearest' });
      }
    });
    observer.observe(element);
    return () => observer.disconnect();
  }, [phone]);
  return [content, phone ? undefined : gridRowSpan(contentRows, minRows)];
}
