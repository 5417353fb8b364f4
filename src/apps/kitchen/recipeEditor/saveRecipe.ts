import { changeNewest } from '#/api/calls.ts';
import { type Edit, namesOf } from '#/api/merging.ts';
import { type Memory, partOf, sender, setting } from '#/api/senders.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import { useKitchenSave } from '../client.ts';
import {
  addRecipeIngredient,
  createRecipe,
  readRecipe,
  recipePath,
  recipesKey,
  removeRecipeIngredient,
  updateRecipe,
} from '../recipes/client.ts';
import type { NewRecipeLine, Recipe, RecipeBody, RecipeIngredient } from '../recipes/records.ts';
import { type RecipeForm, recipeFormToBody, savableRecipeLines } from './recipeForm.ts';

/** Saves the changes from the editor, and answers with the recipe's id. Without one, it creates a recipe. */
export const useSaveRecipe = (
  id: string | undefined,
  options: SaveOptions<Edit<RecipeForm>, string>,
) =>
  useKitchenSave(
    (edit: Edit<RecipeForm>) => {
      const call = saveRecipe({ id, ...edit });
      return id ? setting({ ...call, about: recipePath(id) }, namesOf(wholeEdit(edit))) : call;
    },
    {
      madeIn: recipesKey(),
      ifFailed: ({ to }) => `Could not save the recipe “${to.name.trim()}”.`,
      ...options,
    },
  );

const saveRecipe = sender(
  'grocery/save-recipe',
  async ({ id, from, to }: Edit<RecipeForm> & { id: string | undefined }, memory, once) => {
    if (id) return changeRecipe(id, { from, to }, memory);
    const body = recipeFormToBody(to);
    const wasCreated = partOf(memory, 'recipe') !== undefined;
    const recipe = await once('recipe', () => createRecipe(body, memory));
    // The form may have been changed after an attempt that saved only some lines.
    if (wasCreated) await updateRecipe(recipe.id, body);
    const { ingredients } = wasCreated ? await readRecipe(recipe.id) : { ingredients: [] };
    await saveChangedLines(recipe.id, ingredients, savableRecipeLines(to));
    return recipe.id;
  },
);

/** A recipe with its lines, which are identified by their ingredients. */
interface WholeRecipe extends RecipeBody {
  lines: (NewRecipeLine & { id: string })[];
}

/** Applies the edit to the server's latest version. If a save is interrupted, the next one continues it. */
export async function changeRecipe(
  id: string,
  { from, to }: Edit<RecipeForm>,
  memory: Memory = {},
): Promise<string> {
  let stored: RecipeIngredient[] = [];
  const read = async () => {
    const recipe = await readRecipe(id);
    stored = recipe.ingredients;
    return wholeRecipe(recipe);
  };
  const put = async ({ lines, ...body }: WholeRecipe) => {
    await updateRecipe(id, body);
    await saveChangedLines(id, stored, lines);
  };
  await changeNewest(
    { read, put, texts: ['description', 'notes'] },
    wholeEdit({ from, to }),
    memory,
  );
  return id;
}

const wholeForm = (form: RecipeForm): WholeRecipe => ({
  ...recipeFormToBody(form),
  lines: savableRecipeLines(form).map((line) => ({ id: line.ingredient_id, ...line })),
});

const wholeEdit = ({ from, to }: Edit<RecipeForm>) => ({
  from: wholeForm(from),
  to: wholeForm(to),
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
