import { useRef } from 'react';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useDraft } from '#/ui/fields/useDraft.ts';
import { Checkbox } from '#/ui/kit/Checkbox.tsx';
import { euroText, parseNonNegativeNumber, parsePositiveNumber } from '../amounts.ts';
import { IngredientField } from '../catalog/IngredientField.tsx';
import { AmountAndUnit } from '../fields.tsx';
import { type GroceryUnit, toGroceryUnit } from '../records.ts';
import { useAddTripItem } from './client.ts';

const nextItem = { ingredientId: '', amount: '1', price: '' };

export function AddTripItemDialog({ tripId, onClose }: { tripId: string; onClose: () => void }) {
  const { draft, change } = useDraft({
    ...nextItem,
    unit: 'piece' as GroceryUnit,
    addsAnother: false,
  });
  const firstField = useRef<HTMLSelectElement>(null);
  const saving = useAddTripItem(tripId, () => {
    if (!draft.addsAnother) return onClose();
    change(nextItem);
    firstField.current?.focus();
  });
  const amount = parsePositiveNumber(draft.amount);
  const price = parseNonNegativeNumber(draft.price);
  const isPriceWrong = price === null && draft.price.trim() !== '';

  return (
    <FormDialog
      open
      title="Add item"
      submitLabel="Add item"
      canSubmit={draft.ingredientId !== '' && amount !== null && !isPriceWrong}
      write={saving}
      failed="Could not add this item. Try again."
      onSubmit={() =>
        amount &&
        saving.mutate({
          ingredient_id: draft.ingredientId,
          quantity: { amount, unit: draft.unit },
          planned_cost: price === null ? null : euroText(price),
        })
      }
      onClose={onClose}
    >
      <IngredientField
        ref={firstField}
        value={draft.ingredientId}
        onChange={(ingredientId, ingredient) =>
          change({ ingredientId, unit: toGroceryUnit(ingredient?.default_unit ?? draft.unit) })
        }
      />
      <AmountAndUnit amount={draft.amount} unit={draft.unit} onChange={change} />
      <FormField
        label="Planned price (€)"
        hint="Optional. Counts against the budget until you shop."
      >
        <NumberInput
          error={isPriceWrong}
          value={draft.price}
          onChange={(price) => change({ price })}
        />
      </FormField>
      <Checkbox
        label="Add another after this one"
        checked={draft.addsAnother}
        onChange={(addsAnother) => change({ addsAnother })}
      />
    </FormDialog>
  );
}
