import { mergeIntoNewest } from '#/api/calls.ts';
import { isSame } from '#/api/isSame.ts';
import { type Edit, namesOf, pick } from '#/api/merging.ts';
import { drawnAs, listedIn, type Memory, partOf, sender, setting } from '#/api/senders.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import { useIngredients } from '../catalog/client.ts';
import { kitchenQuery, wholes } from '../client.ts';
import {
  addRecipeIngredient,
  createRecipe,
  readRecipe,
  recipePath,
  recipes,
  removeRecipeIngredient,
  updateRecipe,
} from '../recipes/client.ts';
import type { NewRecipeLine, Recipe, RecipeBody, RecipeIngredient } from '../recipes/records.ts';
import { useStockSave } from '../stock/client.ts';
import {
  type RecipeForm,
  recipeFormAsShown,
  recipeFormToBody,
  recipeToForm,
  savableRecipeLines,
} from './recipeForm.ts';

/** Saves the changes from the editor, and answers with the recipe's id. Without one, it creates a recipe. */
export function useSaveRecipe(
  id: string | undefined,
  options: SaveOptions<Edit<RecipeForm>, string>,
) {
  const ingredients = useIngredients().data;
  // Cooking takes what the last change of a recipe says.
  return useStockSave(
    (edit: Edit<RecipeForm>) => {
      const call = saveRecipe({ id, ...edit });
      const shown = recipeFormAsShown(edit.to, ingredients);
      if (!id) return drawnAs(listedIn(kitchenQuery(recipes), call), recipes, shown);
      const about = recipePath(id);
      const before = recipeFormAsShown(edit.from, ingredients);
      const changed = Object.entries(shown).filter(
        ([field, value]) => !isSame(value, before[field as keyof typeof before]),
      );
      return drawnAs(
        setting({ ...call, about }, namesOf(wholeEdit(edit), wholes)),
        about,
        Object.fromEntries(changed),
      );
    },
    {
      ifFailed: ({ to }) => `Could not save the recipe “${to.name.trim()}”.`,
      ...options,
    },
  );
}

const saveRecipe = sender(
  'grocery/save-recipe',
  async ({ id, from, to }: Edit<RecipeForm> & { id: string | undefined }, memory, once) => {
    if (id) return changeRecipe(id, { from, to }, memory);
    const mayBeMade = memory.unanswered || partOf(memory, 'recipe');
    const body = recipeFormToBody(to);
    const sent = { ...body, ingredients: [], tried: to.ingredients };
    // The answer may tell no more than its id.
    const create = async () => ({ ...sent, ...(await createRecipe(body, memory)) });
    const recipe = await once('recipe', create);
    if (mayBeMade) {
      // Only some of its lines may have been added, and others may have been typed or taken out since.
      const { tried = [] } = recipe;
      const wanted = new Set(to.ingredients.map((line) => line.ingredientId));
      const from = recipeToForm(recipe);
      from.ingredients.push(...tried.filter((line) => !wanted.has(line.ingredientId)));
      return changeRecipe(recipe.id, { from, to }, memory);
    }
    await saveChangedLines(recipe.id, [], savableRecipeLines(to));
    return recipe.id;
  },
);

/** A recipe with its lines, which are identified by their ingredients. */
interface WholeRecipe extends RecipeBody {
  lines: Line[];
}
type Line = NewRecipeLine & { id: string };

/** Applies the edit to the server's latest version. If a save is interrupted, the next one continues it. */
export async function changeRecipe(
  id: string,
  edit: Edit<RecipeForm>,
  memory: Memory = {},
): Promise<string> {
  const recipe = await readRecipe(id);
  // Its texts as the editor shows them: trimmed, with one step a line, and none for null.
  const { description, instructions, notes } = recipeFormToBody(recipeToForm(recipe));
  const stored = { ...wholeRecipe(recipe), description, instructions, notes };
  const { from, to } = wholeEdit(edit);
  // A changed line that is missing may have been removed only to be added again.
  const isThere = ({ id }: Line) => stored.lines.some((line) => line.id === id);
  const isChanged = (old: Line) =>
    to.lines.some((line) => line.id === old.id && !isSame(line, old));
  const lines = from.lines.filter((line) => isThere(line) || !isChanged(line));
  const put = async ({ lines, ...whole }: WholeRecipe) => {
    // The server may show more of a recipe than it takes.
    const body = pick(whole, Object.keys(to));
    await updateRecipe(id, body, memory, { from, to });
    await saveChangedLines(id, recipe.ingredients, lines);
  };
  await mergeIntoNewest(
    { read: async () => stored, put, texts: ['description', 'instructions', 'notes'], wholes },
    { from: { ...from, lines }, to },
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

function wholeRecipe({ ingredients, ...recipe }: Recipe): WholeRecipe {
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
  return { ...recipe, lines };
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
