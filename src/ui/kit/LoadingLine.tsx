import { LoaderCircle } from 'lucide-react';
import type { ComponentPropsWithRef, CSSProperties } from 'react';
import { classes } from './classes.ts';
import styles from './LoadingLine.module.css';

export interface LoadingLineProps extends ComponentPropsWithRef<'div'> {
  /** In pixels, where it keeps the room of what it waits for. */
  height?: number | undefined;
}

/** The wait text of a screen or a part of it: "Loading notes…". A short wait goes by without it. */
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
