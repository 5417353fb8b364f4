/*
 * Renders the dialog in which a weight goal is set, prefilled from the latest weight and the goal
 * there is. The fields stay text in the form's draft; the numbers are worked out from them on each
 * render, and decide together with the date whether the goal can be submitted. Saving sends both
 * weights and both dates, with today as the start, and hands `onClose` to the mutation.
 */
import { useState } from 'react';
import { addDays } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { DateInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import forms from '#/ui/kit/forms.module.css';
import { numberText, typedNumber } from '../shared/typedNumber.ts';
import { useSaveGoal } from './client.ts';
import type { WeightGoal } from './records.ts';

interface WeightGoalFormProps {
  latestWeight: number | undefined;
  goal: WeightGoal | null;
  onClose: () => void;
}

export function WeightGoalForm({ latestWeight, goal, onClose }: WeightGoalFormProps) {
  const today = useToday();
  // A given `latestWeight` comes before the goal's own figure. Without a goal the date is 90 days
  // ahead: opened on 1 March, the form proposes 30 May.
  const form = useForm(
    {
      start: numberText(latestWeight ?? goal?.latest_weight_kg),
      target: numberText(goal?.target_weight_kg),
      date: goal?.target_date ?? addDays(today, 90),
    },
    { keptAs: 'new weight goal' },
  );
  const { draft, change } = form;
  // The input doesn't report a day before its limit, so the form has to know that it contains one.
  const [isTooEarly, setTooEarly] = useState(false);
  const save = useSaveGoal(goal, { form });
  // A missing number becomes 0 and an invalid one may be NaN. Neither is above 0, so `canSubmit`
  // stays false for both.
  const from = typedNumber(draft.start) ?? 0;
  const to = typedNumber(draft.target) ?? 0;
  return (
    <FormDialog
      open
      title="Set a weight goal"
      description="A new goal replaces your current active goal."
      submitLabel="Save goal"
      canSubmit={from > 0 && to > 0 && from !== to && draft.date > today && !isTooEarly}
      saving={save}
      failed="Could not save goal."
      onSubmit={() =>
        save.mutate(
          {
            start_weight_kg: from,
            target_weight_kg: to,
            start_date: today,
            target_date: draft.date,
          },
          onClose,
        )
      }
      onClose={onClose}
    >
      <div className={forms.formRow}>
        <FormField label="Start weight (kg)">
          <NumberInput value={draft.start} onChange={(start) => change({ start })} />
        </FormField>
        <FormField label="Target weight (kg)">
          <NumberInput value={draft.target} onChange={(target) => change({ target })} />
        </FormField>
      </div>
      <FormField label="Target date">
        <DateInput
          min={addDays(today, 1)}
          value={draft.date}
          onInput={(event) => setTooEarly(event.currentTarget.validity.rangeUnderflow)}
          onChange={(date) => change({ date })}
        />
      </FormField>
    </FormDialog>
  );
}
