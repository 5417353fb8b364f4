/*
 * Lays out the parts of a form: fields under a legend or in a fold-out section, an alert for a
 * problem, and a note for labels of optional fields. Both kinds of section take the same props and
 * pass their `problem` to the same alert, so a form can swap one for the other.
 */
import type { ReactNode } from 'react';
import { Disclosure } from '#/ui/page/Disclosure.tsx';
import rows from '../rows.module.css';
import styles from './editor.module.css';

interface SectionProps {
  label: string;
  problem?: string | undefined;
  children: ReactNode;
}

export function FieldGroup({ label, problem, children }: SectionProps) {
  return (
    <fieldset className={styles.group}>
      <legend>{label}</legend>
      {children}
      <Problem text={problem} />
    </fieldset>
  );
}

/** Its problem is shown outside the disclosure, so that it is also visible while that is closed. */
export function FoldOutSection({ label, problem, children }: SectionProps) {
  return (
    <div>
      <Disclosure summary={label} className={styles.fold}>
        <div className={styles.folded}>{children}</div>
      </Disclosure>
      <Problem text={problem} />
    </div>
  );
}

/**
 * Undefined and an empty text both render nothing, so a section can pass its problem on without a
 * check.
 */
export function Problem({ text }: { text: string | undefined }) {
  return text ? (
    <p role="alert" className={rows.problem}>
      {text}
    </p>
  ) : null;
}

export function Optional({ children }: { children?: ReactNode }) {
  return (
    <>
      {children} <span className={rows.note}>optional</span>
    </>
  );
}
