import {
  addRecipeIngredient,
  createRecipe,
  readRecipe,
  removeRecipeIngredient,
  updateRecipe,
} from '../recipes/client.ts';
import type { NewRecipeLine, Recipe, RecipeIngredient } from '../recipes/records.ts';
import { type RecipeForm, recipeFormToBody, savableRecipeLines } from './recipeForm.ts';

/**
 * Gives the function that saves one editor's form and answers the recipe's id. A save is several
 * requests and may stop halfway, so a later attempt starts from what the server has by then.
 */
export function recipeSaver(existing?: Recipe): (form: RecipeForm) => Promise<string> {
  let id = existing?.id;
  let trusted = existing;

  return async (form) => {
    const body = recipeFormToBody(form);
    let stored: RecipeIngredient[] = [];
    if (id === undefined) {
      id = (await createRecipe(body)).id;
    } else {
      stored = (trusted ?? (await readRecipe(id))).ingredients;
      trusted = undefined;
      await updateRecipe(id, body);
    }
    await saveChangedLines(id, stored, savableRecipeLines(form));
    return id;
  };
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
  // The server cannot change a line, and holds one of an ingredient: the old one goes first.
  const additions = added.map(async (line) => {
    await removals.get(line.ingredient_id);
    await addRecipeIngredient(id, line);
  });
  const requests = [...removals.values(), ...additions];
  // A failure is told once all have answered, or the next attempt would read a recipe still changing.
  await Promise.allSettled(requests);
  await Promise.all(requests);
}

const isSameLine = (old: RecipeIngredient, line: NewRecipeLine): boolean =>
  old.ingredient_uuid === line.ingredient_id &&
  old.quantity.amount === line.quantity.amount &&
  old.quantity.unit === line.quantity.unit;
