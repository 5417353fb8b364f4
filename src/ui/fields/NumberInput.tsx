import { TextInput, type TextInputProps } from '#/ui/kit/TextInput.tsx';

export interface NumberInputProps extends Omit<TextInputProps, 'type' | 'revealPassword'> {
  /** Shows the keyboard without a decimal point. */
  whole?: boolean;
}

/**
 * A number in a form, kept as the text typed: the browser's own number box drops a comma and makes
 * 250 of 2,50. The app's rules say what the text means.
 */
export function NumberInput({ whole = false, ...rest }: NumberInputProps) {
  return <TextInput autoComplete="off" {...rest} inputMode={whole ? 'numeric' : 'decimal'} />;
}
