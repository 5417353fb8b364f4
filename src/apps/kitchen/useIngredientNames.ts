import { useMemo } from 'react';
import { readIfAny } from '#/api/appData.ts';
import { recipes, useRecipes } from './recipes/client.ts';
import type { Recipe } from './recipes/records.ts';
import type { IngredientId, IngredientKey, IngredientLine } from './records.ts';
import { trips, useTrips } from './shopping/client.ts';
import type { ShoppingTrip } from './shopping/records.ts';
import { batches, useInventorySummary, useStockBatches } from './stock/client.ts';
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
  const { data: stock } = useStockBatches();
  const { data: cookbook } = useRecipes(looksFurther);
  const { data: lists } = useTrips(looksFurther);
  return useMemo(
    () =>
      ingredientNamesOf([
        ...(summary ?? []),
        ...(stock ?? []),
        ...(cookbook ?? []).flatMap((recipe) => recipe.ingredients),
        ...(lists ?? []).flatMap((trip) => trip.items),
      ]),
    [summary, stock, cookbook, lists],
  );
}

/** Whether all queries are done, so that an ingredient without an id won't get one. */
export const useAreIngredientNamesRead = (): boolean =>
  [useStockBatches(), useRecipes(), useTrips()].every((read) => read.isFetched);

/** The ids of ingredients, for saves of records that have only their keys; looks only for what isn't `known`. */
export async function readIngredientIds(
  keys: readonly IngredientKey[],
  known: readonly (readonly [IngredientKey, IngredientId | null])[],
): Promise<Map<IngredientKey, IngredientId | null>> {
  const ids = new Map(known);
  for (const url of [batches, recipes, trips]) {
    if (keys.every((key) => ids.has(key))) break;
    const records = (await readIfAny<(IngredientLine | Recipe | ShoppingTrip)[]>(url)) ?? [];
    const lines = records.flatMap((record) =>
      'ingredients' in record ? record.ingredients : 'items' in record ? record.items : record,
    );
    for (const line of lines) ids.set(line.ingredient_id, line.ingredient_uuid);
  }
  return ids;
}

function ingredientNamesOf(
  lines: readonly (InventorySummaryItem & Partial<IngredientLine>)[],
): IngredientNames {
  const names = new Map<IngredientKey, { name: string; uuid: IngredientId | null }>();
  for (const { ingredient_id: key, ingredient_name: name, ingredient_uuid: uuid } of lines) {
    names.set(key, { name, uuid: uuid ?? names.get(key)?.uuid ?? null });
  }
  return names;
}
