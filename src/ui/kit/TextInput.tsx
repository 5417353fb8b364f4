/*
 * Draws a one-line input inside a `ControlFrame`, which gets the label and the texts for help and
 * errors. `useFramedControl` supplies the id for the frame and the attributes for the control.
 */
import type { ComponentPropsWithRef } from 'react';
import frame from './ControlFrame.module.css';
import { ControlFrame, useFramedControl } from './ControlFrame.tsx';
import { classes } from './classes.ts';
import forms from './forms.module.css';
import { PasswordInput } from './PasswordInput.tsx';

export interface TextInputProps extends Omit<ComponentPropsWithRef<'input'>, 'size' | 'onChange'> {
  /** With type "password": a button beside the box shows what was typed. */
  revealPassword?: boolean;
  size?: 'sm' | 'md' | 'lg';
  error?: boolean;
  label?: string;
  helperText?: string;
  errorMessage?: string;
  onChange?: (value: string) => void;
}

export function TextInput({
  type = 'text',
  revealPassword = false,
  size = 'md',
  error = false,
  label,
  helperText,
  errorMessage,
  onChange,
  id: givenId,
  className,
  ...rest
}: TextInputProps) {
  const { id, attributes } = useFramedControl({ id: givenId, error, helperText, errorMessage });
  // Shared by both kinds of input below. `attributes` come after `rest`, so what the hook returns
  // wins over a caller's prop of the same name.
  const control = {
    ...rest,
    ...attributes,
    className: classes(forms.textControl, frame[size], className),
    onChange: (event: { target: { value: string } }) => onChange?.(event.target.value),
  };
  // `type` was taken out of the props, so only the plain input is given one here. With any type
  // but "password", `revealPassword` changes nothing.
  return (
    <ControlFrame id={id} label={label} helperText={helperText} errorMessage={errorMessage}>
      {revealPassword && type === 'password' ? (
        <PasswordInput {...control} />
      ) : (
        <input {...control} type={type} />
      )}
    </ControlFrame>
  );
}
