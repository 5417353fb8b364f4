import { isClockTime, withColon } from '#/ui/dates/clock.ts';
import type { ClockTextInputProps } from '#/ui/fields/ClockTextInput.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';

/** For a dialog that saves each change: half a time changes nothing there, also when it is left. */
export const SelfSavingClock = ({ value, onChange, ...rest }: ClockTextInputProps) => (
  <TextInput
    {...rest}
    placeholder="HH:MM"
    inputMode="numeric"
    autoComplete="off"
    maxLength={5}
    error={!isClockTime(value) && (value !== '' || rest.required === true)}
    value={value}
    onChange={(text) => onChange(withColon(text))}
  />
);
