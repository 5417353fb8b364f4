import { Link } from 'react-router';
import styles from './LinkTabs.module.css';

export interface LinkTabsProps {
  /** "Stock views" */
  label: string;
  tabs: readonly { label: string; to: string }[];
  /** The `to` of the current tab. */
  current: string;
}

/** The views of one page, each with its own URL. Back leaves the page, not just the view. */
export function LinkTabs({ label, tabs, current }: LinkTabsProps) {
  return (
    <nav aria-label={label} className={styles.tabs}>
      {tabs.map(({ label, to }) => (
        <Link key={to} to={to} replace aria-current={to === current ? 'page' : undefined}>
          {label}
        </Link>
      ))}
    </nav>
  );
}
