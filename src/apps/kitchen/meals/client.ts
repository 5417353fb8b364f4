import { type UseQueryResult, useQueries } from '@tanstack/react-query';
import { apiRequest } from '#/api/apiRequest.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import {
  grocery,
  keyOf,
  kitchenRead,
  useKitchenAction,
  useKitchenDeletion,
  useKitchenRead,
  useKitchenWrite,
} from '../client.ts';
import type { Meal, NutritionGoal, QuickMeal, QuickMealBody } from './records.ts';

const goal = `${grocery}/nutrition/goal`;
const meals = `${grocery}/nutrition/meal`;
const quickMeals = `${grocery}/quick-meal/`;
const quickMealPath = (id: string) => quickMeals + serverPath`${id}`;

/** Null when none was ever saved. */
export const useNutritionGoal = () => useKitchenRead<NutritionGoal | null>(goal);

export const useSaveNutritionGoal = (onSaved: () => void) =>
  useKitchenWrite((data: NutritionGoal) => apiRequest({ url: goal, method: 'PUT', data }), {
    changes: keyOf(goal),
    onSaved,
  });

/** One read for each day, as the server files its meals. */
export function useNutritionMeals(days: readonly string[]): UseQueryResult<Meal[]>[] {
  const userId = useCurrentUser()?.id;
  return useQueries({ queries: days.map((day) => kitchenRead<Meal[]>(userId, meals, { day })) });
}

/** All days are read again: the server may have filed it under a neighbour of the day on view. */
export const useDeleteNutritionMeal = ({ id, recipe_name: name }: Meal) =>
  useKitchenWrite(() => apiRequest({ url: meals + serverPath`/${id}`, method: 'DELETE' }), {
    changes: keyOf(meals),
    failedAfterLeaving: () => ({ message: `Could not remove ${name} from your meals.` }),
  });

export const useQuickMeals = () => useKitchenRead<QuickMeal[]>(quickMeals);

export const useQuickMeal = (id: string) => useKitchenRead<QuickMeal>(quickMealPath(id));

/** Without an id it makes a new one. */
export const useSaveQuickMeal = (id: string | undefined, onSaved: () => void) =>
  useKitchenAction<QuickMealBody>(
    id ? 'PATCH' : 'POST',
    id ? quickMealPath(id) : quickMeals,
    onSaved,
  );

export const useDeleteQuickMeal = (id: string, onDeleted: () => void) =>
  useKitchenDeletion(quickMealPath(id), onDeleted);

/** Takes a quick meal's ingredients out of stock. */
export const useQuickConsume = ({ id, name }: QuickMeal) =>
  useKitchenWrite(
    () =>
      apiRequest({
        url: `${grocery}/inventory/quick-consume`,
        method: 'POST',
        data: { quick_meal_id: id },
      }),
    {
      waitsForReads: false,
      failedAfterLeaving: () => ({
        message: `Could not take the ingredients for ${name} out of stock.`,
      }),
    },
  );
