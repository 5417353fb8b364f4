import { TextInput, type TextInputProps } from '#/ui/kit/TextInput.tsx';

export interface NumberInputProps extends Omit<TextInputProps, 'type' | 'revealPassword'> {
  /** Shows a keyboard without a decimal point. */
  whole?: boolean;
}

/**
 * A number in a form, kept as the text typed: the browser's own number input drops a comma and turns
 * 2,50 into 250. The app's rules decide how to parse it.
 */
export function NumberInput({ whole = false, ...rest }: NumberInputProps) {
  return <TextInput autoComplete="off" {...rest} inputMode={whole ? 'numeric' : 'decimal'} />;
}
