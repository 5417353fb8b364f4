/*
 * Maps HTTP requests to the kitchen's parts. Most handlers go through one helper that builds the
 * user's kitchen, runs the work and wraps its result, so a handler only reads its input and calls
 * a method. Bodies and queries pass a schema before they reach a part. Routes that need no kitchen
 * are registered on the API directly and wrap their own `data`.
 */
import * as z from 'zod/mini';
import type { Api, Request, Routes, Services } from '../family.ts';
import { readBody, readQuery, readUpload, userOf } from '../requests.ts';
import * as body from './bodies.ts';
import { referenceNutrition, searchReference } from './foodReference.ts';
import { Kitchen } from './kitchen.ts';
import { recipeOfNotes } from './pastedRecipe.ts';
import { sampleBarcodeMatches, sampleReceiptLines, sampleRecipeOf } from './scripted.ts';

/** Adds routes that work on the user's kitchen. The result of `work` is the answer's `data`. */
function kitchenRoutes(api: Api, services: Services) {
  // Takes the HTTP method first and returns a function for path and work, so each group below can
  // pick `get`, `post` and the others by name.
  const route = (method: string) => (path: string, work: (mine: Kitchen, c: Request) => unknown) =>
    api.on(method, path, async (c) => {
      // A kitchen is built for each request and dropped afterwards, so whatever must last has to
      // go through the store. The user is determined before `work` starts to read the body.
      const data = await work(new Kitchen(services, userOf(c)), c);
      // Only undefined means "nothing to return". Null is still sent as data, as when no nutrition
      // goal has been set.
      return data === undefined ? c.body(null, 204) : c.json({ data });
    });
  return {
    get: route('GET'),
    post: route('POST'),
    put: route('PUT'),
    patch: route('PATCH'),
    remove: route('DELETE'),
  };
}

/**
 * The second argument picks another path parameter, such as 'item' in a trip's item routes. The
 * fallback keeps the result a string.
 */
const id = (c: Request, name = 'id') => c.req.param(name) ?? '';

/**
 * Covers ingredients, their nutrition, products and prices.
 */
export const catalogRoutes: Routes = (api, services) => {
  const { get, post, put, patch, remove } = kitchenRoutes(api, services);
  get('/ingredient', ({ catalog }) => catalog.ingredients());
  post('/ingredient', async ({ catalog }, c) =>
    catalog.addIngredient(await readBody(c, body.ingredient)),
  );
  // The partial schema makes every field optional, so a request can send just the fields to
  // change.
  patch('/ingredient/:id', async ({ catalog }, c) =>
    catalog.changeIngredient(id(c), await readBody(c, z.partial(body.ingredient))),
  );
  // Goes through the kitchen rather than the catalog, because stock, recipes, trips and quick
  // meals must be asked whether they still use the ingredient.
  remove('/ingredient/:id', (kitchen, c) => kitchen.removeIngredient(id(c)));

  get('/ingredient/:id/nutrition', ({ catalog }, c) => catalog.nutrition(id(c)));
  put('/ingredient/:id/nutrition', async ({ catalog }, c) =>
    catalog.setNutrition(id(c), await readBody(c, body.nutrition)),
  );
  post('/ingredient/:id/nutrition/reference', async ({ catalog }, c) => {
    // The client names only a food code; the nutrition figures are looked up on the server and
    // then saved in the same way as ones typed by hand.
    const { food_code } = await readBody(c, body.referenceFood);
    return catalog.setNutrition(id(c), referenceNutrition(food_code));
  });
  // The search does not depend on whose kitchen it is, so no kitchen is built. A missing `q`
  // searches for the empty string.
  api.get('/nutrition/reference/search', (c) =>
    c.json({ data: { items: searchReference(c.req.query('q') ?? '') } }),
  );

  get('/product', ({ catalog }) => catalog.products());
  post('/product', async ({ catalog }, c) =>
    catalog.addProduct(await readBody(c, body.newProduct)),
  );
  patch('/product/:id', async ({ catalog }, c) =>
    catalog.changeProduct(id(c), await readBody(c, z.partial(body.product))),
  );
  remove('/product/:id', ({ catalog }, c) => catalog.removeProduct(id(c)));
  get('/product/:id/price', ({ catalog }, c) => catalog.prices(id(c)));
  post('/product/:id/price', async ({ catalog }, c) =>
    catalog.recordPrice(id(c), await readBody(c, body.price)),
  );
};

/**
 * Covers raw stock under '/inventory' and cooked dishes under '/prepared-food'. The work that
 * spans parts, cooking and eating quick meals, sits with the recipe and meal routes although its
 * paths also begin with '/inventory'.
 */
