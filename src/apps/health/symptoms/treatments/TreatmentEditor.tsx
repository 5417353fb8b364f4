/*
 * Edits the schedule of a given remedy, or makes a new treatment out of a medicine or a named
 * action. One form draft holds the choice and the schedule as typed; `scheduleOf` turns it into a
 * real schedule on each render, and `scheduleProblem` judges that same value before it can be
 * submitted. Both "Done" and "Remove schedule" go through `save`, which sends the schedule before
 * and after the edit.
 */
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { Select } from '#/ui/kit/Select.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { useMedicines } from '../../medicines/client.ts';
import type { Symptom } from '../../records.ts';
import { useSaveTreatment } from '../../remedies/client.ts';
import type { Remedy, TreatmentSchedule } from '../../remedies/records.ts';
import { nameWithStrength } from '../../remedies/treatmentTexts.ts';
import { flareReminderLevels } from '../records.ts';
import look from '../symptoms.module.css';
import { PlaceFilter } from './PlaceFilter.tsx';
import { ScheduleFields } from './ScheduleFields.tsx';
import { scheduleDraft, scheduleOf, scheduleProblem } from './schedule.ts';

export interface TreatmentEditorProps {
  symptom: Symptom;
  /** Undefined for a new treatment. */
  remedy: Remedy | undefined;
  onClose: () => void;
}

/**
 * A select's values are strings, so '' stands for the `null` level here, and the Reminder field
 * turns it back into `null` on change.
 */
const levelOptions = [
  { value: '', label: 'Like the others' } as const,
  ...flareReminderLevels.map(({ value, name }) => ({ value, label: name })),
];

export function TreatmentEditor({ symptom, remedy, onClose }: TreatmentEditorProps) {
  // A remedy without a schedule starts from the default one of `scheduleDraft`, just as a new
  // treatment does. Only a new treatment gives a key to keep its draft under.
  const form = useForm(
    { medicine: '', action: '', ...scheduleDraft(remedy?.schedule) },
    { keptAs: remedy ? undefined : `new treatment of ${symptom.uuid}` },
  );
  const { draft, change } = form;
  // Without the two fields of the choice, what remains is exactly a `ScheduleDraft`, as
  // `scheduleOf` and `ScheduleFields` take it.
  const { medicine, action, ...typed } = draft;
  const medicines = useMedicines().data ?? [];
  const saving = useSaveTreatment(symptom.uuid, remedy?.uuid, { form });
  // `null` takes the schedule away.
  const save = (schedule: TreatmentSchedule | null) => {
    // The values before the edit come from `form.from`, not from the draft. They count only if the
    // remedy had a schedule: otherwise they are the filled-in default, and `from` must say `null`.
    const { medicine: _, action: __, ...before } = form.from;
    // A chosen medicine wins. An action typed before choosing it stays in the draft, though its
    // field is hidden, and isn't sent. For an existing remedy the choice is dropped altogether, as
    // only its schedule can change here.
    const choice = medicine ? { medicine_uuid: medicine } : { action: action.trim() };
    saving.mutate(
      {
        from: { schedule: remedy?.schedule ? scheduleOf(before) : null },
        to: { schedule },
        choice: remedy ? undefined : choice,
      },
      onClose,
    );
  };
  const schedule = scheduleOf(typed);
  // An existing remedy already has its medicine or action, so only its schedule is checked. For a
  // new one the missing choice is reported first, and an action of mere spaces counts as missing.
  const problem =
    remedy || medicine || action.trim()
      ? scheduleProblem(schedule)
      : 'Choose a medicine or name an action.';

  return (
    <FormDialog
      open
      title={remedy?.name ?? 'Add a treatment'}
      submitLabel="Done"
      canSubmit={!problem}
      hint={problem}
      saving={saving}
      onSubmit={() => save(schedule)}
      onClose={onClose}
    >
      {remedy ? (
        <p className={look.quiet}>
          {remedy.medicine_uuid ? 'Medicine' : 'Action'} · {nameWithStrength(remedy)}
        </p>
      ) : (
        <Select
          label="Medicine"
          options={[
            { value: '', label: 'Action' },
            ...medicines.map((one) => ({ value: one.uuid, label: nameWithStrength(one) })),
          ]}
          value={medicine}
          onChange={(medicine) => change({ medicine })}
        />
      )}
      {!remedy && !medicine && (
        <TextInput
          label="Action"
          required
          maxLength={120}
          value={action}
          onChange={(action) => change({ action })}
        />
      )}
      <ScheduleFields schedule={typed} onChange={change} />
      <PlaceFilter
        symptom={symptom}
        places={typed.places}
        onChange={(places) => change({ places })}
      />
      <div className={forms.formRow}>
        <NumberInput
          whole
          label="Stop after"
          aria-label="Stop after days"
          placeholder="no limit"
          helperText={`days of the ${symptom.episode_word}`}
          value={typed.stop_after_days}
          onChange={(stop_after_days) => change({ stop_after_days })}
        />
        <Select
          label="Reminder"
          options={levelOptions}
          value={typed.reminder_level ?? ''}
          onChange={(level) => change({ reminder_level: level || null })}
        />
      </div>
      {remedy?.schedule && (
        <Button
          variant="ghost"
          size="sm"
          className={look.atStart}
          busy={saving}
          onClick={() => save(null)}
        >
          Remove schedule
        </Button>
      )}
    </FormDialog>
  );
}
