/*
 * Renders a controlled checkbox inside its own label, so that a press on the text ticks it too.
 * `checked` reaches the input through `rest`; a press only reports the wanted state, and the tick
 * stays moved once the caller passes that back.
 */
import type { ComponentPropsWithRef, ReactNode } from 'react';
import styles from './Checkbox.module.css';
import { classes } from './classes.ts';

export interface CheckboxProps
  extends Omit<ComponentPropsWithRef<'input'>, 'type' | 'onChange' | 'children'> {
  label: ReactNode;
  /** Hides the label visually, in a row that already shows what is ticked. */
  hideLabel?: boolean;
  checked: boolean;
  onChange: (checked: boolean) => void;
}

export function Checkbox({
  label,
  hideLabel = false,
  onChange,
  className,
  ...rest
}: CheckboxProps) {
  return (
    <label className={classes(styles.row, hideLabel && styles.alone, className)}>
      <input {...rest} type="checkbox" onChange={(event) => onChange(event.target.checked)} />
      <span className={hideLabel ? 'visuallyHidden' : undefined}>{label}</span>
    </label>
  );
}
