import { useMemo } from 'react';
import { useRecipes } from './recipes/client.ts';
import type { IngredientId, IngredientKey, IngredientLine } from './records.ts';
import { useTrips } from './shopping/client.ts';
import { useInventorySummary, useStockBatches } from './stock/client.ts';
import type { InventorySummaryItem } from './stock/records.ts';

export type IngredientNames = ReadonlyMap<
  IngredientKey,
  { name: string; uuid: IngredientId | null }
>;

/**
 * The names of ingredients, for events, products and quick meals that have only the key. If only the names
 * for some `lines` are needed, pass them: years of recipes and trips are then fetched only if the stock
 * summary lacks any of the names.
 */
export function useIngredientNames(
  lines?: readonly { ingredient_id: IngredientKey }[],
): IngredientNames {
  const { data: summary, isError } = useInventorySummary();
  const looksFurther = useMemo(() => {
    if (!lines || isError) return true;
    const known = new Set(summary?.map((item) => item.ingredient_id));
    return summary !== undefined && lines.some((line) => !known.has(line.ingredient_id));
  }, [lines, summary, isError]);
  const batches = useStockBatches().data;
  const recipes = useRecipes(looksFurther).data;
  const trips = useTrips(looksFurther).data;
  return useMemo(
    () =>
      ingredientNamesOf([
        ...(summary ?? []),
        ...(batches ?? []),
        ...(recipes ?? []).flatMap((recipe) => recipe.ingredients),
        ...(trips ?? []).flatMap((trip) => trip.items),
      ]),
    [summary, batches, recipes, trips],
  );
}

/** Whether all queries are done, so that an ingredient without an id won't get one. */
export const useAreIngredientNamesRead = (): boolean =>
  [useStockBatches(), useRecipes(), useTrips()].every((read) => read.isFetched);

function ingredientNamesOf(
  lines: readonly (InventorySummaryItem & Partial<IngredientLine>)[],
): IngredientNames {
  const names = new Map<IngredientKey, { name: string; uuid: IngredientId | null }>();
  for (const { ingredient_id: key, ingredient_name: name, ingredient_uuid: uuid } of lines) {
    names.set(key, { name, uuid: uuid ?? names.get(key)?.uuid ?? null });
  }
  return names;
}
