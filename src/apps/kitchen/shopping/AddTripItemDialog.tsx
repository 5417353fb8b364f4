/*
 * Adds one item to a shopping list, with an amount, a unit and an optional planned price. The
 * numbers stay as typed in the draft and are parsed on each render, and these parsed values decide
 * whether the form can be sent. Afterwards the dialog closes, or stays open for the next item if
 * the checkbox is ticked.
 */
import { useRef, useState } from 'react';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Checkbox } from '#/ui/kit/Checkbox.tsx';
import { euroText, parsePositiveNumber, parseTwoDecimals } from '../amounts.ts';
import { IngredientField } from '../catalog/IngredientField.tsx';
import { AmountAndUnit } from '../fields.tsx';
import { type GroceryUnit, toGroceryUnit } from '../records.ts';
import { useAddTripItem } from './client.ts';

export function AddTripItemDialog({ tripId, onClose }: { tripId: string; onClose: () => void }) {
  const [addsAnother, setAddsAnother] = useState(false);
  // With the checkbox ticked the form carries on to a next item and keeps the unit, while the
  // other fields are not listed to be kept.
  const form = useForm(
    { ingredientId: '', amount: '1', price: '', unit: 'piece' as GroceryUnit },
    { keptAs: `new item of ${tripId}`, staysOpen: addsAnother, nextKeeps: ['unit'] },
  );
  const { draft, change } = form;
  const firstField = useRef<HTMLSelectElement>(null);
  const saving = useAddTripItem(tripId, { form });
  const amount = parsePositiveNumber(draft.amount);
  const price = parseTwoDecimals(draft.price);
  // A blank price is fine, since it is optional; only text that does not parse is wrong. Typing
  // "abc" blocks the form, while "" is sent as a `planned_cost` of null.
  const isPriceWrong = price === null && draft.price.trim() !== '';

  return (
    <FormDialog
      open
      title="Add item"
      submitLabel="Add item"
      canSubmit={draft.ingredientId !== '' && amount !== null && !isPriceWrong}
      saving={saving}
      failed="Could not add this item. Try again."
      onSubmit={() => {
        // Narrows the type for the item below, as `canSubmit` already demands an amount.
        if (!amount) return;
        const item = {
          ingredient_id: draft.ingredientId,
          quantity: { amount, unit: draft.unit },
          planned_cost: price === null ? null : euroText(price),
        };
        // Without a callback the dialog stays open, and the focus returns to the ingredient for
        // the next entry.
        saving.mutate(item, addsAnother ? undefined : onClose);
        if (addsAnother) firstField.current?.focus();
      }}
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
        checked={addsAnother}
        onChange={setAddsAnother}
      />
    </FormDialog>
  );
}
