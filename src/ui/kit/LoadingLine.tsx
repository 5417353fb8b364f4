import { LoaderCircle } from 'lucide-react';
import type { ComponentPropsWithRef } from 'react';
import { classes } from './classes.ts';
import styles from './LoadingLine.module.css';

/** The wait text of a screen or a part of it: "Loading notes…". */
export function LoadingLine({ className, children, ...rest }: ComponentPropsWithRef<'div'>) {
  return (
    <div role="status" {...rest} className={classes(styles.line, className)}>
      <LoaderCircle className={styles.icon} size={16} strokeWidth={1.75} aria-hidden="true" />
      <span>{children}</span>
    </div>
  );
}
