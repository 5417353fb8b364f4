/*
 * Fills a new user's kitchen with sample data by calling the same methods that the routes use. A
 * kitchen is built on a movable clock, and the private helpers set that clock before an action so
 * that its records get a past time. Foods are listed first, then recipes, because later steps look
 * up ids by name. The tables hold plain amounts, and each food's unit is added at the moment of
 * use.
 */
import { euroText } from '#/apps/kitchen/amounts.ts';
import type { NutritionFacts } from '#/apps/kitchen/catalog/records.ts';
import { dayAtNoonUtc } from '#/apps/kitchen/days.ts';
import type { IngredientId, StoragePlace } from '#/apps/kitchen/records.ts';
import type { ShopKind, ShoppingTrip } from '#/apps/kitchen/shopping/records.ts';
import { monthStart } from '#/ui/dates/calendar.ts';
import type { Sample, Services } from '../family.ts';
import { sampleDays } from '../sampling.ts';
import { Kitchen } from './kitchen.ts';
import { type Amounts, type FoodName, type SampleFood, sampleFoods } from './sampleFoods.ts';
import { type RecipeName, sampleRecipes } from './sampleRecipes.ts';
import { sampleBarcodes } from './scripted.ts';
import type { Need } from './units.ts';

/** Two weeks in a kitchen, written through its own rules, so that stock, history and budget agree. */
export const writeSampleKitchen: Sample = (services, userId) => {
  // The constructor already lists foods and writes recipes. Cupboards come before the dinners that
  // draw on them, and the fridge is filled after those dinners, so that cooking does not use up
  // the batches meant to be on show.
  const life = new SampleLife(services, userId);
  life.fillCupboards();
  life.shopAndCook();
  life.fillFridge();
  life.keepLeftovers();
  life.planShopping();
  life.eat();
};

/**
 * Also serves as the list of foods that the weekly shops leave out, so adding a food here removes
 * it from those trips.
 */
const cupboards: Amounts = {
  Oats: 1000,
  Pasta: 1500,
  Rice: 1500,
  Lentils: 1000,
  Chickpeas: 800,
  'Tinned tomatoes': 2800,
  'Olive oil': 750,
  Onions: 8,
  Garlic: 200,
  Walnuts: 200,
  Honey: 450,
  Flour: 1000,
  Salt: 500,
  Cumin: 50,
  'Black pepper': 50,
};

/** Each shopping trip, this many days ago, with the dinners that it was for. */
const shops: [daysAgo: number, dinners: RecipeName[]][] = [
  [13, ['Lemon chicken with potatoes', 'Shakshuka', 'Spaghetti with tomato sauce']],
  [8, ['Salmon with broccoli and rice', 'Mushroom risotto', 'Shakshuka']],
  [4, ['Lemon chicken with potatoes', 'Spaghetti with tomato sauce', 'Lentil soup']],
];

/** The last number is how many days it still keeps; by default, its shelf life is used. */
const fresh: [FoodName, amount: number, StoragePlace, daysAgo: number, daysLeft?: number][] = [
  ['Spinach', 250, 'fridge', 2, 1],
  ['Milk', 1000, 'fridge', 2, 3],
  ['Greek yogurt', 500, 'fridge', 2, 6],
  ['Eggs', 10, 'fridge', 2],
  ['Feta', 200, 'fridge', 2, 18],
  ['Butter', 250, 'fridge', 6],
  ['Parmesan', 120, 'fridge', 6],
  ['Carrots', 800, 'fridge', 6],
  ['Mustard', 180, 'fridge', 16, -2],
  ['Mushrooms', 150, 'fridge', 3, 0],
  ['Tomatoes', 500, 'counter', 2],
  ['Bananas', 5, 'counter', 1],
  ['Lemons', 3, 'counter', 2],
  ['Bread', 750, 'counter', 1],
  ['Frozen peas', 750, 'freezer', 12],
  ['Beef mince', 500, 'fridge', 6, 80],
  ['Potatoes', 2.5, 'other', 6],
  ['Coffee', 500, 'pantry', 9],
];

/**
 * Holds the clock, the kitchen and the name-to-id maps that all steps share. Steps may jump back
 * in time, since each record is dated by the clock at its own call.
 */
