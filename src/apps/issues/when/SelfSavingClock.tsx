import { isClockTime, typedWithMinutes, withColon } from '#/ui/dates/clock.ts';
import type { ClockTextInputProps } from '#/ui/fields/ClockTextInput.tsx';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';
import { TextInput } from '#/ui/kit/TextInput.tsx';

/** For a dialog that saves each change: "8:15" is completed when it is left, but half a time changes nothing there. */
export function SelfSavingClock({ value, onChange, ...rest }: ClockTextInputProps) {
  const complete = () => {
    const time = typedWithMinutes(value);
    if (time !== value) onChange(time);
  };
  useSaveOnLeaving(complete);
  return (
    <TextInput
      {...rest}
      placeholder="HH:MM"
      inputMode="numeric"
      autoComplete="off"
      maxLength={5}
      error={!isClockTime(value) && (value !== '' || rest.required === true)}
      value={value}
      onBlur={complete}
      onChange={(text) => onChange(withColon(text))}
    />
  );
}
