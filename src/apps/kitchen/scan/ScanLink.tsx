import { ScanLine } from 'lucide-react';
import { Link } from 'react-router';
import { Button } from '#/ui/kit/Button.tsx';
import styles from './scan.module.css';

/** For a page's actions. On a phone, it shows only its icon. */
export function ScanLink() {
  return (
    <Button asChild variant="ghost">
      <Link to="/grocery/inventory/scan" aria-label="Scan receipt or barcode">
        <ScanLine size={16} aria-hidden="true" />
        <span className={styles.scanWord}>Scan</span>
      </Link>
    </Button>
  );
}