class SampleLife {
  private readonly days: ReturnType<typeof sampleDays>;
  private readonly kitchen: Kitchen;
  /**
   * Filled by the constructor. A name that is not in the map yet yields an empty id instead of an
   * error, so the order of filling matters.
   */
  private readonly foods = new Map<string, IngredientId>();
  private readonly recipes = new Map<string, string>();
  private moment: string;

  constructor(services: Services, userId: string) {
    this.days = sampleDays(services);
    // Sixteen days ago is earlier than the first shop, so foods and recipes exist before anything
    // is done with them.
    this.moment = this.days.at(16, '11:00');
    // The function reads `moment` at each call, so a later change of the field moves the kitchen's
    // time.
    this.kitchen = new Kitchen({ ...services, now: () => new Date(this.moment) }, userId);
    // Foods go first, because recipe lines need their ids.
    for (const [name, food] of Object.entries(sampleFoods)) this.listFood(name, food);
    this.writeRecipes();
  }

  fillCupboards(): void {
    // Nothing has moved the clock yet, so these batches date from the constructor's moment.
    for (const need of this.needs(cupboards)) {
      this.kitchen.stock.add({ ...need, location: 'pantry', expires_at: null, notes: null });
    }
  }

  shopAndCook(): void {
    for (const [daysAgo, dinners] of shops) {
      const list: Amounts = {};
      for (const [name, amount] of dinners.flatMap((dinner) =>
        entries(sampleRecipes[dinner].needs),
      )) {
        // Foods from the cupboards are skipped and repeated ones added up: dinners that need 200
        // and 300 of a food put 500 on the list.
        if (!cupboards[name]) list[name] = (list[name] ?? 0) + amount;
      }
      this.on(daysAgo, '17:10');
      const trip = this.list('Weekly shop', 'supermarket', 'Quayside Market', list);
      this.shop(trip, trip.items.length);
      // Completed before the first dinner at 19:30, so the shopping is done when cooking starts.
      this.on(daysAgo, '17:45').trips.complete(trip.id);
      dinners.forEach((dinner, evening) => {
        // One dinner an evening: the trip of 13 days ago feeds days 13, 12 and 11. Only the recipe
        // is passed, so nothing is logged or kept here; `eat` and `keepLeftovers` do that.
        this.on(daysAgo - evening, '19:30').cook({ recipe_id: this.recipe(dinner) });
      });
    }
  }

  fillFridge(): void {
    const batches = new Map<FoodName, string>();
    for (const [name, amount, location, daysAgo, daysLeft] of fresh) {
      // Compared with undefined because 0 and negative numbers count: the mushrooms expire today
      // and the mustard expired two days ago.
      const expires_at = daysLeft === undefined ? null : this.inDays(daysLeft);
      const notes = location === 'other' ? 'In the cellar' : null;
      const batch = { ...this.need(name, amount), location, expires_at, notes };
      batches.set(name, this.on(daysAgo, '12:20').stock.add(batch).id);
    }
    const batch = (name: FoodName) => batches.get(name) ?? '';
    // Each change must come later than its batch's own date: the mince arrives six days ago and is
    // frozen the day after.
    this.on(5, '08:10').stock.move(batch('Beef mince'), 'freezer');
    this.on(3, '08:00').stock.adjust(batch('Coffee'), 320, 'Weighed');
    this.on(1, '16:00').stock.consume(batch('Bread'), 150, null);
    const parsley = { ...this.need('Parsley', 30), expires_at: null, notes: null };
    // Kept out of the table because this batch is thrown away again, which puts a discard into the
    // history.
    const wilted = this.on(9, '12:20').stock.add({ ...parsley, location: 'fridge' });
    this.on(1, '18:00').stock.discard(wilted.id);
  }

