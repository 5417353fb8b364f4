import { errorText } from '#/api/ApiError.ts';
import { numberText, typedNumber } from '#/apps/health/shared/typedNumber.ts';
import { localDateTimeToInstant } from '#/ui/dates/clock.ts';
import { toLocalDateTimeValue } from '#/ui/dates/dates.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { DateTimeInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useDraft } from '#/ui/fields/useDraft.ts';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { longestName, type Workout, workoutTitle } from '../records.ts';
import { useEditWorkout, useFinishWorkout, useSaveAsRoutine } from './client.ts';

const texts = {
  finish: {
    title: 'Finish workout',
    description: 'Record your effort and notes before completing this workout.',
    submitLabel: 'Finish workout',
  },
  routine: {
    title: 'Save as routine',
    description: 'Save these exercises and sets as a reusable routine.',
    submitLabel: 'Save',
  },
  edit: {
    title: 'Edit workout',
    description: 'Update this workout’s title, notes, effort, and times.',
    submitLabel: 'Save',
  },
};

interface WorkoutDialogProps {
  workout: Workout;
  mode: keyof typeof texts;
  onClose: () => void;
  onFinished: () => void;
}

export function WorkoutDialog({ workout, mode, onClose, onFinished }: WorkoutDialogProps) {
  const { draft, change } = useDraft(() => ({
    name:
      mode === 'routine'
        ? `${workoutTitle(workout)} routine`.slice(0, longestName)
        : (workout.title ?? ''),
    notes: workout.notes ?? '',
    effort: numberText(workout.perceived_effort),
    started: toLocalDateTimeValue(workout.started_at),
    ended: toLocalDateTimeValue(workout.ended_at ?? Date.now()),
  }));
  const writes = {
    finish: useFinishWorkout(workout.uuid, () => {
      onClose();
      onFinished();
    }),
    routine: useSaveAsRoutine(workout.uuid, onClose),
    edit: useEditWorkout(workout.uuid, onClose),
  };
  const { isPending, error } = writes[mode];

  const isCompleted = workout.status === 'completed';
  const effort = typedNumber(draft.effort);
  const isEffortValid = effort === null || (effort >= 1 && effort <= 10);
  const started_at = localDateTimeToInstant(draft.started, { stored: workout.started_at });
  const ended = localDateTimeToInstant(draft.ended, {
    stored: workout.ended_at,
    after: started_at,
  });

  const submit = () => {
    const outcome = { notes: draft.notes || null, perceived_effort: effort };
    if (mode === 'finish') writes.finish.mutate(outcome);
    else if (mode === 'routine') writes.routine.mutate({ name: draft.name });
    else if (started_at && ended) {
      writes.edit.mutate({
        title: draft.name || null,
        ...outcome,
        started_at,
        ended_at: isCompleted ? ended : null,
      });
    }
  };

  return (
    <FormDialog
      open
      {...texts[mode]}
      canSubmit={
        (mode !== 'routine' || draft.name.trim() !== '') &&
        isEffortValid &&
        Boolean(started_at && ended)
      }
      pending={isPending}
      error={error && errorText(error, 'Could not save workout.')}
      onSubmit={submit}
      onClose={onClose}
    >
      {mode !== 'finish' && (
        <FormField label={mode === 'routine' ? 'Routine name' : 'Title'}>
          <TextInput
            maxLength={longestName}
            value={draft.name}
            onChange={(name) => change({ name })}
          />
        </FormField>
      )}
      {mode !== 'routine' && (
        <>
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
        </>
      )}
      {mode === 'edit' && (
        <FormField label="Started at">
          <DateTimeInput value={draft.started} onChange={(started) => change({ started })} />
        </FormField>
      )}
      {mode === 'edit' && isCompleted && (
        <FormField label="Ended at">
          <DateTimeInput value={draft.ended} onChange={(text) => change({ ended: text })} />
        </FormField>
      )}
    </FormDialog>
  );
}
