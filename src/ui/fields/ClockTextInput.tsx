import { useState } from 'react';
import { isClockTime, typedClockTime, withColon } from '#/ui/dates/clock.ts';
import { TextInput, type TextInputProps } from '#/ui/kit/TextInput.tsx';

export interface ClockTextInputProps extends Omit<TextInputProps, 'type' | 'revealPassword'> {
  value: string;
  /** Called with every text, also a half-typed one: check it with `isClockTime`. */
  onChange: (text: string) => void;
}

/** A time on the 24-hour clock, whatever the device uses. "815" and "8" are completed when it is left. */
export function ClockTextInput({ value, onChange, ...rest }: ClockTextInputProps) {
  const [isBeingTyped, setBeingTyped] = useState(false);
  const complete = () => {
    const time = typedClockTime(value);
    if (time !== value) onChange(time);
  };
  const counts = isClockTime(value) || (value === '' && !rest.required);
  return (
    <TextInput
      placeholder="HH:MM"
      inputMode="numeric"
      autoComplete="off"
      maxLength={5}
      error={!isBeingTyped && !counts}
      {...rest}
      value={value}
      onFocus={() => setBeingTyped(true)}
      onBlur={() => {
        setBeingTyped(false);
        complete();
      }}
      // Enter submits the form around it, which then needs the value.
      onKeyDown={({ key }) => key === 'Enter' && complete()}
      onChange={(text) => onChange(withColon(text))}
    />
  );
}
