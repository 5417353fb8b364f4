/*
 * Tests the kitchen through its API, from the request to the answer, on a test server that is
 * connected anew for each test. The helpers shorten requests and turn stock into readable texts.
 * Before each test there are two ingredients and a pancake recipe for 3 servings, with 500 g of
 * flour and 4 eggs, and the amounts in the tests are worked out from these. The expected dates
 * assume that today is 9 March 2026.
 */
import { beforeEach, expect, test } from 'vitest';
import { type ApiRequestConfig, apiRequest } from '#/api/apiRequest.ts';
import { readData } from '#/api/appData.ts';
import type { Cookability, Recipe, RecipeSuggestions } from '#/apps/kitchen/recipes/records.ts';
import type { ShoppingTrip } from '#/apps/kitchen/shopping/records.ts';
import type { StockBatch, StockEvent } from '#/apps/kitchen/stock/records.ts';
import { connectToTestServer, signIn } from '../testBed.ts';
import { searchReference } from './foodReference.ts';
import { recipeOfNotes } from './pastedRecipe.ts';

const read = <T>(path: string) => readData<T>(`/api/v1/grocery${path}`);

/**
 * Unwraps `data` from the answer, and allows for an answer without a body. The default type fits
 * requests of which only the new id matters.
 */
async function send<T = { id: string }>(
  path: string,
  data?: object,
  method: ApiRequestConfig['method'] = 'POST',
) {
  return (await apiRequest<{ data: T }>({ url: `/api/v1/grocery${path}`, method, data }))?.data;
}

const addIngredient = async (name: string, default_shelf_life_days: number | null = null) =>
  (
    await send('/ingredient', {
      name,
      category: 'other',
      default_unit: 'g',
      default_shelf_life_days,
      notes: null,
    })
  ).id;

/**
 * Without a day no expiry is sent, which leaves it to the shelf life of the ingredient. Noon in
 * UTC is the same date in nearly all time zones.
 */
const addBatch = (ingredient_id: string, amount: number, unit: string, day?: string) =>
  send('/inventory/batch', {
    ingredient_id,
    quantity: { amount, unit },
    location: 'fridge',
    expires_at: day && `${day}T12:00:00.000Z`,
  });

/**
 * Keeps the order of the answer, so the tests also check how batches are sorted.
 */
const inStock = async () =>
  (await read<StockBatch[]>('/inventory/batch')).map(
    ({ ingredient_name, remaining_quantity: { amount, unit } }) =>
      `${amount} ${unit} ${ingredient_name}`,
  );

/**
 * Matches a part of the message, so that a test can tell one refusal from another.
 */
const refusal = (detail: RegExp) => ({ detail: expect.stringMatching(detail) });

let flour: string;
let eggs: string;
let pancakes: string;

// Signing in and adding the ingredients must follow the connection, since they are requests to
// that server.
beforeEach(async () => {
  connectToTestServer({ sample: false });
  await signIn();
  flour = await addIngredient('Flour');
  eggs = await addIngredient('Eggs', 21);
  // The optional fields of a recipe are sent as null instead of being left out.
  const nothingMore = [
    'creator_name',
    'description',
    'prep_time_minutes',
    'cook_time_minutes',
    'tags',
    'instructions',
    'notes',
    'source_url',
  ].map((name) => [name, null]);
  pancakes = (
    await send('/recipe/', { name: 'Pancakes', servings: 3, ...Object.fromEntries(nothingMore) })
  ).id;
  await send(`/recipe/${pancakes}/ingredient`, {
    ingredient_id: flour,
    quantity: { amount: 500, unit: 'g' },
  });
  await send(`/recipe/${pancakes}/ingredient`, {
    ingredient_id: eggs,
    quantity: { amount: 4, unit: 'piece' },
  });
});

