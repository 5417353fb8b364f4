/*
 * Puts the small inline icon of a type before a name; since the icon is hidden from screen
 * readers, only the name is read out.
 */
import type { ReactNode } from 'react';
import { HealthTypeIcon } from './HealthTypeIcon.tsx';
import styles from './HealthTypeLabel.module.css';
import type { HealthType } from './healthTypes.ts';

/** A name after the small icon of its type. */
export function HealthTypeLabel({ type, children }: { type: HealthType; children: ReactNode }) {
  return (
    <span className={styles.label}>
      <HealthTypeIcon type={type} size="sm" inline />
      <span className={styles.text}>{children}</span>
    </span>
  );
}
