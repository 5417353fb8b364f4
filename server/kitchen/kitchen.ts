/*
 * Gives the catalog, stock, cookbook, trips and meals of one owner the same records and clock, and
 * runs the steps that cross from one to another. The parts share one catalog and one stock object,
 * so cooking, shopping and quick meals work on the same batches. Cooking may log a meal first,
 * then takes stock, then may store leftovers.
 */
import type { Cooking } from '#/apps/kitchen/recipes/records.ts';
import type { IngredientId } from '#/apps/kitchen/records.ts';
import type { ShoppingTrip } from '#/apps/kitchen/shopping/records.ts';
import { Refusal, type Services } from '../family.ts';
import { Catalog } from './catalog.ts';
import { Cookbook } from './cookbook.ts';
import { CookedFood } from './cookedFood.ts';
import type { Ground } from './ground.ts';
import { Meals } from './meals.ts';
import { Stock } from './stock.ts';
import { Trips } from './trips.ts';

/** A user's kitchen: its parts, and the actions that involve several of them. */
export class Kitchen {
  readonly catalog: Catalog;
  readonly stock: Stock;
  readonly cookedFood: CookedFood;
  readonly cookbook: Cookbook;
  readonly trips: Trips;
  readonly meals: Meals;

  constructor({ store, now, zone }: Services, owner: string) {
    // Each kind is prefixed, so 'meals' is kept as 'kitchen-meals' for this owner. The clock is
    // read at each call, which lets a caller move time after construction.
    const ground: Ground = {
      records: (kind) => store.records(`kitchen-${kind}`, owner),
      now: () => now().toISOString(),
      zone,
    };
    // The order matters: stock needs the catalog, and the cookbook, trips and meals need both.
    this.catalog = new Catalog(ground);
    this.stock = new Stock(ground, this.catalog);
    this.cookedFood = new CookedFood(ground);
    this.cookbook = new Cookbook(ground, this.catalog, this.stock);
    this.trips = new Trips(ground, this.catalog, this.stock);
    this.meals = new Meals(ground, this.catalog, this.stock);
  }

  cook(cooking: Cooking): void {
    const { recipe_id: id, log_servings: servings } = cooking;
    const { name } = this.cookbook.recipe(id);
    // Logging comes before stock is taken, so a refused log leaves the stock as it was. Missing or
    // zero servings skip it.
    if (servings) this.logMeal(id, servings);
    this.cookbook.takeIngredients(id);
    if (!cooking.create_prepared_food) return;
    this.cookedFood.add({
      name: cooking.prepared_food_name ?? name,
      total_portions: cooking.prepared_food_portions ?? 1,
      location: cooking.prepared_food_location ?? 'fridge',
      expires_at: null,
      notes: null,
    });
  }

  logMeal(recipeId: string, servings: number): void {
    const nutrition = this.cookbook.nutrition(recipeId);
    // One ingredient without nutrition is enough to refuse, and so is a recipe in which none is
    // covered.
    if (nutrition.missing_nutrition_ingredients || !nutrition.covered_ingredients) {
      throw new Refusal(
        422,
        'To log this meal, every ingredient needs nutrition in the catalog. Add it there, or untick logging.',
      );
    }
    this.meals.log(this.cookbook.recipe(recipeId).name, servings, nutrition);
  }

  addRecipeToTrip(tripId: string, recipeId: string): ShoppingTrip {
    return this.trips.addNeeds(tripId, this.cookbook.toBuy(recipeId));
  }

  removeIngredient(id: IngredientId): void {
    const { name } = this.catalog.ingredient(id);
    // Each check gives false or a phrase, and the filter keeps the phrases. Three uses read as "in
    // stock, in a recipe and on a shopping list".
    const uses = [
      this.stock.uses(id) && 'in stock',
      this.cookbook.uses(id) && 'in a recipe',
      this.trips.uses(id) && 'on a shopping list',
      this.meals.uses(id) && 'in a quick meal',
      this.catalog.hasProducts(id) && 'the ingredient of a product',
    ].filter((use) => use !== false);
    if (uses.length) {
      const where = new Intl.ListFormat('en-GB').format(uses);
      throw new Refusal(409, `${name} cannot be deleted: it is still ${where}.`);
    }
    this.catalog.removeIngredient(id);
  }
}
