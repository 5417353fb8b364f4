import { toIsoDate } from '#/ui/dates/dates.ts';
import type {
  GroceryQuantity,
  IngredientId,
  IngredientKey,
  MacroTotals,
  MeasuredQuantity,
} from '../records.ts';

/** The macros are the total for all servings eaten. */
export interface Meal extends MacroTotals {
  id: string;
  recipe_name: string;
  servings: number;
  eaten_at: string;
}

/** Per day. Null for macros without a target. */
export type NutritionGoal = Record<keyof MacroTotals, number | null>;

/** The ingredients for one serving of something that is eaten often. */
export interface QuickMeal {
  id: string;
  name: string;
  notes: string | null;
  items: { ingredient_id: IngredientKey; quantity: GroceryQuantity }[];
}

export interface QuickMealBody {
  name: string;
  notes: string | null;
  items: { ingredient_id: IngredientId; quantity: MeasuredQuantity }[];
}

export const macroFields = [
  { key: 'calories_kcal', label: 'Calories', unit: 'kcal' },
  { key: 'protein_g', label: 'Protein', unit: 'g' },
  { key: 'carbohydrates_g', label: 'Carbs', unit: 'g' },
  { key: 'fat_g', label: 'Fat', unit: 'g' },
] as const;

/** Creates an object with one value for each of the four macros. */
export function eachMacro<Value>(
  value: (key: keyof MacroTotals) => Value,
): Record<keyof MacroTotals, Value> {
  return {
    calories_kcal: value('calories_kcal'),
    protein_g: value('protein_g'),
    carbohydrates_g: value('carbohydrates_g'),
    fat_g: value('fat_g'),
  };
}

export const sumMacros = (meals: readonly MacroTotals[]): MacroTotals =>
  eachMacro((key) => meals.reduce((sum, meal) => sum + meal[key], 0));

/** Whole calories, and grams with one decimal. */
export function formatMacroAmount(value: number, unit: 'kcal' | 'g'): string {
  return String(unit === 'kcal' ? Math.round(value) : Math.round(value * 10) / 10);
}

/** "640 kcal", "31.5 g protein", "72 g carbs", "20.1 g fat" */
export function macroTexts(macros: MacroTotals, write: typeof formatMacroAmount): string[] {
  return macroFields.map(({ key, label, unit }) => {
    const amount = `${write(macros[key], unit)} ${unit}`;
    return unit === 'g' ? `${amount} ${label.toLowerCase()}` : amount;
  });
}

/**
 * The server assigns meals to days in an unspecified timezone, so a day's meals are also searched for in
 * the lists of the days before and after. `nearbyMeals` has all of them without duplicates, `meals` only
 * those of the local day.
 */
export function mealsOfDay(day: string, lists: readonly (readonly Meal[])[]) {
  const nearbyMeals = [...new Map(lists.flat().map((meal) => [meal.id, meal])).values()];
  return { nearbyMeals, meals: nearbyMeals.filter((meal) => toIsoDate(meal.eaten_at) === day) };
}
