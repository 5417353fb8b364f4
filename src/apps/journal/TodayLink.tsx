import { Link } from 'react-router';
import styles from './journal.module.css';
import { journalPath } from './paths.ts';

/** The way out of a notice that takes a page's place. */
export function TodayLink() {
  return (
    <Link to={journalPath} className={styles.link}>
      Today
    </Link>
  );
}
