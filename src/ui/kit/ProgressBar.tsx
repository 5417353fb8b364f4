import type { ComponentPropsWithRef } from 'react';
import { classes } from './classes.ts';
import styles from './ProgressBar.module.css';

export interface ProgressBarProps extends ComponentPropsWithRef<'progress'> {
  /** What it measures: "Two weeks in Lisbon progress". */
  label: string;
  value: number;
  max: number;
}

/** A share of a total, as wide as its container. The caller's style may set `--progress-color`. */
export function ProgressBar({ label, value, max, className, ...rest }: ProgressBarProps) {
  return (
    <progress
      {...rest}
      className={classes(styles.bar, className)}
      aria-label={label}
      // 0 is not a valid maximum.
      max={max > 0 ? max : 1}
      value={Math.min(Math.max(0, value), Math.max(0, max))}
    />
  );
}
