import type { ComponentPropsWithRef } from 'react';
import { classes } from './classes.ts';
import styles from './IconButton.module.css';

export interface IconButtonProps extends ComponentPropsWithRef<'button'> {
  'aria-disabled'?: boolean | undefined;
  /** Says what a press does: "Actions for Flowers". */
  label: string;
}

/**
 * A quiet button that shows nothing but an icon. With `aria-disabled` in place of `disabled` it can't
 * be pressed either, but the keyboard stays on it: for one that its own press may switch off.
 */
export function IconButton({
  label,
  className,
  onClick,
  'aria-disabled': isBlocked,
  ...rest
}: IconButtonProps) {
  return (
    <button
      type="button"
      {...rest}
      aria-disabled={isBlocked || undefined}
      onClick={isBlocked ? undefined : onClick}
      className={classes(styles.button, className)}
      aria-label={label}
    />
  );
}
