/*
 * Browser tests of the grocery catalog: adding ingredients, products and prices, editing nutrition
 * by hand or from a reference food, and deleting. They press and read what a user sees, and
 * compare request bodies where the screen can't tell what was sent. Recorders and interceptors
 * have to be in place before the press whose requests they concern. Where a test is about timing,
 * the order of typing, saving and releasing a request is the point of it and can't be rearranged.
 */
import {
  failRequests,
  holdRequests,
  loseAnswers,
  requestElsewhere,
  sentBodies,
} from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';

test('a newcomer adds an ingredient, a product of it and its prices @everywhere', async ({
  newcomer: page,
}) => {
  await page.goto('/grocery/catalog?add=1');
  // A locator is looked up anew at each use, so this one serves for the ingredient, product and
  // price dialogs that open in turn.
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel('Name').fill('Φέτα');
  // The refused text leaves the dialog open, and the next fill corrects the same form.
  await dialog.getByLabel('Keeps for').fill('abc');
  await expect(dialog.getByRole('alert')).toHaveText('Enter a whole number of days.');
  await dialog.getByLabel('Keeps for').fill('1');
  await dialog.getByRole('button', { name: 'Add ingredient' }).click();
  await expect(page).toHaveURL('/grocery/catalog');
  // No row is picked by name. The assertions below fail on several matches, so they also show that
  // a newcomer's catalog holds this one ingredient.
  const row = page.getByRole('region', { name: 'Ingredients' }).getByRole('listitem');
  // The lookahead rejects "keeps 1 days", so the singular is checked too.
  await expect(row).toContainText(/measured in g · keeps 1 day(?!s)/);
  await expect(row.locator('[data-ingredient-icon=cheese]')).toBeVisible();
  await expectAccessible(page);

  await page.getByRole('link', { name: 'Products and prices' }).click();
  await page.getByRole('region', { name: 'Products' }).getByRole('button').click();
  await dialog.getByLabel('Ingredient').selectOption('Φέτα');
  await dialog.getByLabel('Product name').fill('Barrel');
  await dialog.getByLabel('Pack size').fill('200');
  // Must come before the press. The dialog is expected to close even though the page gets no
  // answer about the new product.
  await loseAnswers(page, 'POST /grocery/product');
  await dialog.getByRole('button', { name: 'Add product' }).click();
  await expect(dialog).toBeHidden();
  // "Barrel" doesn't contain this text, so the product has to be found by its ingredient. The
  // leading space and the small first letter must not matter either.
  await page.getByLabel('Search products').fill(' φέτα');
  await page.getByRole('button', { name: 'More for Barrel' }).click();
  await page.getByRole('menuitem', { name: 'Prices' }).click();

  const sent = sentBodies(page, 'POST /grocery/product/*/price');
  await dialog.getByLabel('Store').fill('Corner Larder');
  // Enter goes to the price field, which fill has focused. Waiting until it is empty keeps the
  // second price from being typed before the form has cleared the first.
  for (const price of ['0,99', '2']) {
    await dialog.getByLabel('Price (€)').fill(price);
    await page.keyboard.press('Enter');
    await expect(dialog.getByLabel('Price (€)')).toBeEmpty();
  }
  // A list of patterns demands exactly two rows in this order: 2, entered last, stands above 0,99.
  await expect(dialog.getByRole('listitem')).toHaveText([/€2.00/, /€0.99/]);
  // The first body shows the decimal comma read as 0.99. The day was not typed here, so the
  // expected date depends on the clock the page runs with.
  await expect
    .poll(() => sent[0])
    .toEqual({
      retailer_name: 'Corner Larder',
      amount: 0.99,
      recorded_at: '2026-03-09',
    });
  // The menu may still be fading behind the dialog.
  await expect(page.locator('[role=menu]')).toHaveCount(0);
  await expectAccessible(page);
});

test('the next price is typed after a press on "Save price"; its shop and its day stay', async ({
  signedIn: page,
}) => {
  await page.goto('/grocery/catalog?tab=products');
  await page.getByRole('button', { name: 'Track prices for Bananas, bunch' }).click();
  const dialog = page.getByRole('dialog');
  const price = dialog.getByLabel('Price (€)');
  await dialog.getByLabel('Store').fill('Corner Larder');
  await price.fill('0,99');
  // Unlike Enter in the test above, a press on the button takes the focus out of the price field,
  // so the form has to put it back.
  await dialog.getByRole('button', { name: 'Save price' }).click();
  await expect(price).toBeFocused();
  await expect(dialog.getByLabel('Store')).toHaveValue('Corner Larder');
});

