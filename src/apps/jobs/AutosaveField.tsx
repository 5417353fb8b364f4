import { type FailingWrite, useFailureText } from '#/api/failureView.ts';
import { ChangedElsewhere } from '#/api/newest.ts';
import type { Autosaved } from '#/ui/autosave/autosave.ts';
import { useAutosave } from '#/ui/autosave/useAutosave.ts';
import { deviceDateText } from '#/ui/dates/dates.ts';
import { DateInput, TimeInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { Select } from '#/ui/kit/Select.tsx';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import styles from './AutosaveField.module.css';
import look from './jobs.module.css';

/** The `save` function for these fields. Each field shows its own failure. */
export function useFieldWrite<Sent>(
  write: FailingWrite & { mutateAsync: (sent: Sent) => Promise<unknown> },
) {
  useFailureText(write, 'Could not save your last change.');
  return write.mutateAsync;
}

interface AutosaveFieldProps {
  /** The id of the record that the value belongs to, so that a text is never saved to another record. */
  record: string;
  label: string;
  value: string | null;
  /** Receives the text as it was typed, possibly empty, and the text that the edit started from. */
  save: (text: string, from: string) => Promise<unknown>;
  type?: 'text' | 'number' | 'date' | 'time' | 'textarea';
  /** Turns the field into a select: the labels by value. */
  options?: Record<string, string>;
  rows?: number;
  /** Returns what is wrong with a text. Such a text isn't sent. */
  problemOf?: (text: string) => string | undefined;
  /** See `useAutosave`. */
  keptAs?: string;
}

/** A field that saves itself and shows its status. */
export function AutosaveField(props: AutosaveFieldProps) {
  const { record, label, value, save, type = 'text', options, rows = 8, problemOf, keptAs } = props;
  const field = useAutosave({
    record,
    what: `“${label}”`,
    value: value ?? '',
    save: async (text: string, _record, from) => problemOf?.(text) ?? save(text, from),
    delay: 650,
    keptAs,
  });
  const problem = problemOf?.(field.draft);
  const box = { value: field.draft, onChange: field.update };
  const failed = field.status === 'failed';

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

  return (
    <div>
      <div {...field.handlers}>
        <FormField label={label} error={problem}>
          {control()}
        </FormField>
      </div>
      <div className={styles.status}>
        <span role="status" className={failed ? look.danger : look.subtle}>
          {problem === undefined && statusText(field)}
        </span>
        {failed && (
          <Button variant="ghost" size="sm" onClick={field.retry}>
            Retry
          </Button>
        )}
      </div>
    </div>
  );
}

function statusText({ status, savedAt, error }: Autosaved<string>): string {
  if (error instanceof ChangedElsewhere) return `${statusTexts.failed}. ${error.message}`;
  if (status !== 'saved' || savedAt === undefined) return statusTexts[status];
  return `Saved ${deviceDateText(savedAt, { hour: '2-digit', minute: '2-digit' })}`;
}

const statusTexts = {
  untouched: '',
  waiting: 'Unsaved',
  saving: 'Saving…',
  saved: 'Saved',
  failed: 'Could not save',
};
