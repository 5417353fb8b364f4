/*
 * Sets how often an issue repeats, saving as the user types. What is typed stays in local state as
 * text, and `repeatOf` turns it into the record's shape both for checking and for saving.
 */
import { useState } from 'react';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import forms from '#/ui/kit/forms.module.css';
import { Select, type SelectOption } from '#/ui/kit/Select.tsx';
import type { Issue, IssueRepeat } from '../records.ts';
import { useSaveWhen } from './client.ts';
import { isRepeatComplete, typedCount } from './reminders.ts';
import { SavingDialog } from './SavingDialog.tsx';

/**
 * An empty unit stands for no repeat, as a select option needs a string and not null.
 */
interface TypedRepeat {
  unit: IssueRepeat['unit'] | '';
  every: string;
}

const units: SelectOption<TypedRepeat['unit']>[] = [
  { value: '', label: 'Does not repeat' },
  { value: 'weeks', label: 'Weeks' },
  { value: 'months', label: 'Months' },
];

/**
 * Unit "weeks" with "2" becomes { unit: 'weeks', every: 2 }, and an empty unit becomes null
 * whatever the count.
 */
const repeatOf = ({ unit, every }: TypedRepeat) =>
  unit ? { unit, every: typedCount(every) } : null;

export function RepeatDialog({ issue, onClose }: { issue: Issue; onClose: () => void }) {
  const [typed, setTyped] = useState<TypedRepeat>({
    unit: issue.repeat?.unit ?? '',
    every: String(issue.repeat?.every || ''),
  });
  const saving = useSaveWhen(issue, 'the repeat');
  // The text is always shown but sent only when complete, so clearing the count to type another
  // does not save a blank one.
  const save = (next: TypedRepeat) => {
    setTyped(next);
    if (isRepeatComplete(repeatOf(next))) saving.save({ repeat: repeatOf(next) });
  };
  // Changing the unit keeps a usable count: 3 weeks becomes 3 months. Without a repeat or a count
  // it starts at 1.
  return (
    <SavingDialog
      title="Repeat"
      status={saving.isPending && 'Saving repeat…'}
      saving={saving}
      failed="Could not save repeat."
      onClose={onClose}
    >
      <div className={forms.formRow}>
        <Select
          label="Repeat"
          options={units}
          value={typed.unit}
          onChange={(unit) => save({ unit, every: String(repeatOf(typed)?.every || 1) })}
        />
        {typed.unit && (
          <NumberInput
            whole
            label="Repeat every"
            errorMessage={
              isRepeatComplete(repeatOf(typed)) ? undefined : 'Enter a whole number from 1 to 120.'
            }
            value={typed.every}
            onChange={(every) => save({ ...typed, every })}
          />
        )}
      </div>
    </SavingDialog>
  );
}
