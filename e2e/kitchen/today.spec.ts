/*
 * Checks the screens that draw on several parts of the kitchen: Today, search and Home. The first
 * test builds everything from nothing, and each step supplies what the next one needs, so its
 * order can't be changed. Others start from prepared data and compare summaries, and the last one
 * rewrites the server's answers to see that absent data counts as empty and not as a failure.
 */
import { failRequests, requestElsewhere } from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';

test('from an empty kitchen through catalogue, recipe, list, stock and cooking to a meal', async ({
  newcomer: page,
}) => {
  // Triples the time limit, since this one test walks through the whole kitchen.
  test.slow();
  // The exact name can occur more than once, for example on a page and in the dialog opened from
  // it. press takes the last match and follow the first.
  const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click();
  const follow = (name: string) => page.getByRole('link', { name, exact: true }).first().click();
  await page.goto('/grocery');
  const setup = page.getByRole('region', { name: 'Set up your kitchen' });
  await expect(page.getByText('Nothing urgent to use up')).toBeVisible();
  await expectAccessible(page);
  await setup.getByRole('link', { name: 'Add food' }).click();
  await follow('Add one in the catalog');
  await press('Add ingredient');
  await page.getByLabel('Name').fill('Oats');
  await page.keyboard.press('Enter');
  // Waits until the ingredient is listed, because its id is asked from the server next.
  await expect(page.getByText('1 ingredient ·')).toBeVisible();
  const [oats] = await requestElsewhere<{ id: string }[]>(page, '/grocery/ingredient');
  // 370 kcal for 100 g is what the meal is calculated from at the end. The recipe uses 100 g for 2
  // servings, which gives 185 kcal a serving.
  await requestElsewhere(page, `PUT /grocery/ingredient/${oats?.id}/nutrition`, {
    basis_quantity: { amount: 100, unit: 'g' },
    calories_kcal: 370,
    protein_g: 13,
    carbohydrates_g: 59,
    fat_g: 7,
  });

  await follow('Today');
  await follow('Add a recipe');
  await press('Paste notes');
  await page
    .getByLabel('Paste recipe notes')
    .fill('Plain porridge\nIngredients:\n100 g oats\nMethod:\nSimmer in water.');
  await press('Review pasted notes');
  await page.getByLabel('Servings').fill('2');
  // The pasted line was read as an amount and a name but not linked to the catalogue yet. It has
  // to be opened and given its ingredient by hand.
  await press('100 g oats Unmatched');
  await page.getByLabel('Ingredient 1').selectOption('Oats');
  await page.getByLabel('Amount').fill('100');
  await press('Save recipe');

  await press('Add to shopping list');
  await page.getByLabel('New list name').fill('First shop');
  await press('Add 1 ingredient');
  await press('Start shopping');
  await page.getByRole('checkbox').check();
  await press('Complete');
  await expect(page.getByText('Completed', { exact: true })).toBeVisible();

  await follow('Today');
  // An ingredient, a recipe and a finished shopping trip exist by now, so the guide for an empty
  // kitchen must be gone.
  await expect(setup).toBeHidden();
  await follow('Cook Plain porridge');
  await page.getByLabel('Keep leftovers in stock').check();
  await press('Finish and update stock');
  await expect(page.getByText('the meal is logged, and the leftovers are in Stock.')).toBeVisible();
  await follow('Today');
  // One serving of the two is logged, with 370 / 2 = 185 kcal. The other is the cooked dish found
  // under Stock below, where no raw food is left.
  await expect(page.getByRole('region', { name: 'Today’s meals' })).toContainText(
    /185 kcal.*1 meal logged: Plain porridge/,
  );
  await follow('Stock');
  await expect(page.getByText('0 foods · 1 cooked dish')).toBeVisible();
});

