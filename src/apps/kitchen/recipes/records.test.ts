/*
 * Checks two plain text results of the recipe records: the amount still to buy, and the recipe as
 * shared text.
 */
import { expect, test } from 'vitest';
import { type Recipe, recipeShareText, shortfallText } from './records.ts';

// Unknown stock counts as none, a surplus is cut off at zero (500 − 600 gives "0 g"), and an unset
// need wins over any stock.
test.each([
  [500, 200, '300 g'],
  [500, null, '500 g'],
  [500, 600, '0 g'],
  [null, 200, 'Amount not set'],
])('with %s g needed and %s in stock, the amount to buy is "%s"', (amount, available, text) => {
  const required = { amount, unit: 'g' as const };
  expect(shortfallText({ ingredient_id: 1, ingredient_name: 'Rice', required, available })).toBe(
    text,
  );
});

// Servings of 0 and an ingredient without an amount must leave no gap or stray line. The cast lets
// each row give just the fields it is about.
test.each([
  [{}, 'Toast'],
  [{ instructions: ['Slice.', 'Toast.'], servings: 0 }, 'Toast\n\nMethod:\n1. Slice.\n2. Toast.'],
  [
    {
      creator_name: 'Nora',
      servings: 2,
      source_url: 'https://cooks.example',
      ingredients: [{ ingredient_name: 'Salt', quantity: { amount: null }, optional: true }],
    },
    'Toast\n\nBy Nora\n\nServes 2\n\nIngredients:\n- Salt (optional)\n\nSource: https://cooks.example',
  ],
])('a shared recipe contains only the parts that it has: %#', (given, text) => {
  expect(recipeShareText({ name: 'Toast', ingredients: [], ...given } as Recipe)).toBe(text);
});
