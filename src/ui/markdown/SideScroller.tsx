import { type ReactNode, useCallback, useState } from 'react';
import styles from './MarkdownView.module.css';

/** A frame that scrolls what is wider than the column; only then does the keyboard stop at it. */
export function SideScroller({ children }: { children: ReactNode }) {
  const [scrolls, setScrolls] = useState(false);
  const watch = useCallback((frame: HTMLDivElement | null) => {
    if (!frame) return;
    const observer = new ResizeObserver(() => setScrolls(frame.scrollWidth > frame.clientWidth));
    for (const element of [frame, ...frame.children]) observer.observe(element);
    return () => observer.disconnect();
  }, []);
  return (
    <div ref={watch} className={styles.sideScroller} tabIndex={scrolls ? 0 : undefined}>
      {children}
    </div>
  );
}
