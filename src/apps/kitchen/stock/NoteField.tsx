/*
 * Wraps a text input in a wide, optional form field, with the text held by the caller.
 */
import { FormField } from '#/ui/fields/FormField.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';

export interface NoteFieldProps {
  label?: string;
  value: string;
  onChange: (value: string) => void;
}

export function NoteField({ label = 'Note', ...input }: NoteFieldProps) {
  return (
    <FormField label={label} hint="Optional" wide>
      <TextInput {...input} />
    </FormField>
  );
}
