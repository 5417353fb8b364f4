/*
 * Holds a fixed set of recipes, keyed by name, whose ingredients refer to the sample foods. The
 * literal is checked against the recipe shape while its exact names are kept, and those names then
 * type the exported record. Amounts carry no unit of their own: they are read in the unit of the
 * food they name. The cooking steps are plain text, so nothing ties the foods, times or amounts in
 * them to the structured fields.
 */
import type { Amounts, FoodName } from './sampleFoods.ts';

export interface SampleRecipe {
  by?: string;
  about?: string;
  /**
   * The number of portions that the amounts in needs make together. Lentil soup takes 400 g of
   * lentils for 4, so 100 g a portion.
   */
  serves: number;
  /**
   * The two parts are separate, not a total and a share of it: lentil soup has 15 and 45, an hour
   * in all. A dish without cooking has 0 as its second number, as the chickpea salad does.
   */
  minutes: [preparing: number, cooking: number];
  /**
   * Free text, so a misspelled tag compiles and simply becomes another tag.
   */
  tags: string[];
  /**
   * Check the food's unit before writing a number. In the lemon chicken, Potatoes: 1 is a
   * kilogram, Lemons: 2 is two pieces and Garlic: 15 is grams.
   */
  needs: Amounts;
  /**
   * Holds one food at most. The type doesn't require it to be in needs as well, but the lentil
   * soup lists its parsley in both, which is where the amount comes from.
   */
  optional?: FoodName;
  /**
   * Steps may use things that needs leaves out, such as the water in the soup. Numbers in the text
   * stay as they are when serves or needs is edited, so change them together.
   */
  steps: string[];
  notes?: string;
  saved?: boolean;
}

/**
 * Checked with satisfies at the end instead of annotated here. A misspelled food or a missing
 * field is still an error, but the names stay literal, where an annotation with string keys would
 * reduce them to string.
 */
