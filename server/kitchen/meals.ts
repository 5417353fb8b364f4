/*
 * Keeps three kinds of record for one owner: eaten meals with their computed macros, a single
 * daily goal, and quick meals that list ingredients. A logged meal copies a name and totals, so it
 * does not depend on a recipe afterwards. Quick meals are stored as given, pass through the
 * catalog whenever they are returned, and draw on the stock when eaten.
 */
import {
  eachMacro,
  type Meal,
  type NutritionGoal,
  type QuickMeal,
  type QuickMealBody,
} from '#/apps/kitchen/meals/records.ts';
import type { IngredientId, MacroTotals } from '#/apps/kitchen/records.ts';
import { found } from '../family.ts';
import type { Records } from '../store.ts';
import type { Catalog } from './catalog.ts';
import { add, type Ground } from './ground.ts';
import type { Stock } from './stock.ts';
import { toOneDecimal } from './units.ts';

type StoredQuickMeal = QuickMealBody & { id: string };

/** Logged meals, the daily goal, and quick meals. */
export class Meals {
  private readonly ground: Ground;
  private readonly catalog: Catalog;
  private readonly stock: Stock;
  private readonly logged: Records<Meal>;
  private readonly goals: Records<NutritionGoal>;
  private readonly storedQuickMeals: Records<StoredQuickMeal>;

  constructor(ground: Ground, catalog: Catalog, stock: Stock) {
    this.ground = ground;
    this.catalog = catalog;
    this.stock = stock;
    this.logged = ground.records('meals');
    this.goals = ground.records('goal');
    this.storedQuickMeals = ground.records('quick-meals');
  }

  /** The meals of a UTC day, since the request has no time zone, in the order in which they were eaten. */
  ofDay(day: string): Meal[] {
    // Times are ISO text in UTC, so a date matches as a prefix and text order is time order.
    return this.logged
      .list()
      .filter((meal) => meal.eaten_at.startsWith(day))
      .sort((one, other) => one.eaten_at.localeCompare(other.eaten_at));
  }

  log(recipe_name: string, servings: number, perServing: MacroTotals): void {
    // Rounding follows the multiplication to keep errors small: 3 servings of 4.24 give 12.72,
    // stored as 12.7, while rounding first would give 12.6.
    const macros = eachMacro((key) => toOneDecimal(perServing[key] * servings));
    add(this.logged, { recipe_name, servings, eaten_at: this.ground.now(), ...macros });
  }

  remove(id: string): void {
    this.logged.remove(found(this.logged.get(id), 'Meal').id);
  }

  goal(): NutritionGoal | null {
    // Null rather than undefined, because the routes turn undefined into an empty 204 answer.
    return this.goals.get('daily') ?? null;
  }

  setGoal(goal: NutritionGoal): NutritionGoal {
    // The fixed key means an owner has at most one goal.
    return this.goals.save('daily', goal);
  }

  quickMeals(): QuickMeal[] {
    return this.storedQuickMeals.list().map((meal) => this.shown(meal));
  }

  quickMeal(id: string): QuickMeal {
    return this.shown(this.stored(id));
  }

  uses(id: IngredientId): boolean {
    // Only quick meals are searched: logged meals hold no ingredient id, so they never keep an
    // ingredient from being deleted.
    return this.storedQuickMeals
      .list()
      .some(({ items }) => items.some((item) => item.ingredient_id === id));
  }

  addQuickMeal(body: QuickMealBody): QuickMeal {
    return this.shown(add(this.storedQuickMeals, body));
  }

  changeQuickMeal(id: string, change: Partial<QuickMealBody>): QuickMeal {
    // The lookup comes first, so an unknown id fails instead of creating a record. Fields are
    // replaced whole: a change with `items` swaps the entire list.
    return this.shown(this.storedQuickMeals.save(id, { ...this.stored(id), ...change }));
  }

  removeQuickMeal(id: string): void {
    this.storedQuickMeals.remove(this.stored(id).id);
  }

  /** Takes the ingredients out of stock. Only cooking logs a meal. */
  eatQuickMeal(id: string): void {
    const { name, items } = this.stored(id);
    for (const item of items) this.stock.take(item, 'consumed', name);
  }

  private stored(id: string): StoredQuickMeal {
    return found(this.storedQuickMeals.get(id), 'Quick meal');
  }

  private shown(meal: StoredQuickMeal): QuickMeal {
    // Ids go through the catalog on each read, and the result is a new object, so the stored
    // record keeps the id it was saved with.
    const items = meal.items.map(({ ingredient_id: id, quantity }) => ({
      ingredient_id: this.catalog.lineOf(id).ingredient_id,
      quantity,
    }));
    return { ...meal, items };
  }
}
