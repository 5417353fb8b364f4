/*
 * Browser tests of the meals pages: the days and their totals, the daily goals, and quick meals
 * that are edited or eaten. Several tests hold back, fail or cut off the network, act in the
 * meantime and then let it go on, to see that nothing typed is lost and nothing is stored twice.
 * What has been stored is read with requestElsewhere, because the page may show a change before
 * the server has it.
 */
import type { QuickMeal } from '#/apps/kitchen/meals/records.ts';
import {
  failRequests,
  holdAnswers,
  holdRequests,
  requestElsewhere,
  sentBodies,
} from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';

test('the user can go through the days, and remove a meal @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/meals');
  await expect(page.getByRole('meter', { name: 'Calories against goal' })).toHaveAttribute(
    'aria-valuenow',
    '634.5',
  );
  // The page opens on today, the last day there is to see.
  await expect(page.getByRole('button', { name: 'Next day' })).toBeDisabled();
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Previous day' }).click();

  // The day is part of the button's name, so this matches after the step back and not on today's
  // page.
  const remove = page.getByRole('button', { name: 'Remove Lentil soup from yesterday' });
  // The first removal is made to fail. The meal must still be there afterwards, as the same button
  // is pressed again.
  const mend = await failRequests(page, 'DELETE /grocery/nutrition/meal/*');
  await remove.click();
  await expect(page.getByRole('alert')).toHaveText('Could not remove this meal. Try again.');
  mend();
  await remove.click();
  await expect(remove).toBeHidden();

  await page.getByRole('link', { name: 'Nutrition' }).click();
  // The same 634.5 kcal as at the start: removing a meal of yesterday leaves the total of today
  // alone.
  await expect(page.getByRole('region', { name: 'Nutrition today' })).toContainText(
    '634.5 kcal · 20.8 g protein · 78.1 g carbs · 24.4 g fat',
  );
  await expectAccessible(page);
});

test('a goal that is typed before the others have loaded never erases them', async ({
  signedIn: page,
}) => {
  // Set before the page is opened, since the goals are read as it loads.
  const release = await holdRequests(page, 'GET /grocery/nutrition/goal');
  const sent = sentBodies(page, 'PUT /grocery/nutrition/goal');
  await page.goto('/meals');
  // Seeing a meal first shows that the page has loaded apart from the goals. Only then does the
  // missing "No daily goals yet." mean that it doesn't take unknown goals for none.
  await expect(page.getByText('Porridge with banana')).toBeVisible();
  await expect(page.getByText('No daily goals yet.')).toBeHidden();
  const open = page.getByRole('button', { name: 'Daily goals' });
  const dialog = page.getByRole('dialog');
  await open.click();
  // No field is clicked, so the keys go to the one focused by the dialog. The body below shows
  // that this is the calories field.
  await page.keyboard.type('2000');
  release();
  // The saved goals arrive after 2000 was typed: they fill the untouched fields and leave the
  // typed one.
  await expect(dialog.getByLabel('Protein (g)')).toHaveValue('95');
  await dialog.getByLabel('Fat (g)').fill('1,5');
  await dialog.getByLabel('Carbs (g)').clear();
  await dialog.getByRole('button', { name: 'Save goals' }).click();
  // Four goals less the cleared one leave three meters. The cleared goal is sent as null and "1,5"
  // as 1.5.
  await expect(page.getByRole('meter')).toHaveCount(3);
  await expect
    .poll(() => sent)
    .toEqual([{ calories_kcal: 2000, protein_g: 95, carbohydrates_g: null, fat_g: 1.5 }]);

  // The other order: the field has the focus but nothing is typed before its value arrives.
  const releaseAgain = await holdRequests(page, 'GET /grocery/nutrition/goal');
  await page.reload();
  await open.click();
  await expect(dialog.getByLabel('Calories (kcal)')).toBeFocused();
  releaseAgain();
  await expect(dialog.getByLabel('Calories (kcal)')).toHaveValue('2000');
  // The keys have to replace the loaded value, which must therefore be selected. With the cursor
  // merely placed in the field, 2000 would stay as part of the text.
  await page.keyboard.type('1900');
  await expect(dialog.getByLabel('Calories (kcal)')).toHaveValue('1900');
});

