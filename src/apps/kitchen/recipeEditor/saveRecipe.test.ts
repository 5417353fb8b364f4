import { expect, test, vi } from 'vitest';
import { readData } from '#/api/appData.ts';
import { connectToTestServer, signIn } from '#server/testBed.ts';
import { addRecipeIngredient, readRecipe, updateRecipe } from '../recipes/client.ts';
import type { Recipe } from '../recipes/records.ts';
import { type RecipeForm, recipeFormToBody, recipeToForm } from './recipeForm.ts';
import { changeRecipe } from './saveRecipe.ts';

async function editLentilSoup() {
  const { requests } = connectToTestServer();
  await signIn();
  const recipes = await readData<Recipe[]>('/api/v1/grocery/recipe/');
  const soup = await readRecipe(recipes.find(({ name }) => name === 'Lentil soup')?.id ?? '');
  requests.length = 0;
  const takeMethods = () => requests.splice(0).map((request) => request.split(' ')[0]);
  const form = recipeToForm(soup);
  const save = (changes: Partial<RecipeForm>) =>
    changeRecipe(soup.id, { from: form, to: { ...form, ...changes } });
  return { soup, form, save, takeMethods };
}

test('an edit that changes no ingredients sends only the other fields', async () => {
  const { save, takeMethods } = await editLentilSoup();
  await save({ name: 'Sunday soup' });
  expect(takeMethods()).toEqual(['GET', 'PATCH']);
});

test('of what the server shows of a recipe, only what it takes is sent back', async () => {
  const { form, save } = await editLentilSoup();
  const server = fetch;
  const sent: unknown[] = [];
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    if (init.method === 'PATCH') sent.push(JSON.parse(String(init.body)));
    const answer = await server(address, init);
    if (init.method !== 'GET') return answer;
    const { data } = await answer.json();
    return Response.json({ data: { ...data, created_at: '2026-03-09T10:00:00Z' } });
  });
  await save({ servings: '6' });
  expect(sent).toEqual([{ ...recipeFormToBody(form), servings: 6 }]);
});

test('an interrupted save keeps all other ingredients, and the next one completes it', async () => {
  const { soup, form, save, takeMethods } = await editLentilSoup();
  // Removes the lentils, and increases the optional parsley.
  const ingredients = form.ingredients
    .slice(1)
    .map((line) => (line.optional ? { ...line, amount: '20' } : line));
  const server = fetch;
  vi.stubGlobal('fetch', (address: string, init: RequestInit) =>
    init.method === 'POST' ? Promise.reject(new TypeError('offline')) : server(address, init),
  );
  await expect(save({ ingredients })).rejects.toThrow('offline');
  expect(takeMethods()).toEqual(['GET', 'PATCH', 'DELETE', 'DELETE']);

  vi.stubGlobal('fetch', server);
  await save({ ingredients });
  expect(takeMethods()).toEqual(['GET', 'PATCH', 'POST']);
  expect((await readRecipe(soup.id)).ingredients).toMatchObject([
    ...soup.ingredients.slice(1, -1),
    { ingredient_name: 'Parsley', quantity: { amount: 20 }, optional: true },
  ]);
});

test('a changed ingredient keeps its position, and changes from another device are kept', async () => {
  const { soup, form, save } = await editLentilSoup();
  const others = await readData<{ id: string }[]>('/api/v1/grocery/ingredient');
  const known = soup.ingredients.map((line) => line.ingredient_uuid);
  const added = others.find(({ id }) => !known.includes(id))?.id ?? '';
  await updateRecipe(soup.id, { ...recipeFormToBody(form), servings: 9 });
  await addRecipeIngredient(soup.id, {
    ingredient_id: added,
    quantity: { amount: 3, unit: 'pinch' },
  });

  const ingredients = form.ingredients.map((line, at) =>
    at < 2 ? { ...line, amount: '7' } : line,
  );
  await save({ name: 'Sunday soup', ingredients });
  expect(await readRecipe(soup.id)).toMatchObject({
    name: 'Sunday soup',
    servings: 9,
    ingredients: [
      ...soup.ingredients.map(({ ingredient_name, quantity }, at) => ({
        ingredient_name,
        quantity: at < 2 ? { amount: 7 } : quantity,
      })),
      { ingredient_uuid: added, quantity: { amount: 3 } },
    ],
  });
});

test('a step that another device has changed too is not replaced without a question', async () => {
  const { soup, save } = await editLentilSoup();
  const [, ...others] = soup.instructions ?? [];
  await updateRecipe(soup.id, { instructions: ['Said elsewhere', ...others] });
  const saving = save({ method: ['Said here', ...others].join('\n') });
  await expect(saving).rejects.toThrow('It now reads: “Said elsewhere”');
});

test.each([
  [null, 'Chop.', ['Chop.']],
  [['Chop.\nFry.'], 'Chop well.\nFry.', ['Chop well.', 'Fry.']],
])('a recipe stored with the steps %j is changed as it is shown', async (steps, method, saved) => {
  const { soup } = await editLentilSoup();
  await updateRecipe(soup.id, { instructions: steps, notes: 'Keeps for a day.\n' });
  const from = recipeToForm(await readRecipe(soup.id));
  await changeRecipe(soup.id, { from, to: { ...from, method, notes: 'Freezes well.' } });
  expect(await readRecipe(soup.id)).toMatchObject({ instructions: saved, notes: 'Freezes well.' });
});
