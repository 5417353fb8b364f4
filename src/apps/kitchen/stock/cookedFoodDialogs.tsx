import { useState } from 'react';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { DateInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useDraft } from '#/ui/fields/useDraft.ts';
import forms from '#/ui/kit/forms.module.css';
import { plural } from '#/ui/kit/plural.ts';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { dayOrNull } from '../days.ts';
import { PlaceSelect } from '../fields.tsx';
import { type StoragePlace, trimmedOrNull } from '../records.ts';
import { useConsumePreparedFood, useCreatePreparedFood, useDiscardPreparedFood } from './client.ts';
import { NoteField } from './NoteField.tsx';
import { type PreparedFood, parsePortions } from './records.ts';

export function AddCookedFoodDialog({ onClose }: { onClose: () => void }) {
  const { draft, change, forget } = useDraft(
    {
      name: '',
      portions: '4',
      location: 'fridge' as StoragePlace,
      eatBy: '',
      notes: '',
    },
    'new cooked food',
  );
  const saving = useCreatePreparedFood(() => {
    forget();
    onClose();
  });
  const name = draft.name.trim();
  const portions = parsePortions(draft.portions);

  return (
    <FormDialog
      open
      title="Add cooked food"
      description="Leftovers or a batch you cooked, kept in portions."
      submitLabel="Add cooked food"
      canSubmit={name !== '' && portions !== null}
      write={saving}
      failed="Could not add this. Try again."
      onSubmit={() =>
        portions !== null &&
        saving.mutate({
          name,
          total_portions: portions,
          location: draft.location,
          expires_at: dayOrNull(draft.eatBy),
          notes: trimmedOrNull(draft.notes),
        })
      }
      onCancel={forget}
      onClose={onClose}
    >
      <FormField label="Dish">
        <TextInput autoFocus value={draft.name} onChange={(name) => change({ name })} />
      </FormField>
      <div className={forms.formRow}>
        <FormField label="Portions">
          <NumberInput whole value={draft.portions} onChange={(portions) => change({ portions })} />
        </FormField>
        <FormField label="Kept in">
          <PlaceSelect value={draft.location} onChange={(location) => change({ location })} />
        </FormField>
      </div>
      <FormField label="Eat by" hint="Optional">
        <DateInput value={draft.eatBy} onChange={(eatBy) => change({ eatBy })} />
      </FormField>
      <NoteField value={draft.notes} onChange={(notes) => change({ notes })} />
    </FormDialog>
  );
}

export interface CookedFoodDialogProps {
  food: PreparedFood;
  onClose: () => void;
}

export function EatPortionsDialog({ food, onClose }: CookedFoodDialogProps) {
  const [typed, setTyped] = useState('1');
  const [notes, setNotes] = useState('');
  const saving = useConsumePreparedFood(food.id, onClose);
  const left = food.remaining_portions;
  const portions = parsePortions(typed, left);

  return (
    <FormDialog
      open
      title={`Eat ${food.name}`}
      description={`${plural(left, 'portion')} left.`}
      submitLabel={portions === null ? 'Eat' : `Eat ${plural(portions, 'portion')}`}
      canSubmit={portions !== null}
      write={saving}
      failed="Could not record this. Try again."
      onSubmit={() => portions !== null && saving.mutate({ portions, notes: trimmedOrNull(notes) })}
      onClose={onClose}
    >
      <FormField label="Portions" error={portions === null ? `Choose 1 to ${left}.` : undefined}>
        <NumberInput whole autoFocus error={portions === null} value={typed} onChange={setTyped} />
      </FormField>
      <NoteField value={notes} onChange={setNotes} />
    </FormDialog>
  );
}

export function ThrowAwayCookedDialog({ food, onClose }: CookedFoodDialogProps) {
  const saving = useDiscardPreparedFood(food.id, onClose);
  return (
    <FormDialog
      open
      danger
      sheet
      title={`Throw away ${food.name}?`}
      description={`Records the last ${plural(food.remaining_portions, 'portion')} as thrown away.`}
      submitLabel="Throw away"
      write={saving}
      failed="Could not record this. Try again."
      onSubmit={() => saving.mutate({})}
      onClose={onClose}
    />
  );
}
