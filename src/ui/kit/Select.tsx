/*
 * Renders a native select in a `ControlFrame`, with its label above and its note below.
 * `useFramedControl` settles the id and the error state, which go to both the frame and the
 * select, so that label and note refer to the right control.
 */
import { ChevronDown } from 'lucide-react';
import type { ComponentPropsWithRef } from 'react';
import frame from './ControlFrame.module.css';
import { ControlFrame, useFramedControl } from './ControlFrame.tsx';
import { classes } from './classes.ts';
import forms from './forms.module.css';
import styles from './Select.module.css';

export interface SelectOption<Value extends string = string> {
  value: Value;
  label: string;
  disabled?: boolean;
}

export interface SelectProps<Value extends string>
  extends Omit<ComponentPropsWithRef<'select'>, 'size' | 'onChange'> {
  options: readonly SelectOption<Value>[];
  size?: 'sm' | 'md' | 'lg';
  /**
   * Becomes a disabled first option, which can be displayed but not picked from the list.
   */
  placeholder?: string;
  /**
   * Marks the select invalid without a text; an `errorMessage` does so by itself and takes the
   * place of the helper text.
   */
  error?: boolean;
  label?: string;
  helperText?: string;
  errorMessage?: string;
  onChange?: (value: Value) => void;
}

export function Select<Value extends string>({
  options,
  size = 'md',
  placeholder,
  error = false,
  label,
  helperText,
  errorMessage,
  onChange,
  id: givenId,
  className,
  ...rest
}: SelectProps<Value>) {
  // `attributes` is spread after `rest`, so its id and, if there is a note, its `aria-describedby`
  // win over the caller's.
  const { id, attributes } = useFramedControl({ id: givenId, error, helperText, errorMessage });
  return (
    <ControlFrame id={id} label={label} helperText={helperText} errorMessage={errorMessage}>
      <span className={styles.box}>
        <select
          {...rest}
          {...attributes}
          className={classes(forms.textControl, frame[size], styles.select, className)}
          onChange={(event) => onChange?.(event.target.value as Value)}
        >
          {placeholder !== undefined && (
            <option value="" disabled>
              {placeholder}
            </option>
          )}
          {options.map((option) => (
            <option key={option.value} value={option.value} disabled={option.disabled}>
              {option.label}
            </option>
          ))}
        </select>
        <ChevronDown className={styles.chevron} size={16} aria-hidden="true" />
      </span>
    </ControlFrame>
  );
}