test('cooking takes the stock that expires first, across units, completely or not at all', async () => {
  await addBatch(flour, 1, 'kg', '2026-06-01');
  await addBatch(flour, 200, 'g', '2026-03-10');
  // A pack has no known number of pieces, so it doesn't count towards the 4 eggs.
  await addBatch(eggs, 1, 'pack');
  await expect(send('/inventory/cook', { recipe_id: pancakes })).rejects.toMatchObject(
    refusal(/another 4 piece of Eggs/),
  );
  // The flour is untouched, although its line comes before the eggs that caused the refusal. The
  // pack has no date of its own, but 21 days of shelf life put it between the two bags.
  expect(await inStock()).toEqual(['200 g Flour', '1 pack Eggs', '1 kg Flour']);

  await addBatch(eggs, 1, 'dozen', '2026-03-20');
  const honey = await addIngredient('Honey');
  await send(`/recipe/${pancakes}/ingredient`, {
    ingredient_id: honey,
    quantity: { amount: 1, unit: 'tbsp' },
    optional: true,
  });
  expect(await read(`/recipe/${pancakes}/cookability`)).toMatchObject({
    can_cook_now: true,
    missing: [{ ingredient_name: 'Honey' }],
  });
  await send('/inventory/cook', { recipe_id: pancakes });
  // Two events for flour, 200 g from the bag that expires first and 300 g from the other, and one
  // for eggs. The missing honey is optional and leaves none.
  expect(await read<StockEvent[]>('/inventory/activity?activity_type=cooked')).toHaveLength(3);
  // Using thirds of a dozen leaves no remainder.
  await addBatch(flour, 300, 'g');
  // The 700 g of flour left and the 300 g added are enough for exactly two more rounds, and the
  // dozen eggs for three in all.
  await send('/inventory/cook', { recipe_id: pancakes });
  await send('/inventory/cook', { recipe_id: pancakes });
  expect(await inStock()).toEqual(['1 pack Eggs']);

  // A tablespoon has 15 ml.
  for (const [more, insufficient] of [
    [14, [{ ingredient_name: 'Honey' }]],
    [1, []],
  ] as const) {
    // The amounts add up: 14 ml is just short of a spoon, and 1 ml more completes it.
    await addBatch(honey, more, 'ml');
    const cookability = await read<Cookability>(`/recipe/${pancakes}/cookability`);
    // The flour and the eggs have run out by now, so the honey is looked at alone.
    const ofHoney = cookability.insufficient.filter((line) => line.ingredient_name === 'Honey');
    expect(ofHoney).toMatchObject(insufficient);
  }
});

test('the displayed amount can be used up, and no remainder is kept that would be shown as 0', async () => {
  const use = (id: string, amount: number) => send(`/inventory/batch/${id}/consume`, { amount });
  // 0.875 is shown as 0.88, so asking for 0.88 must empty the bag although it is slightly more
  // than there is.
  const bag = await addBatch(flour, 0.875, 'kg');
  await expect(use(bag.id, 0.89)).rejects.toMatchObject(refusal(/Only 0.88 kg/));
  await use(bag.id, 0.88);
  const box = await addBatch(eggs, 1, 'dozen');
  await addBatch(flour, 1, 'kg');
  await send('/inventory/cook', { recipe_id: pancakes });
  await send('/inventory/cook', { recipe_id: pancakes });
  // Twice 4 eggs leave 4 of 12, a third of a dozen. Using the displayed 0.33 would leave about
  // 0.003, which must disappear.
  expect(await inStock()).toEqual([expect.stringMatching(/^0.33\d+ dozen Eggs/)]);
  await use(box.id, 0.33);
  expect(await inStock()).toEqual([]);
});

test('a meal is only logged if every line has nutrition', async () => {
  // Exactly enough for one round, so the second attempt can succeed only if the refused one took
  // nothing.
  await addBatch(flour, 500, 'g');
  await addBatch(eggs, 4, 'piece');
  const cook = () => send('/inventory/cook', { recipe_id: pancakes, log_servings: 2 });
  // Only the flour gets nutrition at first, so the eggs cause the refusal.
  await send(`/ingredient/${flour}/nutrition/reference`, {
    food_code: searchReference('farine')[0]?.code,
  });
  await expect(cook()).rejects.toMatchObject(refusal(/needs nutrition/));

  const basis_quantity = { amount: 1, unit: 'piece' };
  await send(
    `/ingredient/${eggs}/nutrition`,
    { basis_quantity, calories_kcal: 75, protein_g: 7, carbohydrates_g: 0, fat_g: 5 },
    'PUT',
  );
  await cook();
  // Flour gives 5 * 350 and eggs 4 * 75 kcal, together 2050, or 683.3 for each of 3 servings.
  // Protein is 50 + 28 = 78 g, so 26 g per serving and 52 g for the two that were logged.
  expect(await read(`/recipe/${pancakes}/nutrition`)).toMatchObject({
    calories_kcal: 683.3,
    protein_g: 26,
  });
  expect(await read('/nutrition/meal?day=2026-03-09')).toMatchObject([
    { servings: 2, protein_g: 52 },
  ]);
});

