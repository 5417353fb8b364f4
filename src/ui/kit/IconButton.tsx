import type { ComponentPropsWithRef } from 'react';
import { classes } from './classes.ts';
import styles from './IconButton.module.css';

export interface IconButtonProps extends ComponentPropsWithRef<'button'> {
  /** Says what a press does: "Actions for Flowers". */
  label: string;
}

/** A quiet button that shows nothing but an icon. */
export function IconButton({ label, className, ...rest }: IconButtonProps) {
  return (
    <button
      type="button"
      {...rest}
      className={classes(styles.button, className)}
      aria-label={label}
    />
  );
}
