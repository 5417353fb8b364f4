/** The editor's values, all as typed, and their conversion from and to recipes. */
import { randomId } from '#/platform/randomId.ts';
import { parsePositiveNumber, parseWholeNumber } from '../amounts.ts';
import type { ImportedRecipe, NewRecipeLine, Recipe, RecipeBody } from '../recipes/records.ts';
import {
  type GroceryUnit,
  type IngredientId,
  type NamedIngredient,
  trimmedOrNull,
  unsavedLine,
} from '../records.ts';

export interface RecipeForm {
  name: string;
  creator: string;
  description: string;
  servings: string;
  prep: string;
  cook: string;
  /** Separated by commas. */
  tags: string;
  /** One step per line. */
  method: string;
  notes: string;
  sourceUrl: string;
  ingredients: RecipeFormLine[];
}

export interface RecipeFormLine {
  /** Identifies the line on screen. */
  key: string;
  /** Empty while the line isn't matched to an ingredient. */
  ingredientId: IngredientId;
  /**
   * Text, so that an unfinished or invalid entry stays in the field; it is parsed when the form is
   * checked or converted.
   */
  amount: string;
  unit: GroceryUnit;
  /** Kept unchanged, since the editor has no control for it. */
  optional: boolean;
  /** The original line of an imported recipe. */
  source: string | null;
}

/**
 * Other forms are made by spreading this one and so may share its `ingredients` array. Lines must
 * be added by making a new array, never by pushing into it.
 */
export const emptyRecipeForm: RecipeForm = {
  name: '',
  creator: '',
  description: '',
  servings: '',
  prep: '',
  cook: '',
  tags: '',
  method: '',
  notes: '',
  sourceUrl: '',
  ingredients: [],
};

/**
 * The random key tells apart lines with equal contents. Grams are just the start, as choosing an
 * ingredient in the editor sets its unit.
 */
export function newRecipeFormLine(source: string | null = null): RecipeFormLine {
  return { key: randomId(), ingredientId: '', amount: '', unit: 'g', optional: false, source };
}

/**
 * The ingredient's id serves as the line's key, so the same recipe gives an identical form each
 * time, which random keys would not.
 */
export const recipeToForm = (recipe: Recipe): RecipeForm => ({
  ...headToForm(recipe),
  tags: recipe.tags?.join(', ') ?? '',
  notes: recipe.notes ?? '',
  ingredients: recipe.ingredients.map(({ ingredient_uuid, quantity, optional }) => ({
    key: ingredient_uuid,
    ingredientId: ingredient_uuid,
    amount: String(quantity.amount ?? ''),
    unit: quantity.unit,
    optional,
    source: null,
  })),
});

/**
 * Each line starts unmatched, with the imported text as its `source`. Tags and notes stay empty,
 * since `headToForm` doesn't fill them.
 */
export const importedRecipeToForm = (recipe: ImportedRecipe): RecipeForm => ({
  ...headToForm(recipe),
  ingredients: recipe.ingredients.map((text) => newRecipeFormLine(text)),
});

/**
 * Missing values become empty text, but zero is kept: a preparation time of 0 gives "0", null
 * gives "".
 */
const headToForm = (recipe: Recipe | ImportedRecipe): RecipeForm => ({
  ...emptyRecipeForm,
  name: recipe.name,
  creator: recipe.creator_name ?? '',
  description: recipe.description ?? '',
  servings: String(recipe.servings ?? ''),
  prep: String(recipe.prep_time_minutes ?? ''),
  cook: String(recipe.cook_time_minutes ?? ''),
  method: recipe.instructions?.join('\n') ?? '',
  sourceUrl: recipe.source_url ?? '',
});

/**
 * Leaves out the ingredients, which `savableRecipeLines` converts. Without tags the field is null,
 * whereas a recipe without steps has an empty array.
 */
export function recipeFormToBody(form: RecipeForm): RecipeBody {
  const tags = piecesOf(form.tags, ',');
  return {
    name: form.name.trim(),
    creator_name: trimmedOrNull(form.creator),
    description: trimmedOrNull(form.description),
    servings: parseWholeNumber(form.servings),
    prep_time_minutes: parseWholeNumber(form.prep),
    cook_time_minutes: parseWholeNumber(form.cook),
    tags: tags.length ? tags : null,
    instructions: piecesOf(form.method, '\n'),
    notes: trimmedOrNull(form.notes),
    source_url: trimmedOrNull(form.sourceUrl),
  };
}

/** The recipe as its pages show it while it is on its way. */
export const recipeFormAsShown = (
  form: RecipeForm,
  ingredients: readonly NamedIngredient[] | undefined,
): RecipeBody & Pick<Recipe, 'ingredients'> => ({
  ...recipeFormToBody(form),
  ingredients: savableRecipeLines(form).map(
    ({ ingredient_id: id, quantity, optional = false }) => ({
      ...unsavedLine(id, ingredients),
      id,
      quantity,
      optional,
    }),
  ),
});

/**
 * Trimming comes before filtering, so pieces of mere spaces are dropped too, and so is the
 * carriage return of a Windows line end. " Chop.\r\n\nFry." splits into three pieces and yields
 * "Chop." and "Fry.".
 */
const piecesOf = (text: string, separator: string): string[] =>
  text
    .split(separator)
    .map((piece) => piece.trim())
    .filter(Boolean);

/**
 * False for a line without an ingredient: it isn't saved, so its amount doesn't matter. An amount
 * of "0" or "some" counts as lacking.
 */
export const lacksAmount = (line: RecipeFormLine): boolean =>
  line.ingredientId !== '' && parsePositiveNumber(line.amount) === null;

/** The lines with an ingredient and an amount, in the format that is sent. */
export function savableRecipeLines(form: RecipeForm): NewRecipeLine[] {
  return form.ingredients.flatMap(({ ingredientId, unit, optional, ...line }) => {
    const amount = parsePositiveNumber(line.amount);
    // An empty array makes `flatMap` drop the line. In the object below, `optional` is left out
    // unless it is true.
    if (!ingredientId || amount === null) return [];
    return {
      ingredient_id: ingredientId,
      quantity: { amount, unit },
      ...(optional && { optional }),
    };
  });
}

/** The first problem that prevents saving. */
export function recipeFormProblem(form: RecipeForm): 'name' | 'amount' | 'duplicate' | null {
  if (!form.name.trim()) return 'name';
  // Must precede the search for duplicates, which sees just the lines that have a valid amount.
  // For ingredient "a" with the amounts "1" and "some", that search would find a single line and
  // report nothing.
  if (form.ingredients.some(lacksAmount)) return 'amount';
  const ids = savableRecipeLines(form).map((line) => line.ingredient_id);
  // A set keeps each id once: two lines for "a" give a size of 1 against a length of 2, so there
  // is a duplicate.
  return new Set(ids).size < ids.length ? 'duplicate' : null;
}
