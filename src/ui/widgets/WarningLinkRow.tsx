import { ChevronRight, TriangleAlert } from 'lucide-react';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import styles from './WarningLinkRow.module.css';

export interface WarningLinkRowProps {
  title: string;
  detail: ReactNode;
  /** An in-app path. */
  to: string;
}

/** A warning in a widget, linking to where it can be resolved. On a page, use a `CalloutLink`. */
export function WarningLinkRow({ title, detail, to }: WarningLinkRowProps) {
  return (
    <Link to={to} className={styles.row}>
      <TriangleAlert size={16} strokeWidth={1.75} aria-hidden="true" />
      <span className={styles.text}>
        <strong className={styles.title}>{title}</strong>{' '}
        <span className={styles.detail}>{detail}</span>
      </span>
      <ChevronRight size={16} aria-hidden="true" />
    </Link>
  );
}
