import type { ComponentPropsWithRef } from 'react';
import { classes } from './classes.ts';
import styles from './Switch.module.css';

export interface SwitchProps extends Omit<ComponentPropsWithRef<'button'>, 'onChange'> {
  /** The accessible name; the visible wording stands beside the switch. */
  label: string;
  checked: boolean;
  /** Given the new state; the switch moves when the caller passes it back. */
  onChange: (checked: boolean) => void;
}

export function Switch({
  label,
  checked,
  onChange,
  disabled = false,
  className,
  ...rest
}: SwitchProps) {
  return (
    <button
      {...rest}
      type="button"
      // Only said to be disabled: most often it is saving, and the keyboard should still be here then.
      aria-disabled={disabled || undefined}
      role="switch"
      aria-checked={checked}
      aria-label={label}
      className={classes(styles.track, className)}
      onClick={() => disabled || onChange(!checked)}
    >
      <span className={styles.knob} />
    </button>
  );
}
