/*
 * Supplies the app's search with the recipes that match the typed text and with two fixed actions.
 * The recipe list comes from `useRecipes`, is filtered and sorted here, and each match becomes a
 * link to its recipe page.
 */
import { CookingPot, ScanBarcode } from 'lucide-react';
import { useMemo } from 'react';
import type { AppSearch, PaletteItem, SearchSource } from '#/ui/app/search.ts';
import { useRecipes } from './recipes/client.ts';
import { type Recipe, recipeMatchesSearch, recipePage } from './recipes/records.ts';
import { sortedByName } from './records.ts';

const actions: PaletteItem[] = [
  {
    id: 'do:new-recipe',
    kind: 'action',
    label: 'New recipe',
    hint: 'Grocery',
    to: '/grocery/recipes/new',
    icon: <CookingPot size={16} />,
  },
  {
    id: 'do:scan',
    kind: 'action',
    label: 'Scan a barcode',
    hint: 'Grocery · Stock',
    to: '/grocery/inventory/scan',
    icon: <ScanBarcode size={16} />,
  },
];

export const kitchenSearch: AppSearch = { useResults: useRecipeResults, useActions: () => actions };

function useRecipeResults(query: string): SearchSource {
  const isAsked = query !== '';
  const { data, isLoading, isLoadingError } = useRecipes(isAsked);
  // An empty query gives an empty list even if the recipes are already loaded.
  const items = useMemo(() => {
    const found = query && data ? data.filter((one) => recipeMatchesSearch(one, query)) : [];
    return sortedByName(found).map(recipeItem);
  }, [data, query]);
  // Both flags need a query, so an idle search shows neither a spinner nor a failure, whatever
  // state the recipes are in.
  return {
    id: 'recipes',
    label: 'Recipes',
    items,
    loading: isAsked && isLoading,
    failed: isAsked && isLoadingError,
  };
}

const recipeItem = ({ id, name }: Recipe): PaletteItem => ({
  id: `recipe:${id}`,
  kind: 'recipe',
  label: name,
  hint: 'Grocery',
  to: recipePage(id),
});
