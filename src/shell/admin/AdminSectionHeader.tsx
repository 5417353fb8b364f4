/*
 * Draws the heading of an administration block, one level below the page's own `h2`: the icon, the
 * title and a caption beneath.
 */
import type { ReactNode } from 'react';
import styles from './AdminSectionHeader.module.css';

interface AdminSectionHeaderProps {
  title: string;
  icon: ReactNode;
  caption: string;
}

export function AdminSectionHeader({ title, icon, caption }: AdminSectionHeaderProps) {
  return (
    <header>
      <h3 className={styles.title}>
        {icon}
        {title}
      </h3>
      <p className={styles.caption}>{caption}</p>
    </header>
  );
}
