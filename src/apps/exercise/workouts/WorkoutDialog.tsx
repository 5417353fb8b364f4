/*
 * Shows one form for two tasks: finishing a running workout, or editing the details of any
 * workout. The workout becomes a draft of plain strings, the fields change that draft, and on each
 * render the draft is turned back into typed details that decide whether the form can be
 * submitted. Submitting sends the details from before and after the edit, so that the save can
 * merge them with newer data.
 */
import { useNavigate } from 'react-router';
import { numberText, typedNumber } from '#/apps/health/shared/typedNumber.ts';
import { localDateTimeToInstant } from '#/ui/dates/clock.ts';
import { toLocalDateTimeValue } from '#/ui/dates/dates.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { DateTimeInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { longestName, type Workout } from '../records.ts';
import { useSaveWorkout } from './client.ts';

/**
 * The keys are also the dialog's modes. A new key needs a matching mode in useSaveWorkout, which
 * accepts just these two.
 */
const texts = {
  finish: {
    title: 'Finish workout',
    description: 'Record your effort and notes before completing this workout.',
    submitLabel: 'Finish workout',
  },
  edit: {
    title: 'Edit workout',
    description: 'Update this workout’s title, notes, effort, and times.',
    submitLabel: 'Save',
  },
};

interface Draft extends Record<'title' | 'notes' | 'effort' | 'started' | 'ended', string> {}

/**
 * Inputs need strings, so null becomes an empty string here, and detailsOf turns an empty title or
 * notes back into null.
 */
const draftOf = ({ title, notes, perceived_effort, started_at, ended_at }: Workout): Draft => ({
  title: title ?? '',
  notes: notes ?? '',
  effort: numberText(perceived_effort),
  started: toLocalDateTimeValue(started_at),
  ended: ended_at ? toLocalDateTimeValue(ended_at) : '',
});

/** A time with an empty field is undefined. */
function detailsOf({ title, notes, effort, started, ended }: Draft, workout: Workout) {
  // The start is converted first because the end is converted relative to it, through `after`. A
  // workout that is not completed gets null as its end, not undefined, so the check in canSubmit
  // doesn't block finishing it.
  const started_at = localDateTimeToInstant(started, { stored: workout.started_at });
  return {
    title: title || null,
    notes: notes || null,
    perceived_effort: typedNumber(effort),
    started_at,
    ended_at:
      workout.status === 'completed'
        ? localDateTimeToInstant(ended, { stored: workout.ended_at, after: started_at })
        : null,
  };
}

interface WorkoutDialogProps {
  workout: Workout;
  mode: keyof typeof texts;
  onClose: () => void;
}

/**
 * In finish mode the title and times have no fields, so they pass through the draft as the workout
 * has them.
 */
export function WorkoutDialog({ workout, mode, onClose }: WorkoutDialogProps) {
  // One draft per form: an incomplete time in "Edit workout" would prevent "Finish workout" from submitting.
  const form = useForm(draftOf(workout), {
    keptAs: `workout ${workout.uuid} ${mode}`,
    // How it went is told in both.
    texts: mode === 'finish' ? ['notes', 'effort'] : ['notes'],
  });
  const { draft, from, change } = form;
  const saving = useSaveWorkout(workout, mode, { form });
  const navigate = useNavigate();

  // The same conversion is applied to `from` on submit. Both sides then have the same form, and a
  // field the user left alone doesn't look like a change.
  const details = detailsOf(draft, workout);
  const { perceived_effort: effort, started_at, ended_at } = details;
  // Effort is optional, so null passes. Otherwise both limits are included: 1 and 10 can be
  // submitted, 0 and 11 mark the field and block the form.
  const isEffortValid = effort === null || (effort >= 1 && effort <= 10);
  return (
    <FormDialog
      open
      {...texts[mode]}
      canSubmit={isEffortValid && started_at !== undefined && ended_at !== undefined}
      saving={saving}
      failed="Could not save workout."
      onSubmit={() =>
        saving.mutate({ from: detailsOf(from, workout), to: details }, () => {
          onClose();
          // Replacing the history entry keeps Back from returning to the page of the workout that
          // was just finished.
          if (mode === 'finish') navigate('/exercise', { replace: true });
        })
      }
      onClose={onClose}
    >
      {mode === 'edit' && (
        <FormField label="Title">
          <TextInput
            maxLength={longestName}
            value={draft.title}
            onChange={(title) => change({ title })}
          />
        </FormField>
      )}
      <FormField label="Perceived effort (1–10)">
        <NumberInput
          error={!isEffortValid}
          value={draft.effort}
          onChange={(text) => change({ effort: text })}
        />
      </FormField>
      <FormField label="Notes">
        <TextArea value={draft.notes} onChange={(notes) => change({ notes })} />
      </FormField>
      {mode === 'edit' && (
        <FormField label="Started at">
          <DateTimeInput value={draft.started} onChange={(started) => change({ started })} />
        </FormField>
      )}
      {mode === 'edit' && workout.status === 'completed' && (
        <FormField label="Ended at">
          <DateTimeInput value={draft.ended} onChange={(ended) => change({ ended })} />
        </FormField>
      )}
    </FormDialog>
  );
}
