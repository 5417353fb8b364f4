import type { ComponentPropsWithRef } from 'react';
import { classes } from './classes.ts';
import forms from './forms.module.css';

export interface TextAreaProps extends Omit<ComponentPropsWithRef<'textarea'>, 'onChange'> {
  onChange?: (value: string) => void;
}

/** A text box with several lines. */
export function TextArea({ onChange, className, rows = 4, ...rest }: TextAreaProps) {
  return (
    <textarea
      {...rest}
      rows={rows}
      className={classes(forms.textControl, className)}
      onChange={(event) => onChange?.(event.target.value)}
    />
  );
}
