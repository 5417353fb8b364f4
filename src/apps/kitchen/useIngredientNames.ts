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

/** Names the ingredients of events, products and quick meals, which carry nothing but the key. */
export function useIngredientNames(): IngredientNames {
  const summary = useInventorySummary().data;
  const batches = useStockBatches().data;
  const recipes = useRecipes().data;
  const trips = useTrips().data;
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

function ingredientNamesOf(
  lines: readonly (InventorySummaryItem & Partial<IngredientLine>)[],
): IngredientNames {
  const names = new Map<IngredientKey, { name: string; uuid: IngredientId | null }>();
  for (const { ingredient_id: key, ingredient_name: name, ingredient_uuid: uuid } of lines) {
    names.set(key, { name, uuid: uuid ?? names.get(key)?.uuid ?? null });
  }
  return names;
}
