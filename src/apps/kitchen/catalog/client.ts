import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { apiRequest } from '#/api/apiRequest.ts';
import { readData } from '#/api/appData.ts';
import { type Edit, readOneOf } from '#/api/newest.ts';
import { serverPath } from '#/api/serverPath.ts';
import { toCents } from '../amounts.ts';
import {
  grocery,
  kitchenQuery,
  patchNewest,
  useKitchenAction,
  useKitchenDeletion,
  useKitchenQuery,
  useKitchenWrite,
  useMadeIn,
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

export const useIngredients = () => useKitchenQuery<Ingredient[]>(ingredients);

/** Sorted by name. Empty until the catalogue has loaded. */
export function useSortedIngredients(): Ingredient[] {
  const { data } = useIngredients();
  return useMemo(() => sortedByName(data ?? []), [data]);
}

/** Creates a new ingredient if there is no id. */
export const useSaveIngredient = (id: IngredientId | undefined, onSaved: () => void) => {
  const made = useMadeIn<Ingredient[], Edit<IngredientBody>, Ingredient>(
    ingredients,
    (all, { to }) => all.filter(({ name }) => name === to.name),
  );
  return useKitchenWrite<Edit<IngredientBody>>(
    id
      ? patchNewest<IngredientBody>(ingredientPath(id), () =>
          readOneOf<Ingredient>(ingredients, id),
        )
      : ({ to: data }) => apiRequest({ url: ingredients, method: 'POST', data }),
    { onSaved, madeIn: id ? undefined : made },
  );
};

export const useDeleteIngredient = (id: IngredientId, onDeleted: () => void) =>
  useKitchenDeletion(ingredientPath(id), onDeleted);

/** For an ingredient without nutrition the server responds with an error, so retrying is pointless. */
export const useIngredientNutrition = (id: IngredientId) =>
  useQuery({
    ...kitchenQuery<NutritionFacts>(nutritionPath(id)),
    retry: false,
  });

/** Values from a label, or the code of a reference food whose values the server should use. */
export type NutritionEntry = Omit<NutritionFacts, 'source'> | { food_code: string };

export const useSaveNutrition = (id: IngredientId, onSaved: () => void) =>
  useKitchenWrite(
    (data: NutritionEntry) =>
      'food_code' in data
        ? apiRequest({ url: `${nutritionPath(id)}/reference`, method: 'POST', data })
        : apiRequest({ url: nutritionPath(id), method: 'PUT', data }),
    { onSaved },
  );

/** The reference data never changes, so its key is outside those that the kitchen's writes invalidate. */
export const useNutritionReferenceSearch = (q: string) =>
  useQuery({
    queryKey: ['nutrition-reference', q],
    queryFn: ({ signal }) =>
      readData<{ items: ReferenceFood[] }>(`${grocery}/nutrition/reference/search`, signal, { q }),
    enabled: q.trim().length >= 2,
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: Number.POSITIVE_INFINITY,
  });

export const useProducts = () => useKitchenQuery<Product[]>(products);

/** Creates a new product if there is no id. */
export const useSaveProduct = (id: string | undefined, onSaved: () => void) => {
  const made = useMadeIn<Product[], Edit<NewProduct | ProductBody>, Product>(
    products,
    (all, { to }) => all.filter(({ name, brand }) => name === to.name && brand === to.brand),
  );
  return useKitchenWrite<Edit<NewProduct | ProductBody>>(
    id
      ? patchNewest<ProductBody>(productPath(id), () => readOneOf<Product>(products, id))
      : ({ to: data }) => apiRequest({ url: products, method: 'POST', data }),
    { onSaved, madeIn: id ? undefined : made },
  );
};

export const useDeleteProduct = (id: string, onDeleted: () => void) =>
  useKitchenDeletion(productPath(id), onDeleted);

export const useProductPrices = (id: string) =>
  useKitchenQuery<ProductPrice[]>(`${productPath(id)}/price`);

export const useRecordProductPrice = (id: string, onSaved: () => void) =>
  useKitchenAction<NewProductPrice>(
    'POST',
    `${productPath(id)}/price`,
    onSaved,
    useMadeIn<ProductPrice[], NewProductPrice, ProductPrice>(
      `${productPath(id)}/price`,
      (all, sent) =>
        all.filter(
          (price) =>
            price.recorded_at === sent.recorded_at &&
            toCents(price.amount) === toCents(sent.amount),
        ),
    ),
  );
