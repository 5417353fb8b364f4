/*
 * Edits an existing product or adds a new one through the same form, and the presence of `product`
 * decides which. All fields are held as text until submit, when one function turns both the
 * starting values and the draft into request bodies. The save receives this pair, so a change is
 * judged on cleaned values and not on raw text.
 */
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import forms from '#/ui/kit/forms.module.css';
import { Text } from '#/ui/kit/Text.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { parsePositiveNumber } from '../amounts.ts';
import { AmountAndUnit } from '../fields.tsx';
import { toGroceryUnit, trimmedOrNull } from '../records.ts';
import { useSaveProduct } from './client.ts';
import { IngredientField } from './IngredientField.tsx';
import type { Product } from './records.ts';

export interface ProductFormDialogProps {
  /** Undefined for a new product. */
  product?: Product;
  /**
   * Shown only while editing, as the ingredient of an existing product can't be changed here.
   */
  ingredientName?: string | undefined;
  onClose: () => void;
}

export function ProductFormDialog({ product, ingredientName, onClose }: ProductFormDialogProps) {
  // `ingredientId` starts empty even for an existing product, which is harmless because `bodyOf`
  // then leaves it out. Without a default quantity the amount is an empty text and the unit is
  // grams.
  const form = useForm(
    {
      ingredientId: '',
      name: product?.name ?? '',
      brand: product?.brand ?? '',
      barcode: product?.barcode ?? '',
      amount: String(product?.default_quantity?.amount ?? ''),
      unit: toGroceryUnit(product?.default_quantity?.unit ?? 'g'),
      notes: product?.notes ?? '',
    },
    product ? {} : { keptAs: 'new product' },
  );
  const { draft, from, change } = form;
  const saving = useSaveProduct(product?.id, { form });
  // A blank amount is allowed and means no pack size. Only text that is there but doesn't parse
  // counts as wrong: '' passes, 'six' doesn't.
  const isPackWrong = parsePositiveNumber(draft.amount) === null && draft.amount.trim() !== '';
  // Must be applied to `from` and `draft` alike. If the name was 'Eggs' and the draft holds 'Eggs
  // ', both bodies say 'Eggs', so the stray space is no change.
  const bodyOf = ({ ingredientId, unit, ...typed }: typeof draft) => {
    // The unit counts only together with an amount: '500' with 'g' gives { amount: 500, unit: 'g'
    // }, while a blank amount gives null and drops the unit.
    const amount = parsePositiveNumber(typed.amount);
    return {
      ...(!product && { ingredient_id: ingredientId }),
      name: typed.name.trim(),
      brand: trimmedOrNull(typed.brand),
      barcode: trimmedOrNull(typed.barcode),
      default_quantity: amount === null ? null : { amount, unit },
      notes: trimmedOrNull(typed.notes),
    };
  };

  // Submitting needs a name, a pack size that is blank or valid, and either an existing product or
  // a chosen ingredient. The empty starting id is falsy, so a new product can't be added before an
  // ingredient is picked.
  return (
    <FormDialog
      open
      title={product ? `Edit ${product.name}` : 'Add product'}
      description="A product is something you buy, like a brand and pack size of an ingredient."
      submitLabel={product ? 'Save product' : 'Add product'}
      canSubmit={draft.name.trim() !== '' && !isPackWrong && Boolean(product ?? draft.ingredientId)}
      saving={saving}
      failed="Could not save the product. Try again."
      onSubmit={() => saving.mutate({ from: bodyOf(from), to: bodyOf(draft) }, onClose)}
      onClose={onClose}
    >
      {product ? (
        <Text size="sm" color="subtle">
          Ingredient: {ingredientName ?? 'unknown'}
        </Text>
      ) : (
        <IngredientField
          value={draft.ingredientId}
          onChange={(ingredientId) => change({ ingredientId })}
        />
      )}
      <div className={forms.formRow}>
        <FormField label="Product name" wide>
          <TextInput
            placeholder="e.g. Fresh eggs 6 pack"
            value={draft.name}
            onChange={(name) => change({ name })}
          />
        </FormField>
        <FormField label="Brand" hint="Optional">
          <TextInput value={draft.brand} onChange={(brand) => change({ brand })} />
        </FormField>
        <FormField label="Barcode" hint="Optional, for scanning">
          <NumberInput whole value={draft.barcode} onChange={(barcode) => change({ barcode })} />
        </FormField>
      </div>
      <AmountAndUnit
        label="Pack size"
        hint="Optional"
        error={isPackWrong ? 'Enter a positive number.' : undefined}
        amount={draft.amount}
        unit={draft.unit}
        onChange={change}
      />
      <FormField label="Note" hint="Optional">
        <TextInput value={draft.notes} onChange={(notes) => change({ notes })} />
      </FormField>
    </FormDialog>
  );
}