test('nutrition is linked while a food is selected or unchanged, and sent once it is edited', async ({
  signedIn: page,
}) => {
  await page.goto('/grocery/catalog');
  await page.getByLabel('Search ingredients').fill('eggs');
  // A linked food is sent as a code by POST, typed values as a whole by PUT. Both recorders run
  // through the whole test, so later expectations count the earlier saves as well.
  const linked = sentBodies(page, 'POST /grocery/ingredient/*/nutrition/reference');
  const typed = sentBodies(page, 'PUT /grocery/ingredient/*/nutrition');
  const dialog = page.getByRole('dialog', { name: 'Nutrition for Eggs' });
  const open = () => page.getByRole('button', { name: 'Edit nutrition for Eggs' }).click();
  // Waiting for the dialog to go keeps the following open() from meeting the old one.
  const save = async () => {
    await dialog.getByRole('button', { name: 'Save nutrition' }).click();
    await expect(dialog).toBeHidden();
  };
  const protein = dialog.getByLabel('Protein (g)');
  const egg = dialog.getByRole('button', { name: /^Use Egg/ });

  await open();
  // Nothing is searched for yet: the egg has to be on offer as soon as the lookup is unfolded.
  await dialog.getByText('Look up European nutrition').click();
  await egg.click();
  await expect(protein).toHaveValue('12.5');
  await expect(dialog).toContainText('This ingredient is measured in piece.');
  await dialog.getByRole('button', { name: 'Change food' }).click();
  // The field follows the choice: 12.5 with the food selected, 6.9 once it is let go.
  await expect(protein).toHaveValue('6.9');
  await dialog.getByLabel('Find nutrition in Ciqual').fill('tomate');
  await expect(dialog.getByRole('button', { name: /^Use Tomato juice/ })).toBeDisabled();
  await expectAccessible(page);
  await dialog.getByLabel('Find nutrition in Ciqual').fill('oeuf cru');
  await egg.click();
  // What doesn't arrive is sent once more, without a question.
  await page.route('**/nutrition/reference', (route) => route.abort(), { times: 1 });
  await save();
  // Two bodies come from one press: the attempt that was aborted and its repeat, which passes
  // because the abort applies once.
  await expect.poll(() => linked).toHaveLength(2);

  await open();
  await expect(dialog).toContainText('Saved source: Sample reference');
  await save();
  // The third body comes from saving the reopened form untouched: 2 + 1 = 3, all with the same
  // food code.
  await expect.poll(() => linked).toEqual(Array(3).fill({ food_code: 'sample-egg-raw' }));

  await open();
  await protein.fill('13,1');
  await expect(dialog).not.toContainText('Saved source');
  await save();
  // The list must have one entry, so the saves before this edit sent no PUT. Fat was not typed:
  // 9.8 was in the form already and goes along with the edited protein.
  await expect
    .poll(() => typed)
    .toMatchObject([{ basis_quantity: { amount: 100, unit: 'g' }, protein_g: 13.1, fat_g: 9.8 }]);

  // What a server says about the source of typed values is not sent back.
  const macros = { calories_kcal: 140, protein_g: 12, carbohydrates_g: 1, fat_g: 9 };
  const facts = { basis_quantity: { amount: 100, unit: 'g' }, ...macros };
  const json = { data: { ...facts, source: null } };
  // With status 200 this helper serves a made-up answer instead of an error. It is set before the
  // reload so that the form is filled from it.
  await failRequests(page, 'GET /grocery/ingredient/*/nutrition', { status: 200, json });
  await page.reload();
  await open();
  await expect(protein).toHaveValue('12');
  await protein.fill('14');
  await save();
  // toEqual allows no extra key with a value, so a body that passed on "source: null" would fail
  // here.
  await expect.poll(() => typed.at(-1)).toEqual({ ...facts, protein_g: 14 });
});

test('nutrition that another device has changed stays so, though it is read again while one types', async ({
  signedIn: page,
  moveClocks,
}) => {
  await page.goto('/grocery/catalog');
  const answer = page.waitForResponse('**/nutrition');
  await page.getByRole('button', { name: 'Edit nutrition for Chicken thighs' }).click();
  // Cuts the address of the page's own read down to the form requestElsewhere takes, without
  // origin and "/api/v1".
  const address = new URL((await answer).url()).pathname.replace('/api/v1', '') as `/${string}`;
  const before = await requestElsewhere<object>(page, address);
  const protein = page.getByLabel('Protein (g)');
  await protein.fill('19');
  // The PUT carries the whole record, so the values read before are repeated and fat alone
  // differs.
  await requestElsewhere(page, `PUT ${address}`, { ...before, fat_g: 7 });
  const readAgain = page.waitForResponse('**/nutrition');
  await moveClocks(600);
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  // Waits for the whole body, so that the newer fat has reached the page before the form is saved.
  await (await readAgain).finished();
  await protein.press('Enter');
  await expect(protein).toBeHidden();
  // Protein comes from the form and fat from the other device. The old fat here would mean that
  // the form had sent back a value nobody typed in it.
  expect(await requestElsewhere(page, address)).toEqual({ ...before, protein_g: 19, fat_g: 7 });
});

