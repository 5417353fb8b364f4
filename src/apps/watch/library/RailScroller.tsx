import { type ReactNode, useLayoutEffect, useRef } from 'react';
import styles from './RailScroller.module.css';

/** Cards in a row that scrolls sideways, and fades at its end while there are more. */
export function RailScroller({ label, children }: { label: string; children: ReactNode }) {
  const rail = useRef<HTMLElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: other cards have another width
  useLayoutEffect(() => {
    const { current } = rail;
    if (!current) return;
    const observer = new ResizeObserver(() => markMore(current));
    observer.observe(current);
    return () => observer.disconnect();
  }, [children]);

  return (
    <section
      ref={rail}
      className={styles.rail}
      aria-label={label}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys scroll it
      tabIndex={0}
      onScroll={(event) => markMore(event.currentTarget)}
    >
      {children}
    </section>
  );
}

function markMore(rail: HTMLElement): void {
  rail.toggleAttribute('data-more', rail.scrollWidth - rail.clientWidth - rail.scrollLeft > 1);
}
