/*
 * Keeps recipes and compares them with the stock to tell what can be cooked, what to buy, and what
 * to suggest. Those answers start at `checked`, which pairs the lines of a recipe with the amount
 * held in the same unit. Stored lines refer to ingredients by id, and `shown` adds the names from
 * the catalogue on reading, so a renamed ingredient needs no change to recipes. Edits build a new
 * record from the stored one and pass it to `save`.
 */
import { euroText, takenOf } from '#/apps/kitchen/amounts.ts';
import { compareDueDates } from '#/apps/kitchen/days.ts';
import { eachMacro, sumMacros } from '#/apps/kitchen/meals/records.ts';
import type {
  Cookability,
  CookbookCreator,
  NewRecipeLine,
  Recipe,
  RecipeBody,
  RecipeNutrition,
  RecipeSuggestion,
  RecipeSuggestions,
  StockShortfall,
} from '#/apps/kitchen/recipes/records.ts';
import type { IngredientId } from '#/apps/kitchen/records.ts';
import { found, Refusal } from '../family.ts';
import type { Records } from '../store.ts';
import type { Catalog } from './catalog.ts';
import { add, type Ground } from './ground.ts';
import type { Holdings, Stock } from './stock.ts';
import { exact, type Need, toOneDecimal } from './units.ts';

interface StoredRecipe extends Omit<Recipe, 'ingredients'> {
  lines: NewRecipeLine[];
  /** The order of the ingredients, including removed ones: a line is edited by removing and adding it. */
  places?: IngredientId[];
}

/** Recipes with more missing ingredients than this aren't suggested. */
const mostMissing = 3;

/** Recipes, whether they can be cooked from the stock, and the followed creators. */
export class Cookbook {
  private readonly catalog: Catalog;
  private readonly stock: Stock;
  private readonly storedRecipes: Records<StoredRecipe>;
  private readonly storedCreators: Records<CookbookCreator>;

  constructor(ground: Ground, catalog: Catalog, stock: Stock) {
    this.catalog = catalog;
    this.stock = stock;
    this.storedRecipes = ground.records('recipes');
    this.storedCreators = ground.records('creators');
  }

  recipes(): Recipe[] {
    return this.storedRecipes.list().map((recipe) => this.shown(recipe));
  }

  recipe(id: string): Recipe {
    return this.shown(this.stored(id));
  }

  uses(id: IngredientId): boolean {
    // Optional lines count as well, since they also need the ingredient for their name.
    return this.storedRecipes.list().some((recipe) => lineOf(recipe, id));
  }

  add(body: RecipeBody, lines: NewRecipeLine[] = []): Recipe {
    // `is_saved` comes after the body, so a new recipe starts unsaved. Lines given here aren't
    // checked for duplicates as in `addLine`, so callers must list an ingredient once.
    return this.shown(add(this.storedRecipes, { ...body, is_saved: false, lines }));
  }

  change(id: string, change: Partial<RecipeBody & Pick<Recipe, 'is_saved'>>): Recipe {
    return this.save({ ...this.stored(id), ...change });
  }

  remove(id: string): void {
    this.storedRecipes.remove(this.stored(id).id);
  }

  addLine(id: string, line: NewRecipeLine): Recipe {
    const recipe = this.stored(id);
    // Looked up before anything is saved, both for the message and so that a line can't refer to
    // an unknown ingredient.
    const { name } = this.catalog.ingredient(line.ingredient_id);
    if (lineOf(recipe, line.ingredient_id)) {
      throw new Refusal(409, `${name} is in this recipe already.`);
    }
    // A new array, because the sort below works in place and must not reorder the stored lines.
    const lines = [...recipe.lines, line];
    // The new line is included, so each line has a place and `indexOf` finds it. With places A, B,
    // C and lines A, C, adding B again gives A, B, C; an ingredient without a place goes last.
    const places = placesOf({ ...recipe, lines });
    const placeOf = ({ ingredient_id: ingredient }: NewRecipeLine) => places.indexOf(ingredient);
    lines.sort((one, other) => placeOf(one) - placeOf(other));
    return this.save({ ...recipe, lines });
  }

  removeLine(id: string, ingredient: IngredientId): void {
    const recipe = this.stored(id);
    const line = found(lineOf(recipe, ingredient), 'Recipe line');
    const lines = recipe.lines.filter((other) => other !== line);
    // The places are taken from the recipe before the removal, so the removed ingredient keeps its
    // position for `addLine`.
    this.save({ ...recipe, lines, places: placesOf(recipe) });
  }

  /** An optional ingredient is listed if it is missing, but doesn't prevent cooking. */
  cookability(id: string): Cookability {
    const short = this.checked(this.stored(id)).filter((line) => line.isShort);
    const shortfall = ({
      ingredient_id,
      quantity,
      held,
    }: (typeof short)[number]): StockShortfall => ({
      ...this.catalog.lineOf(ingredient_id),
      required: quantity,
      available: held.amount || null,
    });
    // With 4 pieces required, 0 held makes the line missing and 1 held makes it insufficient. A
    // recipe without short lines can be cooked, since `every` is true for an empty list.
    return {
      can_cook_now: short.every((line) => line.optional),
      missing: short.filter((line) => !line.held.amount).map(shortfall),
      insufficient: short.filter((line) => line.held.amount).map(shortfall),
    };
  }

