import { ChevronRight } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { Disclosure } from '#/ui/page/Disclosure.tsx';
import styles from './Fold.module.css';
import look from './look.module.css';

interface FoldProps {
  label: string;
  count: number;
  children: ReactNode;
}

/** A section that is closed at first. Its content is mounted only while it is open. */
export function Fold({ label, count, children }: FoldProps) {
  const [open, setOpen] = useState(false);
  return (
    <Disclosure
      className={styles.fold}
      onOpenChange={setOpen}
      summary={
        <span className={styles.summary}>
          {label} <span className={look.count}>{count}</span>
          <ChevronRight size={16} aria-hidden="true" />
        </span>
      }
    >
      {open && <div className={look.stack}>{children}</div>}
    </Disclosure>
  );
}
