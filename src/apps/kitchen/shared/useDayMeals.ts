import { addDays } from '#/ui/dates/dates.ts';
import { useNutritionGoal, useNutritionMeals } from '../meals/client.ts';
import { mealsOfDay, sumMacros } from '../meals/records.ts';

export type { Meal } from '../meals/records.ts';

/** What was eaten on a local day, and the goal to compare it to. */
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
    /** Includes meals of the day before and after, as far as they have loaded. */
    nearbyMeals,
    totals: sumMacros(meals),
    /** Null if the user has no goal; undefined while it is loading, or if that failed. */
    goal,
    isLoading: !isWhole && !isError,
    /** For `Loaded`: has the day's meals once all three days have loaded. */
    read: {
      data: isWhole ? meals : undefined,
      isError,
      refetch: () => Promise.all(reads.map((read) => read.refetch())),
    },
  };
}
