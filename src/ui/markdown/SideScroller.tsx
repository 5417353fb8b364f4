import { type ReactNode, useCallback, useState } from 'react';
import styles from './MarkdownView.module.css';

/** Scrolls content that is wider than the column. Only then can it be focused with the keyboard. */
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
