import { type UseQueryResult, useQueries } from '@tanstack/react-query';
import { apiRequest } from '#/api/apiRequest.ts';
import { readData, requestDeletion } from '#/api/appData.ts';
import { type Edit, onNewest } from '#/api/newest.ts';
import { serverPath } from '#/api/serverPath.ts';
import {
  grocery,
  keyOf,
  kitchenQuery,
  useKitchenDeletion,
  useKitchenQuery,
  useKitchenWrite,
  useMadeIn,
  useNewestKitchenQuery,
} from '../client.ts';
import type { GroceryQuantity, IngredientId } from '../records.ts';
import { useFoodTaken } from '../stock/client.ts';
import type { IngredientNames } from '../useIngredientNames.ts';
import {
  eachMacro,
  type Meal,
  type NutritionGoal,
  type QuickMeal,
  type QuickMealBody,
} from './records.ts';

const goal = `${grocery}/nutrition/goal`;
const meals = `${grocery}/nutrition/meal`;
const quickMeals = `${grocery}/quick-meal/`;
const quickMealPath = (id: string) => quickMeals + serverPath`${id}`;

/** Null if no goal was ever saved. */
export const useNutritionGoal = () => useKitchenQuery<NutritionGoal | null>(goal);

export const useSaveNutritionGoal = (onSaved: () => void) =>
  useKitchenWrite(
    onNewest<NutritionGoal, unknown>({
      read: async () => (await readData<NutritionGoal | null>(goal)) ?? eachMacro(() => null),
      put: (data) => apiRequest({ url: goal, method: 'PUT', data }),
    }),
    { changes: keyOf(goal), scope: goal, onSaved },
  );

/** One query per day, as the server groups its meals. */
export const useNutritionMeals = (days: readonly string[]): UseQueryResult<Meal[]>[] =>
  useQueries({ queries: days.map((day) => kitchenQuery<Meal[]>(meals, { day })) });

/** Refetches all days, since the server may have stored the meal under the day before or after. */
export const useDeleteNutritionMeal = ({ id, recipe_name: name }: Meal) =>
  useKitchenWrite(() => requestDeletion(meals + serverPath`/${id}`), {
    changes: keyOf(meals),
    failedAfterLeaving: () => ({ message: `Could not remove ${name} from your meals.` }),
  });

export const useQuickMeals = () => useKitchenQuery<QuickMeal[]>(quickMeals);

export const useQuickMealToEdit = (id: string) =>
  useNewestKitchenQuery<QuickMeal>(quickMealPath(id));

/** Creates a new quick meal if there is no id. `names` provides the ingredients of the stored one. */
export function useSaveQuickMeal(
  id: string | undefined,
  names: IngredientNames,
  onSaved: () => void,
) {
  const made = useMadeIn<QuickMeal[], Edit<QuickMealBody>, QuickMeal>(quickMeals, (all, { to }) =>
    all.filter(({ name }) => name === to.name),
  );
  const change = ({ from, to }: Edit<QuickMealBody>) =>
    onNewest({
      read: async () => {
        const { name, notes, items } = await readData<QuickMeal>(quickMealPath(id ?? ''));
        const known = items.map((item) => ({
          ...item,
          ingredient_id: names.get(item.ingredient_id)?.uuid ?? '',
        }));
        return knownByIngredient({ name, notes, items: known });
      },
      put: ({ items, ...meal }) =>
        apiRequest({
          url: quickMealPath(id ?? ''),
          method: 'PATCH',
          data: { ...meal, items: items.map(({ id: _, ...item }) => item) },
        }),
    })({ from: knownByIngredient(from), to: knownByIngredient(to) });
  return useKitchenWrite<Edit<QuickMealBody>>(
    id ? change : ({ to: data }) => apiRequest({ url: quickMeals, method: 'POST', data }),
    { onSaved, madeIn: id ? undefined : made },
  );
}

/** Identifies items by ingredient, so that an amount changed on two devices doesn't become two items. */
const knownByIngredient = ({
  items,
  ...meal
}: Omit<QuickMealBody, 'items'> & { items: Item[] }) => ({
  ...meal,
  items: items.map((item) => ({ ...item, id: item.ingredient_id })),
});
type Item = { ingredient_id: IngredientId; quantity: GroceryQuantity };

export const useDeleteQuickMeal = (id: string, onDeleted: () => void) =>
  useKitchenDeletion(quickMealPath(id), onDeleted);

/** Takes a quick meal's ingredients out of stock. */
export const useQuickConsume = ({ id, name, items }: QuickMeal) =>
  useKitchenWrite(
    () =>
      apiRequest({
        url: `${grocery}/inventory/quick-consume`,
        method: 'POST',
        data: { quick_meal_id: id },
      }),
    {
      waitsForReads: false,
      madeIn: useFoodTaken(items),
      failedAfterLeaving: () => ({
        message: `Could not take the ingredients for ${name} out of stock.`,
      }),
    },
  );
