import { useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { TextInput, type TextInputProps } from '#/ui/kit/TextInput.tsx';

export interface NumberInputProps extends Omit<TextInputProps, 'type' | 'revealPassword'> {
  /** Shows a keyboard without a decimal point. */
  whole?: boolean;
}

/**
 * A number in a form, kept as the text typed: the browser's own number input drops a comma and turns
 * 2,50 into 250. The app's rules decide how to parse it.
 */
export function NumberInput({ whole = false, ref, value, onChange, ...rest }: NumberInputProps) {
  const box = useRef<HTMLInputElement>(null);
  const typed = useRef<typeof value>(undefined);
  useImperativeHandle(ref, () => box.current as HTMLInputElement);
  // What comes while the user is in the field is typed anew, not behind.
  useLayoutEffect(() => {
    if (value !== typed.current && box.current === document.activeElement) box.current?.select();
    typed.current = value;
  }, [value]);
  return (
    <TextInput
      autoComplete="off"
      {...rest}
      ref={box}
      inputMode={whole ? 'numeric' : 'decimal'}
      value={value}
      onChange={(text) => {
        typed.current = text;
        onChange?.(text);
      }}
    />
  );
}
