/*
 * Keeps four nutrition values and their base amount in one draft, filled by the server's reading,
 * by a food picked in the panel or by typing. Picking replaces the whole form and remembers the
 * food, while typing forgets the food and keeps the other values. On submit the draft becomes
 * either a food code or plain facts, and the save also receives what the user had seen. No food
 * can be picked until the first read has ended, whether it succeeded or failed.
 */
import { isSame } from '#/api/isSame.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import forms from '#/ui/kit/forms.module.css';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Select } from '#/ui/kit/Select.tsx';
import { Text } from '#/ui/kit/Text.tsx';
import { Disclosure } from '#/ui/page/Disclosure.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { OutsideLink } from '#/ui/page/OutsideLink.tsx';
import { useIngredientNutrition, useSaveNutrition } from './client.ts';
import { NutritionReferencePanel } from './NutritionReferencePanel.tsx';
import {
  type NutritionForm,
  nutritionFormValues,
  nutritionOfForm,
  referenceFormValues,
} from './nutritionForm.ts';
import { type Ingredient, nutritionBasisUnits, type ReferenceFood } from './records.ts';

export interface IngredientNutritionDialogProps {
  ingredient: Ingredient;
  onClose: () => void;
}

/** An ingredient's nutrition: the saved values, those of a selected reference food, or typed ones. */
export function IngredientNutritionDialog({ ingredient, onClose }: IngredientNutritionDialogProps) {
  const { id, name, default_unit: usualUnit } = ingredient;
  // A failed read is a normal state here: an ingredient without nutrition has `isFetched` true and
  // `data` undefined. That is why the loading area below sets `isError` to false and the fields
  // stay usable.
  const reading = useIngredientNutrition(id);
  const saved = nutritionFormValues(reading.data, usualUnit);
  // The form and the chosen food share one draft so that a single `change` call sets both, and
  // they can't disagree about where the values came from.
  const entry = useForm({ form: saved, chosen: undefined as ReferenceFood | undefined });
  const { draft, from, change } = entry;
  // What was read since the user began comes from another device.
  const seen = reading.data && { ...reading.data, ...nutritionOfForm(from.form) };
  // `seen` combines the latest reading with the values the form started from. If those can't be
  // turned into facts, spreading null adds nothing and the reading stands alone.
  const saving = useSaveNutrition(id, seen, { form: entry });
  const { form, chosen } = draft;
  // Editing a value hides the saved source, since it no longer describes the form. Putting the old
  // value back shows it again, because the comparison runs at each render.
  const source = !chosen && isSame(form, saved) ? reading.data?.source : undefined;
  // Null when the form can't be turned into facts, which disables the submit button and also stops
  // `onSubmit`.
  const facts = nutritionOfForm(form);
  // With a code, only the code is sent and the server supplies the values. An untouched form thus
  // sends its saved food again; after typing both operands are undefined, so the facts are sent.
  const foodCode = chosen?.code ?? source?.food_id;

  return (
    <FormDialog
      open
      title={`Nutrition for ${name}`}
      description="Choose a food reference or enter values from the pack label. Recipes scale them to the amounts they use."
      submitLabel="Save nutrition"
      canSubmit={facts !== null}
      saving={saving}
      failed="Could not save nutrition. Try again."
      onSubmit={() => facts && saving.mutate(foodCode ? { food_code: foodCode } : facts, onClose)}
      onClose={onClose}
    >
      <Disclosure summary="Look up European nutrition">
        <NutritionReferencePanel
          name={name}
          selected={chosen}
          disabled={!reading.isFetched || saving.isPending}
          onSelect={(food) => change({ chosen: food, form: referenceFormValues(food) })}
          onClear={() => change({ chosen: undefined, form: reading.data ? saved : form })}
        />
      </Disclosure>
      {/* The loading text reserves the space, so that the dialog keeps its size. */}
      <Loaded
        read={{ ...reading, data: reading.isFetched ? { source } : undefined, isError: false }}
        loading="Loading nutrition…"
        failed="saved source"
        guess={21}
      >
        {() =>
          source && (
            <Text size="sm" color="subtle">
              Saved source:{' '}
              <OutsideLink href={source.url}>
                {source.provider} {source.version}
              </OutsideLink>{' '}
              · {source.food_name}
            </Text>
          )
        }
      </Loaded>
      {chosen && usualUnit !== 'g' && usualUnit !== 'kg' && (
        <Notice tone="info">
          This ingredient is measured in {usualUnit}. These values apply to gram amounts; recipes
          using pieces or volume need a corresponding weight.
        </Notice>
      )}
      <NutritionFields
        form={form}
        onChange={(typed) => change({ form: { ...form, ...typed }, chosen: undefined })}
      />
    </FormDialog>
  );
}

const unitOptions = nutritionBasisUnits.map((unit) => ({ value: unit, label: unit }));

/**
 * The order here is the order on screen. `as const` keeps the keys as literal types, without which
 * `form[key]` would not type-check.
 */
const valueLabels = [
  ['calories_kcal', 'Calories (kcal)'],
  ['protein_g', 'Protein (g)'],
  ['carbohydrates_g', 'Carbohydrates (g)'],
  ['fat_g', 'Fat (g)'],
] as const;

interface NutritionFieldsProps {
  form: NutritionForm;
  /**
   * Gets only the field that changed; the dialog merges it over the current form.
   */
  onChange: (typed: Partial<NutritionForm>) => void;
}

function NutritionFields({ form, onChange }: NutritionFieldsProps) {
  return (
    <>
      <div className={forms.amountUnitRow}>
        <FormField label="Per amount">
          <NumberInput value={form.amount} onChange={(amount) => onChange({ amount })} />
        </FormField>
        <FormField label="Unit">
          <Select options={unitOptions} value={form.unit} onChange={(unit) => onChange({ unit })} />
        </FormField>
      </div>
      <div className={forms.formRow}>
        {valueLabels.map(([key, label]) => (
          <FormField key={key} label={label}>
            <NumberInput value={form[key]} onChange={(text) => onChange({ [key]: text })} />
          </FormField>
        ))}
      </div>
    </>
  );
}
