import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import styles from './Disclosure.module.css';

export interface DisclosureProps {
  /** The words that open and close it: "+ Add money". */
  summary: ReactNode;
  /** For an owner that closes it itself; without it, it starts closed and keeps its own state. */
  open?: boolean;
  onOpenChange?: (open: boolean) => void;
  className?: string | undefined;
  children: ReactNode;
}

/** Something that few people need each time, behind a few words. */
export function Disclosure({ summary, open, onOpenChange, className, children }: DisclosureProps) {
  const details = useRef<HTMLDetailsElement>(null);
  useLayoutEffect(() => {
    const { current } = details;
    // The keyboard stays when the owner closes it: a form in it was sent.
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
