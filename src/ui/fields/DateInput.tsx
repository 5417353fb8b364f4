import { type KeyboardEvent, useRef } from 'react';
import { TextInput, type TextInputProps } from '#/ui/kit/TextInput.tsx';
import { useCommitOnBlur } from './useCommitOnBlur.ts';

export interface DateInputProps
  extends Omit<TextInputProps, 'type' | 'ref' | 'onFocus' | 'onBlur' | 'revealPassword'> {
  /** A day such as 2026-03-09, or the empty text for none. */
  value: string;
  /** For a form as well as for what saves itself. */
  onChange: (day: string) => void;
}

/**
 * A day. The browser takes the first digit of a typed year for a year, so a typed day is told when
 * the box is left; one picked from the calendar, or typed where none was, as soon as it is complete.
 */
export function DateInput({ value, onChange, ...rest }: DateInputProps) {
  const { box, type, commit, reset } = useCommitOnBlur<HTMLInputElement>({
    value,
    onCommit: onChange,
  });
  const typing = useRef(false);

  return (
    <TextInput
      min="1000-01-01"
      max="9999-12-31"
      {...rest}
      {...box}
      type="date"
      onPointerDown={() => {
        typing.current = false;
      }}
      onKeyDown={(event: KeyboardEvent) => {
        typing.current = true;
        // Enter submits the form around the box, which then needs the day.
        if (event.key === 'Enter') commit();
        // Escape gives the form up, and with it the day.
        if (event.key === 'Escape') reset();
      }}
      onChange={(day) => {
        type(day);
        if (!typing.current || value === '') commit();
      }}
    />
  );
}
