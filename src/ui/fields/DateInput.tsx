import { type KeyboardEvent, useRef } from 'react';
import { TextInput, type TextInputProps } from '#/ui/kit/TextInput.tsx';
import { useCommitOnBlur } from './useCommitOnBlur.ts';

export interface DateInputProps
  extends Omit<TextInputProps, 'type' | 'ref' | 'onFocus' | 'onBlur' | 'revealPassword'> {
  /** 2026-03-09, 14:05 or 2026-03-09T14:05, depending on the input; an empty string for none. */
  value: string;
  /** Works in a form as well as for values that save themselves. */
  onChange: (value: string) => void;
  /** Escape discards what was typed and calls this: for an input that was opened by a press. */
  onCancel?: () => void;
}

/**
 * A date input. The browser takes the first digit of a typed year for the year, so a typed date is
 * reported on blur; one picked from the calendar, or typed into an empty input, as soon as it is
 * complete.
 */
export function DateInput(props: DateInputProps) {
  return <SegmentedInput min="1000-01-01" max="9999-12-31" {...props} type="date" />;
}

/** A time input with the device's own picker; it reports values like `DateInput`. */
export function TimeInput(props: DateInputProps) {
  return <SegmentedInput {...props} type="time" />;
}

/**
 * A date and time, reported like a date. Use `toLocalDateTimeValue` for its value, and
 * `localDateTimeToInstant` to convert the result.
 */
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
        // Enter submits the surrounding form, which then needs the value.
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