test('Today shows what is due, what can be cooked within a price limit, and the open lists', async ({
  signedIn: page,
}) => {
  await page.goto('/grocery');
  const card = (name: string) => page.getByRole('region', { name });
  await expect(card('Use soon').getByRole('listitem')).toHaveCount(6);
  // What is longest overdue comes first.
  await expect(card('Use soon').getByRole('listitem').first()).toContainText('Expired 2 days ago');
  await expect(card('Shopping')).toContainText(
    /left of €260.00 for March.*Midweek shop3 of 8 done/,
  );
  await expect(card('What to cook')).toContainText('Spinach and feta omelette');
  await expectAccessible(page);
  await page.getByLabel('Price per serving').selectOption('Up to €1.5 a serving');
  // The recipe that fits the limit is awaited first, which shows that the choice has taken effect
  // before the dearer one is checked to be absent.
  await expect(card('What to cook')).toContainText('Porridge with banana');
  await expect(card('What to cook')).not.toContainText('Spinach and feta omelette');
});

test('search finds a recipe by its tag, and offers the kitchen’s actions', async ({
  signedIn: page,
}) => {
  await page.goto('/search');
  const box = page.getByRole('main').getByRole('combobox');
  await expect(page.getByRole('option', { name: /New recipe/ })).toBeVisible();
  await expect(page.getByRole('option', { name: /Scan a barcode/ })).toBeVisible();
  // The word isn't part of the title "Lentil soup", so a search in names alone would not find the
  // recipe.
  await box.fill('freezes');
  await page.getByRole('option', { name: /^Lentil soup/ }).click();
  await expect(page.getByRole('main').getByRole('heading', { name: 'Lentil soup' })).toBeVisible();
});

test('Home shows the current trip, what is due, what is ready and what was eaten', async ({
  home,
}) => {
  const link = (name: RegExp) => home.getByRole('main').getByRole('link', { name });
  await expect(link(/^Midweek shop/)).toContainText('3 of 8 done');
  await expect(link(/^Mustard/)).toContainText('7 Mar');
  await expect(home.getByText('1 meal logged')).toBeVisible();
  await expect(link(/^Cook /)).toHaveCount(2);
  await link(/^Add food/).click();
  await expect(home.getByRole('dialog', { name: 'Add food' })).toBeVisible();
});

test('an answer without data is an empty list, or a goal that was never set', async ({
  newcomer: page,
}) => {
  // Passes each request on to the server and changes its answer. Null and empty lists lose their
  // data field altogether; other answers keep nothing but data. Status and headers stay as they
  // were.
  await page.route('**/v1/grocery/**', async (route) => {
    const response = await route.fetch();
    const { data, ...answer } = await response.json();
    await route.fulfill({
      response,
      json: data === null || data?.length === 0 ? answer : { data },
    });
  });
  // The entries are visited in the order written. /meals has to stay last, because the goals are
  // set on that page after the loop.
  for (const [screen, text] of Object.entries({
    '/grocery': 'Nothing urgent to use up',
    '/grocery/inventory': 'No food recorded yet',
    '/grocery/inventory?view=history': 'No changes recorded',
    '/grocery/recipes': 'Your cookbook is empty',
    '/grocery/shopping': 'No open lists',
    '/grocery/catalog': 'No ingredients yet',
    '/meals': 'No quick meals yet',
  })) {
    await page.goto(screen);
    await expect(page.getByText(text).first()).toBeVisible();
    await expect(page.getByText(/Could not|could not be/)).toBeHidden();
  }
  await page.getByRole('button', { name: 'Set goals' }).click();
  await page.getByLabel('Protein (g)').fill('90');
  await page.getByRole('button', { name: 'Save goals' }).click();
  await expect(page.getByRole('meter', { name: 'Protein against goal' })).toBeVisible();

  const mend = await failRequests(page, 'POST /grocery/ingredient');
  await page.goto('/grocery/catalog?add=1');
  await page.getByLabel('Name').fill('Flour');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('dialog').getByRole('alert')).toBeVisible();
  mend();
  // Presses Enter in the field itself, so the second attempt doesn't depend on where the focus
  // went after the error.
  await page.getByLabel('Name').press('Enter');
  await expect(page.getByText('1 ingredient')).toBeVisible();
});