test('a quick meal is changed, and eaten until the stock is too low @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/meals');
  await page.getByRole('button', { name: 'More actions for Eggs on toast' }).click();
  await page.getByRole('menuitem', { name: 'Edit' }).click();
  // Waits until the form is filled. The match is exact because a loose one ignores case and
  // accepts parts of longer names, such as "Remove ingredient 2".
  await expect(page.getByLabel('Ingredient 2', { exact: true }).locator(':checked')).toHaveText(
    'Bread',
  );
  await page.getByLabel('Amount').first().fill('6');
  // Adds an empty fourth row, which makes the save fail. Once it is removed, the same form can be
  // saved.
  await page.getByRole('button', { name: 'Add ingredient' }).click();
  await expect(page.getByLabel('Ingredient 4', { exact: true })).toBeFocused();
  await page.getByRole('button', { name: 'Save changes' }).click();
  await expect(page.getByRole('alert')).toContainText(
    'choose an ingredient and an amount in every row',
  );
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Remove ingredient 4' }).click();
  await page.getByRole('button', { name: 'Save changes' }).click();

  const card = page.getByRole('region', { name: 'Quick meals' });
  await expect(card).toContainText('6 piece Eggs, 80 g Bread, 10 g Butter');
  await card.getByRole('button', { name: 'Eat Eggs on toast' }).click();
  const confirmation = card.getByText('Took the ingredients for Eggs on toast out of stock.');
  // All of the confirmation must be in view without scrolling.
  await expect(confirmation).toBeInViewport({ ratio: 1 });
  // The first meal takes 6 eggs and the second lacks 2 of its 6, so 4 were left: this relies on 10
  // eggs in the sample stock.
  await card.getByRole('button', { name: 'Eat Eggs on toast' }).click();
  await expect(card.getByRole('alert')).toHaveText(
    'Not enough in stock: this needs another 2 piece of Eggs.',
  );
});

test('an ingredient that another device has added to a quick meal is never dropped unasked', async ({
  signedIn: page,
}) => {
  await page.goto('/meals');
  await page.getByRole('button', { name: 'More actions for Eggs on toast' }).click();
  await page.getByRole('menuitem', { name: 'Edit' }).click();
  await page.getByLabel('Name').fill('Brunch');
  const foods = await requestElsewhere<{ id: string; name: string }[]>(page, '/grocery/ingredient');
  // The editor's address has one more part after the id, so the id is the last but one.
  const path = `/grocery/quick-meal/${page.url().split('/').at(-2)}` as const;
  // Nothing tells the catalogue's id of almonds, which are in no stock, recipe or list.
  const items = ['Eggs', 'Almonds'].map((food) => ({
    ingredient_id: foods.find(({ name }) => name === food)?.id,
    quantity: { amount: 2, unit: 'piece' },
  }));
  // The other device leaves Eggs and puts Almonds in place of the rest, while the open form still
  // has the old ingredients and a new name.
  await requestElsewhere(page, `PATCH ${path}`, { name: 'Eggs on toast', notes: null, items });
  await page.getByRole('button', { name: 'Save changes' }).click();
  await expect(
    page.getByText('An ingredient was added to this meal somewhere else.'),
  ).toBeVisible();
  // Two items mean that the other device's version still stands. The form's own list has three.
  expect((await requestElsewhere<QuickMeal>(page, path)).items).toHaveLength(2);
});

test('an ingredient without an amount can be removed from a quick meal, also offline', async ({
  signedIn: page,
}) => {
  await page.goto('/meals');
  // The pattern needs something after the slash, so the list of quick meals passes through
  // unchanged.
  await page.route(/quick-meal\/.+/, async (route) => {
    // A save has to go on to the server, so it is handed to the next handler as it is.
    if (route.request().method() !== 'GET') return route.fallback();
    const { data } = await (await route.fetch()).json();
    // Takes the amount from the second ingredient of the real answer. The form is then opened with
    // a row that could not be saved as it stands.
    data.items[1].quantity.amount = null;
    await route.fulfill({ json: { data } });
  });
  await page.getByRole('button', { name: 'More actions for Eggs on toast' }).click();
  await page.getByRole('menuitem', { name: 'Edit' }).click();
  await page.getByRole('button', { name: 'Remove ingredient 2' }).click();
  // Read while the editor is open, since saving leads away from this address.
  const path = `GET /grocery/quick-meal/${page.url().split('/').at(-2)}` as const;
  await page.context().setOffline(true);
  await page.getByRole('button', { name: 'Save changes' }).click();
  // The card shows the change while there is no network, so it can't have come from the server.
  await expect(page.getByRole('region', { name: 'Quick meals' })).toContainText(
    '2 piece Eggs, 10 g Butter',
  );
  await page.context().setOffline(false);
  // Polled, because the change is sent some time after the connection is back.
  await expect
    .poll(async () => (await requestElsewhere<QuickMeal>(page, path)).items)
    .toHaveLength(2);
});

