/*
 * Asks for a name and saves a workout as a routine. The dialog sends just the name; the workout is
 * identified by the uuid given to the save hook.
 */
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { longestName, type Workout, workoutTitle } from '../records.ts';
import { useSaveAsRoutine } from './client.ts';

interface SaveAsRoutineDialogProps {
  workout: Workout;
  onClose: () => void;
}

export function SaveAsRoutineDialog({ workout, onClose }: SaveAsRoutineDialogProps) {
  // The suggested name is cut here because maxLength on an input limits typing, not a value set by
  // code. The draft is kept per workout.
  const form = useForm(
    { name: `${workoutTitle(workout)} routine`.slice(0, longestName) },
    { keptAs: `routine of workout ${workout.uuid}` },
  );
  const { name } = form.draft;
  const save = useSaveAsRoutine(workout.uuid, { form });
  // Spaces alone don't count as a name, but the name is sent as typed, without trimming.
  return (
    <FormDialog
      open
      title="Save as routine"
      description="Save these exercises and sets as a reusable routine."
      submitLabel="Save"
      canSubmit={name.trim() !== ''}
      saving={save}
      failed="Could not save workout."
      onSubmit={() => save.mutate({ name }, onClose)}
      onClose={onClose}
    >
      <FormField label="Routine name">
        <TextInput
          maxLength={longestName}
          value={name}
          onChange={(typed) => form.change({ name: typed })}
        />
      </FormField>
    </FormDialog>
  );
}