  keepLeftovers(): void {
    // `cooked` counts days back from today and `daysLeft` counts days forward from today, not from
    // the cooking.
    const keep = (
      name: RecipeName,
      portions: number,
      location: StoragePlace,
      cooked: number,
      daysLeft: number,
    ) =>
      this.on(cooked, '20:15').cookedFood.add({
        name,
        total_portions: portions,
        location,
        expires_at: this.inDays(daysLeft),
        notes: null,
      }).id;
    // The days agree with the dinners in `shops`: the risotto is the second dinner of the trip of
    // 8 days ago, so it was cooked 7 days ago. Change both together.
    keep('Mushroom risotto', 2, 'freezer', 7, 50);
    const chicken = keep('Lemon chicken with potatoes', 2, 'fridge', 4, -1);
    // Both portions are eaten before the expiry date, which was yesterday. Of the soup, two of
    // three portions remain.
    this.on(3, '12:45').cookedFood.eat(chicken, 2, null);
    const soup = keep('Lentil soup', 3, 'fridge', 2, 2);
    this.on(1, '19:30').cookedFood.eat(soup, 1, 'With bread');
  }

  planShopping(): void {
    const { trips } = this.kitchen;
    trips.setBudget(monthStart(this.days.today), '260.00');
    this.on(6, '09:00');
    trips.cancel(
      this.list('Saturday market', 'farmers_market', null, { Apples: 6, Honey: 450 }).id,
    );
    this.on(1, '20:40');
    // Never started, so it stays a planned trip.
    this.list('Fish for Friday', 'fishmonger', 'Pier Seven', { Salmon: 300, Cod: 700 });
    this.shop(
      this.list('Breakfast things', 'supermarket', 'Corner shop', { Bread: 500, Bananas: 4 }),
      1,
    );
    const list = {
      Cucumber: 1,
      'Red peppers': 3,
      Mushrooms: 400,
      Broccoli: 500,
      Milk: 1000,
      'Greek yogurt': 500,
      'Chicken thighs': 600,
      Oranges: 6,
    };
    // Three of eight items are bought and the trip is not completed, so it shows shopping in
    // progress.
    this.shop(this.list('Midweek shop', 'supermarket', 'Quayside Market', list), 3);
  }

  eat(): void {
    const { meals } = this.kitchen;
    meals.setGoal({ calories_kcal: 2100, protein_g: 95, carbohydrates_g: 240, fat_g: 80 });
    meals.addQuickMeal({
      name: 'Yogurt and honey',
      notes: null,
      items: this.needs({ 'Greek yogurt': 200, Honey: 20, Walnuts: 20 }),
    });
    meals.addQuickMeal({
      name: 'Eggs on toast',
      notes: null,
      items: this.needs({ Eggs: 2, Bread: 80, Butter: 10 }),
    });

    // Uses the same day arithmetic as `shopAndCook`, so the logged dinners match the cooked ones.
    // Days 10, 9, 5, 1 and 0 have no entry and fall back to lentil soup.
    const dinners = new Map(
      shops.flatMap(([first, names]) =>
        names.map((name, evening) => [first - evening, name] as const),
      ),
    );
    for (let daysAgo = 13; daysAgo >= 0; daysAgo--) {
      // The omelette falls on days divisible by three (12, 9, 6, 3 and 0), the salad on the
      // others.
      const day = [
        ['07:40', 'Porridge with banana'],
        ['12:45', daysAgo % 3 ? 'Chickpea salad' : 'Spinach and feta omelette'],
        ['19:30', dinners.get(daysAgo) ?? 'Lentil soup'],
      ] as const;
      for (const [time, name] of day) {
        this.on(daysAgo, time);
        // Leaves out today's meals whose time has not come. `logMeal` takes no stock but refuses
        // recipes with missing nutrition, so the foods in these recipes need macros.
        if (this.days.isPast(this.moment)) this.kitchen.logMeal(this.recipe(name), 1);
      }
    }
  }

  private listFood(name: string, food: SampleFood): void {
    const { catalog } = this.kitchen;
    const { category, unit, keeps, pack } = food;
    const body = {
      name,
      category,
      default_unit: unit,
      default_shelf_life_days: keeps,
      notes: null,
    };
    const { id } = catalog.addIngredient(body, nutritionOf(food));
    this.foods.set(name, id);
    // A food without a pack gets no product and no price, and so no planned cost on a trip.
    if (!pack) return;
    const [amount, euros, productName] = pack;
    const product = catalog.addProduct({
      ingredient_id: id,
      name: productName,
      brand: category === 'dairy' ? 'Dyke Farm' : null,
      barcode: name === 'Eggs' ? sampleBarcodes[0] : null,
      default_quantity: { amount, unit },
      notes: null,
    });
    const record = (retailer_name: string, price: number, daysAgo: number) =>
      catalog.recordPrice(product.id, {
        retailer_name,
        amount: price,
        recorded_at: this.days.day(daysAgo),
      });
    // Dairy gets an older price that is 0.30 higher, so its products have two prices to compare.
    if (category === 'dairy') record('Corner Larder', euros + 0.3, 15);
    record('Quayside Market', euros, 4);
  }

