/*
 * Draws list rows: an icon, a strong name and an optional quiet detail. LinkRow wraps RowWords in
 * a router link with a chevron, and a row that is a button, as in ChooseFeeling, uses RowWords
 * directly.
 */
import { ChevronRight } from 'lucide-react';
import type { ReactNode } from 'react';
import { Link, type LinkProps } from 'react-router';
import styles from './feelings.module.css';

interface RowWordsProps {
  icon?: ReactNode;
  name: ReactNode;
  detail?: ReactNode;
}

/** A row that links to another page. */
export function LinkRow({ icon, name, detail, ...link }: RowWordsProps & LinkProps) {
  // The row's class comes after the spread link props, so a className passed by a caller is
  // overridden.
  return (
    <Link {...link} className={styles.row}>
      <RowWords icon={icon} name={name} detail={detail} />
      <ChevronRight size={16} aria-hidden="true" />
    </Link>
  );
}

/** A row's name, with a muted line below it. */
export function RowWords({ icon, name, detail }: RowWordsProps) {
  return (
    <>
      {icon}
      <span className={styles.words}>
        <strong>{name}</strong> {detail && <span className={styles.quiet}>{detail}</span>}
      </span>
    </>
  );
}
