import { isClockTime, withColon } from '#/ui/dates/clock.ts';
import { TextInput, type TextInputProps } from '#/ui/kit/TextInput.tsx';

type SelfSavingClockProps = Pick<TextInputProps, 'label' | 'disabled' | 'required'> & {
  value: string;
  /** Called with every text. Only a whole time is saved: half a one changes nothing, also when it is left. */
  onChange: (text: string) => void;
};

/** A time on the 24-hour clock, in a dialog that saves each change. */
export const SelfSavingClock = ({ value, required, onChange, ...rest }: SelfSavingClockProps) => (
  <TextInput
    {...rest}
    placeholder="HH:MM"
    inputMode="numeric"
    autoComplete="off"
    maxLength={5}
    error={!isClockTime(value) && (value !== '' || required === true)}
    value={value}
    onChange={(text) => onChange(withColon(text))}
  />
);