  private writeRecipes(): void {
    const { cookbook } = this.kitchen;
    for (const [name, recipe] of Object.entries(sampleRecipes)) {
      const body = {
        name,
        creator_name: recipe.by ?? null,
        description: recipe.about ?? null,
        servings: recipe.serves,
        prep_time_minutes: recipe.minutes[0],
        cook_time_minutes: recipe.minutes[1],
        tags: recipe.tags,
        instructions: recipe.steps,
        notes: recipe.notes ?? null,
        source_url: null,
      };
      const lines = entries(recipe.needs).map(([food, amount]) => ({
        ...this.need(food, amount),
        optional: food === recipe.optional,
      }));
      const { id } = cookbook.add(body, lines);
      // Saving a recipe is a change made after adding it, as the body above has no such field.
      if (recipe.saved) cookbook.change(id, { is_saved: true });
      this.recipes.set(name, id);
    }
    cookbook.follow({ creator_name: 'Eleni Varda' });
  }

  private list(
    name: string,
    retailer_type: ShopKind,
    retailer_name: string | null,
    amounts: Amounts,
  ): ShoppingTrip {
    const items = entries(amounts).map(([food, amount]) => {
      const { pack } = sampleFoods[food];
      // Whole packs are paid for: 600 from packs of 500 at 2.50 means two packs, or 5.00.
      const planned_cost = pack ? euroText(Math.ceil(amount / pack[0]) * pack[1]) : null;
      return { ...this.need(food, amount), planned_cost };
    });
    return this.kitchen.trips.add({ name, retailer_type, retailer_name, notes: null }, items);
  }

  /** Starts a trip and buys the first of its items. */
  private shop({ id, items }: ShoppingTrip, bought: number): void {
    // The trip is started before its items are marked. What is bought costs exactly what was
    // planned, or 0.99 where there was no plan.
    this.kitchen.trips.start(id);
    for (const item of items.slice(0, bought)) {
      this.kitchen.trips.changeItem(id, item.id, {
        status: 'purchased',
        actual_cost: item.planned_cost ?? '0.99',
      });
    }
  }

  /** Sets the kitchen's clock. */
  private on(daysAgo: number, time: string): Kitchen {
    this.moment = this.days.at(daysAgo, time);
    return this.kitchen;
  }

  private inDays(days: number): string {
    // `day` counts backwards, so the sign is flipped: 3 days ahead is day -3.
    return dayAtNoonUtc(this.days.day(-days));
  }

  private recipe(name: RecipeName): string {
    return this.recipes.get(name) ?? '';
  }

  private need(name: FoodName, amount: number): Need {
    return {
      ingredient_id: this.foods.get(name) ?? '',
      quantity: { amount, unit: sampleFoods[name].unit },
    };
  }

  private needs(amounts: Amounts): Need[] {
    return entries(amounts).map(([name, amount]) => this.need(name, amount));
  }
}

/**
 * `Object.entries` widens the keys to string; the cast restores the food names that the lookups
 * need.
 */
const entries = (amounts: Amounts) => Object.entries(amounts) as [FoodName, number][];

function nutritionOf({ unit, macros }: SampleFood): NutritionFacts | undefined {
  // No macros means that the ingredient is listed without nutrition, not with zeros.
  if (!macros.length) return undefined;
  const [calories_kcal = 0, protein_g = 0, carbohydrates_g = 0, fat_g = 0] = macros;
  // Macros are per piece or per 100 of the unit. Kilograms become grams, so a food kept in kg is
  // still rated per 100 g.
  const basis_quantity = { amount: unit === 'piece' ? 1 : 100, unit: unit === 'kg' ? 'g' : unit };
  return { basis_quantity, calories_kcal, protein_g, carbohydrates_g, fat_g };
}
