import type { ReactNode } from 'react';
import { Notice } from '#/ui/kit/Notice.tsx';
import styles from './PinnedFooter.module.css';

export interface PinnedFooterProps {
  /** The result of the list above: "12 lines to import · €43.10". */
  summary?: ReactNode;
  /** Why the button's action failed: shown here, since the end of the list may be far out of view. */
  failure?: string | null | undefined;
  /** The button that completes the page's task. */
  children: ReactNode;
}

/** The last block of a page. It stays visible above a phone's bottom bar while the list scrolls. */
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
