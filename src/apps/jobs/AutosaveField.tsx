import { type FocusEvent, useState } from 'react';
import { isHopeless } from '#/api/ApiError.ts';
import { useFailureText } from '#/api/failureView.ts';
import type { Edit } from '#/api/merging.ts';
import { factsOf } from '#/api/saves.ts';
import { deviceDateText } from '#/ui/dates/dates.ts';
import { DateInput, TimeInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';
import { useSelfSaving } from '#/ui/fields/useSelfSaving.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Select } from '#/ui/kit/Select.tsx';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import styles from './AutosaveField.module.css';
import { type SelfSavingRecord, useJobsSave } from './client.ts';
import look from './jobs.module.css';

interface AutosaveFieldProps<Fields extends object> {
  label: string;
  record: SelfSavingRecord<Fields>;
  field: keyof Fields & string;
  /** Turns the text, possibly empty, into the value to store. */
  parse?: (text: string) => unknown;
  type?: 'text' | 'number' | 'date' | 'time' | 'textarea';
  /** Turns the field into a select: the labels by value. */
  options?: Record<string, string>;
  rows?: number;
  /** Returns what is wrong with a text. Such a text isn't sent. */
  problemOf?: (text: string) => string | undefined;
}

/** A field that saves itself and shows its status. */
export const AutosaveField = <Fields extends object>(props: AutosaveFieldProps<Fields>) => (
  // What was typed for one record never ends up in another.
  <Field key={props.record.name} {...props} />
);

function Field<Fields extends object>({
  label,
  record: { name, fields, callOf, scope },
  field,
  parse = (text) => text,
  type = 'text',
  options,
  rows = 8,
  problemOf,
}: AutosaveFieldProps<Fields>) {
  const value = fields[field];
  // A stored time also has seconds.
  const text = String(value ?? '').slice(0, type === 'time' ? 5 : undefined);
  const part = (typed: string) => ({ [field]: typed === text ? value : parse(typed) }) as Fields;
  const [savedAt, setSavedAt] = useState<Date>();
  const saving = useJobsSave(
    ({ from, to }: Edit<string>) => callOf({ from: part(from), to: part(to) }),
    {
      scope,
      source: `${name} ${field}`,
      onSaved: () => setSavedAt(new Date()),
      ifFailed: `Could not save “${label}”.`,
      textOf: ({ to }) => to,
    },
  );
  const failure = useFailureText(saving, '');
  const typing = useSelfSaving(text, saving, { pause: 650, problemOf });
  const { problem } = typing;
  const box = { value: typing.text, onChange: typing.change };

  const control = () => {
    if (options) {
      const choices = Object.entries(options).map(([value, label]) => ({ value, label }));
      return <Select {...box} options={choices} />;
    }
    if (type === 'textarea') return <TextArea {...box} rows={rows} />;
    if (type === 'date') return <DateInput {...box} />;
    if (type === 'time') return <TimeInput {...box} />;
    const inputMode = type === 'number' ? 'decimal' : 'text';
    return <TextInput {...box} inputMode={inputMode} error={problem !== undefined} />;
  };
  const status = () => {
    if (problem !== undefined) return '';
    if (typing.isUnsent) return 'Unsaved';
    if (saving.isPending) return 'Saving…';
    if (failure !== undefined) return failure ? `Could not save. ${failure}` : 'Could not save';
    const time = savedAt && deviceDateText(savedAt, { hour: '2-digit', minute: '2-digit' });
    return time ? `Saved ${time}` : '';
  };
  const hasFailed = failure !== undefined && !typing.isUnsent;
  const canRetry = hasFailed && !isHopeless(saving.error);
  // What could not be saved is sent once more when the field is left. That is no answer to a question.
  const sendAgain = () => {
    const { lastSave } = saving;
    if (!canRetry || lastSave?.state.status !== 'error') return;
    factsOf(lastSave).memory.asked = [];
    saving.again();
  };
  const whole = {
    onBlur: ({ currentTarget, relatedTarget }: FocusEvent) => {
      // "Retry" is part of it. Not at once: the reason may stand above what is being pressed.
      if (!currentTarget.contains(relatedTarget)) setTimeout(sendAgain, 300);
    },
  };
  // A refused choice may have left with its row, which goes back to where its kind stands.
  useSaveOnLeaving(() => !options && sendAgain());

  return (
    <div {...whole}>
      <div {...typing.handlers}>
        <FormField label={label} error={problem}>
          {control()}
        </FormField>
      </div>
      <div className={styles.status}>
        <span role="status" className={hasFailed ? look.danger : look.subtle}>
          {status()}
        </span>
        {canRetry && (
          <Button variant="ghost" size="sm" onClick={saving.again}>
            Retry
          </Button>
        )}
      </div>
    </div>
  );
}
