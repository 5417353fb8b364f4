import type { ReactNode } from 'react';
import { Button } from './Button.tsx';
import styles from './ChoiceButtons.module.css';
import { classes } from './classes.ts';

interface ChoiceGroup<Value extends string | number> {
  label: string;
  /** Hides the label visually, where the options explain themselves: "All", "Films". */
  hideLabel?: boolean;
  options: readonly Choice<Value>[];
  /** The options are names given by the user: long ones wrap. */
  named?: boolean;
  disabled?: boolean;
  className?: string | undefined;
}

export interface ChoiceButtonsProps<Value extends string | number> extends ChoiceGroup<Value> {
  /** No option is selected if none has this value. */
  value: Value | null | undefined;
  /** Also called when the selected option is pressed again. */
  onChange: (value: Value) => void;
}

export interface Choice<Value extends string | number> {
  value: Value;
  label: ReactNode;
  /** The number of records behind the option. */
  count?: number | undefined;
  disabled?: boolean;
}

/** A few visible options of which one is selected: a filter, a range, a mode. For many, use a `Select`. */
export function ChoiceButtons<Value extends string | number>({
  value,
  onChange,
  ...group
}: ChoiceButtonsProps<Value>) {
  return <PressedButtons {...group} pressed={[value]} onPress={onChange} />;
}

export interface ToggleChipsProps<Value extends string | number> extends ChoiceGroup<Value> {
  values: readonly Value[];
  /** Called with the selected values, in the order of the options. */
  onChange: (values: Value[]) => void;
}

/** A few visible options of which any number can be selected: weekdays, places. */
export function ToggleChips<Value extends string | number>({
  values,
  onChange,
  ...group
}: ToggleChipsProps<Value>) {
  const toggle = (toggled: Value) => {
    const offered = group.options.map((option) => option.value);
    onChange(offered.filter((value) => values.includes(value) !== (value === toggled)));
  };
  return <PressedButtons {...group} pressed={values} onPress={toggle} />;
}

interface PressedButtonsProps<Value extends string | number> extends ChoiceGroup<Value> {
  pressed: readonly (Value | null | undefined)[];
  onPress: (value: Value) => void;
}

function PressedButtons<Value extends string | number>({
  label,
  hideLabel = false,
  options,
  pressed,
  onPress,
  named = false,
  disabled = false,
  className,
}: PressedButtonsProps<Value>) {
  return (
    <fieldset
      className={classes(styles.group, named && styles.named, className)}
      disabled={disabled}
    >
      <legend className={hideLabel ? 'visuallyHidden' : styles.label}>{label}</legend>
      {options.map((option) => (
        <Button
          key={option.value}
          size="sm"
          variant="ghost"
          className={styles.choice}
          aria-pressed={pressed.includes(option.value)}
          disabled={option.disabled}
          onClick={() => onPress(option.value)}
        >
          {option.label}
          {option.count !== undefined && <span className={styles.count}>{option.count}</span>}
        </Button>
      ))}
    </fieldset>
  );
}
