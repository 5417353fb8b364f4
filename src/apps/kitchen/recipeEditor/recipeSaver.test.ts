import { expect, test, vi } from 'vitest';
import { readData } from '#/api/appData.ts';
import { connectToTestServer, signIn } from '#server/testBed.ts';
import { readRecipe } from '../recipes/client.ts';
import type { Recipe } from '../recipes/records.ts';
import { recipeToForm } from './recipeForm.ts';
import { recipeSaver } from './recipeSaver.ts';

async function editLentilSoup() {
  const { requests } = connectToTestServer();
  await signIn();
  const recipes = await readData<Recipe[]>('/api/v1/grocery/recipe/');
  const soup = await readRecipe(recipes.find(({ name }) => name === 'Lentil soup')?.id ?? '');
  requests.length = 0;
  const takeMethods = () => requests.splice(0).map((request) => request.split(' ')[0]);
  return { soup, form: recipeToForm(soup), save: recipeSaver(soup), takeMethods };
}

test('an edit that changes no line sends only the head', async () => {
  const { form, save, takeMethods } = await editLentilSoup();
  await save({ ...form, name: 'Sunday soup' });
  expect(takeMethods()).toEqual(['PATCH']);
});

test('a save that stopped halfway loses no other line, and the next one completes it', async () => {
  const { soup, form, save, takeMethods } = await editLentilSoup();
  // Without the lentils, and with more of the optional parsley.
  const ingredients = form.ingredients
    .slice(1)
    .map((line) => (line.optional ? { ...line, amount: '20' } : line));
  const server = fetch;
  vi.stubGlobal('fetch', (address: string, init: RequestInit) =>
    init.method === 'POST' ? Promise.reject(new TypeError('offline')) : server(address, init),
  );
  await expect(save({ ...form, ingredients })).rejects.toThrow('offline');
  expect(takeMethods()).toEqual(['PATCH', 'DELETE', 'DELETE']);

  vi.stubGlobal('fetch', server);
  await save({ ...form, ingredients });
  expect(takeMethods()).toEqual(['GET', 'PATCH', 'POST']);
  expect((await readRecipe(soup.id)).ingredients).toMatchObject([
    ...soup.ingredients.slice(1, -1),
    { ingredient_name: 'Parsley', quantity: { amount: 20 }, optional: true },
  ]);
});

test('a changed line keeps its place', async () => {
  const { soup, form, save } = await editLentilSoup();
  const ingredients = form.ingredients.map((line, at) =>
    at < 2 ? { ...line, amount: '7' } : line,
  );
  await save({ ...form, ingredients });
  expect((await readRecipe(soup.id)).ingredients).toMatchObject(
    soup.ingredients.map(({ ingredient_name, quantity }, at) => ({
      ingredient_name,
      quantity: at < 2 ? { amount: 7 } : quantity,
    })),
  );
});