export const stockRoutes: Routes = (api, services) => {
  const { get, post, patch, remove } = kitchenRoutes(api, services);
  get('/inventory/batch', ({ stock }) => stock.batches());
  // The summary comes from the catalog, not from the stock.
  get('/inventory/summary', ({ catalog }) => catalog.names());
  get('/inventory/expiring-soon', ({ stock }, c) =>
    stock.dueWithin(readQuery(c, body.dueQuery).within_days),
  );
  get('/inventory/activity', ({ stock }, c) =>
    stock.events(readQuery(c, body.eventQuery).activity_type),
  );

  post('/inventory/batch', async ({ stock }, c) => stock.add(await readBody(c, body.batch)));
  // The braces return nothing, so the answer is 204 whatever `consume` returns. The same holds for
  // adjusting a batch and for eating a dish.
  post('/inventory/batch/:id/consume', async ({ stock }, c) => {
    const { amount, notes } = await readBody(c, body.use);
    stock.consume(id(c), amount, notes);
  });
  // A correction states the amount that is now there, while consuming states the amount that was
  // used.
  post('/inventory/batch/:id/adjust', async ({ stock }, c) => {
    const { new_amount, notes } = await readBody(c, body.correction);
    stock.adjust(id(c), new_amount, notes);
  });
  post('/inventory/batch/:id/move', async ({ stock }, c) =>
    stock.move(id(c), (await readBody(c, body.move)).location),
  );
  post('/inventory/batch/:id/discard', ({ stock }, c) => stock.discard(id(c)));
  patch('/inventory/batch/:id/expiry', async ({ stock }, c) =>
    stock.setExpiry(id(c), (await readBody(c, body.expiry)).expires_at),
  );

  // The closing slash belongs to the registered path here, unlike '/inventory/batch', so clients
  // must send it as written.
  get('/prepared-food/', ({ cookedFood }) => cookedFood.dishes());
  get('/prepared-food/:id', ({ cookedFood }, c) => cookedFood.dish(id(c)));
  post('/prepared-food/', async ({ cookedFood }, c) =>
    cookedFood.add(await readBody(c, body.dish)),
  );
  post('/prepared-food/:id/consume', async ({ cookedFood }, c) => {
    const { portions, notes } = await readBody(c, body.eating);
    cookedFood.eat(id(c), portions, notes);
  });
  post('/prepared-food/:id/discard', ({ cookedFood }, c) => cookedFood.discard(id(c)));
  remove('/prepared-food/:id', ({ cookedFood }, c) => cookedFood.remove(id(c)));
};

/**
 * Covers recipes, cooking, followed creators and imports.
 */
export const recipeRoutes: Routes = (api, services) => {
  const { get, post, patch, remove } = kitchenRoutes(api, services);
  get('/recipe/', ({ cookbook }) => cookbook.recipes());
  // Must stay above '/recipe/:id', which would otherwise match this path with "suggestions" as the
  // id.
  get('/recipe/suggestions', ({ cookbook }, c) =>
    cookbook.suggestions(readQuery(c, body.suggestionQuery).max_cost_per_serving),
  );
  get('/recipe/:id', ({ cookbook }, c) => cookbook.recipe(id(c)));
  get('/recipe/:id/cookability', ({ cookbook }, c) => cookbook.cookability(id(c)));
  get('/recipe/:id/nutrition', ({ cookbook }, c) => cookbook.nutrition(id(c)));

  post('/recipe/', async ({ cookbook }, c) => cookbook.add(await readBody(c, body.recipe)));
  patch('/recipe/:id', async ({ cookbook }, c) =>
    cookbook.change(id(c), await readBody(c, body.recipeChange)),
  );
  remove('/recipe/:id', ({ cookbook }, c) => cookbook.remove(id(c)));
  post('/recipe/:id/ingredient', async ({ cookbook }, c) =>
    cookbook.addLine(id(c), await readBody(c, body.recipeLine)),
  );
  // The first id is the recipe's and the second the ingredient's.
  remove('/recipe/:id/ingredient/:ingredient', ({ cookbook }, c) =>
    cookbook.removeLine(id(c), id(c, 'ingredient')),
  );
  // Cooking touches the cookbook, stock, meals and cooked food, so it gets the whole kitchen. It
  // returns nothing, hence a 204.
  post('/inventory/cook', async (kitchen, c) => kitchen.cook(await readBody(c, body.cooking)));

  get('/cookbook/creator', ({ cookbook }) => cookbook.creators());
  post('/cookbook/creator', async ({ cookbook }, c) =>
    cookbook.follow(await readBody(c, body.creator)),
  );
  remove('/cookbook/creator/:name', ({ cookbook }, c) => cookbook.unfollow(id(c, 'name')));
  // Both imports only answer with a recipe. Nothing is saved until the client posts it to
  // '/recipe/'.
  api.post('/cookbook/import/url', async (c) =>
    c.json({ data: sampleRecipeOf((await readBody(c, body.recipeLink)).url) }),
  );
  api.post('/cookbook/import/text', async (c) =>
    c.json({ data: recipeOfNotes((await readBody(c, body.pastedNotes)).text) }),
  );
};

