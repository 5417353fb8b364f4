import type { ComponentPropsWithRef } from 'react';
import { classes } from './classes.ts';
import styles from './Switch.module.css';

export interface SwitchProps extends Omit<ComponentPropsWithRef<'button'>, 'onChange'> {
  /** The accessible name; the visible text is beside the switch. */
  label: string;
  checked: boolean;
  /** Called with the new state; the switch moves when the caller passes it back. */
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
      // Not `disabled`: usually it is being saved, and should still have the focus afterwards.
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
