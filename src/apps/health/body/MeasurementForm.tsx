/*
 * The dialog for logging a measurement or editing one. `useForm` holds the fields as typed text,
 * `measurementOf` turns that text into a measurement on each render, and the result decides
 * whether the form can be submitted. Saving sends both the starting and the new measurement, and
 * the dialog's `onClose` is passed along to the mutation.
 */
import { useState } from 'react';
import { toLocalDateTimeValue } from '#/ui/dates/dates.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { DateTimeInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import forms from '#/ui/kit/forms.module.css';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { numberText } from '../shared/typedNumber.ts';
import { useSaveMeasurement } from './client.ts';
import { type BodyMeasurement, measurementOf } from './records.ts';

/**
 * The names are keys of the draft too, so one loop can read and change all four fields; `as const`
 * keeps them exact enough for the type checker.
 */
const optionalFields = [
  ['body_fat_pct', 'Body fat (%)'],
  ['waist_cm', 'Waist (cm)'],
  ['chest_cm', 'Chest (cm)'],
  ['hips_cm', 'Hips (cm)'],
] as const;

interface MeasurementFormProps {
  /**
   * Undefined for a new measurement.
   */
  measurement: BodyMeasurement | undefined;
  /** It may load after the form has opened, and is shown until the user types another. */
  latestWeight: number | undefined;
  onClose: () => void;
}

export function MeasurementForm({ measurement, latestWeight, onClose }: MeasurementFormProps) {
  // Kept from the first render: a time read on each render would keep changing the starting value
  // of "Measured at".
  const [openedAt] = useState(Date.now);
  // The key has the uuid in it when editing, so two measurements never share one; new measurements
  // all use the same key. An edited measurement's own weight comes before the latest one.
  const form = useForm(
    {
      weight_kg: numberText(measurement?.weight_kg ?? latestWeight),
      measured_at: toLocalDateTimeValue(measurement?.measured_at ?? openedAt),
      body_fat_pct: numberText(measurement?.body_fat_pct),
      waist_cm: numberText(measurement?.waist_cm),
      chest_cm: numberText(measurement?.chest_cm),
      hips_cm: numberText(measurement?.hips_cm),
      notes: measurement?.notes ?? '',
    },
    measurement
      ? { keptAs: `measurement ${measurement.uuid}`, texts: ['notes'] }
      : { keptAs: 'new measurement' },
  );
  const { draft, from, change } = form;
  // Without a uuid this saves a new measurement.
  const save = useSaveMeasurement(measurement?.uuid, {
    form,
    ifFailed: ({ to }) => `Could not save the measurement of ${to.weight_kg} kg.`,
    textOf: ({ to }) => to.notes,
  });
  // Read again on each render, unlike `openedAt`, so that the latest time allowed moves on while
  // the form stays open.
  const now = Date.now();
  // Used for the draft and for the starting values, so both sides of a save are built alike. If
  // the starting values don't make a measurement, the save uses the new one for both sides.
  const fieldsOf = (typed: typeof draft) => measurementOf(typed, now, measurement?.measured_at);
  // Null while the typed text doesn't make a measurement, which blocks submitting.
  const fields = fieldsOf(draft);
  // The input doesn't report a time beyond its limit, so the form has to know that it contains one.
  const [isAhead, setAhead] = useState(false);

  return (
    <FormDialog
      open
      title={measurement ? 'Edit measurement' : 'Log measurement'}
      description="Record your weight and optional body measurements."
      submitLabel="Save measurement"
      canSubmit={fields !== null && !isAhead}
      saving={save}
      failed="Could not save measurement."
      onSubmit={() =>
        fields && save.mutate({ from: fieldsOf(from) ?? fields, to: fields }, onClose)
      }
      onClose={onClose}
    >
      <FormField label="Weight (kg)">
        <NumberInput
          autoFocus
          value={draft.weight_kg}
          onChange={(weight_kg) => change({ weight_kg })}
        />
      </FormField>
      <FormField label="Measured at">
        <DateTimeInput
          max={toLocalDateTimeValue(now)}
          error={isAhead}
          value={draft.measured_at}
          onInput={(event) => setAhead(event.currentTarget.validity.rangeOverflow)}
          onChange={(measured_at) => change({ measured_at })}
        />
      </FormField>
      <div className={forms.formRow}>
        {optionalFields.map(([field, label]) => (
          <FormField key={field} label={label}>
            <NumberInput value={draft[field]} onChange={(text) => change({ [field]: text })} />
          </FormField>
        ))}
      </div>
      <FormField label="Notes">
        <TextArea rows={2} value={draft.notes} onChange={(notes) => change({ notes })} />
      </FormField>
    </FormDialog>
  );
}
