import { type ReactNode, useLayoutEffect, useRef } from 'react';
import styles from './RailScroller.module.css';

/** A row of cards that scrolls sideways and fades at the end while there are more. */
export function RailScroller({ label, children }: { label: string; children: ReactNode }) {
  const rail = useRef<HTMLElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: different cards have a different width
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
      // biome-ignore lint/a11y/noNoninteractiveTabindex: it can be scrolled with the arrow keys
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
