import type { ReactNode } from 'react';
import { Link } from 'react-router';
import styles from './WidgetListRow.module.css';

export interface WidgetListRowProps {
  /** An in-app path. */
  to: string;
  name: string;
  /** For the one row that needs attention. */
  bold?: boolean;
  detail?: ReactNode;
  end?: ReactNode;
  /** On its way: it can't be opened yet. */
  inert?: boolean;
}

/** One link in a widget's list. */
export function WidgetListRow({ to, name, bold = false, detail, end, inert }: WidgetListRowProps) {
  return (
    <Link to={to} className={styles.row} inert={inert}>
      <span className={styles.text}>
        <span className={styles.name} title={name}>
          {bold ? <strong>{name}</strong> : name}
        </span>
        {detail && <span className={styles.detail}>{detail}</span>}
      </span>
      {end && <span className={styles.end}>{end}</span>}
    </Link>
  );
}
