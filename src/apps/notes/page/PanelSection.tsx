/*
 * Draws a titled section whose header button shows or hides the contents.
 */
import { ChevronDown, ChevronRight } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import styles from './PanelSection.module.css';

interface PanelSectionProps {
  title: string;
  /**
   * Undefined leaves the number out, while 0 is shown.
   */
  count?: number | undefined;
  children: ReactNode;
}

/** A collapsible list in a page's side panel. */
export function PanelSection({ title, count, children }: PanelSectionProps) {
  // Starts open. Closing unmounts the children, so state held inside them is lost, but this flag
  // stays.
  const [open, setOpen] = useState(true);
  const Chevron = open ? ChevronDown : ChevronRight;
  return (
    <div className={styles.section}>
      <button
        type="button"
        className={styles.header}
        aria-expanded={open}
        onClick={() => setOpen(!open)}
      >
        <Chevron size={16} aria-hidden="true" />
        {title} {count !== undefined && <span className={styles.quiet}>{count}</span>}
      </button>
      {open && children}
    </div>
  );
}