/**
 * Covers the monthly budget, the trips and the items on them.
 */
export const tripRoutes: Routes = (api, services) => {
  const { get, post, put, patch, remove } = kitchenRoutes(api, services);
  // Registered before '/trip/:id' so that "budget" is not read as a trip id.
  get('/trip/budget', ({ trips }, c) => trips.budget(readQuery(c, body.monthQuery).month));
  put('/trip/budget', async ({ trips }, c) => {
    const { month, amount } = await readBody(c, body.budget);
    return trips.setBudget(month, amount);
  });

  get('/trip/', ({ trips }) => trips.trips());
  get('/trip/:id', ({ trips }, c) => trips.trip(id(c)));
  post('/trip/', async ({ trips }, c) => trips.add(await readBody(c, body.tripDetails)));
  patch('/trip/:id', async ({ trips }, c) =>
    trips.change(id(c), await readBody(c, body.tripDetails)),
  );
  remove('/trip/:id', ({ trips }, c) => trips.remove(id(c)));
  // The step is both the last part of the path and the name of the method. `as const` keeps the
  // three names as literal types, so a step without a matching method fails to compile.
  for (const step of ['start', 'complete', 'cancel'] as const) {
    post(`/trip/:id/${step}`, ({ trips }, c) => trips[step](id(c)));
  }

  post('/trip/:id/items', async ({ trips }, c) =>
    trips.addItem(id(c), await readBody(c, body.tripItem)),
  );
  post('/trip/:id/items/:item/status', async ({ trips }, c) =>
    trips.changeItem(id(c), id(c, 'item'), await readBody(c, body.tripItemChange)),
  );
  remove('/trip/:id/items/:item', ({ trips }, c) => trips.removeItem(id(c), id(c, 'item')));
  // The cookbook works out what to buy and the trips add it, so this too needs the whole kitchen.
  post('/trip/:id/add-recipe-items', async (kitchen, c) =>
    kitchen.addRecipeToTrip(id(c), (await readBody(c, body.ofRecipe)).recipe_id),
  );
};

/**
 * Covers the goal, logged meals and quick meals. There is no route here to post a meal: one is
 * logged by '/inventory/cook' when servings are given.
 */
export const mealRoutes: Routes = (api, services) => {
  const { get, post, put, patch, remove } = kitchenRoutes(api, services);
  get('/nutrition/goal', ({ meals }) => meals.goal());
  put('/nutrition/goal', async ({ meals }, c) => meals.setGoal(await readBody(c, body.goal)));
  get('/nutrition/meal', ({ meals }, c) => meals.ofDay(readQuery(c, body.dayQuery).day));
  remove('/nutrition/meal/:id', ({ meals }, c) => meals.remove(id(c)));

  get('/quick-meal/', ({ meals }) => meals.quickMeals());
  get('/quick-meal/:id', ({ meals }, c) => meals.quickMeal(id(c)));
  post('/quick-meal/', async ({ meals }, c) =>
    meals.addQuickMeal(await readBody(c, body.quickMeal)),
  );
  patch('/quick-meal/:id', async ({ meals }, c) =>
    meals.changeQuickMeal(id(c), await readBody(c, body.quickMeal)),
  );
  remove('/quick-meal/:id', ({ meals }, c) => meals.removeQuickMeal(id(c)));
  // The quick meal's id comes in the body, not in the path.
  post('/inventory/quick-consume', async ({ meals }, c) =>
    meals.eatQuickMeal((await readBody(c, body.ofQuickMeal)).quick_meal_id),
  );
};

/**
 * Covers receipts and barcodes. The two image routes only propose lines or products; the import
 * and stock routes are the ones that write.
 */
export const scanRoutes: Routes = (api, services) => {
  const { post } = kitchenRoutes(api, services);
  api.post('/scan/receipt', async (c) => {
    // Awaited so that a failed upload ends the request before the answer. The image itself does
    // not affect the lines returned.
    await readUpload(c, 'image');
    return c.json({ data: { candidates: sampleReceiptLines } });
  });
  post('/scan/barcode', async ({ catalog }, c) => {
    await readUpload(c, 'image');
    // Matches are sought among this user's own products, which is why this route needs a kitchen
    // and the receipt one does not.
    return { products: sampleBarcodeMatches(catalog.products()) };
  });
  post('/scan/receipt/import', async ({ trips }, c) =>
    trips.importReceipt(await readBody(c, body.receipt)),
  );
  post('/scan/barcode/stock', async ({ catalog, stock }, c) => {
    // The product id is split off because a batch is stored by ingredient. The fields set after
    // the spread win over any of the same name in the body.
    const { product_id, ...batch } = await readBody(c, body.scannedStock);
    return stock.add({
      ...batch,
      ingredient_id: catalog.ingredientOfProduct(product_id),
      notes: null,
    });
  });
};
