import { isClockTime, typedWithMinutes } from '#/ui/dates/clock.ts';
import { CommitOnBlurInput, type CommitOnBlurInputProps } from './CommitOnBlurInput.tsx';

/** The same as `ClockTextInput`, for a setting that saves on blur: half a time changes nothing there. */
export function CommitOnBlurClock(props: Omit<CommitOnBlurInputProps, 'problemOf' | 'complete'>) {
  return (
    <CommitOnBlurInput
      placeholder="HH:MM"
      inputMode="numeric"
      autoComplete="off"
      required
      maxLength={5}
      {...props}
      complete={typedWithMinutes}
      problemOf={(text) => (isClockTime(text) ? undefined : 'Enter a time such as 18:00.')}
    />
  );
}
