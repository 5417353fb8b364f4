/*
 * Checks which problem of a recipe form is reported first, and what typed text becomes in the body
 * that is sent.
 */
import { describe, expect, test } from 'vitest';
import {
  emptyRecipeForm,
  newRecipeFormLine,
  recipeFormProblem,
  recipeFormToBody,
} from './recipeForm.ts';

const line = (ingredientId: string, amount: string) => ({
  ...newRecipeFormLine(),
  ingredientId,
  amount,
});

describe('the recipe form', () => {
  // The third case has both a bad amount and a repeated ingredient, and the amount wins. The last
  // shows that a decimal comma is accepted and that lines without an ingredient don't prevent
  // saving.
  test.each([
    [' ', [line('a', '')], 'name'],
    ['Soup', [line('a', '0')], 'amount'],
    ['Soup', [line('a', '1'), line('a', 'some')], 'amount'],
    ['Soup', [line('a', '1'), line('a', '2')], 'duplicate'],
    ['Soup', [line('a', '1,5'), line('', '2'), line('', '')], null],
  ])('reports its first problem: %#', (name, ingredients, problem) => {
    expect(recipeFormProblem({ ...emptyRecipeForm, name, ingredients })).toBe(problem);
  });

  test.each([
    [
      { servings: '2.5', prep: '0', cook: '-3' },
      { servings: 2, prep_time_minutes: 0, cook_time_minutes: null },
    ],
    [
      { tags: ' quick,, vegan ', method: ' Chop.\r\n\nFry.' },
      { tags: ['quick', 'vegan'], instructions: ['Chop.', 'Fry.'] },
    ],
    [
      { tags: ' , ', method: '\n', creator: ' ' },
      { tags: null, instructions: [], creator_name: null },
    ],
  ])('sends %o as %o', (typed, sent) => {
    // Compares just the fields named in `sent`; the rest of the body may hold anything.
    expect(recipeFormToBody({ ...emptyRecipeForm, ...typed })).toMatchObject(sent);
  });
});
