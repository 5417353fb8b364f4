import { useQueryClient } from '@tanstack/react-query';
import { useMemo, useRef } from 'react';
import { sendOnce } from '#/api/lostAnswers.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useDraft } from '#/ui/fields/useDraft.ts';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { Select } from '#/ui/kit/Select.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { useHealthMutation } from '../../client.ts';
import { useMedicines } from '../../medicines/client.ts';
import type { Symptom } from '../../records.ts';
import {
  changeTreatmentSchedule,
  createRemedy,
  saveTreatmentSchedule,
  useRemedyMade,
} from '../../remedies/client.ts';
import type { NewRemedy, Remedy, TreatmentSchedule } from '../../remedies/records.ts';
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

const levelOptions = [
  { value: '', label: 'Like the others' } as const,
  ...flareReminderLevels.map(({ value, name }) => ({ value, label: name })),
];

export function TreatmentEditor({ symptom, remedy, onClose }: TreatmentEditorProps) {
  const keptAs = `treatment ${symptom.uuid} ${remedy?.uuid ?? 'new'}`;
  const { draft, change, forget } = useDraft({ medicine: '', action: '' }, keptAs);
  const start = useMemo(() => scheduleDraft(remedy?.schedule), [remedy]);
  const {
    draft: typed,
    from,
    change: changeSchedule,
    forget: forgetSchedule,
  } = useDraft(start, `${keptAs} schedule`);
  const forgetAll = () => {
    forget();
    forgetSchedule();
  };
  const medicines = useMedicines().data ?? [];
  const action = draft.action.trim();
  const remedyFor = useCreatedOnce(symptom.uuid);
  const saving = useHealthMutation(
    async (schedule: TreatmentSchedule | null) => {
      if (schedule && remedy?.schedule) {
        const edit = { from: scheduleOf(from), to: schedule };
        return changeTreatmentSchedule(symptom.uuid, remedy.uuid, edit);
      }
      const { uuid } =
        remedy ??
        (await remedyFor(draft.medicine ? { medicine_uuid: draft.medicine } : { action }));
      return saveTreatmentSchedule(symptom.uuid, uuid, schedule);
    },
    {
      onSaved: () => {
        forgetAll();
        onClose();
      },
    },
  );
  const schedule = scheduleOf(typed);
  const problem =
    remedy || draft.medicine || action
      ? scheduleProblem(schedule)
      : 'Choose a medicine or name an action.';

  return (
    <FormDialog
      open
      title={remedy?.name ?? 'Add a treatment'}
      submitLabel="Done"
      canSubmit={!problem}
      hint={problem}
      write={saving}
      onSubmit={() => saving.mutate(schedule)}
      onCancel={forgetAll}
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
          value={draft.medicine}
          onChange={(medicine) => change({ medicine })}
        />
      )}
      {!remedy && !draft.medicine && (
        <TextInput
          label="Action"
          required
          maxLength={120}
          value={draft.action}
          onChange={(action) => change({ action })}
        />
      )}
      <ScheduleFields schedule={typed} onChange={changeSchedule} />
      <PlaceFilter
        symptom={symptom}
        places={typed.places}
        onChange={(places) => changeSchedule({ places })}
      />
      <div className={forms.formRow}>
        <NumberInput
          whole
          label="Stop after"
          aria-label="Stop after days"
          placeholder="no limit"
          helperText={`days of the ${symptom.episode_word}`}
          value={typed.stop_after_days}
          onChange={(stop_after_days) => changeSchedule({ stop_after_days })}
        />
        <Select
          label="Reminder"
          options={levelOptions}
          value={typed.reminder_level ?? ''}
          onChange={(level) => changeSchedule({ reminder_level: level || null })}
        />
      </div>
      {remedy?.schedule && (
        <Button
          variant="ghost"
          size="sm"
          className={look.atStart}
          busy={saving.isPending}
          onClick={() => saving.mutate(null)}
        >
          Remove schedule
        </Button>
      )}
    </FormDialog>
  );
}

/** If only the schedule failed, the next "Done" for the same remedy doesn't create it again. */
function useCreatedOnce(symptomUuid: string) {
  const cache = useQueryClient();
  const made = useRemedyMade(symptomUuid);
  const created = useRef(new Map<string, Remedy>());
  const create = (choice: NewRemedy) => createRemedy(symptomUuid, choice);
  return async (choice: NewRemedy) => {
    const key = JSON.stringify(choice);
    const remedy =
      created.current.get(key) ?? (await sendOnce(cache, create, made, choice, created));
    created.current.set(key, remedy);
    return remedy;
  };
}
