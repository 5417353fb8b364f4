import { usePrefetchQuery, useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { readData } from '#/api/appData.ts';
import { act, fieldsAt, recordSender } from '#/api/calls.ts';
import { isSame } from '#/api/isSame.ts';
import { type Edit, pick } from '#/api/merging.ts';
import { drawnAs, setting } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import {
  grocery,
  kitchenList,
  useKitchenCreation,
  useKitchenDeletion,
  useKitchenEdit,
  useKitchenList,
  useKitchenRecord,
  useKitchenSave,
} from '../client.ts';
import { type IngredientId, sortedByName } from '../records.ts';
import type {
  Ingredient,
  IngredientBody,
  NewProduct,
  NewProductPrice,
  NutritionFacts,
  Product,
  ProductBody,
  ProductPrice,
  ReferenceFood,
} from './records.ts';

const ingredients = `${grocery}/ingredient`;
const ingredientPath = (id: IngredientId) => ingredients + serverPath`/${id}`;
const nutritionPath = (id: IngredientId) => `${ingredientPath(id)}/nutrition`;
const products = `${grocery}/product`;
const productPath = (id: string) => products + serverPath`/${id}`;

export const useIngredients = () => useQuery(kitchenList<Ingredient>(ingredients));

/** With what is on its way, for the page that lists them. */
export const useIngredientsAsLeft = () => useKitchenList(ingredients, withId<Ingredient>);

const withId = <One extends { id: string }>(values: Omit<One, 'id'>, id: string) =>
  ({ ...values, id }) as One;

/** For a page with a dialog in which an ingredient is chosen: its first letters count right after the press. */
export const usePrefetchedIngredients = () => usePrefetchQuery(kitchenList(ingredients));

/** Sorted by name. Empty until the catalogue has loaded. */
export function useSortedIngredients(): Ingredient[] {
  const { data } = useIngredients();
  return useMemo(() => sortedByName(data ?? []), [data]);
}

/** Creates a new ingredient if there is no id. */
export const useSaveIngredient = (
  id: IngredientId | undefined,
  options: SaveOptions<Edit<IngredientBody>>,
) => useKitchenEdit(ingredients, id, options);

export const useDeleteIngredient = (id: IngredientId) => useKitchenDeletion(ingredientPath(id));

/** For an ingredient without nutrition the server responds with an error, so retrying is pointless. */
export const useIngredientNutrition = (id: IngredientId) =>
  useKitchenRecord<NutritionFacts>(nutritionPath(id), { retry: false });

/** Values from a label, or the code of a reference food whose values the server should use. */
export type NutritionEntry = Omit<NutritionFacts, 'source'> | { food_code: string };

/** The server takes all values at once. */
const changeNutrition = recordSender(
  'grocery/change-nutrition',
  ({ url, from, to }: Edit<Partial<NutritionFacts>> & { url: string }) => ({
    // Undefined if there was none yet.
    read: async () => ({
      ...(await fieldsAt({ read: url }, (now: NutritionFacts) => pick(now, Object.keys(to)))),
    }),
    put: ({ source: _, ...merged }) => {
      // Values for one amount can't be joined with those for another.
      const canJoin = isSame(merged.basis_quantity, from.basis_quantity);
      return { url, method: 'PUT', data: canJoin ? merged : to };
    },
    setsFields: !from.basis_quantity,
  }),
  { wholes: ['basis_quantity'] },
);

/** `saved` is the nutrition that the user has seen. */
export const useSaveNutrition = (
  id: IngredientId,
  saved: NutritionFacts | undefined,
  options: SaveOptions<NutritionEntry>,
) =>
  useKitchenSave((data) => {
    const url = nutritionPath(id);
    if (!('food_code' in data)) {
      // What is typed has no source any more.
      const from = pick({ ...saved }, [...Object.keys(data), 'source']);
      return setting(changeNutrition({ url, from, to: data }));
    }
    // Typed values have no source: their amount tells that they are still there.
    const from = saved ? pick(saved, ['source', 'basis_quantity']) : null;
    const to = { source: { food_id: data.food_code } };
    const linking = act({ url: `${url}/reference`, data, read: url, from, to });
    // Only the server knows the values.
    return drawnAs(setting(linking), url, {});
  }, options);

/** The reference data never changes, so its key is outside those that the kitchen's saves invalidate. */
export const useNutritionReferenceSearch = (q: string) =>
  useQuery({
    queryKey: ['nutrition-reference', q],
    queryFn: ({ signal }) =>
      readData<{ items: ReferenceFood[] }>(`${grocery}/nutrition/reference/search`, signal, { q }),
    enabled: q.trim().length >= 2,
    staleTime: 'static',
    gcTime: Number.POSITIVE_INFINITY,
  });

export const useProducts = () => useQuery(kitchenList<Product>(products));

/** With what is on its way, for the page that lists them. */
export const useProductsAsLeft = () => useKitchenList(products, withId<Product>);

/** Creates a new product if there is no id. */
export const useSaveProduct = (
  id: string | undefined,
  options: SaveOptions<Edit<NewProduct | ProductBody>>,
) => useKitchenEdit(products, id, options, { shown: withoutIngredient });

/** The list shows another id of the ingredient. */
const withoutIngredient = ({ ingredient_id: _, ...shown }: Partial<NewProduct>) => shown;

export const useDeleteProduct = (id: string) => useKitchenDeletion(productPath(id));

export const useProductPrices = (id: string) =>
  useKitchenList(`${productPath(id)}/price`, withId<ProductPrice>);

export const useRecordProductPrice = (id: string, options: SaveOptions<NewProductPrice>) =>
  useKitchenCreation(`${productPath(id)}/price`, options);
