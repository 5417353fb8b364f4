import { useLayoutEffect, useRef, useState } from 'react';
import { type FailingSave, useDismissFailures } from '#/api/failureView.ts';
import { type BusySave, useIsBusy } from '#/api/waiting.ts';
import { localDateTimeToInstant } from '#/ui/dates/clock.ts';
import { formatClockTime, toLocalDateTimeValue } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { CommitOnBlurInput } from '#/ui/fields/CommitOnBlurInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { HealthSaveFailure } from '../HealthSaveFailure.tsx';
import styles from './CorrectableTime.module.css';

export interface CorrectableTimeProps {
  at: string;
  /** What was taken, for the button's name: "Correct <name> at 08:10". */
  name: string;
  fieldLabel: string;
  /** Nothing can be changed at the moment. */
  disabled?: boolean;
  /** The saving that moves and removes it. */
  saving: FailingSave & BusySave;
  onMove: (instant: string, close: () => void) => void;
  onRemove: (close: () => void) => void;
}

/** When something was taken. A press opens a form, in its place, to correct or remove it. */
export function CorrectableTime(props: CorrectableTimeProps) {
  const [stage, setStage] = useState<'untouched' | 'open' | 'closed'>('untouched');
  const button = useRef<HTMLButtonElement>(null);
  useLayoutEffect(() => {
    // Unless the user has moved on to something else.
    if (stage === 'closed' && document.activeElement === document.body) button.current?.focus();
  }, [stage]);
  const time = formatClockTime(props.at);
  return (
    <>
      {stage === 'open' ? (
        <Correction {...props} close={() => setStage('closed')} />
      ) : (
        <Button
          ref={button}
          variant="ghost"
          size="sm"
          className={styles.time}
          aria-label={`Correct ${props.name} at ${time}`}
          onClick={() => setStage('open')}
        >
          {time}
        </Button>
      )}
      {/* Shown when closed too: "Done" blurs the input, and only then is the time sent. */}
      <HealthSaveFailure saving={props.saving} className={styles.failure} />
    </>
  );
}

/** The same for one that is not saved yet. */
export function TimeOnItsWay({ at }: { at: number | string }) {
  return (
    <Button variant="ghost" size="sm" className={styles.time} aria-disabled>
      {formatClockTime(at)}
    </Button>
  );
}

function Correction(props: CorrectableTimeProps & { close: () => void }) {
  const { at, fieldLabel, saving, onMove, onRemove, close } = props;
  const isBlocked = useIsBusy(saving, props.disabled);
  const latest = Math.max(useNow(), Date.parse(at));
  // Not the newest: a refused time stays in the field, though it is no longer drawn.
  const [value] = useState(() => toLocalDateTimeValue(at));
  const dismissFailures = useDismissFailures(saving);
  return (
    <div className={styles.correction}>
      <FormField label={fieldLabel}>
        <CommitOnBlurInput
          type="datetime-local"
          autoFocus
          required
          // While a year is being typed, the browser reports its first digits as the year.
          min="1000-01-01T00:00"
          max={toLocalDateTimeValue(latest)}
          readOnly={isBlocked}
          value={value}
          onCancel={() => {
            dismissFailures();
            close();
          }}
          onCommit={(typed) => {
            const instant = typed !== value && localDateTimeToInstant(typed);
            if (instant) onMove(instant, close);
          }}
        />
      </FormField>
      <div className={styles.buttons}>
        <Button variant="ghost" disabled={isBlocked} onClick={() => onRemove(close)}>
          Remove use
        </Button>
        <Button onClick={close}>Done</Button>
      </div>
    </div>
  );
}
