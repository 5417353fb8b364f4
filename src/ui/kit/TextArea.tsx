/*
 * Wraps a native text area so that `onChange` gets the text itself instead of the event. `rest` is
 * spread first, so that the ref, class and handler after it stay in force.
 */
import type { ComponentPropsWithRef } from 'react';
import { classes } from './classes.ts';
import forms from './forms.module.css';
import { useCaretAtEnd } from './useCaretAtEnd.ts';

export interface TextAreaProps extends Omit<ComponentPropsWithRef<'textarea'>, 'onChange'> {
  onChange?: (value: string) => void;
}

/** A text box with several lines. */
export function TextArea({ ref, onChange, className, rows = 4, ...rest }: TextAreaProps) {
  return (
    <textarea
      {...rest}
      ref={useCaretAtEnd(ref)}
      rows={rows}
      className={classes(forms.textControl, className)}
      onChange={(event) => onChange?.(event.target.value)}
    />
  );
}