test('a quick meal that is typed on while it is saved is one meal', async ({ signedIn: page }) => {
  await page.goto('/meals/quick/new');
  await page.getByLabel('Name').fill('Snack');
  await page.getByLabel('Ingredient 1', { exact: true }).selectOption('Walnuts');
  await page.getByLabel('Amount').fill('30');
  // The answer is held and not the request, so the server can make the meal while the page doesn't
  // know of it yet.
  const answer = await holdAnswers(page, 'POST /grocery/quick-meal/');
  const save = page.getByRole('button', { name: 'Save quick meal' });
  await save.click();
  await page.getByLabel('Note').fill('After sport');
  answer();
  // The note was typed after the first press and needs a second one, which has to change the meal
  // already made.
  await save.click();
  await expect
    .poll(async () => {
      const meals = await requestElsewhere<QuickMeal[]>(page, '/grocery/quick-meal/');
      // One note in the list proves both points: a second meal would add an entry, and a lost
      // change would leave another note.
      return meals.filter(({ name }) => name === 'Snack').map(({ notes }) => notes);
    })
    .toEqual(['After sport']);
});

test('a quick meal that is eaten without a network is confirmed in its place', async ({
  signedIn: page,
}) => {
  await page.goto('/meals');
  // The meal has to be loaded before the network goes, or there would be nothing to press.
  await page.getByRole('button', { name: 'Eat Eggs on toast' }).waitFor();
  await page.context().setOffline(true);
  await page.getByRole('button', { name: 'Eat Eggs on toast' }).click();
  await expect(page.getByRole('region', { name: 'Quick meals' })).toContainText(
    'The ingredients for Eggs on toast are taken out of stock once you are back online.',
  );
});

test('a quick meal opens once its ingredients are loaded; a late failure is reported elsewhere, until it is eaten', async ({
  signedIn: page,
}) => {
  await page.goto('/meals');
  // Three reads that the form may need for its ingredients are held from the reload on. The
  // constant type keeps each path literal, so that the built string fits what holdAnswers takes.
  const held = await Promise.all(
    (['/inventory/batch', '/recipe/', '/trip/'] as const).map((path) =>
      holdAnswers(page, `GET /grocery${path}`),
    ),
  );
  await page.reload();
  await page.getByRole('button', { name: 'More actions for Eggs on toast' }).click();
  await page.getByRole('menuitem', { name: 'Edit' }).click();
  await expect(page.getByRole('heading', { name: 'Edit quick meal' }).last()).toBeVisible();
  // The quick meals themselves are not held, so "Edit" can be reached while the form still has to
  // wait.
  await expect(page.getByText('Loading…')).toBeVisible();
  for (const answer of held) answer();
  await expect(page.getByLabel('Ingredient 1', { exact: true }).locator(':checked')).toHaveText(
    'Eggs',
  );

  await page.getByRole('link', { name: 'Cancel' }).click();
  const mend = await failRequests(page, 'POST /grocery/inventory/quick-consume', { status: 422 });
  // The refusal is prepared first and the hold is laid over it: the request waits, and gets its
  // 422 when refuse() is called.
  const refuse = await holdRequests(page, 'POST /grocery/inventory/quick-consume');
  await page.getByRole('button', { name: 'Eat Eggs on toast' }).click();
  // Leaves the page before the refusal arrives. Its card can no longer show the error, so the
  // notice has to.
  await page.getByRole('main').getByRole('link', { name: 'Nutrition' }).click();
  await expect(page.getByRole('region', { name: 'Nutrition today' })).toBeVisible();
  refuse();
  const notice = page.getByRole('region', { name: 'Not saved' });
  await expect(notice).toContainText(
    'Could not take the ingredients for Eggs on toast out of stock.',
  );
  // Pressed again, it is the same one.
  mend();
  await page.goBack();
  await page.getByRole('button', { name: 'Eat Eggs on toast' }).click();
  await expect(page.getByText('Took the ingredients for Eggs on toast')).toBeVisible();
  await expect(notice).toBeHidden();
});
