import type { ComponentPropsWithRef } from 'react';
import { classes } from './classes.ts';
import styles from './ProgressBar.module.css';

export interface ProgressBarProps extends ComponentPropsWithRef<'progress'> {
  /** Says what is on its way: "Two weeks in Lisbon progress". */
  label: string;
  value: number;
  max: number;
}

/** How much of something there is, as wide as its place. Its style may set `--progress-color`. */
export function ProgressBar({ label, value, max, className, ...rest }: ProgressBarProps) {
  return (
    <progress
      {...rest}
      className={classes(styles.bar, className)}
      aria-label={label}
      // Without anything to reach, the browser would show a bar of its own.
      max={max > 0 ? max : 1}
      value={Math.min(Math.max(0, value), Math.max(0, max))}
    />
  );
}
