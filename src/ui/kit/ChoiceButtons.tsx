import type { ReactNode } from 'react';
import { Button } from './Button.tsx';
import styles from './ChoiceButtons.module.css';
import { classes } from './classes.ts';

export interface ChoiceButtonsProps<Value extends string | number> {
  label: string;
  /** Leaves the label to assistive technology, where the options say enough: "All", "Films". */
  hideLabel?: boolean;
  options: readonly Choice<Value>[];
  /** None is pressed when no option has it. */
  value: Value | null | undefined;
  /** Also told when the pressed one is pressed again. */
  onChange: (value: Value) => void;
  disabled?: boolean;
  className?: string | undefined;
}

export interface Choice<Value extends string | number> {
  value: Value;
  label: ReactNode;
  /** How many records there are behind it. */
  count?: number | undefined;
  disabled?: boolean;
}

/** A few options on view, of which one holds: a filter, a range, a mode. For many, take a `Select`. */
export function ChoiceButtons<Value extends string | number>({
  label,
  hideLabel = false,
  options,
  value,
  onChange,
  disabled = false,
  className,
}: ChoiceButtonsProps<Value>) {
  return (
    <fieldset className={classes(styles.group, className)} disabled={disabled}>
      <legend className={hideLabel ? 'visuallyHidden' : styles.label}>{label}</legend>
      {options.map((option) => (
        <Button
          key={option.value}
          size="sm"
          variant="ghost"
          className={styles.choice}
          aria-pressed={option.value === value}
          disabled={option.disabled}
          onClick={() => onChange(option.value)}
        >
          {option.label}
          {option.count !== undefined && <span className={styles.count}>{option.count}</span>}
        </Button>
      ))}
    </fieldset>
  );
}
