import { Link } from 'react-router';
import styles from './journal.module.css';
import { journalPath } from './paths.ts';

/** A link back to Today, for notices that are shown instead of a page. */
export function TodayLink() {
  return (
    <Link to={journalPath} className={styles.link}>
      Today
    </Link>
  );
}