test('a suggestion is priced by the latest prices, and has no price while one is missing', async () => {
  const price = async (
    ingredient_id: string,
    amount: number,
    unit: string,
    prices: [number, string][],
  ) => {
    const pack = {
      name: 'Pack',
      brand: null,
      barcode: null,
      notes: null,
      default_quantity: { amount, unit },
    };
    const { id } = await send('/product', { ...pack, ingredient_id });
    for (const [euros, recorded_at] of prices) {
      await send(`/product/${id}/price`, { retailer_name: 'Shop', amount: euros, recorded_at });
    }
  };
  // Nothing is in stock, so both ingredients are missing and the recipe appears among those that
  // are almost cookable.
  const costs = async (query = '') =>
    (await read<RecipeSuggestions>(`/recipe/suggestions${query}`)).almost_cookable.map(
      (idea) => idea.estimated_cost_per_serving_eur,
    );
  // The older price is sent last, so the date has to decide and not the order of the requests.
  await price(flour, 1, 'kg', [
    [2, '2026-03-08'],
    [9, '2026-01-01'],
  ]);
  // The eggs have no price yet: the cost is null, and a cap leaves the recipe out.
  expect([await costs(), await costs('?max_cost_per_serving=5')]).toEqual([[null], []]);
  await price(eggs, 1, 'dozen', [[6, '2026-03-01']]);
  // Half of 2 euros for flour and a third of 6 euros for eggs make 3 euros, or 1.00 per serving. A
  // cap equal to the cost still admits the recipe.
  expect([
    await costs('?max_cost_per_serving=1'),
    await costs('?max_cost_per_serving=0.9'),
  ]).toEqual([['1.00'], []]);
});

test('missing ingredients go on a list, and what was bought into the pantry and the budget', async () => {
  await addBatch(flour, 0.2, 'kg');
  const trip = `/trip/${(await send('/trip/', { name: 'Shop' })).id}`;
  const { items } = await send<ShoppingTrip>(`${trip}/add-recipe-items`, { recipe_id: pancakes });
  // Of the 500 g of flour, 0.2 kg is in stock, and the list asks for the rest in the unit of the
  // recipe.
  expect(items.map((item) => item.quantity.amount)).toEqual([300, 4]);
  const [flourItem, eggItem] = items.map(({ id }) => `${trip}/items/${id}/status`) as [
    string,
    string,
  ];
  const budget = () => read('/trip/budget?month=2026-03-01');

  await send(flourItem, { status: 'pending', planned_cost: '1.10' });
  // A trip must be started before it can be completed.
  await expect(send(`${trip}/complete`)).rejects.toMatchObject({ status: 409 });
  await send(`${trip}/start`);
  await send(flourItem, { status: 'purchased', actual_cost: '0.99' });
  // Skipping after the purchase must keep the 0.99 out of the budget and the flour out of the
  // pantry.
  await send(flourItem, { status: 'skipped' });
  await send(eggItem, { status: 'purchased', actual_cost: '2.20' });
  // Unticked by mistake, and ticked again.
  expect(
    (await send<ShoppingTrip>(eggItem, { status: 'pending' })).items[1]?.actual_cost,
  ).toBeNull();
  // No cost is sent this time, yet 2.20 is spent in the end, so the earlier cost has to come back
  // with the tick.
  await send(eggItem, { status: 'purchased' });
  // While the trip is open its purchases aren't spent yet, and the planned cost of the flour still
  // counts.
  expect(await budget()).toMatchObject({ amount: '0.00', spent: '0.00', planned: '1.10' });

  await send(`${trip}/complete`);
  expect(await budget()).toMatchObject({ spent: '2.20', planned: '0.00' });
  // The batch gets its date from the shelf life of the eggs, 21 days after 9 March.
  expect(await read('/inventory/expiring-soon?within_days=21')).toMatchObject([
    {
      ingredient_name: 'Eggs',
      location: 'pantry',
      estimated_expiry_at: '2026-03-30T12:00:00.000Z',
    },
  ]);
  // A completed trip is final: neither its state nor its items can be changed.
  for (const path of [`${trip}/start`, `${trip}/complete`, `${trip}/cancel`, eggItem]) {
    await expect(send(path, { status: 'pending' })).rejects.toMatchObject({ status: 409 });
  }

  // Two spoons and half a litre are 530 ml, and a cup more is told in the same unit.
  const ingredient_id = await addIngredient('Oil');
  const quantity = { amount: 500, unit: 'ml' };
  await send(`/recipe/${pancakes}/ingredient`, { ingredient_id, quantity });
  const next = `/trip/${(await send('/trip/', { name: 'Next' })).id}`;
  const spoons = { ingredient_id, quantity: { amount: 2, unit: 'tbsp' }, planned_cost: null };
  await send(`${next}/items`, spoons);
  const grow = () => send<ShoppingTrip>(`${next}/add-recipe-items`, { recipe_id: pancakes });
  // The item added by hand grows instead of getting a second line, and takes the unit of the
  // recipe: 2 * 15 + 500.
  expect((await grow()).items[0]?.quantity).toEqual({ amount: 530, unit: 'ml' });
  const line = `/recipe/${pancakes}/ingredient`;
  // The line is replaced by one in cups, so the next request adds 240 ml to the 530 ml.
  await send(`${line}/${ingredient_id}`, undefined, 'DELETE');
  await send(line, { ingredient_id, quantity: { amount: 1, unit: 'cup' } });
  expect((await grow()).items[0]?.quantity).toEqual({ amount: 770, unit: 'ml' });
});

