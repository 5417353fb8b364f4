/*
 * Searches a small built-in food table and turns one of its rows into nutrition facts. The rows
 * hold numbers as text and are converted once, on loading, into `foods`, which both functions
 * read. Search text and names pass through the same `plain`, so that case, accents and ligatures
 * don't matter. A food is found by name first, and its code then leads to its nutrition.
 */
import { parseNonNegativeNumber } from '#/apps/kitchen/amounts.ts';
import type { NutritionFacts, ReferenceFood } from '#/apps/kitchen/catalog/records.ts';
import { found, Refusal } from '../family.ts';

/** Foods whose English or French name contains every word of the search. */
export function searchReference(search: string): ReferenceFood[] {
  // "Tomatoes" must find "Tomato", and "eggs" must find "Egg".
  const words = plain(search)
    .split(/[^a-z]+/)
    .filter(Boolean)
    .map((word) => word.replace(/(?<=...)e?s$/, ''));
  // Without words, `every` would be true for each food and return the whole table. Words match
  // anywhere in a name, also inside longer words. An ending is cut only after at least three
  // characters: "eggs" becomes "egg", but "gas" stays.
  return words.length
    ? foods.filter(({ name }) => words.every((word) => plain(name).includes(word)))
    : [];
}

export function referenceNutrition(code: string): NutritionFacts {
  const food = found(
    foods.find((one) => one.code === code),
    'Food',
  );
  // One unreadable value, such as the "traces" of fat in tomato juice, refuses the whole food, so
  // that an unknown value isn't counted as 0.
  const value = (text: string) => {
    const number = parseNonNegativeNumber(text);
    if (number === null) throw new Refusal(422, 'Some values of this food are not known.');
    return number;
  };
  // The values in the table are per 100 g, and `Catalog.macrosOf` scales from this basis.
  return {
    basis_quantity: { amount: 100, unit: 'g' },
    calories_kcal: value(food.calories),
    protein_g: value(food.protein),
    carbohydrates_g: value(food.carbohydrates),
    fat_g: value(food.fat),
    source: {
      food_id: code,
      food_name: food.name,
      provider: 'Sample reference',
      version: `of ${foods.length} foods`,
      url: '',
    },
  };
}

/**
 * Lower case comes first, so that only the small "œ" needs replacing; normalizing doesn't split
 * it. NFD does split "é" into "e" and a mark, which is then removed. "Œuf" becomes "oeuf".
 */
const plain = (text: string) =>
  text.toLowerCase().replace('œ', 'oe').normalize('NFD').replace(/\p{M}/gu, '');

/** A sample instead of a complete food table: rounded, typical values per 100 g. */
const rows = [
  ['Almond', 'amande', '600', '21', '8', '52'],
  ['Apple, raw', 'pomme, crue', '52', '0,3', '12', '0,2'],
  ['Aubergine, raw', 'aubergine, crue', '23', '1', '3', '0,2'],
  ['Banana, raw', 'banane, crue', '90', '1,1', '20', '0,3'],
  ['Beef, minced, raw', 'bœuf haché, cru', '210', '19', '0', '15'],
  ['Bread, wholemeal', 'pain complet', '245', '9', '44', '1,8'],
  ['Broccoli, raw', 'brocoli, cru', '34', '2,9', '3', '0,4'],
  ['Butter, unsalted', 'beurre doux', '745', '0,7', '0,7', '82'],
  ['Butter, light', 'beurre allégé', '375', '1,5', '2', '40'],
  ['Carrot, raw', 'carotte, crue', '38', '0,7', '7,5', '0,2'],
  ['Chicken thigh, raw', 'cuisse de poulet, crue', '160', '18,5', '0', '9,5'],
  ['Chickpea, cooked', 'pois chiche, cuit', '140', '8', '18', '2,6'],
  ['Chocolate, dark', 'chocolat noir', '570', '8', '33', '42'],
  ['Cod, raw', 'cabillaud, cru', '78', '18', '0', '0,6'],
  ['Courgette, raw', 'courgette, crue', '17', '1,2', '2', '0,3'],
  ['Cucumber, raw', 'concombre, cru', '14', '0,6', '2,3', '0,1'],
  ['Egg, raw', 'œuf, cru', '140', '12,5', '0,5', '9,8'],
  ['Feta', 'feta', '275', '15', '1', '23'],
  ['Flour, wheat', 'farine de blé', '350', '10', '73', '1'],
  ['Garlic, raw', 'ail, cru', '125', '6', '22', '0,4'],
  ['Greek yogurt', 'yaourt à la grecque', '115', '5,5', '4', '8,5'],
  ['Honey', 'miel', '325', '0,4', '81', '0'],
  ['Lemon, raw', 'citron, cru', '28', '0,8', '2,5', '0,3'],
  ['Lentil, dried', 'lentille, sèche', '330', '25', '48', '1,4'],
  ['Lentil, cooked', 'lentille, cuite', '120', '9,5', '16', '0,5'],
  ['Milk, whole', 'lait entier', '65', '3,3', '4,7', '3,6'],
  ['Mushroom, raw', 'champignon, cru', '24', '2,8', '1,5', '0,3'],
  ['Oats, rolled', 'flocons d’avoine', '370', '13', '59', '7'],
  ['Olive oil', 'huile d’olive', '900', '0', '0', '100'],
  ['Onion, raw', 'oignon, cru', '38', '1,1', '7', '0,2'],
  ['Orange, raw', 'orange, crue', '45', '0,8', '8,5', '0,2'],
  ['Parmesan', 'parmesan', '405', '33', '0', '30'],
  ['Pasta, dried', 'pâtes sèches', '355', '12,5', '70', '1,6'],
  ['Potato, raw', 'pomme de terre, crue', '78', '2', '16', '0,1'],
  ['Rice, white, raw', 'riz blanc, cru', '352', '7', '78', '0,8'],
  ['Salmon, raw', 'saumon, cru', '195', '20,5', '0', '12,5'],
  ['Spinach, raw', 'épinard, cru', '25', '2,7', '1,5', '0,4'],
  ['Sugar, white', 'sucre blanc', '400', '0', '100', '0'],
  ['Tomato, raw', 'tomate, crue', '19', '0,9', '3', '0,2'],
  ['Tomato juice', 'jus de tomate', '20', '0,8', '3,5', 'traces'],
  ['Walnut', 'noix', '700', '14', '7', '67'],
] as const;

/**
 * Built while the module loads, so `plain` and `rows` must be defined above. The code comes from
 * the English name, with each run of other characters as one hyphen: "Apple, raw" gives
 * "sample-apple-raw". Renaming a food therefore changes its code, and two equal English names
 * would share one, of which `referenceNutrition` finds the first.
 */
const foods = rows.map(
  ([english, french, calories, protein, carbohydrates, fat]): ReferenceFood => ({
    code: `sample-${plain(english).replace(/\W+/g, '-')}`,
    name: `${english} (${french})`,
    complete: [calories, protein, carbohydrates, fat].every(
      (text) => parseNonNegativeNumber(text) !== null,
    ),
    calories,
    protein,
    carbohydrates,
    fat,
  }),
);
