/*
 * Shows the dialog that creates an exercise, or edits the one it is given. While it is open, the
 * values live in a draft of plain texts and choices, with the muscle groups as one comma-separated
 * text. On submit, both the starting values and the draft are turned back into exercise fields and
 * go to the save as `from` and `to`.
 */
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import forms from '#/ui/kit/forms.module.css';
import { Select, type SelectOption } from '#/ui/kit/Select.tsx';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { useSaveExercise } from '../client.ts';
import { type Exercise, type ExerciseFields, longestName, type Measurement } from '../records.ts';
import { categoryOptions } from './ExerciseFilters.tsx';

const measurementOptions: SelectOption<Measurement>[] = [
  { value: 'reps_weight', label: 'Reps and weight' },
  { value: 'reps_only', label: 'Reps only' },
  { value: 'duration', label: 'Duration' },
  { value: 'distance_duration', label: 'Distance and duration' },
];

/**
 * Texts here are never null, as the inputs need strings: missing notes are an empty string, and
 * the muscle groups are a single text.
 */
interface Draft extends Pick<Exercise, 'name' | 'category' | 'measurement'> {
  muscles: string;
  notes: string;
}

/**
 * Splits the muscles at commas, trims each name and drops empty ones: “Chest, , back ” becomes
 * `['Chest', 'back']`, and an empty text gives an empty list instead of one empty name. Duplicates
 * stay. Empty notes become null again.
 */
const fieldsOf = ({ muscles, notes, ...fields }: Draft): ExerciseFields => ({
  ...fields,
  muscle_groups: muscles
    .split(',')
    .map((group) => group.trim())
    .filter(Boolean),
  notes: notes || null,
});

export function ExerciseForm({ exercise, onClose }: { exercise?: Exercise; onClose: () => void }) {
  // An existing exercise has its uuid in `keptAs`, so the drafts of two exercises have different
  // names, while new exercises share one. A new exercise starts as strength, measured in reps and
  // weight.
  const form = useForm<Draft>(
    {
      name: exercise?.name ?? '',
      category: exercise?.category ?? 'strength',
      measurement: exercise?.measurement ?? 'reps_weight',
      muscles: exercise?.muscle_groups.join(', ') ?? '',
      notes: exercise?.notes ?? '',
    },
    exercise
      ? { keptAs: `exercise ${exercise.uuid}`, texts: ['notes'] }
      : { keptAs: 'new exercise' },
  );
  const { draft, from, change } = form;
  const save = useSaveExercise(exercise?.uuid, {
    form,
    // Takes the name from `to`, since `from` has an empty one when the exercise is new.
    ifFailed: ({ to }) => `Could not save the exercise “${to.name}”.`,
    textOf: ({ to }) => to.notes,
  });
  // A name of spaces alone can't be submitted. `from` and `to` pass through the same conversion,
  // so a field the user hasn't touched comes out equal on both sides: null notes become an empty
  // text in the draft and null again here.
  return (
    <FormDialog
      open
      title={exercise ? 'Edit exercise' : 'New exercise'}
      description="Choose a category and the values to record for each set."
      submitLabel="Save exercise"
      canSubmit={draft.name.trim() !== ''}
      saving={save}
      failed="Could not save exercise."
      onSubmit={() => save.mutate({ from: fieldsOf(from), to: fieldsOf(draft) }, onClose)}
      onClose={onClose}
    >
      <FormField label="Name">
        <TextInput
          autoFocus
          maxLength={longestName}
          value={draft.name}
          onChange={(name) => change({ name })}
        />
      </FormField>
      <div className={forms.formRow}>
        <FormField label="Category">
          <Select
            options={categoryOptions}
            value={draft.category}
            onChange={(category) => change({ category })}
          />
        </FormField>
        <FormField label="Measurement">
          <Select
            options={measurementOptions}
            value={draft.measurement}
            onChange={(measurement) => change({ measurement })}
          />
        </FormField>
      </div>
      <FormField label="Muscle groups" hint="Separate names with commas.">
        <TextInput value={draft.muscles} onChange={(muscles) => change({ muscles })} />
      </FormField>
      <FormField label="Notes">
        <TextArea value={draft.notes} onChange={(notes) => change({ notes })} />
      </FormField>
    </FormDialog>
  );
}
