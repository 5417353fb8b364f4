/*
 * Holds the reads and changes of recipes, their cookability and nutrition, and the creators that a
 * user follows. Paths are built from a few shared constants, because the same path addresses a
 * request and, through `keyOf`, names the data that a change affects. Pages use the hooks, while
 * the plain functions at the end of the recipe part are the separate requests that make up one
 * save in the editor. Cooking and deleting go through the stock's save hook instead of the
 * kitchen's.
 */
import { useIsMutating, useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { apiRequest } from '#/api/apiRequest.ts';
import { readData, requestData, requestDeletion } from '#/api/appData.ts';
import { change, createRecord, remove, request, setValues } from '#/api/calls.ts';
import { attempt, type Memory, setting } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import type { OnTheirWay } from '#/api/useOnTheirWay.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import {
  grocery,
  keyOf,
  kitchenList,
  useKitchenList,
  useKitchenQuery,
  useKitchenRecord,
  useKitchenSave,
  useListedRecord,
} from '../client.ts';
import type { IngredientId } from '../records.ts';
import { useStockSave } from '../stock/client.ts';
import {
  type Cookability,
  type CookbookCreator,
  type Cooking,
  type ImportedRecipe,
  listedRecipe,
  type NewRecipeLine,
  type Recipe,
  type RecipeBody,
  type RecipeNutrition,
  type RecipeSuggestions,
} from './records.ts';

/**
 * Ends in a slash, so that an id or `suggestions` can be appended directly. `creators` has none,
 * and its users add their own.
 */
export const recipes = `${grocery}/recipe/`;
export const recipePath = (id: string) => recipes + serverPath`${id}`;
const creators = `${grocery}/cookbook/creator`;

export const useRecipes = (enabled = true) => useQuery(kitchenList<Recipe>(recipes, {}, enabled));

/** With what is on its way, for the page that lists them. */
export const useCookbook = () => useKitchenList(recipes, listedRecipe);

export const useRecipe = (id: string) => useListedRecord(recipes, id, recipeAsLeft);

/**
 * Prefers the recipe with its pending changes applied, and falls back to the listed one if there
 * are none.
 */
const recipeAsLeft = (one: Recipe, { changed }: OnTheirWay) =>
  changed(one, recipePath(one.id)) ?? one;

/**
 * With a stale time of 0 a cached copy counts as outdated at once, so the editor asks the server
 * again instead of relying on an earlier read.
 */
export const useRecipeToEdit = (id: string) =>
  useKitchenRecord<Recipe>(recipePath(id), { staleTime: 0 });

export const useRecipeCookability = (id: string) =>
  useKitchenQuery<Cookability>(`${recipePath(id)}/cookability`);

export const useRecipeNutrition = (id: string) =>
  useKitchenQuery<RecipeNutrition>(`${recipePath(id)}/nutrition`);

/** @param priceCap the maximum price in euros per serving, or null for any price */
export const useRecipeSuggestions = (priceCap: number | null = null) =>
  useKitchenQuery<RecipeSuggestions>(`${recipes}suggestions`, { max_cost_per_serving: priceCap });

/**
 * The previous value isn't read but derived as the opposite: saving sends `true` with `false` as
 * its starting point. Callers should therefore pass a real switch, not the current value.
 */
export const useSetRecipeSaved = (id: string) =>
  useKitchenSave((is_saved: boolean) =>
    change({
      url: recipePath(id),
      method: 'PATCH',
      from: { is_saved: !is_saved },
      to: { is_saved },
    }),
  );

/** After what was cooked from it, and its last change. */
export const useDeleteRecipe = ({ id, instructions, notes }: Recipe) =>
  useStockSave(() => remove(recipePath(id), { instructions, notes }), {
    deletes: keyOf(recipePath(id)),
    source: `deletion of ${recipePath(id)}`,
  });

