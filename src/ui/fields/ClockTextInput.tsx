import { useState } from 'react';
import { isClockTime } from '#/ui/dates/clock.ts';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import type { DateInputProps } from './DateInput.tsx';

/**
 * A time typed as "HH:MM", on the 24-hour clock whatever the device uses. `onChange` is called as soon
 * as the time is complete, or when the input is emptied unless it is `required`; anything else stays in
 * the input.
 */
export function ClockTextInput({ value, onChange, ...rest }: DateInputProps) {
  const [typed, setTyped] = useState<string>();
  const [hasFocus, setHasFocus] = useState(false);
  const counts = (text: string) => isClockTime(text) || (text === '' && !rest.required);

  // A new value replaces an invalid text, but never one that is being typed.
  const [seen, setSeen] = useState(value);
  if (seen !== value) {
    setSeen(value);
    if (!hasFocus) setTyped(undefined);
  }

  return (
    <TextInput
      placeholder="HH:MM"
      inputMode="numeric"
      autoComplete="off"
      maxLength={5}
      pattern="([01]\d|2[0-3]):[0-5]\d"
      error={!hasFocus && typed !== undefined && !counts(typed)}
      {...rest}
      value={typed ?? value}
      onFocus={() => setHasFocus(true)}
      onBlur={() => {
        setHasFocus(false);
        if (typed === value) setTyped(undefined);
      }}
      onChange={(text) => {
        // A phone's numeric keypad has no colon.
        const time = text.replace(/^(\d\d)(\d\d)$/, '$1:$2');
        setTyped(time);
        if (counts(time)) onChange(time);
      }}
    />
  );
}