test('a receipt is imported once', async () => {
  // The `purchase_id` stays the same for both imports, which is how the second one is recognized.
  const receipt = {
    purchase_id: crypto.randomUUID(),
    retailer_name: 'Shop',
    purchased_at: '2026-02-28T23:30:00.000Z',
    lines: [
      {
        ingredient_id: eggs,
        quantity: { amount: 6, unit: 'piece' },
        actual_cost: '2.49',
        location: 'fridge',
      },
    ],
  };
  await send('/scan/receipt/import', receipt);
  await send('/scan/receipt/import', receipt);
  expect(await inStock()).toEqual(['6 piece Eggs']);
  // Half past eleven in the evening of 28 February in UTC counts for March, so the month follows
  // the local time zone.
  expect(await read('/trip/budget?month=2026-03-01')).toMatchObject({ spent: '2.49' });
});

test('impossible changes are rejected with a message, and change nothing', async () => {
  const { id } = await addBatch(flour, 100, 'g');
  const quantity = { amount: 1, unit: 'g' };
  // One message gives both reasons, so the user learns at once what stands in the way.
  await expect(send(`/ingredient/${flour}`, undefined, 'DELETE')).rejects.toMatchObject(
    refusal(/in stock and in a recipe/),
  );
  await expect(
    send(`/recipe/${pancakes}/ingredient`, { ingredient_id: flour, quantity }),
  ).rejects.toMatchObject(refusal(/already/));
  await expect(send(`/inventory/batch/${id}/consume`, { amount: 101 })).rejects.toMatchObject(
    refusal(/Only 100 g/),
  );
  // An unknown ingredient must reject the whole quick meal, which the empty list below confirms.
  const items = [{ ingredient_id: 'gone', quantity }];
  await expect(send('/quick-meal/', { name: 'Snack', items })).rejects.toMatchObject({
    status: 404,
  });
  expect(await read('/quick-meal/')).toEqual([]);
  expect((await read<Recipe>(`/recipe/${pancakes}`)).ingredients).toHaveLength(2);
});

test('the sample has recipes that can be cooked or nearly so, and lists in every state', async () => {
  // Replaces the connection made before the test, which had no sample data.
  connectToTestServer();
  await signIn();
  const { cookable, almost_cookable } = await read<RecipeSuggestions>('/recipe/suggestions');
  // At least three recipes in each of the two groups.
  expect(Math.min(cookable.length, almost_cookable.length)).toBeGreaterThan(2);
  expect(new Set((await read<ShoppingTrip[]>('/trip/')).map((trip) => trip.status)).size).toBe(4);
});

// The same recipe twice: first as bare lines, where the steps must be told from the ingredients
// without headings, then with headings, bullets, both styles of numbering and Windows line ends.
// Both must give the same result, without the markers.
test.each([
  'Toast\n2 slices of bread\nbutter\nToast the bread.\nSpread the butter while it is hot',
  '# Toast\r\n\r\nIngredients:\r\n- 2 slices of bread\r\n- butter\r\n\r\nMethod\r\n1. Toast the bread.\r\n2) Spread the butter while it is hot',
])('pasted notes are split: %j', (notes) => {
  expect(recipeOfNotes(notes)).toMatchObject({
    name: 'Toast',
    ingredients: ['2 slices of bread', 'butter'],
    instructions: ['Toast the bread.', 'Spread the butter while it is hot'],
  });
});
