/*
 * Renders a list item whose content is mounted while it is open, so any state inside the content
 * is lost on folding.
 */
import { type ReactNode, useState } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import styles from './time.module.css';

interface FoldingRowProps {
  head: ReactNode;
  startsOpen?: boolean;
  className?: string | undefined;
  inert?: boolean;
  children: ReactNode;
}

/** A list item that expands when its head is pressed. */
export function FoldingRow({
  head,
  startsOpen = false,
  className,
  inert,
  children,
}: FoldingRowProps) {
  // `startsOpen` counts at the first render. Changing it later doesn't open or fold a row that is
  // already mounted.
  const [open, setOpen] = useState(startsOpen);
  return (
    <li className={className} inert={inert}>
      <button
        type="button"
        className={classes(styles.row, styles.toggle)}
        aria-expanded={open}
        onClick={() => setOpen(!open)}
      >
        {head}
      </button>
      {open && <div className={styles.unfolded}>{children}</div>}
    </li>
  );
}
