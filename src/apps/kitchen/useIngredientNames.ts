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
 * Names the ingredients of events, products and quick meals, which carry nothing but the key. Who
 * needs only the names of some `lines` passes them: while the stock summary knows them all, years of
 * recipes and trips are not fetched.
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

/** Whether an ingredient that has no id among the names will not get one by a read under way. */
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