  /** Ingredients that the stock doesn't cover. */
  toBuy(id: string): Need[] {
    // Optional lines are included. The held amount is in the unit of the line, so 0.2 kg in stock
    // against 500 g leaves 300 g to buy.
    return this.checked(this.stored(id))
      .filter((line) => line.isShort)
      .map(({ ingredient_id, quantity, held }) => ({
        ingredient_id,
        quantity: { ...quantity, amount: exact(quantity.amount - held.amount) },
      }));
  }

  takeIngredients(id: string): void {
    const recipe = this.stored(id);
    // The lines are measured before the first one is taken. A short line that is required still
    // goes to the stock, which refuses it, while a short optional one is skipped.
    for (const line of this.checked(recipe)) {
      if (!(line.optional && line.isShort)) this.stock.take(line, 'cooked', recipe.name);
    }
  }

  nutrition(id: string): RecipeNutrition {
    const { lines, servings } = this.stored(id);
    // `flatMap` drops the lines without usable nutrition, so the length of the result is the
    // number of covered lines.
    const covered = lines.flatMap((line) => this.catalog.macrosOf(line) ?? []);
    const whole = sumMacros(covered);
    // The sum is for the whole recipe and is divided by the servings; without servings the recipe
    // counts as one.
    return {
      ...eachMacro((key) => toOneDecimal(whole[key] / (servings || 1))),
      covered_ingredients: covered.length,
      missing_nutrition_ingredients: lines.length - covered.length,
    };
  }

  /** Recipes with the fewest missing ingredients first, then those that use food due soon. */
  suggestions(priceCap: number | undefined): RecipeSuggestions {
    // Holdings and prices are read once and shared by the recipes, instead of being gathered again
    // for each one.
    const holdings = this.stock.holdings();
    const centsOf = this.catalog.pricing();
    // Without a cap, recipes of unknown cost stay in; with a cap they are left out, because they
    // can't be shown to meet it.
    const isAffordable = ({ estimated_cost_per_serving_eur: cost }: RecipeSuggestion) =>
      priceCap === undefined || (cost !== null && Number(cost) <= priceCap);
    // Recipes without lines are dropped first, as they would have nothing missing and count as
    // cookable.
    const ideas = this.storedRecipes
      .list()
      .filter(({ lines }) => lines.length)
      .map((recipe) => this.suggestion(recipe, holdings, centsOf))
      .filter((idea) => idea.missing_count <= mostMissing && isAffordable(idea))
      .sort(
        (one, other) =>
          one.missing_count - other.missing_count ||
          compareDueDates(one.earliest_expiry, other.earliest_expiry),
      );
    return {
      cookable: ideas.filter((idea) => !idea.missing_count),
      almost_cookable: ideas.filter((idea) => idea.missing_count),
    };
  }

  creators(): CookbookCreator[] {
    return this.storedCreators.list();
  }

  follow(creator: CookbookCreator): CookbookCreator {
    // Saved under the name, so following the same creator again replaces the record instead of
    // adding a second one.
    return this.storedCreators.save(creator.creator_name, creator);
  }

  unfollow(name: string): void {
    this.storedCreators.remove(name);
  }

  private suggestion(
    recipe: StoredRecipe,
    holdings: Holdings,
    centsOf: (need: Need) => number | null,
  ): RecipeSuggestion {
    const lines = this.checked(recipe, holdings);
    // Optional lines affect neither the missing count nor the cost, but the earliest due date
    // below is taken from them too.
    const required = lines.filter((line) => !line.optional);
    const missing = required.filter((line) => line.isShort);
    // One line without a price turns the sum into NaN, and so the cost into null, instead of a
    // total that is too low. Lines of 100 and 200 cents for 3 servings give 1.00.
    const cents = required.reduce((sum, line) => sum + (centsOf(line) ?? Number.NaN), 0);
    return {
      recipe_uuid: recipe.id,
      recipe_name: recipe.name,
      missing_ingredients: missing.map((line) => this.catalog.lineOf(line.ingredient_id)),
      missing_count: missing.length,
      earliest_expiry: lines.map(({ held }) => held.due).sort(compareDueDates)[0] ?? null,
      estimated_cost_per_serving_eur: Number.isNaN(cents)
        ? null
        : euroText(cents / 100 / (recipe.servings || 1)),
    };
  }

  /** Each line with the amount in stock. */
  private checked({ lines }: StoredRecipe, holdings = this.stock.holdings()) {
    return lines.map((line) => {
      const held = holdings(line.ingredient_id, line.quantity.unit);
      // `takenOf` decides whether the amount suffices, and null means that it doesn't.
      return { ...line, held, isShort: takenOf(held.amount, line.quantity.amount) === null };
    });
  }

  private stored(id: string): StoredRecipe {
    return found(this.storedRecipes.get(id), 'Recipe');
  }

  private save(recipe: StoredRecipe): Recipe {
    return this.shown(this.storedRecipes.save(recipe.id, recipe));
  }

  private shown({ lines, places: _, ...recipe }: StoredRecipe): Recipe {
    const ingredients = lines.map(({ ingredient_id: id, quantity, optional = false }) => ({
      id,
      ...this.catalog.lineOf(id),
      quantity,
      optional,
    }));
    return { ...recipe, ingredients };
  }
}

/**
 * A `Set` keeps the first position of a value, so known places stay and new ingredients follow:
 * places A, B and lines B, C give A, B, C.
 */
const placesOf = ({ places = [], lines }: StoredRecipe): IngredientId[] => [
  ...new Set([...places, ...lines.map((line) => line.ingredient_id)]),
];

/**
 * Relies on an ingredient having one line per recipe, since the first match is returned.
 */
const lineOf = (recipe: StoredRecipe, id: IngredientId) =>
  recipe.lines.find((line) => line.ingredient_id === id);
