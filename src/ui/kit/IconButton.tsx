import type { ComponentPropsWithRef } from 'react';
import { useIsBusy, type Work } from '#/api/waiting.ts';
import { classes } from './classes.ts';
import styles from './IconButton.module.css';

export interface IconButtonProps extends ComponentPropsWithRef<'button'> {
  'aria-disabled'?: boolean | undefined;
  /** What a press does: "Actions for Flowers". */
  label: string;
  /** Its work: it can't be pressed while that is in progress. */
  busy?: Work;
}

/**
 * A quiet button that shows only an icon. With `aria-disabled` instead of `disabled` it can't be
 * pressed either, but keeps the focus: for a button that its own press may disable.
 */
export function IconButton({
  label,
  className,
  onClick,
  busy,
  'aria-disabled': isDisabled,
  ...rest
}: IconButtonProps) {
  const isBlocked = useIsBusy(busy, isDisabled);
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
