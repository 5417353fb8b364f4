import { ArrowRight } from 'lucide-react';
import type { ReactNode } from 'react';
import { Link, type To } from 'react-router';
import styles from './CalloutLink.module.css';

export interface CalloutLinkProps {
  /** What it is about: "Reminders". */
  label: string;
  message: ReactNode;
  /** What the link leads to: "Set up reminders". */
  action: ReactNode;
  to: To;
}

/** A banner for something that needs the user's attention, linking to where it is done. */
export function CalloutLink({ label, message, action, to }: CalloutLinkProps) {
  return (
    <Link to={to} className={styles.callout}>
      <span className={styles.text}>
        <span className={styles.label}>{label}</span>{' '}
        <span className={styles.message}>{message}</span>{' '}
        <span className={styles.action}>{action}</span>
      </span>
      <ArrowRight size={16} aria-hidden="true" />
    </Link>
  );
}
