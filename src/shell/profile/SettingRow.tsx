/*
 * Lays out one setting as a row: an optional icon, a title with a line of text, and a control.
 * Without an icon its element is left out, while the box for the control is drawn even when it is
 * empty.
 */
import type { LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import rows from '#/ui/page/sectionList.module.css';
import styles from './settingRows.module.css';

interface SettingRowProps {
  icon?: LucideIcon;
  title: ReactNode;
  line: ReactNode;
  /** The control for the setting, at the end of the row. */
  children?: ReactNode;
}

export function SettingRow({ icon: Icon, title, line, children }: SettingRowProps) {
  return (
    <div className={rows.sectionRow}>
      {Icon && <Icon className={styles.icon} size={20} strokeWidth={1.75} aria-hidden="true" />}
      <div className={rows.sectionRowMain}>
        <span className={rows.sectionRowTitle}>{title}</span>
        <span className={styles.line}>{line}</span>
      </div>
      <div className={rows.sectionRowEnd}>{children}</div>
    </div>
  );
}
