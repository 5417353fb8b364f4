/*
 * Holds a fixed table of foods with their units, keeping times, nutrition values and, for many, a
 * product to buy. Rows are short positional calls, which one helper turns into labelled objects
 * when the module loads. The table's keys also become a type of food names, so recipes can refer
 * to foods with their spelling checked. Recipe amounts are bare numbers that get their meaning
 * from the unit here, so a changed unit changes what they say.
 */
import type { GroceryUnit, IngredientCategory } from '#/apps/kitchen/records.ts';

export interface SampleFood {
  category: IngredientCategory;
  unit: GroceryUnit;
  /**
   * Null for foods given no limit, such as salt, sugar and honey.
   */
  keeps: number | null;
  /** Calories, protein, carbohydrates and fat, per 100 g or ml, or else per piece. */
  macros: readonly number[];
  /** The product to buy: its size in the food's unit, its price, and its name. */
  pack?: readonly [amount: number, euros: number, name: string];
}

/**
 * The arguments are typed as one tuple, so a row is checked by position. A row without a pack
 * still gets that key, with the value undefined. This const must stand above the table, which
 * calls it while the module loads.
 */
const food = (...[category, unit, keeps, macros, pack]: FoodRow): SampleFood => ({
  category,
  unit,
  keeps,
  macros,
  pack,
});
/**
 * Position alone gives a number its meaning. In the row for eggs, 21 is how long they keep, 77 is
 * the calories in one egg, and the pack is 6 eggs for 2.49 euros. An empty list, as for basil,
 * gives no nutrition values, while salt has four zeros as its values.
 */
type FoodRow = [IngredientCategory, GroceryUnit, number | null, number[], SampleFood['pack']?];

/**
 * Being const keeps the literal type, which the category parameter needs. With let it would widen
 * to string and the rows would not compile.
 */
const vegetable = 'produce_vegetable';
const fruit = 'produce_fruit';

/**
 * There is no type annotation, because one with string keys would lose the exact names. Potatoes
 * are counted in kg, so their pack of 2.5 means 2.5 kg for 2.99 euros.
 */
