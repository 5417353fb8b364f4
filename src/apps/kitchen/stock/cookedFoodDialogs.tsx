/*
 * Shows the dialogs for cooked food, which is counted in whole portions: adding a dish, eating
 * some of it and throwing away the rest. Typed text stays in the form's draft and goes through
 * `parsePortions`, whose null blocks the submit. The hooks from `client.ts` then send the result
 * and are given `onClose`. Eating works from the newest listed dish, while throwing away uses the
 * one passed in.
 */
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { DateInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import forms from '#/ui/kit/forms.module.css';
import { plural } from '#/ui/kit/plural.ts';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { dayOrNull } from '../days.ts';
import { PlaceSelect } from '../fields.tsx';
import { type StoragePlace, trimmedOrNull } from '../records.ts';
import {
  useConsumePreparedFood,
  useCreatePreparedFood,
  useDiscardPreparedFood,
  usePreparedFoods,
} from './client.ts';
import { NoteField } from './NoteField.tsx';
import { type PreparedFood, parsePortions } from './records.ts';

/**
 * Needs a name and a portion count. The date and the notes are optional and are converted with
 * `dayOrNull` and `trimmedOrNull` on submit.
 */
export function AddCookedFoodDialog({ onClose }: { onClose: () => void }) {
  // There is no id yet, so all new dishes share one key for the draft. The cast on the location
  // keeps its type from becoming a plain string, which would not fit `PlaceSelect` or the saved
  // record.
  const form = useForm(
    {
      name: '',
      portions: '4',
      location: 'fridge' as StoragePlace,
      eatBy: '',
      notes: '',
    },
    { keptAs: 'new cooked food' },
  );
  const { draft, change } = form;
  const saving = useCreatePreparedFood({ form });
  // The trimmed name is both checked and saved, so spaces alone don't count as a name and " Soup "
  // is stored as "Soup".
  const name = draft.name.trim();
  // A new dish has no upper limit. "2.5" and "0" give null and block the submit.
  const portions = parsePortions(draft.portions);

  return (
    <FormDialog
      open
      title="Add cooked food"
      description="Leftovers or a batch you cooked, kept in portions."
      submitLabel="Add cooked food"
      canSubmit={name !== '' && portions !== null}
      saving={saving}
      failed="Could not add this. Try again."
      onSubmit={() =>
        portions !== null &&
        saving.mutate(
          {
            name,
            total_portions: portions,
            location: draft.location,
            expires_at: dayOrNull(draft.eatBy),
            notes: trimmedOrNull(draft.notes),
          },
          onClose,
        )
      }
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

/**
 * The dish as the opening page had it, which can differ from the one in the list.
 */
export interface CookedFoodDialogProps {
  food: PreparedFood;
  onClose: () => void;
}

/**
 * Records eaten portions. The save lowers the listed count at once, so the dialog shows the count
 * of the passed dish while it is pending: with 4 left and 3 being eaten, it would otherwise say "1
 * portion left" and reject the 3.
 */
export function EatPortionsDialog({ food, onClose }: CookedFoodDialogProps) {
  // The key contains the dish's id, so each dish has its own draft. It starts at 1, which can be
  // submitted right away.
  const form = useForm({ typed: '1', notes: '' }, { keptAs: `portions of ${food.id}` });
  const { typed, notes } = form.draft;
  // A dish that isn't found in the list falls back to the passed one, unlike a missing batch,
  // which counts as used up.
  const { data, isFetchedAfterMount } = usePreparedFoods();
  // Until then, the list may be older than the page that it was opened from.
  const newest = (isFetchedAfterMount && data?.find(({ id }) => id === food.id)) || food;
  // The hook subtracts the portions from the count of the dish it gets, so an older count would
  // draw a wrong remainder.
  const saving = useConsumePreparedFood(newest, { form });
  // After a failure, the user looks here whether it was recorded.
  const left = (saving.isPending ? food : newest).remaining_portions;
  // With 3 left, "3" passes and "4" gives null. An empty field gives null as well and shows the
  // error at once.
  const portions = parsePortions(typed, left);

  return (
    <FormDialog
      open
      title={`Eat ${food.name}`}
      description={`${plural(left, 'portion')} left.`}
      submitLabel={portions === null ? 'Eat' : `Eat ${plural(portions, 'portion')}`}
      canSubmit={portions !== null}
      saving={saving}
      failed="Could not record this. Try again."
      onSubmit={() =>
        portions !== null && saving.mutate({ portions, notes: trimmedOrNull(notes) }, onClose)
      }
      onClose={onClose}
    >
      <FormField label="Portions" error={portions === null ? `Choose 1 to ${left}.` : undefined}>
        <NumberInput
          whole
          autoFocus
          error={portions === null}
          value={typed}
          onChange={(typed) => form.change({ typed })}
        />
      </FormField>
      <NoteField value={notes} onChange={(notes) => form.change({ notes })} />
    </FormDialog>
  );
}

/**
 * Confirms throwing away all that is left, without a choice of portions.
 */
export function ThrowAwayCookedDialog({ food, onClose }: CookedFoodDialogProps) {
  // The dish isn't removed: its status becomes "discarded", so `isInStock` no longer holds for it.
  const saving = useDiscardPreparedFood(food);
  return (
    <FormDialog
      open
      danger
      sheet
      title={`Throw away ${food.name}?`}
      description={`Records the last ${plural(food.remaining_portions, 'portion')} as thrown away.`}
      submitLabel="Throw away"
      saving={saving}
      failed="Could not record this. Try again."
      onSubmit={() => saving.mutate(undefined, onClose)}
      onClose={onClose}
    />
  );
}
