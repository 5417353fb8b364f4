/*
 * Fills one user's kitchen through the Kitchen's own catalog, stock, cookbook and trips. The
 * ingredients come first, because batches, products, recipes and trips all draw on the list
 * `needs`. The Kitchen reads its clock through the variable `now`, so the last loop can date what
 * it writes by moving that variable.
 */
import { ingredientCategories, storagePlaces } from '#/apps/kitchen/records.ts';
import type { Sample } from '#server/family.ts';
import { Kitchen } from '#server/kitchen/kitchen.ts';
import { sampleFoods } from '#server/kitchen/sampleFoods.ts';
import { sampleDays, seededRandom } from '#server/sampling.ts';

/**
 * 1,000 ingredients, 500 products, 500 batches, 600 recipes, 20,000 stock events, 300 past trips, and
 * "Big shop": 60 items, under way.
 */
export const writeKitchenYears: Sample = (services, userId) => {
  const { at } = sampleDays(services);
  const random = seededRandom('kitchen');
  let now = services.now();
  const { catalog, stock, cookbook, trips } = new Kitchen({ ...services, now: () => now }, userId);
  const names = Object.keys(sampleFoods);
  const times = <T>(length: number, make: (index: number) => T) =>
    Array.from({ length }, (_, index) => make(index));

  const needs = times(1000, (index) => {
    const { id } = catalog.addIngredient({
      name: `${random.pick(names)} ${index}`,
      category: random.pick(ingredientCategories).value,
      default_unit: 'g',
      default_shelf_life_days: random.between(2, 200),
      notes: null,
    });
    return { ingredient_id: id, quantity: { amount: 250, unit: 'g' as const } };
  });
  // A run of `count` neighbours, so that no ingredient occurs twice in it. For 60 the start is at
  // most 940, which still leaves 60 of the 1,000.
  const someNeeds = (count: number) =>
    needs.slice(random.between(0, needs.length - count)).slice(0, count);
  const addBatch = (need = random.pick(needs)) =>
    stock.add({
      ...need,
      location: random.pick(storagePlaces).value,
      expires_at: null,
      notes: null,
    });
  const addTrip = (name: string, count: number) => {
    const items = someNeeds(count).map((need) => ({ ...need, planned_cost: '2.50' }));
    return trips.start(
      trips.add({ name, retailer_type: 'supermarket', retailer_name: null, notes: null }, items).id,
    );
  };

  for (const [index, need] of needs.slice(0, 500).entries()) {
    addBatch(need);
    const { ingredient_id, quantity: default_quantity } = need;
    catalog.addProduct({
      ingredient_id,
      default_quantity,
      name: `Pack ${index}`,
      brand: 'Dyke Farm',
      barcode: null,
      notes: null,
    });
  }
  times(600, (index) =>
    cookbook.add(
      {
        name: `${random.pick(names)} dish ${index}`,
        creator_name: `Cook ${index % 20}`,
        description: null,
        servings: 4,
        prep_time_minutes: 15,
        cook_time_minutes: 30,
        tags: ['weeknight', `tag ${index % 30}`],
        instructions: ['Chop everything.', 'Cook it slowly.', 'Season and serve.'],
        notes: null,
        source_url: null,
      },
      someNeeds(8),
    ),
  );
  // Must come before the loop below, while the clock still shows the present.
  addTrip('Big shop', 60);
  times(300, (index) => {
    // The clock jumps back four days per trip: index 0 is 1 day ago, index 299 is 1,197 days ago.
    now = new Date(at(index * 4 + 1, '18:00'));
    trips.complete(addTrip(`Shop ${index}`, 12).id);
    // Each batch is added with 250 g and consumed whole, so these 9,900 pairs add events but leave
    // nothing in stock.
    times(33, () => stock.consume(addBatch().id, 250, null));
  });
};
