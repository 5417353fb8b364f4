import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { sendOnce } from '#/api/lostAnswers.ts';
import { type Edit, onNewest } from '#/api/newest.ts';
import { useKitchenWrite } from '../client.ts';
import {
  addRecipeIngredient,
  createRecipe,
  readRecipe,
  removeRecipeIngredient,
  updateRecipe,
  useRecipeMade,
} from '../recipes/client.ts';
import type { NewRecipeLine, Recipe, RecipeBody, RecipeIngredient } from '../recipes/records.ts';
import { type RecipeForm, recipeFormToBody, savableRecipeLines } from './recipeForm.ts';

export interface SaveRecipeOptions {
  /** Whether `recipe` was created by this form. If so, the form overwrites whatever is stored. */
  isNew: boolean;
  /** Called once a new recipe was created, even if some lines still have to be saved. */
  onCreated: (id: string) => void;
  onSaved: (id: string) => void;
}

/** Saves the changes from the editor. Creates a new recipe if none is given. */
export function useSaveRecipe(
  recipe: string | undefined,
  { isNew, onCreated, onSaved }: SaveRecipeOptions,
) {
  const cache = useQueryClient();
  const made = useRecipeMade();
  // A mutable object, so that a retry after the editor was closed still knows the created recipe.
  const [form] = useState<{ madeAs?: string | undefined }>({ madeAs: recipe });
  return useKitchenWrite(
    async ({ from, to }: Edit<RecipeForm>) => {
      if (recipe && !isNew) return changeRecipe(recipe, { from, to });
      const body = recipeFormToBody(to);
      let ingredients: RecipeIngredient[] = [];
      if (form.madeAs === undefined) {
        form.madeAs = (await sendOnce(cache, createRecipe, made, body, form)).id;
        onCreated(form.madeAs);
      } else {
        await updateRecipe(form.madeAs, body);
        ingredients = (await readRecipe(form.madeAs)).ingredients;
      }
      await saveChangedLines(form.madeAs, ingredients, savableRecipeLines(to));
      return form.madeAs;
    },
    {
      onSaved: (_edit, id) => onSaved(id),
      failedAfterLeaving: ({ to }) => ({
        message: `Could not save the recipe “${to.name.trim()}”.`,
      }),
    },
  );
}

/** A recipe with its lines, which are identified by their ingredients. */
interface WholeRecipe extends RecipeBody {
  lines: (NewRecipeLine & { id: string })[];
}

/** Applies the edit to the server's latest version. If a save is interrupted, the next one continues it. */
export async function changeRecipe(id: string, { from, to }: Edit<RecipeForm>): Promise<string> {
  let stored: RecipeIngredient[] = [];
  const save = onNewest<WholeRecipe, void>({
    read: async () => {
      const recipe = await readRecipe(id);
      stored = recipe.ingredients;
      return wholeRecipe(recipe);
    },
    put: async ({ lines, ...body }) => {
      await updateRecipe(id, body);
      await saveChangedLines(id, stored, lines);
    },
    texts: ['description', 'notes'],
  });
  await save({ from: wholeForm(from), to: wholeForm(to) });
  return id;
}

const wholeForm = (form: RecipeForm): WholeRecipe => ({
  ...recipeFormToBody(form),
  lines: savableRecipeLines(form).map((line) => ({ id: line.ingredient_id, ...line })),
});

function wholeRecipe({ id: _, is_saved, ingredients, ...body }: Recipe): WholeRecipe {
  const lines = ingredients.flatMap(({ ingredient_uuid: id, quantity, optional }) =>
    quantity.amount === null
      ? []
      : {
          id,
          ingredient_id: id,
          quantity: { ...quantity, amount: quantity.amount },
          ...(optional && { optional }),
        },
  );
  return { ...body, lines };
}

async function saveChangedLines(id: string, stored: RecipeIngredient[], wanted: NewRecipeLine[]) {
  const outdated = stored.filter((old) => !wanted.some((line) => isSameLine(old, line)));
  const added = wanted.filter((line) => !stored.some((old) => isSameLine(old, line)));
  const removals = new Map(
    outdated.map(({ ingredient_uuid: ingredient }) => [
      ingredient,
      removeRecipeIngredient(id, ingredient),
    ]),
  );
  // The server can't change a line, and allows only one per ingredient, so the old one is removed first.
  const additions = added.map(async ({ ingredient_id, quantity, optional }) => {
    await removals.get(ingredient_id);
    await addRecipeIngredient(id, { ingredient_id, quantity, ...(optional && { optional }) });
  });
  const requests = [...removals.values(), ...additions];
  // Wait for all requests before failing, so that a retry doesn't read a recipe that is still changing.
  await Promise.allSettled(requests);
  await Promise.all(requests);
}

const isSameLine = (old: RecipeIngredient, line: NewRecipeLine): boolean =>
  old.ingredient_uuid === line.ingredient_id &&
  old.quantity.amount === line.quantity.amount &&
  old.quantity.unit === line.quantity.unit;
