/*
 * Renders the form that records food at home as a new stock batch. The draft keeps what the fields
 * hold, and the submit handler converts it just before saving: the amount to a number, the use-by
 * day and the note to a value or null. Choosing an ingredient writes its id and its default unit
 * in one change, so the two stay in step until the user picks another unit.
 */
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { DateInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import forms from '#/ui/kit/forms.module.css';
import { Notice } from '#/ui/kit/Notice.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { parsePositiveNumber } from '../amounts.ts';
import { useIngredients } from '../catalog/client.ts';
import { EmptyCatalogText, IngredientField } from '../catalog/IngredientField.tsx';
import { dayOrNull } from '../days.ts';
import { AmountAndUnit, PlaceSelect } from '../fields.tsx';
import { type GroceryUnit, type StoragePlace, toGroceryUnit, trimmedOrNull } from '../records.ts';
import { useAddBatch } from './client.ts';
import { NoteField } from './NoteField.tsx';

export function AddFoodDialog({ onClose }: { onClose: () => void }) {
  // Stays undefined until the catalog has been read. The notice and the disabled field test
  // `length === 0`, which is false for undefined, so a catalog that is still loading isn't
  // presented as empty.
  const ingredients = useIngredients().data;
  // The amount is kept as text so that unfinished input can stay in the field. The casts give the
  // unit and the place their union types.
  const form = useForm(
    {
      ingredientId: '',
      amount: '',
      unit: 'piece' as GroceryUnit,
      location: 'fridge' as StoragePlace,
      useBy: '',
      notes: '',
    },
    { keptAs: 'new food' },
  );
  const { draft, change } = form;
  const food = ingredients?.find(({ id }) => id === draft.ingredientId);
  // Tested for truthiness below, so a shelf life of 0 and a missing one both lead to the hint
  // "Optional", while 5 leads to the hint about assuming 5 days.
  const keeps = food?.default_shelf_life_days;
  const saving = useAddBatch({
    form,
    ifFailed: `Could not add ${food?.name} to your stock.`,
  });
  // null means the text can't be submitted, which disables the button. The repeated check in
  // `onSubmit` also narrows the type, so the mutation gets a number.
  const amount = parsePositiveNumber(draft.amount);

  return (
    <FormDialog
      open
      title="Add food"
      description="Record food you have at home."
      submitLabel="Add to stock"
      canSubmit={draft.ingredientId !== '' && amount !== null}
      saving={saving}
      failed="Could not add this food. Try again."
      onSubmit={() =>
        amount !== null &&
        saving.mutate(
          {
            ingredient_id: draft.ingredientId,
            quantity: { amount, unit: draft.unit },
            location: draft.location,
            expires_at: dayOrNull(draft.useBy),
            notes: trimmedOrNull(draft.notes),
          },
          onClose,
        )
      }
      onClose={onClose}
    >
      {ingredients?.length === 0 && (
        <Notice tone="info">
          <EmptyCatalogText />
        </Notice>
      )}
      <IngredientField
        autoFocus
        isEmptySaid
        disabled={ingredients?.length === 0}
        value={draft.ingredientId}
        onChange={(ingredientId, chosen) =>
          change({ ingredientId, unit: toGroceryUnit(chosen?.default_unit ?? draft.unit) })
        }
      />
      <AmountAndUnit amount={draft.amount} unit={draft.unit} onChange={change} />
      <div className={forms.formRow}>
        <FormField label="Kept in">
          <PlaceSelect value={draft.location} onChange={(location) => change({ location })} />
        </FormField>
        <FormField
          label="Use by"
          hint={keeps ? `Leave empty to assume ${plural(keeps, 'day')}.` : 'Optional'}
        >
          <DateInput value={draft.useBy} onChange={(useBy) => change({ useBy })} />
        </FormField>
      </div>
      <NoteField value={draft.notes} onChange={(notes) => change({ notes })} />
    </FormDialog>
  );
}
