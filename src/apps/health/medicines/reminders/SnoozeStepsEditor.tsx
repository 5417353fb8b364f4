/*
 * Edits the list of waits between one ring and the next. The steps belong to the parent: removing,
 * adding and choosing a pattern each pass a complete new list to `onChange`, and the example
 * sentence follows from the list that comes back. Only the open or closed state of the small form
 * for a new step is kept here.
 */
import { Plus, X } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import { DurationText } from '#/ui/dates/DurationText.tsx';
import { formatMinutes } from '#/ui/dates/dates.ts';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { useKeyedRows } from '#/ui/page/keyedRows.ts';
import rows from '../rows.module.css';
import styles from './reminders.module.css';
import { isSnoozeStep, longestStep, mostSteps, ringTimes } from './snoozeSteps.ts';

/**
 * `steps` is readonly, so changes are made on copies, as with `toSpliced` and the spread.
 */
export interface SnoozeStepsEditorProps {
  steps: readonly number[];
  onChange: (steps: number[]) => void;
}

/** The value of each pattern is its steps. */
const snoozePatterns = [
  { value: '10,20,40', label: 'Doubling' },
  {
    value: '15,15,15',
    label: (
      <span>
        Every <DurationText minutes={15} />
      </span>
    ),
  },
  { value: '5,10,15,30', label: 'Persistent' },
];

/**
 * Between one step and `mostSteps` are kept: the remove buttons vanish at a single step and the
 * add button at the maximum. Steps may repeat, as in 15, 15, 15, so the minutes cannot serve as
 * keys and `useKeyedRows` supplies them. The pattern is matched by text: `[10, 20, 40].join()`
 * gives "10,20,40", which selects Doubling, while `[10, 20]` gives "10,20" and selects none.
 */
export function SnoozeStepsEditor({ steps, onChange }: SnoozeStepsEditorProps) {
  const [isAdding, setAdding] = useState(false);
  const { due, rings, lastCall } = ringTimes(steps);
  return (
    <>
      <p className={rows.line}>If I snooze or do not answer, remind me again after</p>
      <fieldset aria-label="Snooze steps" className={styles.steps}>
        {useKeyedRows(steps).map(({ row: minutes, key }, index) => (
          <span key={key} className={styles.step}>
            <DurationText minutes={minutes} />
            {steps.length > 1 && (
              <IconButton
                label={`Remove step ${index + 1}, ${formatMinutes(minutes)}`}
                onClick={() => onChange(steps.toSpliced(index, 1))}
              >
                <X size={14} aria-hidden="true" />
              </IconButton>
            )}
          </span>
        ))}
        {steps.length < mostSteps && !isAdding && (
          <Button variant="ghost" size="sm" onClick={() => setAdding(true)}>
            <Plus size={14} aria-hidden="true" /> Step
          </Button>
        )}
      </fieldset>
      {isAdding && (
        <NewStep
          onAdd={(minutes) => onChange([...steps, minutes])}
          onClose={() => setAdding(false)}
        />
      )}
      <ChoiceButtons
        label="Pattern"
        options={snoozePatterns}
        value={steps.join()}
        onChange={(pattern) => onChange(pattern.split(',').map(Number))}
      />
      <p className={styles.example}>
        A dose due at {due} rings at {rings.join(', ')}, then the{' '}
        <strong>last call at {lastCall}</strong>.
      </p>
    </>
  );
}

/**
 * `onAdd` does not close the form; the two calls are separate, so that cancelling can use
 * `onClose` alone.
 */
interface NewStepProps {
  onAdd: (minutes: number) => void;
  onClose: () => void;
}

/**
 * The draft stays text while the user types, and becomes a number only for the check and on
 * submit.
 */
function NewStep({ onAdd, onClose }: NewStepProps) {
  const form = useForm({ text: '' }, { keptAs: 'new snooze step' });
  const { text } = form.draft;
  // An empty field counts as 0, below the smallest step of 1, so it cannot be added.
  const isStep = isSnoozeStep(Number(text));
  // Leaves out the empty field, so the form does not open with an error.
  const isWrong = text !== '' && !isStep;
  const submit = (event: FormEvent) => {
    // Otherwise the browser would submit the form itself and reload the page.
    event.preventDefault();
    // Needs no check of its own: the disabled button also stops Enter from submitting an invalid
    // number.
    onAdd(Number(text));
    // Drops the draft once its value has been handed over, so the added number does not linger in
    // it.
    form.discard();
    onClose();
  };
  return (
    <form className={rows.inline} onSubmit={submit}>
      <div className={rows.number}>
        <NumberInput
          whole
          autoFocus
          aria-label="Minutes to wait"
          placeholder="min"
          error={isWrong}
          value={text}
          onChange={(typed) => form.change({ text: typed })}
          onKeyDown={({ key }) => key === 'Escape' && onClose()}
        />
      </div>
      <Button type="submit" size="sm" disabled={!isStep}>
        Add
      </Button>
      <CancelButton form={form} size="sm" onClose={onClose} />
      {isWrong && (
        <p role="alert" className={rows.problem}>
          A step is a whole number of minutes from 1 to {longestStep}.
        </p>
      )}
    </form>
  );
}
