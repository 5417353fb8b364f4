/*
 * Lays out one row of a settings section: the label with its line below it, and at the end
 * whatever the caller passes as children. It keeps no state, so a control in the row must bring
 * its own.
 */
import type { ReactNode } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import rows from '#/ui/page/sectionList.module.css';
import styles from './thisApp.module.css';

interface SettingRowProps {
  label: string;
  line: string;
  /** Stands at the row's end: the value, or what changes it. */
  children: ReactNode;
}

export function SettingRow({ label, line, children }: SettingRowProps) {
  return (
    <div className={rows.sectionRow}>
      <div className={rows.sectionRowMain}>
        <span className={rows.sectionRowTitle}>{label}</span>
        <span className={rows.sectionRowMeta}>{line}</span>
      </div>
      <div className={classes(rows.sectionRowEnd, styles.end)}>{children}</div>
    </div>
  );
}
