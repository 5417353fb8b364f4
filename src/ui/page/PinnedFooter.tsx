import type { ReactNode } from 'react';
import { Notice } from '#/ui/kit/Notice.tsx';
import styles from './PinnedFooter.module.css';

export interface PinnedFooterProps {
  /** What the list above comes to: "12 lines to import · €43.10". */
  summary?: ReactNode;
  /** Why the button's work failed: said here, since the list's end may be far from view. */
  failure?: string | null | undefined;
  /** The button that ends the work. */
  children: ReactNode;
}

/** The last block of a page, which stays on view above a phone's bar while the list scrolls. */
export function PinnedFooter({ summary, failure, children }: PinnedFooterProps) {
  return (
    <div className={styles.footer} data-at-bottom>
      {failure && (
        <Notice tone="error" className={styles.failure}>
          {failure}
        </Notice>
      )}
      {summary !== undefined && (
        <p className={styles.summary} aria-live="polite">
          {summary}
        </p>
      )}
      {children}
    </div>
  );
}
