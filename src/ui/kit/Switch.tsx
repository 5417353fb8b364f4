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

export function Switch({ label, checked, onChange, className, ...rest }: SwitchProps) {
  return (
    <button
      {...rest}
      type="button"
      role="switch"
      aria-checked={checked}
      aria-label={label}
      className={classes(styles.track, className)}
      onClick={() => onChange(!checked)}
    >
      <span className={styles.knob} />
    </button>
  );
}
