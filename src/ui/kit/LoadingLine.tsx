import { LoaderCircle } from 'lucide-react';
import type { ComponentPropsWithRef, CSSProperties } from 'react';
import { classes } from './classes.ts';
import styles from './LoadingLine.module.css';

export interface LoadingLineProps extends ComponentPropsWithRef<'div'> {
  /** In pixels, to reserve the space of the content being loaded. */
  height?: number | undefined;
}

/**
 * The wait text of a screen or a part of it: "Loading notes…". It appears only if the wait is not
 * short.
 */
export function LoadingLine({ height, className, children, ...rest }: LoadingLineProps) {
  const style: CSSProperties & { '--height'?: string } = { '--height': `${height}px` };
  return (
    <div
      role="status"
      {...(height !== undefined && { style })}
      {...rest}
      className={classes(styles.line, height !== undefined && styles.room, className)}
    >
      <LoaderCircle className={styles.icon} size={16} strokeWidth={1.75} aria-hidden="true" />
      <span>{children}</span>
    </div>
  );
}
