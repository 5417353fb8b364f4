import type { ReactNode } from 'react';
import styles from './PinnedFooter.module.css';

export interface PinnedFooterProps {
  /** What the list above comes to: "12 lines to import · €43.10". */
  summary: ReactNode;
  /** The button that ends the work. */
  children: ReactNode;
}

/** The last block of a page, which stays on view above a phone's bar while the list scrolls. */
export function PinnedFooter({ summary, children }: PinnedFooterProps) {
  return (
    <div className={styles.footer}>
      <p className={styles.summary} aria-live="polite">
        {summary}
      </p>
      {children}
    </div>
  );
}