export const sampleFoods = {
  Aubergines: food(vegetable, 'piece', 7, [69, 3, 9, 0.6]),
  Broccoli: food(vegetable, 'g', 5, [34, 2.9, 3, 0.4], [500, 1.79, 'Broccoli crown']),
  Carrots: food(vegetable, 'g', 21, [38, 0.7, 7.5, 0.2], [1000, 1.29, 'Carrots, bag']),
  Courgettes: food(vegetable, 'piece', 7, [34, 2.4, 4, 0.6]),
  Cucumber: food(vegetable, 'piece', 7, [42, 1.8, 6.9, 0.3], [1, 0.79, 'Long cucumber']),
  Garlic: food(vegetable, 'g', 60, [125, 6, 22, 0.4], [200, 1.49, 'Garlic, net']),
  Mushrooms: food(vegetable, 'g', 4, [24, 2.8, 1.5, 0.3], [400, 2.19, 'Chestnut mushrooms']),
  Onions: food(vegetable, 'piece', 40, [42, 1.2, 7.7, 0.2], [8, 1.39, 'Yellow onions, net']),
  Potatoes: food(vegetable, 'kg', 35, [78, 2, 16, 0.1], [2.5, 2.99, 'Waxy potatoes']),
  'Red peppers': food(vegetable, 'piece', 9, [45, 1.5, 8, 0.4], [3, 2.29, 'Red peppers, three']),
  Spinach: food(vegetable, 'g', 4, [25, 2.7, 1.5, 0.4], [250, 1.89, 'Baby spinach']),
  Tomatoes: food(vegetable, 'g', 6, [19, 0.9, 3, 0.2], [500, 1.99, 'Vine tomatoes']),
  Apples: food(fruit, 'piece', 21, [78, 0.5, 18, 0.3]),
  Bananas: food(fruit, 'piece', 6, [108, 1.3, 24, 0.4], [5, 1.45, 'Bananas, bunch']),
  Lemons: food(fruit, 'piece', 21, [22, 0.6, 2, 0.2], [4, 1.59, 'Unwaxed lemons']),
  Oranges: food(fruit, 'piece', 14, [68, 1.2, 13, 0.3]),
  Butter: food('dairy', 'g', 45, [745, 0.7, 0.7, 82], [250, 2.39, 'Unsalted butter']),
  Eggs: food('dairy', 'piece', 21, [77, 6.9, 0.3, 5.4], [6, 2.49, 'Free-range eggs, six']),
  Feta: food('dairy', 'g', 20, [275, 15, 1, 23], [200, 2.69, 'Barrel-aged feta']),
  'Greek yogurt': food('dairy', 'g', 12, [115, 5.5, 4, 8.5], [500, 2.29, 'Strained yogurt']),
  Milk: food('dairy', 'ml', 7, [65, 3.3, 4.7, 3.6], [1000, 1.19, 'Whole milk']),
  Parmesan: food('dairy', 'g', 60, [405, 33, 0, 30], [200, 4.49, 'Parmesan wedge']),
  'Beef mince': food('meat', 'g', 2, [210, 19, 0, 15], [500, 5.49, 'Lean beef mince']),
  'Chicken thighs': food(
    'poultry',
    'g',
    2,
    [160, 18.5, 0, 9.5],
    [600, 5.99, 'Boneless chicken thighs'],
  ),
  Cod: food('seafood', 'g', 2, [78, 18, 0, 0.6]),
  Salmon: food('seafood', 'g', 2, [195, 20.5, 0, 12.5], [300, 6.9, 'Salmon fillets, two']),
  Bread: food('grain', 'g', 5, [245, 9, 44, 1.8], [750, 3.4, 'Sourdough loaf']),
  Oats: food('grain', 'g', 300, [370, 13, 59, 7], [1000, 1.69, 'Rolled oats']),
  Pasta: food('grain', 'g', 600, [355, 12.5, 70, 1.6], [500, 1.29, 'Spaghetti']),
  Rice: food('grain', 'g', 600, [352, 7, 78, 0.8], [1000, 2.49, 'Round-grain rice']),
  Chickpeas: food('legume', 'g', 700, [140, 8, 18, 2.6], [400, 0.89, 'Chickpeas, tin']),
  Lentils: food('legume', 'g', 500, [330, 25, 48, 1.4], [500, 1.79, 'Brown lentils']),
  Almonds: food('nut', 'g', 180, [600, 21, 8, 52]),
  Walnuts: food('nut', 'g', 180, [700, 14, 7, 67], [200, 2.99, 'Walnut halves']),
  'Black pepper': food('spice', 'g', null, []),
  Cinnamon: food('spice', 'g', null, [250, 4, 28, 1.2]),
  Cumin: food('spice', 'g', null, [400, 18, 34, 22], [50, 1.49, 'Ground cumin']),
  Salt: food('spice', 'g', null, [0, 0, 0, 0]),
  Basil: food('herb', 'bunch', 5, []),
  Parsley: food('herb', 'g', 6, [40, 3.5, 3.5, 0.6]),
  'Olive oil': food('oil', 'ml', 500, [820, 0, 0, 91], [750, 8.99, 'Extra virgin olive oil']),
  Mustard: food('condiment', 'g', 300, [150, 7, 4, 11]),
  Honey: food('sweetener', 'g', null, [325, 0.4, 81, 0], [450, 5.49, 'Thyme honey']),
  Sugar: food('sweetener', 'g', null, [400, 0, 100, 0]),
  Coffee: food('beverage', 'g', 120, [], [500, 7.9, 'House blend beans']),
  Flour: food('baking', 'g', 300, [350, 10, 73, 1], [1000, 0.99, 'Plain flour']),
  'Frozen peas': food('frozen', 'g', 300, [75, 5.5, 9, 0.5], [750, 1.99, 'Garden peas']),
  'Tinned tomatoes': food(
    'canned',
    'g',
    700,
    [22, 1.1, 3.5, 0.2],
    [400, 0.79, 'Chopped tomatoes, tin'],
  ),
  'Dark chocolate': food('snack', 'g', 300, [570, 8, 33, 42]),
};

/**
 * A new row extends this type by itself, and a renamed one makes recipes with the old name fail to
 * compile.
 */
export type FoodName = keyof typeof sampleFoods;

/** Amounts, each in the food's unit. */
export type Amounts = Partial<Record<FoodName, number>>;
