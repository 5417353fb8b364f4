import type { ReactNode } from 'react';
import styles from './PageSummary.module.css';

export interface PageSummaryProps {
  /** A sentence, or a badge. */
  summary?: ReactNode;
  actions?: ReactNode;
}

/** The strip at the top of a page's content: the current state, and what can be done. */
export function PageSummary({ summary, actions }: PageSummaryProps) {
  if (!summary && !actions) return null;
  return (
    <div className={styles.strip}>
      {summary && <p className={styles.summary}>{summary}</p>}
      {actions && <div className={styles.actions}>{actions}</div>}
    </div>
  );
}
