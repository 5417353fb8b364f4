import { ChevronRight } from 'lucide-react';
import { type MouseEvent, type ReactNode, useState } from 'react';
import styles from './Folded.module.css';

interface FoldedProps {
  label: string;
  children: ReactNode;
}

/** What few need each time, behind its name. */
export const Folded = (props: FoldedProps) => <CollapsibleSection {...props} empty />;

/** Folded while it is empty. Its content stays the same elements, so the focus outlasts the first entry. */
export function CollapsibleSection({ label, empty, children }: FoldedProps & { empty: boolean }) {
  const [isOpened, setIsOpened] = useState(false);
  const toggle = (event: MouseEvent) => {
    event.preventDefault();
    setIsOpened(!isOpened);
  };
  return (
    <details className={styles.folded} data-folded={empty} open={isOpened || !empty}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: a summary is a button of its own. */}
      <summary hidden={!empty} onClick={toggle}>
        <ChevronRight size={16} aria-hidden="true" />
        {label}
      </summary>
      {children}
    </details>
  );
}
