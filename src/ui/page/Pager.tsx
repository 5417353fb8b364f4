import { Button } from '#/ui/kit/Button.tsx';
import styles from './Pager.module.css';

export interface PagerProps {
  /** Starts at 0. */
  page: number;
  pageSize: number;
  /** The number of records on all pages. */
  total: number;
  onChange: (page: number) => void;
}

/** Buttons for the pages of a list. Hidden if everything fits on the first page. */
export function Pager({ page, pageSize, total, onChange }: PagerProps) {
  if (total <= pageSize && page === 0) return null;
  const isLast = (page + 1) * pageSize >= total;
  return (
    <nav aria-label="Pages" className={styles.pager}>
      <Button variant="ghost" size="sm" disabled={page === 0} onClick={() => onChange(page - 1)}>
        Previous
      </Button>
      <span aria-live="polite">Page {page + 1}</span>
      <Button variant="ghost" size="sm" disabled={isLast} onClick={() => onChange(page + 1)}>
        Next
      </Button>
    </nav>
  );
}