test('what is typed while nutrition is being saved is kept, and saved with the next press', async ({
  signedIn: page,
}) => {
  await page.goto('/grocery/catalog');
  await page.getByRole('button', { name: 'Edit nutrition for Chicken thighs' }).click();
  const dialog = page.getByRole('dialog');
  const [protein, fat] = [dialog.getByLabel('Protein (g)'), dialog.getByLabel('Fat (g)')];
  const sent = sentBodies(page, 'PUT /grocery/ingredient/*/nutrition');
  // Keeps the first save under way while fat is typed, so 7 can't be part of that request.
  const release = await holdRequests(page, 'PUT /grocery/ingredient/*/nutrition');
  await protein.fill('19');
  await protein.press('Enter');
  await fat.fill('7');
  const readAgain = page.waitForResponse('**/nutrition');
  release();
  await (await readAgain).finished();
  // The first save is over and the dialog still open: closing it now would lose the fat typed
  // meanwhile.
  await expect(dialog.getByRole('button', { name: 'Save nutrition' })).toBeEnabled();
  await fat.press('Enter');
  await expect(dialog).toBeHidden();
  expect(sent.at(-1)).toMatchObject({ protein_g: 19, fat_g: 7 });
});

// Coffee has no nutrition yet.
for (const name of ['Eggs', 'Coffee']) {
  test(`a food can be chosen for ${name} after typed nutrition that got no answer, and no other one while it is saved`, async ({
    signedIn: page,
  }) => {
    await page.goto('/grocery/catalog');
    await page.getByRole('button', { name: `Edit nutrition for ${name}` }).click();
    const dialog = page.getByRole('dialog');
    const mend = await failRequests(page, 'PUT /grocery/ingredient/*/nutrition');
    // All four are filled, because Coffee starts with none of them while Eggs has values to
    // replace.
    for (const value of ['Calories (kcal)', 'Protein (g)', 'Carbohydrates (g)', 'Fat (g)']) {
      await dialog.getByLabel(value).fill('13');
    }
    await page.keyboard.press('Enter');
    await expect(dialog.getByRole('alert')).toBeVisible();
    // Lifted after the alert, so the typed values have failed for certain before a food is chosen
    // instead.
    mend();
    await dialog.getByText('Look up European nutrition').click();
    await dialog.getByLabel('Find nutrition in Ciqual').fill('egg');
    await dialog.getByRole('button', { name: /^Use Egg/ }).click();
    // Keeps the choice on its way long enough to see that it can't be changed until the answer is
    // there.
    const release = await holdRequests(page, 'POST /grocery/ingredient/*/nutrition/reference');
    await dialog.getByRole('button', { name: 'Save nutrition' }).click();
    await expect(dialog.getByRole('button', { name: 'Change food' })).toBeDisabled();
    release();
    await expect(dialog).toBeHidden();
  });
}

test("an ingredient in use can't be deleted, and the dialog explains why", async ({
  signedIn: page,
}) => {
  await page.goto('/grocery/catalog');
  const dialog = page.getByRole('dialog');
  // "Delete" is pressed twice: in the menu, which opens the dialog, and in the dialog, which asks
  // the server.
  const remove = async (name: string) => {
    await page.getByRole('button', { name: `More for ${name}` }).click();
    await page.getByRole('menuitem', { name: 'Delete' }).click();
    await dialog.getByRole('button', { name: 'Delete' }).click();
  };
  await remove('Basil');
  await expect(dialog.getByRole('alert')).toHaveText(
    'Basil cannot be deleted: it is still in a recipe.',
  );
  // The refusal leaves the dialog open, and it has to be closed before the next menu can be
  // reached.
  await dialog.getByRole('button', { name: 'Keep it' }).click();
  await remove('Almonds');
  // The count holds with Almonds gone and Basil kept, so it has to be adapted when the sample
  // ingredients change.
  await expect(page.getByText('48 ingredients')).toBeVisible();
  await expect(dialog).toBeHidden();
});
