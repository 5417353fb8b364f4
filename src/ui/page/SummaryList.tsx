/*
 * Turns label and value pairs into a description list, in the order given, with the label also
 * serving as the React key of its pair.
 */
import type { ReactNode } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import grid from './pageGrid.module.css';
import styles from './SummaryList.module.css';

export interface SummaryListProps {
  /** Labels must be unique within a list. */
  items: readonly { label: string; value: ReactNode }[];
  className?: string | undefined;
}

/** Labelled figures in two columns. */
export function SummaryList({ items, className }: SummaryListProps) {
  // HTML allows a div around each dt and dd group, which lets a pair be styled as one block; empty
  // `items` still leave an empty dl.
  return (
    <dl className={classes(styles.list, className)}>
      {items.map(({ label, value }) => (
        <div key={label} className={grid.summaryItem}>
          <dt className={styles.label}>{label}</dt>
          <dd className={styles.value}>{value}</dd>
        </div>
      ))}
    </dl>
  );
}
