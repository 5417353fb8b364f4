import { type KeyboardEvent, useRef } from 'react';
import { TextInput, type TextInputProps } from '#/ui/kit/TextInput.tsx';
import { useCommitOnBlur } from './useCommitOnBlur.ts';

export interface DateInputProps
  extends Omit<TextInputProps, 'type' | 'ref' | 'onFocus' | 'onBlur' | 'revealPassword'> {
  /** 2026-03-09, 14:05 or 2026-03-09T14:05, as the box is; the empty text for none. */
  value: string;
  /** For a form as well as for what saves itself. */
  onChange: (value: string) => void;
  /** Escape drops what was typed and calls this: for a box that a press has opened. */
  onCancel?: () => void;
}

/**
 * A day. The browser takes the first digit of a typed year for a year, so a typed day is told when
 * the box is left; one picked from the calendar, or typed where none was, as soon as it is complete.
 */
export function DateInput(props: DateInputProps) {
  return <SegmentedInput min="1000-01-01" max="9999-12-31" {...props} type="date" />;
}

/** A time of day, with the device's own picker; told as a day is. */
export function TimeInput(props: DateInputProps) {
  return <SegmentedInput {...props} type="time" />;
}

/** A day with a time, told as a day is: `toLocalDateTimeValue` in, `localDateTimeToInstant` out. */
export function DateTimeInput(props: DateInputProps) {
  return (
    <SegmentedInput
      min="1000-01-01T00:00"
      max="9999-12-31T23:59"
      {...props}
      type="datetime-local"
    />
  );
}

function SegmentedInput({ value, onChange, onCancel, ...rest }: DateInputProps & { type: string }) {
  const { box, type, commit, reset } = useCommitOnBlur<HTMLInputElement>({
    value,
    onCommit: onChange,
  });
  const typing = useRef(false);

  return (
    <TextInput
      {...rest}
      {...box}
      onPointerDown={() => {
        typing.current = false;
      }}
      onKeyDown={(event: KeyboardEvent) => {
        typing.current = true;
        // Enter submits the form around the box, which then needs the value.
        if (event.key === 'Enter') commit();
        if (event.key === 'Escape' && onCancel) {
          event.stopPropagation();
          reset();
          onCancel();
        }
      }}
      onChange={(typed) => {
        type(typed);
        if (!typing.current || value === '') commit();
      }}
    />
  );
}
