import { useQueries } from '@tanstack/react-query';
import { readData, readIfAny } from '#/api/appData.ts';
import { create, recordSender, remove, request } from '#/api/calls.ts';
import type { Edit } from '#/api/merging.ts';
import { askOnce, drawnAs, listedIn, type Memory } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useOnTheirWay } from '#/api/useOnTheirWay.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import {
  grocery,
  keyOf,
  kitchenList,
  kitchenQuery,
  useKitchenList,
  useKitchenRecord,
  useKitchenSave,
  wholes,
} from '../client.ts';
import type { GroceryQuantity, IngredientId, IngredientKey } from '../records.ts';
import { useStockSave } from '../stock/client.ts';
import { readIngredientIds, useIngredientNames } from '../useIngredientNames.ts';
import {
  eachMacro,
  type Meal,
  type NutritionGoal,
  type QuickMeal,
  type QuickMealBody,
} from './records.ts';

const goal = `${grocery}/nutrition/goal`;
const meals = `${grocery}/nutrition/meal`;
const mealPath = (id: string) => meals + serverPath`/${id}`;
const quickMeals = `${grocery}/quick-meal/`;
const quickMealPath = (id: string) => quickMeals + serverPath`${id}`;

/** Null if no goal was ever saved. */
export const useNutritionGoal = () =>
  useKitchenRecord(goal, { queryFn: ({ signal }) => readIfAny<NutritionGoal>(goal, signal) });

const changeGoal = recordSender(
  'grocery/goal',
  (_: Edit<NutritionGoal>) => ({
    read: async () => {
      const now = await readIfAny<NutritionGoal>(goal);
      return eachMacro((key) => now?.[key] ?? null);
    },
    put: (data) => ({ url: goal, method: 'PUT', data }),
  }),
  { aboutOf: () => goal },
);

export const useSaveNutritionGoal = (options: SaveOptions<Edit<NutritionGoal>>) =>
  useKitchenSave(changeGoal, { changes: keyOf(goal), ...options });

/** One query per day, as the server groups its meals; without those that are being removed. */
export function useNutritionMeals(days: readonly string[]) {
  const reads = useQueries({ queries: days.map((day) => kitchenList<Meal>(meals, { day })) });
  const { isRemoved } = useOnTheirWay(meals);
  return reads.map(({ data, isError, refetch }) => ({
    data: data?.filter(({ id }) => !isRemoved(mealPath(id))),
    isError,
    refetch,
  }));
}

/** Refetches all days, since the server may have stored the meal under the day before or after. */
export const useDeleteNutritionMeal = ({ id, recipe_name: name }: Meal) =>
  useKitchenSave(() => remove(mealPath(id)), {
    // If it is refused, the meal is shown again, and says why.
    source: `meal ${id}`,
    changes: keyOf(meals),
    ifFailed: `Could not remove ${name} from your meals.`,
  });

const newQuickMeal = (meal: Omit<QuickMeal, 'id'>, id: string): QuickMeal => ({ ...meal, id });

export const useQuickMeals = () => useKitchenList(quickMeals, newQuickMeal);

export const useQuickMealToEdit = (id: string) =>
  useKitchenRecord<QuickMeal>(quickMealPath(id), { staleTime: 0 });

/** As it is changed: each item is known by its ingredient, so that an amount changed on two devices stays one. */
export type QuickMealEdit = Edit<Omit<QuickMealBody, 'items'> & { items: Item[] }>;
type Item = { id: IngredientId; ingredient_id: IngredientId; quantity: GroceryQuantity };

const withoutIds = (items: Item[]) => items.map(({ id: _, ...item }) => item);

interface QuickMealChange extends QuickMealEdit {
  url: string;
  /** What the server calls the ingredients that the user has seen; null for a row that was left empty. */
  seen?: (readonly [IngredientKey, IngredientId | null])[];
}

const changeQuickMeal = recordSender(
  'grocery/change-quick-meal',
  ({ url, seen = [] }: QuickMealChange, memory: Memory) => ({
    read: async () => {
      const { name, notes, items } = await readData<QuickMeal>(url);
      const keys = items.map((item) => item.ingredient_id);
      const idOf = await readIngredientIds(keys, seen);
      return {
        name,
        notes,
        items: items.flatMap(({ ingredient_id, quantity }) => {
          const id = idOf.get(ingredient_id);
          if (id === undefined) askOnce(memory, new Error(unknownIngredient));
          return id ? { id, ingredient_id: id, quantity } : [];
        }),
      };
    },
    put: ({ items, ...meal }) => ({
      url,
      method: 'PATCH',
      data: { ...meal, items: withoutIds(items as Item[]) },
    }),
  }),
  { wholes },
);

const unknownIngredient =
  'An ingredient was added to this meal somewhere else. Add it here too, or save again without it.';

/** Creates a new quick meal if there is none yet. */
export function useSaveQuickMeal(meal: QuickMeal | undefined, options: SaveOptions<QuickMealEdit>) {
  const names = useIngredientNames();
  const keys = new Map([...names].map(([key, { uuid }]) => [uuid, key]));
  const asShown = ({ items, ...meal }: QuickMealEdit['to']) => ({
    ...meal,
    items: items.map(({ id, quantity }) => ({ ingredient_id: keys.get(id), quantity })),
  });
  // Eating a meal takes what its last change says.
  return useStockSave<QuickMealEdit>(
    ({ from, to }) => {
      if (meal) {
        const url = quickMealPath(meal.id);
        const idOf = (key: IngredientKey) => names.get(key)?.uuid ?? null;
        const seen = meal.items.map(({ ingredient_id: key }) => [key, idOf(key)] as const);
        return drawnAs(changeQuickMeal({ url, seen, from, to }), url, asShown(to));
      }
      const data = { ...to, items: withoutIds(to.items) };
      const shown = { name: to.name, notes: to.notes };
      const changedBy = `PATCH ${quickMeals}{id}`;
      const creation = create({ url: quickMeals, data, shown, changedBy });
      return drawnAs(listedIn(kitchenQuery(quickMeals), creation), quickMeals, asShown(to));
    },
    {
      ifFailed: ({ to }) => `Could not save the quick meal “${to.name}”.`,
      ...options,
    },
  );
}

export const useDeleteQuickMeal = (id: string) =>
  useStockSave(() => remove(quickMealPath(id)), { deletes: keyOf(quickMealPath(id)) });

/** Takes a quick meal's ingredients out of stock. */
export const useQuickConsume = ({ id, name }: QuickMeal) =>
  useStockSave(
    () =>
      request({
        url: `${grocery}/inventory/quick-consume`,
        method: 'POST',
        data: { quick_meal_id: id },
      }),
    {
      // Whoever eats it after a look at the stock tries again what was refused.
      source: `eat ${id}`,
      waitsForReads: false,
      // Only the server knows whether the stock is sufficient.
      reasonOf: ({ detail, status }) =>
        detail ?? (status < 500 ? 'Not enough of these ingredients is in stock.' : undefined),
      ifFailed: `Could not take the ingredients for ${name} out of stock.`,
    },
  );