/**
 * Shared by the mutation and `useIsCooking`, which finds it by this key. The id keeps one recipe's
 * cooking from marking another as busy.
 */
const cooking = (id: string) => ['cooking', id];

/**
 * The server's own explanation comes first. Without one, a status such as 422 gives the hint about
 * nutrition, and 503 gives no reason. `options` is spread last and can replace any of these
 * settings; a different `mutationKey` would make `useIsCooking` miss the request.
 */
export const useCookRecipe = ({ id, name }: Recipe, options?: SaveOptions<Cooking>) =>
  useStockSave(
    (data: Cooking) => request({ url: `${grocery}/inventory/cook`, method: 'POST', data }),
    {
      // A lost connection has nothing to do with missing nutrition data.
      reasonOf: ({ detail, status }) =>
        detail ??
        (status < 500
          ? 'Could not finish cooking. To log macros, every ingredient needs nutrition in the catalog; untick logging and try again.'
          : undefined),
      ifFailed: `Could not finish cooking ${name}.`,
      mutationKey: cooking(id),
      ...options,
    },
  );

/** From the press until the server has done it, also without a network and after a reload. */
export const useIsCooking = (id: string) => useIsMutating({ mutationKey: cooking(id) }) > 0;

// Saving a recipe takes several requests: one for its fields, and one for each changed line.

export const readRecipe = (id: string) => readData<Recipe>(recipePath(id));

/**
 * `{id}` is literal text in the pattern, not a missing `$`: the new recipe has no id yet when this
 * is written.
 */
export const createRecipe = (data: RecipeBody, memory: Memory) =>
  createRecord<Recipe>(
    { url: recipes, data, shown: { name: data.name }, changedBy: `PATCH ${recipes}{id}` },
    memory,
  );

export const updateRecipe = (
  id: string,
  data: Partial<RecipeBody>,
  memory: Memory = {},
  sent?: unknown,
) => attempt(memory, { url: recipePath(id), method: 'PATCH', data }, sent);

export const addRecipeIngredient = (id: string, data: NewRecipeLine) =>
  apiRequest({ url: `${recipePath(id)}/ingredient`, method: 'POST', data });

/**
 * Addressed by the ingredient, not by the line's own id, which works because a recipe has at most
 * one line per ingredient.
 */
export const removeRecipeIngredient = (id: string, ingredient: IngredientId) =>
  requestDeletion(recipePath(id) + serverPath`/ingredient/${ingredient}`);

export type RecipeSource = { url: string } | { text: string };

/** Doesn't store anything: the response is a draft for the editor. */
export function importRecipe(data: RecipeSource): Promise<ImportedRecipe> {
  // The endpoint follows from which key is present: `{ url }` is posted to `import/url`, and `{
  // text }` to `import/text`.
  const from = 'url' in data ? 'url' : 'text';
  return requestData({ url: `${grocery}/cookbook/import/${from}`, method: 'POST', data });
}

/** The creators that the user follows. */
export function useFollowedCreators() {
  const { data, isError, refetch } = useQuery(kitchenList<CookbookCreator>(creators));
  // Stays undefined until loaded, which callers need to tell "not known yet" from "follows
  // nobody". The memo keeps the same set between renders while the data is unchanged.
  const names = useMemo(() => data && new Set(data.map((one) => one.creator_name)), [data]);
  return { data: names, isError, refetch };
}

export const useSetCreatorFollowed = (creator: Recipe['creator_name']) =>
  useKitchenSave(
    ({ name, followed }: { name: string; followed: boolean }) => {
      // Following posts to the collection and unfollowing deletes the creator's own path. Giving
      // both the same `about` ties them to one setting, although their addresses differ.
      const about = creators + serverPath`/${name}`;
      const call = followed ? setValues('POST', creators, { creator_name: name }) : remove(about);
      return setting({ ...call, about });
    },
    { source: `follow ${creator}`, changes: keyOf(creators) },
  );
