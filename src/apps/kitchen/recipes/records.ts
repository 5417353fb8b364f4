import { formatEuro, formatGroceryAmount } from '../amounts.ts';
import {
  containsSearch,
  type GroceryQuantity,
  type IngredientId,
  type IngredientLine,
  type MacroTotals,
  type MeasuredQuantity,
  type StoragePlace,
  shownNotes,
} from '../records.ts';

/** The fields of a recipe that are sent when it is created or changed. */
export interface RecipeBody {
  name: string;
  creator_name: string | null;
  description: string | null;
  servings: number | null;
  prep_time_minutes: number | null;
  cook_time_minutes: number | null;
  tags: string[] | null;
  instructions: string[] | null;
  notes: string | null;
  source_url: string | null;
}

export interface Recipe extends RecipeBody {
  id: string;
  is_saved: boolean;
  /** At most one line per ingredient. */
  ingredients: RecipeIngredient[];
}

/** A new recipe while it is on its way. */
export const listedRecipe = (recipe: Omit<Recipe, 'id' | 'is_saved'>, id: string): Recipe => ({
  ...recipe,
  id,
  is_saved: false,
});

export interface RecipeIngredient extends IngredientLine {
  id: string;
  quantity: GroceryQuantity;
  optional: boolean;
}

export interface NewRecipeLine {
  ingredient_id: IngredientId;
  quantity: MeasuredQuantity;
  optional?: boolean;
}

/** The server's suggestion after reading a web page or notes. It isn't stored yet. */
export interface ImportedRecipe extends Omit<RecipeBody, 'tags' | 'notes' | 'instructions'> {
  instructions: string[];
  /** The original lines from the source. */
  ingredients: string[];
}

export interface RecipeSuggestions {
  cookable: RecipeSuggestion[];
  almost_cookable: RecipeSuggestion[];
}

export interface RecipeSuggestion {
  /** The recipe's `id`. */
  recipe_uuid: string;
  recipe_name: string;
  missing_ingredients: { ingredient_name: string }[];
  missing_count: number;
  /** The earliest use-by date of the stock that the recipe would use. */
  earliest_expiry: string | null;
  estimated_cost_per_serving_eur: string | null;
}

export interface Cookability {
  can_cook_now: boolean;
  /** Ingredients that aren't in stock. */
  missing: StockShortfall[];
  /** Ingredients that are in stock, but not in the required amount. */
  insufficient: StockShortfall[];
}

export interface StockShortfall extends Omit<IngredientLine, 'ingredient_uuid'> {
  required: GroceryQuantity;
  /** In the same unit as `required`. */
  available: number | null;
}

/** Per serving, from the ingredients with known nutrition. */
export interface RecipeNutrition extends MacroTotals {
  covered_ingredients: number;
  missing_nutrition_ingredients: number;
}

export interface CookbookCreator {
  creator_name: string;
}

export interface Cooking {
  recipe_id: string;
  /** The number of servings to log as a meal. */
  log_servings?: number;
  /** Stores leftovers, as described by the next three fields. */
  create_prepared_food?: boolean;
  prepared_food_name?: string;
  prepared_food_portions?: number;
  prepared_food_location?: StoragePlace;
}

export function recipeMatchesSearch(
  { name, creator_name, tags }: Pick<Recipe, 'name' | 'creator_name' | 'tags'>,
  search: string,
): boolean {
  return [name, creator_name ?? '', ...(tags ?? [])].some((text) => containsSearch(text, search));
}

export function servingCostText({
  estimated_cost_per_serving_eur: cost,
}: Pick<RecipeSuggestion, 'estimated_cost_per_serving_eur'>): string {
  return cost === null ? 'No price yet' : `${formatEuro(cost)} a serving`;
}

/** "45 min", "1 h 15 min", "2 h" */
export function formatCookMinutes(minutes: number | null): string | null {
  if (minutes === null || minutes <= 0) return null;
  if (minutes < 60) return `${minutes} min`;
  const hours = `${Math.floor(minutes / 60)} h`;
  return minutes % 60 ? `${hours} ${minutes % 60} min` : hours;
}

export function recipeTotalMinutes(
  recipe: Pick<Recipe, 'prep_time_minutes' | 'cook_time_minutes'>,
): number | null {
  return (recipe.prep_time_minutes ?? 0) + (recipe.cook_time_minutes ?? 0) || null;
}

/** The notes without the original ingredient lines that an import appended. */
export function recipeNotesText(notes: string | null): string | null {
  return (
    shownNotes(notes)
      ?.split(/^Original ingredient lines:\r?$/m)[0]
      ?.trim() || null
  );
}

export const recipeMissing = 'This recipe could not be loaded.';

export const recipePage = (id: string): string => `/grocery/recipes/${encodeURIComponent(id)}`;

export const recipeShortfalls = (check: Cookability | undefined): StockShortfall[] =>
  check ? [...check.missing, ...check.insufficient] : [];

/** The amount to buy. */
export function shortfallText({ required, available }: StockShortfall): string {
  if (required.amount === null) return 'Amount not set';
  return formatGroceryAmount({
    ...required,
    amount: Math.max(0, required.amount - (available ?? 0)),
  });
}

/** The recipe as plain text, for sharing. */
export function recipeShareText(recipe: Recipe): string {
  const lines = recipe.ingredients.map(({ quantity, ingredient_name: name, optional }) =>
    ['-', formatGroceryAmount(quantity), name, optional && '(optional)'].filter(Boolean).join(' '),
  );
  const steps = (recipe.instructions ?? []).map((step, index) => `${index + 1}. ${step}`);
  return [
    recipe.name,
    recipe.creator_name && `By ${recipe.creator_name}`,
    recipe.description,
    recipe.servings && `Serves ${recipe.servings}`,
    lines.length && ['Ingredients:', ...lines].join('\n'),
    steps.length && ['Method:', ...steps].join('\n'),
    recipe.source_url && `Source: ${recipe.source_url}`,
  ]
    .filter(Boolean)
    .join('\n\n');
}

/** Passed from cook mode to the recipe's page, as `cooked` in the navigation state. */
export interface Cooked {
  logged: boolean;
  leftovers: boolean;
}
