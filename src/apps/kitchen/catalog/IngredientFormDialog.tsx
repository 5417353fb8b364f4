/*
 * Edits an ingredient, or adds one if none is given. The draft holds what is typed, with the days
 * as text, and `bodyOf` turns it into the values to save. The starting values take the same path,
 * so a save is given both states in the same form. Whether the days can be read decides both the
 * field's error and whether the form can be submitted.
 */
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import forms from '#/ui/kit/forms.module.css';
import { Select } from '#/ui/kit/Select.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { parseWholeNumber } from '../amounts.ts';
import { UnitSelect } from '../fields.tsx';
import {
  ingredientCategories,
  toGroceryUnit,
  toIngredientCategory,
  trimmedOrNull,
} from '../records.ts';
import { useSaveIngredient } from './client.ts';
import type { Ingredient } from './records.ts';

export interface IngredientFormDialogProps {
  /** Undefined for a new ingredient. */
  ingredient?: Ingredient;
  /**
   * The dialog is rendered with `open` set throughout, so it goes away only when the parent stops
   * rendering it. This is handed to the dialog and to the save alike.
   */
  onClose: () => void;
}

export function IngredientFormDialog({ ingredient, onClose }: IngredientFormDialogProps) {
  // Missing values become empty texts, but a shelf life of 0 days is kept as "0", as `??` replaces
  // only null and undefined. Only a new ingredient's draft is given a name to be kept under: that
  // name is the same for every new ingredient and would not tell edits of different ones apart.
  const form = useForm(
    {
      name: ingredient?.name ?? '',
      category: toIngredientCategory(ingredient?.category ?? 'produce_vegetable'),
      unit: toGroceryUnit(ingredient?.default_unit ?? 'g'),
      keeps: String(ingredient?.default_shelf_life_days ?? ''),
      notes: ingredient?.notes ?? '',
    },
    ingredient ? {} : { keptAs: 'new ingredient' },
  );
  const { draft, from, change } = form;
  const saving = useSaveIngredient(ingredient?.id, { form });
  // An empty field is fine and means no shelf life. "abc" and "-2" are refused, while "4-6" passes
  // and is saved as 4, because `parseWholeNumber` reads the number that the text starts with.
  const areDaysWrong = parseWholeNumber(draft.keeps) === null && draft.keeps.trim() !== '';
  // Applied to the starting values and to the draft. A name that only gained a space at its end
  // therefore comes out equal on both sides, and empty days come out as null on both.
  const bodyOf = (typed: typeof draft) => ({
    name: typed.name.trim(),
    category: typed.category,
    default_unit: typed.unit,
    default_shelf_life_days: parseWholeNumber(typed.keeps),
    notes: trimmedOrNull(typed.notes),
  });

  return (
    <FormDialog
      open
      title={ingredient ? `Edit ${ingredient.name}` : 'Add ingredient'}
      description="Ingredients are what recipes, stock, and shopping lists refer to."
      submitLabel={ingredient ? 'Save ingredient' : 'Add ingredient'}
      canSubmit={draft.name.trim() !== '' && !areDaysWrong}
      saving={saving}
      failed="Could not save the ingredient. Try again."
      onSubmit={() => saving.mutate({ from: bodyOf(from), to: bodyOf(draft) }, onClose)}
      onClose={onClose}
    >
      <div className={forms.formRow}>
        <FormField label="Name" wide>
          <TextInput autoFocus value={draft.name} onChange={(name) => change({ name })} />
        </FormField>
        <FormField label="Category">
          <Select
            options={ingredientCategories}
            value={draft.category}
            onChange={(category) => change({ category })}
          />
        </FormField>
        <FormField label="Usual unit">
          <UnitSelect value={draft.unit} onChange={(unit) => change({ unit })} />
        </FormField>
        <FormField
          label="Keeps for (days)"
          hint="Used when food is added without a date"
          error={areDaysWrong ? 'Enter a whole number of days.' : undefined}
        >
          <NumberInput
            whole
            error={areDaysWrong}
            value={draft.keeps}
            onChange={(keeps) => change({ keeps })}
          />
        </FormField>
        <FormField label="Note" hint="Optional">
          <TextInput value={draft.notes} onChange={(notes) => change({ notes })} />
        </FormField>
      </div>
    </FormDialog>
  );
}
