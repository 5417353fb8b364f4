import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import styles from './Disclosure.module.css';

export interface DisclosureProps {
  /** The words that open and close it: "+ Add money". */
  summary: ReactNode;
  /** For a parent that closes it itself. Without it, it starts closed and keeps its own state. */
  open?: boolean;
  onOpenChange?: (open: boolean) => void;
  className?: string | undefined;
  children: ReactNode;
}

/** Content that is rarely needed, behind a short label. */
export function Disclosure({ summary, open, onOpenChange, className, children }: DisclosureProps) {
  const details = useRef<HTMLDetailsElement>(null);
  useLayoutEffect(() => {
    const { current } = details;
    // Keeps the focus here when the parent closes it, for example after submitting a form inside.
    if (open === false && current?.contains(document.activeElement)) {
      current.querySelector('summary')?.focus();
    }
  }, [open]);
  return (
    <details
      ref={details}
      className={classes(styles.disclosure, className)}
      open={open}
      onToggle={(event) => onOpenChange?.(event.currentTarget.open)}
    >
      <summary>{summary}</summary>
      {children}
    </details>
  );
}
