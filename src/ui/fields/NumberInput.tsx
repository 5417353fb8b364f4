import type { ComponentProps } from 'react';
import forms from '#/ui/kit/forms.module.css';

export interface NumberInputProps extends Omit<ComponentProps<'input'>, 'type' | 'onChange'> {
  value: string;
  onChange: (text: string) => void;
  /** Shows the keyboard without a decimal point. */
  whole?: boolean;
}

/**
 * A number in a form, kept as the text typed: the browser's own number box drops a comma and makes
 * 250 of 2,50. The app's rules say what the text means.
 */
export function NumberInput({ onChange, whole = false, ...rest }: NumberInputProps) {
  return (
    <input
      className={forms.textControl}
      autoComplete="off"
      {...rest}
      type="text"
      inputMode={whole ? 'numeric' : 'decimal'}
      onChange={(event) => onChange(event.target.value)}
    />
  );
}
