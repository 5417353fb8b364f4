/*
 * Wraps content in a `Disclosure` with a chevron beside its title and stacked spacing inside.
 */
import { ChevronRight } from 'lucide-react';
import type { ReactNode } from 'react';
import { Disclosure } from '#/ui/page/Disclosure.tsx';
import styles from './Fold.module.css';
import look from './jobs.module.css';

interface FoldProps {
  title: ReactNode;
  /** Whether it is open initially. */
  open?: true;
  children: ReactNode;
}

/**
 * `open` travels in `start`, so when it is omitted the `Disclosure` isn't given that prop at all.
 */
export function Fold({ title, children, ...start }: FoldProps) {
  const summary = (
    <>
      <ChevronRight size={14} aria-hidden="true" />
      <span>{title}</span>
    </>
  );
  return (
    <Disclosure {...start} className={styles.fold} summary={summary}>
      <div className={look.stack}>{children}</div>
    </Disclosure>
  );
}
