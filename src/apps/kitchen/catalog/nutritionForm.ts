/*
 * Turns nutrition facts into the texts of a form and back. The form can be filled from saved facts
 * or from a reference food, and both give the same shape, so one function reads either of them
 * back once the user has edited the texts.
 */
import { parseNonNegativeNumber, parsePositiveNumber } from '../amounts.ts';
import { eachMacro } from '../meals/records.ts';
import type { GroceryUnit, MacroTotals } from '../records.ts';
import { type NutritionFacts, nutritionBasisUnits, type ReferenceFood } from './records.ts';

/** An ingredient's nutrition as it is being typed. */
export interface NutritionForm extends Record<keyof MacroTotals, string> {
  amount: string;
  unit: GroceryUnit;
}

export function nutritionFormValues(
  saved: NutritionFacts | undefined,
  usualUnit: GroceryUnit,
): NutritionForm {
  // Without saved facts, "piece" starts at 1 piece and "ml" at 100 ml, while a unit that is no
  // basis unit falls back to 100 g.
  return {
    amount: String(saved?.basis_quantity.amount ?? (usualUnit === 'piece' ? 1 : 100)),
    unit:
      saved?.basis_quantity.unit ?? nutritionBasisUnits.find((unit) => unit === usualUnit) ?? 'g',
    ...eachMacro((key) => String(saved?.[key] ?? '')),
  };
}

export function referenceFormValues(food: ReferenceFood): NutritionForm {
  // "12,5" becomes "12.5", while a word such as "traces" stays as it is for the user to replace.
  const withPoint = (value: string) => value.replace(',', '.');
  return {
    amount: '100',
    unit: 'g',
    calories_kcal: withPoint(food.calories),
    protein_g: withPoint(food.protein),
    carbohydrates_g: withPoint(food.carbohydrates),
    fat_g: withPoint(food.fat),
  };
}

/** Null until the amount and all four values are numbers. */
export function nutritionOfForm(form: NutritionForm): NutritionFacts | null {
  const amount = parsePositiveNumber(form.amount);
  // NaN marks a text that can't be used, so that a real 0 still passes the check below.
  const macros = eachMacro((key) => parseNonNegativeNumber(form[key]) ?? Number.NaN);
  if (amount === null || Object.values(macros).some(Number.isNaN)) return null;
  return { basis_quantity: { amount, unit: form.unit }, ...macros };
}
