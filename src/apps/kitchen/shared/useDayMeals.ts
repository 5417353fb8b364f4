import { addDays } from '#/ui/dates/dates.ts';
import { useNutritionGoal, useNutritionMeals } from '../meals/client.ts';
import { mealsOfDay, sumMacros } from '../meals/records.ts';

export type { Meal } from '../meals/records.ts';

/** What was eaten on a day of the device's calendar, and the goal that it is held against. */
export function useDayMeals(day: string) {
  const goal = useNutritionGoal().data;
  const reads = useNutritionMeals([addDays(day, -1), day, addDays(day, 1)]);
  const { meals, nearbyMeals } = mealsOfDay(
    day,
    reads.map(({ data }) => data ?? []),
  );
  const isWhole = reads.every(({ data }) => data);
  const isError = reads.some((read) => read.isError);
  return {
    meals,
    /** With those of the day before and after, as far as they could be read. */
    nearbyMeals,
    totals: sumMacros(meals),
    /** Null when the user has none; undefined while it is read, or when it could not be. */
    goal,
    isLoading: !isWhole && !isError,
    isError,
    /** For `Loaded`: the day's meals once all of them are known. */
    read: {
      data: isWhole ? meals : undefined,
      isError,
      refetch: () => Promise.all(reads.map((read) => read.refetch())),
    },
  };
}
