import { type ComponentPropsWithRef, useRef } from 'react';
import { classes } from './classes.ts';
import forms from './forms.module.css';
import { useTextBox } from './useTextBox.ts';

export interface TextAreaProps extends Omit<ComponentPropsWithRef<'textarea'>, 'onChange'> {
  onChange?: (value: string) => void;
}

/** A text box with several lines. */
export function TextArea({ ref, onChange, className, rows = 4, ...rest }: TextAreaProps) {
  const box = useRef<HTMLTextAreaElement>(null);
  useTextBox(box, ref);
  return (
    <textarea
      {...rest}
      ref={box}
      rows={rows}
      className={classes(forms.textControl, className)}
      onChange={(event) => onChange?.(event.target.value)}
    />
  );
}