const recipes = {
  'Porridge with banana': {
    serves: 1,
    minutes: [2, 6],
    tags: ['breakfast', 'vegetarian', 'quick'],
    needs: { Oats: 70, Milk: 250, Bananas: 1, Walnuts: 15 },
    steps: [
      'Simmer the oats in the milk for five minutes, stirring.',
      'Slice the banana over it and crumble on the walnuts.',
    ],
  },
  'Spinach and feta omelette': {
    by: 'Eleni Varda',
    about: 'Lunch in ten minutes, and the best end for a bag of spinach.',
    serves: 1,
    minutes: [4, 6],
    tags: ['vegetarian', 'quick'],
    needs: { Eggs: 3, Spinach: 100, Feta: 50, Butter: 10, Bread: 80 },
    steps: [
      'Wilt the spinach in the butter.',
      'Beat the eggs, pour them over, and draw the edges in until nearly set.',
      'Crumble on the feta, fold, and eat with the bread.',
    ],
    saved: true,
  },
  'Lentil soup': {
    by: 'Eleni Varda',
    about: 'A pot on Sunday feeds half the week.',
    serves: 4,
    minutes: [15, 45],
    tags: ['soup', 'vegan', 'freezes well'],
    needs: {
      Lentils: 400,
      Onions: 1,
      Carrots: 200,
      Garlic: 10,
      'Tinned tomatoes': 400,
      'Olive oil': 60,
      Parsley: 15,
    },
    optional: 'Parsley',
    steps: [
      'Soften the chopped onion, carrots and garlic in the oil.',
      'Add the lentils, the tomatoes and a litre and a half of water.',
      'Simmer for 40 minutes, until the lentils give way.',
      'Season, and scatter with parsley if there is some.',
    ],
    notes: 'Better the next day, with a spoonful of vinegar.',
    saved: true,
  },
  'Spaghetti with tomato sauce': {
    serves: 2,
    minutes: [5, 20],
    tags: ['pasta', 'vegetarian', 'quick'],
    needs: { Pasta: 250, 'Tinned tomatoes': 400, Garlic: 10, 'Olive oil': 30, Parmesan: 30 },
    steps: [
      'Warm the sliced garlic in the oil, add the tomatoes and let them thicken.',
      'Boil the pasta, and keep a cup of its water.',
      'Toss the two together, loosen with the water, and grate the cheese over.',
    ],
  },
  'Chickpea salad': {
    by: 'Tomás Reis',
    serves: 2,
    minutes: [15, 0],
    tags: ['salad', 'vegetarian', 'packed lunch'],
    needs: { Chickpeas: 400, Tomatoes: 300, Cucumber: 1, Feta: 100, Lemons: 1, 'Olive oil': 30 },
    steps: [
      'Rinse the chickpeas. Dice the tomatoes and the cucumber.',
      'Dress with lemon and oil, and fold in the feta.',
    ],
  },
  'Lemon chicken with potatoes': {
    by: 'Eleni Varda',
    about: 'One tin, and the oven does the rest.',
    serves: 3,
    minutes: [15, 75],
    tags: ['oven', 'sunday'],
    needs: { 'Chicken thighs': 600, Potatoes: 1, Lemons: 2, Garlic: 15, 'Olive oil': 45 },
    steps: [
      'Heat the oven to 190 °C. Cut the potatoes into wedges.',
      'Turn chicken and potatoes in the oil, lemon juice and garlic. Add a glass of water.',
      'Roast for an hour and a quarter, turning the potatoes once.',
    ],
    saved: true,
  },
  'Salmon with broccoli and rice': {
    by: 'Tomás Reis',
    serves: 2,
    minutes: [10, 20],
    tags: ['fish', 'weeknight'],
    needs: { Salmon: 300, Broccoli: 500, Rice: 160, Lemons: 1, 'Olive oil': 15 },
    steps: [
      'Put the rice on, and steam the broccoli over it for the last five minutes.',
      'Fry the salmon skin down for five minutes, then one on the other side.',
      'Squeeze the lemon over everything.',
    ],
  },
  'Mushroom risotto': {
    by: 'Nora Lindqvist',
    serves: 3,
    minutes: [10, 30],
    tags: ['vegetarian', 'rice'],
    needs: { Rice: 280, Mushrooms: 400, Onions: 1, Butter: 40, Parmesan: 50 },
    steps: [
      'Brown the mushrooms in half the butter and set them aside.',
      'Soften the onion, stir in the rice, then add hot water a ladle at a time for 18 minutes.',
      'Beat in the mushrooms, the cheese and the rest of the butter.',
    ],
  },
  Shakshuka: {
    by: 'Nora Lindqvist',
    serves: 2,
    minutes: [10, 25],
    tags: ['vegetarian', 'one pan'],
    needs: {
      Eggs: 4,
      'Red peppers': 2,
      Onions: 1,
      'Tinned tomatoes': 400,
      Cumin: 4,
      'Olive oil': 30,
      Bread: 160,
    },
    steps: [
      'Fry the onion and peppers slowly with the cumin.',
      'Add the tomatoes and cook until thick.',
      'Break the eggs into hollows, cover, and give them six minutes.',
    ],
  },
  'Baked cod with summer vegetables': {
    by: 'Tomás Reis',
    about: 'For the first guests in the flat at the harbour.',
    serves: 4,
    minutes: [20, 45],
    tags: ['fish', 'oven', 'guests'],
    needs: {
      Cod: 700,
      Aubergines: 1,
      Courgettes: 2,
      'Red peppers': 2,
      Tomatoes: 500,
      'Olive oil': 60,
      Basil: 1,
    },
    steps: [
      'Roast the vegetables in the oil at 200 °C for half an hour.',
      'Lay the cod on top and bake for 12 minutes more.',
      'Tear the basil over it.',
    ],
  },
} satisfies Record<string, SampleRecipe>;

export type RecipeName = keyof typeof recipes;

/**
 * Widens the values but not the names. In the literal's own type, a recipe without saved or notes
 * has no such property, so code that goes through the recipes could not read it. Here the optional
 * fields can be read on each of them.
 */
export const sampleRecipes: Record<RecipeName, SampleRecipe> = recipes;
