/*
 * Browser tests of the cookbook: finding and following, importing and writing recipes, shopping
 * for missing ingredients, cooking, and editing. Much of it concerns work that takes several
 * requests, such as a recipe and then its ingredients, or a list and then its items. The tests
 * fail, hold or lose one of these requests and check that a second press goes on from what was
 * already saved. Others cut the network or change a recipe from another device. Recorded bodies
 * show how often something was sent, which the screen can't tell.
 */
import type { Page } from '@playwright/test';
import type { StockBatch } from '#/apps/kitchen/stock/records.ts';
import {
  failRequests,
  holdAnswers,
  holdRequests,
  loseAnswers,
  requestElsewhere,
  sentBodies,
} from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';

/**
 * Exact, because "Save", "Saved" and "Save recipe" contain one another, and a loose match would
 * find the wrong button or several.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
/**
 * Reads the recipe cards by their headings, in the order shown. It suits the cookbook's list, not
 * the page of a recipe.
 */
const cards = (page: Page) => page.getByRole('main').getByRole('heading', { level: 2 });

/**
 * Goes through the list, so no test has to know a recipe's id. The tests that need the id take it
 * from the address afterwards.
 */
async function openRecipe(page: Page, name: string) {
  await page.goto('/grocery/recipes');
  await page.getByRole('link', { name }).click();
}

async function chooseMore(page: Page, action: string) {
  await button(page, 'More recipe actions').click();
  await page.getByRole('menuitem', { name: action }).click();
}

test('the cookbook can be searched, and filtered by saved recipes and followed creators', async ({
  signedIn: page,
}) => {
  await openRecipe(page, 'Shakshuka');
  await button(page, 'Follow Nora Lindqvist').click();
  // The name tells what a press will do, while the text on the button tells how things stand.
  await expect(button(page, 'Unfollow Nora Lindqvist')).toHaveText('Following');
  await button(page, 'Save').click();
  await expect(button(page, 'Saved')).toHaveAttribute('aria-pressed', 'true');
  await expectAccessible(page);

  await page.goto('/grocery/recipes?show=followed');
  await page.getByRole('button', { name: /^Nora Lindqvist/ }).click();
  await expect(cards(page)).toHaveText(['Mushroom risotto', 'Shakshuka']);
  // From one creator's recipes to the saved ones: four cards, among them the one saved above.
  await page.getByRole('button', { name: /^Saved/ }).click();
  await expect(page).toHaveURL(/show=saved/);
  await expect(cards(page)).toHaveCount(4);
  // Neither title contains this text, so the search has to look further than the name, and to
  // ignore case.
  await page.getByLabel('Search recipes').fill('VEGET');
  await expect(cards(page)).toHaveText(['Shakshuka', 'Spinach and feta omelette']);
  await expectAccessible(page);

  // A failed read must be told as such. "Nothing can be cooked" would be a claim about the stock
  // that the page can't make.
  await failRequests(page, 'GET /grocery/recipe/suggestions');
  await page.goto('/grocery/recipes?show=ready');
  await expect(page.getByText('Could not load cooking ideas.')).toBeVisible();
  await expect(page.getByText('Nothing can be cooked')).toBeHidden();
});

test('a link in the address is imported once, and its lines survive a visit to the catalogue @everywhere', async ({
  signedIn: page,
}) => {
  // Started before the page is opened, because the address alone sets off the import.
  const imports = sentBodies(page, 'POST /grocery/cookbook/import/url');
  await page.goto('/grocery/recipes/new?import=https://cooks.example/potatoes');
  await expect(page.getByText('Read from https://cooks.example/potatoes.')).toBeVisible();
  await expect(page.getByRole('main').getByRole('heading', { name: 'New recipe' })).toBeFocused();
  await expect(page.getByText('3 imported lines still to match.')).toBeVisible();

  // Matches one of the three imported lines. The other two stay unmatched up to the end.
  await button(page, '2 lemons Unmatched').click();
  await page.getByLabel('Ingredient 2').selectOption('Lemons');
  // A single space counts as no name. Once the name is given, the message moves on to the missing
  // amount.
  await page.getByLabel('Recipe name').fill(' ');
  await button(page, 'Save recipe').click();
  await expect(page.getByText('Give the recipe a name.')).toBeInViewport();
  await page.getByLabel('Recipe name').fill('Lemon wedges');
  await expect(page.getByText('Open each ingredient marked “Add amount”')).toBeVisible();
  await page.getByLabel('Amount').fill('1,5');
  // The editor keeps the comma as typed, while the saved recipe further down shows 1.5.
  await expect(button(page, 'Lemons 1,5 piece')).toBeVisible();
  await expectAccessible(page);

  // Leaves by a link within the app and comes back in the history. The matched line with its
  // amount must survive that, and the import must not run again.
  await page.getByRole('link', { name: 'catalog', exact: true }).click();
  await expect(page.getByLabel('Search ingredients')).toBeVisible();
  await page.goBack();
  await expect(button(page, 'Lemons 1,5 piece')).toBeVisible();

  // The answer need not have more of the recipe than its id.
  await page.route('**/grocery/recipe/', async (route, request) => {
    // Reads of the same address have to pass, or the list would get the shortened answer too.
    if (request.method() !== 'POST') return route.fallback();
    // The recipe is really made on the server, and the page is told its id alone.
    const { data } = await (await route.fetch()).json();
    await route.fulfill({ json: { data: { id: data.id } } });
  });
  const made = sentBodies(page, 'POST /grocery/recipe/');
  // Fails the second half of the save, when the recipe exists but has no ingredient yet.
  const mend = await failRequests(page, 'POST /grocery/recipe/*/ingredient');
  await button(page, 'Save recipe').click();
  await expect(page.getByText('The recipe could not be saved. Try again.')).toBeInViewport();
  mend();
  // Has to go on with the recipe that was made before the failure instead of making another.
  await button(page, 'Save recipe').click();
  await expect(page.getByRole('main').getByRole('heading', { name: 'Lemon wedges' })).toBeVisible();
  // The list must have exactly this row, so the two unmatched lines did not become ingredients.
  await expect(page.getByRole('region', { name: 'Ingredients' }).getByRole('listitem')).toHaveText([
    'Lemons1.5 piece',
  ]);
  // One import in spite of the way back, and one recipe in spite of two presses that reached the
  // server.
  expect([imports.length, made.length]).toEqual([1, 1]);
});

test('an import that was left does not replace what is then written by hand', async ({
  signedIn: page,
}) => {
  // Holds the import's answer until the user has left the form and begun a recipe by hand.
  const answer = await holdAnswers(page, 'POST /grocery/cookbook/import/url');
  await page.goto('/grocery/recipes');
  await page.getByRole('link', { name: 'Add recipe' }).click();
  await page.getByLabel('Recipe page link').fill('https://cooks.example/potatoes');
  await page.keyboard.press('Enter');
  await page.goBack();
  await page.getByRole('link', { name: 'Add recipe' }).click();
  await page.getByText('Write it myself').click();
  const name = page.getByLabel('Recipe name');
  await name.fill("Grandma's potatoes");
  // The wait begins before the answer is let go, or it could be missed.
  const answered = page.waitForResponse('**/grocery/cookbook/import/url');
  answer();
  await answered;
  // The late answer might replace the stored draft without touching the open form, so the form is
  // left and opened once more.
  await page.goBack();
  await page.getByRole('link', { name: 'Add recipe' }).click();
  await expect(name).toHaveValue("Grandma's potatoes");
});

// Two moments for typing on: with POST the request that makes the recipe is held, with GET the
// read of the recipes.
for (const late of ['GET', 'POST'] as const) {
  test(`what is typed while a new recipe is on its way is a change of it: slow ${late}`, async ({
    signedIn: page,
  }) => {
    await page.goto('/grocery/recipes/new?import=https://cooks.example/potatoes');
    await button(page, '2 lemons Unmatched').click();
    await page.getByLabel('Ingredient 2').selectOption('Lemons');
    await page.getByLabel('Amount').fill('2');
    // The answer to a change need not have the recipe.
    await page.route('**/grocery/recipe/*', async (route, request) => {
      if (request.method() !== 'PATCH') return route.fallback();
      // The change does reach the server, but the page gets an empty answer and can't take the
      // recipe from it.
      await route.fetch();
      await route.fulfill({ status: 204 });
    });
    const goOn = await holdRequests(page, `${late} /grocery/recipe/`);
    // Set up before the press. It makes sure that the first save is under way before the name is
    // changed.
    const sending = page.waitForRequest((request) => request.method() === late);
    await button(page, 'Save recipe').click();
    await sending;
    await page.getByLabel('Recipe name').fill('Lemon wedges');
    // Pressed while the first save is still held, so the new name has to follow as a change of the
    // same recipe.
    await button(page, 'Save recipe').click();
    goOn();
    await expect(page.locator('#main-content h1')).toHaveText('Lemon wedges');
    const ingredients = page.getByRole('region', { name: 'Ingredients' });
    // One row after two presses: the ingredient must not be added a second time.
    await expect(ingredients.getByRole('listitem')).toHaveText(['Lemons2 piece']);
  });
}

test('an ingredient that is taken out while its new recipe is being saved is not in it', async ({
  signedIn: page,
}) => {
  await page.goto('/grocery/recipes/new');
  await page.getByText('Write it myself').click();
  await page.getByLabel('Recipe name').fill('Salad');
  for (const name of ['Spinach', 'Feta']) {
    await button(page, '+ Add ingredient').click();
    // The row's number differs between the two rounds, so the pattern accepts any digit.
    await page.getByLabel(/^Ingredient \d/).selectOption(name);
    await page.getByLabel('Amount').fill('100');
  }
  // Waits until the recipe exists and an ingredient is being added. Before that, taking one out
  // would merely alter the form.
  const adding = page.waitForRequest('**/grocery/recipe/*/ingredient');
  const goOn = await holdRequests(page, 'POST /grocery/recipe/*/ingredient');
  await button(page, 'Save recipe').click();
  await adding;
  // The button's name includes the amount, so this also shows that the row can still be opened
  // during the save.
  await button(page, 'Spinach 100 g').click();
  await button(page, 'Remove ingredient').click();
  await button(page, 'Save recipe').click();
  goOn();
  await expect(page.locator('#main-content h1')).toHaveText('Salad');
  const ingredients = page.getByRole('region', { name: 'Ingredients' }).getByRole('listitem');
  // Spinach was part of the first save, so it has to be left out or taken away again by the
  // second.
  await expect(ingredients).toHaveText(['Feta100 g']);
});

test('a second new recipe does not replace the first', async ({ signedIn: page }) => {
  // The second round starts from the same address as the first. If the page still held on to the
  // first recipe, saving would rename that one.
  for (const name of ['Plum cake', 'Pea soup']) {
    await page.goto('/grocery/recipes/new');
    await page.getByText('Write it myself').click();
    await page.getByLabel('Recipe name').fill(name);
    await button(page, 'Save recipe').click();
    await expect(page.getByRole('main').getByRole('heading', { name })).toBeVisible();
  }
  await page.goto('/grocery/recipes');
  // The anchors demand the whole title, and two cards show that both recipes exist side by side.
  await expect(cards(page).filter({ hasText: /^(Plum cake|Pea soup)$/ })).toHaveCount(2);
});

test('a recipe is edited, copied as text and deleted', async ({ signedIn: page, context }) => {
  // Without this the browser may refuse to let the test read the clipboard.
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await openRecipe(page, 'Lentil soup');
  await chooseMore(page, 'Edit');
  await button(page, 'Parsley 15 g').click();
  await page.getByLabel('Amount').fill('20');
  // Enter in the amount field saves the form, and the recipe's page with its menu is back.
  await page.keyboard.press('Enter');
  await chooseMore(page, 'Copy to share');
  await expect(page.getByText('Recipe copied.')).toBeVisible();
  // The text has the new amount, 20 instead of 15, and a blank line between the ingredients and
  // the method.
  expect(await page.evaluate(() => navigator.clipboard.readText())).toContain(
    '- 20 g Parsley (optional)\n\nMethod:\n1. Soften',
  );

  await chooseMore(page, 'Delete');
  // Kept now, because deleting leads away from this page and the address is needed at the end.
  const address = page.url();
  // Used as a counter of reads: after the deletion nothing may ask whether the deleted recipe can
  // be cooked.
  const reads = sentBodies(page, 'GET /grocery/recipe/*/cookability');
  // The recipe leaves the list even before that is read again.
  const answer = await holdRequests(page, 'GET /grocery/recipe/');
  // The read of the list is still held, so the count of 9 has to come from the page itself.
  await button(page, 'Delete recipe').click();
  await expect(page.getByText('9 recipes in your cookbook')).toBeVisible();
  expect(reads).toEqual([]);
  answer();
  // Opens the cooking page of the deleted recipe directly, which has to explain itself instead of
  // failing.
  await page.goto(`${address}/cook`);
  await expect(page.getByText('It may have been deleted.')).toBeVisible();
});

test('missing ingredients go on a new list, which is created once even if adding them fails @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/grocery');
  await page.getByRole('link', { name: 'Shop for Chickpea salad' }).click();
  // The link has to lead straight to the ingredients, without scrolling.
  await expect(page.getByText('1 of 6 to buy')).toBeInViewport();
  await button(page, 'Add to shopping list').click();
  await expect(page.getByRole('list', { name: 'Ingredients to buy' })).toHaveText(
    'Cucumber1 piece',
  );
  await page.getByRole('combobox', { name: 'Shopping list' }).selectOption('A new shopping list');
  await page.getByLabel('New list name').fill('For the salad');

  const made = sentBodies(page, 'POST /grocery/trip/');
  // The list is made and adding to it fails, so the work stops halfway.
  const mend = await failRequests(page, 'POST /grocery/trip/*/add-recipe-items', { status: 500 });
  await button(page, 'Add 1 ingredient').click();
  await expect(page.getByText('Could not add the ingredients. Try again.')).toBeVisible();
  // The list exists by now, so the form must have moved on to it and no longer ask for a name.
  await expect(page.getByLabel('New list name')).toBeHidden();
  // The list itself was saved.
  await page.keyboard.press('Escape');
  const notice = page.getByRole('region', { name: 'Not saved' });
  await expect(notice).toContainText('Could not add the ingredients to your shopping list.');
  await button(page, 'Add to shopping list').click();
  // Another choice holds, though that fails too.
  const list = page.getByRole('combobox', { name: 'Shopping list' });
  // The user's own choice has to outlast another failure and not jump back to the new list.
  await list.selectOption('Fish for Friday');
  await button(page, 'Add 1 ingredient').click();
  await expect(page.getByText('Could not add the ingredients. Try again.')).toBeVisible();
  await expect(list.getByRole('option', { selected: true })).toHaveText('Fish for Friday');
  // The new list can be chosen like the others, which shows that the first attempt did save it.
  await list.selectOption('For the salad');
  mend();
  await button(page, 'Add 1 ingredient').click();
  await expect(
    page.getByRole('main').getByRole('heading', { name: 'For the salad' }),
  ).toBeVisible();
  await expect(page.getByText('Cucumber')).toBeVisible();
  // Adding was pressed three times, twice in vain, and the list was made once.
  await expect.poll(() => made).toEqual([{ name: 'For the salad' }]);
  // One step back reaches the recipe, so the dialog and the failed attempts leave no steps in
  // between.
  await page.goBack();
  await expect(
    page.getByRole('main').getByRole('heading', { name: 'Chickpea salad' }),
  ).toBeVisible();
});

test('the name of a new list can be typed while lists that could not be read are asked for again', async ({
  signedIn: page,
}) => {
  const lists = 'GET /grocery/trip/';
  // The first read of the lists fails, and the form offers a name for a new one at once.
  await failRequests(page, lists, { status: 500 });
  await openRecipe(page, 'Mushroom risotto');
  await button(page, 'Add to shopping list').click();
  await page.getByLabel('New list name').fill('For Sat');
  // From here the next read stays open to the end of the test, as nothing releases it.
  await holdRequests(page, lists);
  const asked = page.waitForRequest('**/grocery/trip/');
  // The page reads again when it becomes visible, which this event imitates.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await asked;
  // Types on in the same field without clearing it: "For Sat" + "urday". A form that was built
  // anew during the read would have lost the first half.
  await page.getByLabel('New list name').pressSequentially('urday');
  await expect(page.getByLabel('New list name')).toHaveValue('For Saturday');
});

test('a new list made without a network gets its ingredients, though the page was closed', async ({
  signedIn: page,
}) => {
  await openRecipe(page, 'Mushroom risotto');
  await button(page, 'Add to shopping list').click();
  await page.getByRole('combobox', { name: 'Shopping list' }).selectOption('A new shopping list');
  await page.getByLabel('New list name').fill('For Saturday');
  // Lets running reads finish, so that the cut hits the two changes and nothing else.
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
  await button(page, 'Add 1 ingredient').click();
  await expect(page.getByRole('dialog')).toBeHidden();
  // Unloads the app while its changes wait. They have to be kept in the browser, since nothing in
  // memory survives this.
  await page.goto('about:blank');
  await page.context().setOffline(false);
  await page.goto('/grocery/shopping');
  const list = page.getByRole('listitem').filter({ hasText: 'For Saturday' });
  // The item has to arrive as well as the list: it depends on a list that had no id from the
  // server when it was added.
  await expect(list).toContainText('1 item');
});

test('cooking goes step by step, and can only be finished once the stock is known to be enough', async ({
  signedIn: page,
}) => {
  const mend = await failRequests(page, 'GET /grocery/recipe/*/cookability', { status: 500 });
  await page.goto('/grocery');
  await page.getByRole('link', { name: 'Cook Spinach and feta omelette' }).click();
  const finish = button(page, 'Finish and update stock');
  // A failed check must not be shown as too little stock, and yet finishing is barred, since
  // nobody knows.
  await expect(page.getByText('Stock could not be checked')).toBeVisible();
  await expect(page.getByText('Not enough stock')).toBeHidden();
  await expect(finish).toBeDisabled();
  await button(page, 'Next').click();
  // This is step 2 of 3, as the heading after the next press confirms.
  await page.getByLabel('Step done').check();
  mend();
  await button(page, 'Try again').click();
  await expect(finish).toBeEnabled();
  await button(page, 'Next').click();
  await expect(page.getByRole('main').getByRole('heading', { name: 'Step 3 of 3' })).toBeVisible();
  // The mark belongs to its step: step 3 starts without it, and step 2 still has it on the way
  // back.
  await expect(page.getByLabel('Step done')).not.toBeChecked();
  await button(page, 'Previous').click();
  await expect(page.getByLabel('Step done')).toBeChecked();

  // Zero servings can't be logged, so finishing is barred. Without logging, the number no longer
  // matters.
  await page.getByLabel('Servings to log').fill('0');
  await expect(finish).toBeDisabled();
  await page.getByLabel('Log this meal').uncheck();
  await page.getByLabel('Keep leftovers in stock').check();
  await page.getByLabel('Where the leftovers go').selectOption('freezer');
  await expectAccessible(page);
  const sent = sentBodies(page, 'POST /grocery/inventory/cook');
  const release = await holdRequests(page, 'POST /grocery/inventory/cook');
  // The double press must send one request, which the single body below confirms.
  await finish.dblclick();
  // It would be too late for this.
  await page.getByLabel('Log this meal').click({ force: true });
  release();
  await expect(
    page.getByText('Cooked. Stock is updated, and the leftovers are in Stock.'),
  ).toBeVisible();
  // An exact comparison: the body has nothing about a logged meal, so the late press on that box
  // changed nothing. The name and the 2 portions were filled in by the page.
  await expect
    .poll(() => sent)
    .toEqual([
      {
        recipe_id: expect.any(String),
        create_prepared_food: true,
        prepared_food_name: 'Spinach and feta omelette',
        prepared_food_portions: 2,
        prepared_food_location: 'freezer',
      },
    ]);
});

test('cooking whose answer was lost is not repeated by itself: the user is asked to look', async ({
  signedIn: page,
}) => {
  // The amounts of all batches of eggs as the server has them, to compare before and after.
  const eggs = async () =>
    (await requestElsewhere<StockBatch[]>(page, '/grocery/inventory/batch'))
      .filter((batch) => batch.ingredient_name === 'Eggs')
      .map((batch) => batch.remaining_quantity.amount);
  await page.goto('/grocery');
  await page.getByRole('link', { name: 'Cook Spinach and feta omelette' }).click();
  const before = await eggs();
  const sent = sentBodies(page, 'POST /grocery/inventory/cook');
  await loseAnswers(page, 'POST /grocery/inventory/cook');
  await button(page, 'Finish and update stock').click();
  await expect(page.getByRole('main').getByRole('alert')).toHaveText(
    /^It may have been saved already/,
  );
  // The eggs did change, so the server has cooked the dish though the page can't know. Sending it
  // again would take the ingredients twice.
  expect(await eggs()).not.toEqual(before);
  await expect.poll(() => sent).toHaveLength(1);
});

test('a dish that is cooked without a network stays so until the server knows, and is cooked once', async ({
  signedIn: page,
}) => {
  await page.goto('/grocery');
  await page.getByRole('link', { name: 'Cook Spinach and feta omelette' }).click();
  const finish = button(page, 'Finish and update stock');
  // The stock has to be checked while there is a network, or the button would stay disabled.
  await expect(finish).toBeEnabled();
  const sent = sentBodies(page, 'POST /grocery/inventory/cook');
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
  await finish.click();
  // The address ends with the recipe's id, so the cooking page has been left although nothing was
  // confirmed.
  await expect(page).toHaveURL(/\/recipes\/[^/]+$/);
  await expect(page.getByText('Stock is updated')).toBeHidden();
  await page.getByRole('link', { name: 'Cook', exact: true }).click();
  // Opened again, the page still shows the cooking as under way, so it can't be started a second
  // time.
  await expect(page.locator('[aria-busy=true]')).toHaveText(/Finish and update stock/);
  // Empties the recorder's own array, so that an attempt made without a network doesn't count
  // below.
  sent.length = 0;
  await page.context().setOffline(false);
  await expect(page.locator('[aria-busy=true]')).toBeHidden();
  await expect.poll(() => sent).toHaveLength(1);
});

test('the editor opens on the recipe as it is, apart from a long text that was not saved', async ({
  signedIn: page,
}) => {
  await openRecipe(page, 'Lentil soup');
  const recipe = `/grocery/recipe/${page.url().split('/').at(-1)}` as const;
  // Changed after the recipe was opened. An editor filled from what the page had before would show
  // the old servings.
  await requestElsewhere(page, `PATCH ${recipe}`, { servings: 7, notes: 'Said elsewhere' });
  await chooseMore(page, 'Edit');
  await expect(page.getByLabel('Servings')).toHaveValue('7');
  // One short and one long text are typed. After the reload the name is back as it was, and the
  // description is kept.
  await page.getByLabel('Recipe name').fill('Half a name');
  await page.getByLabel('Description').fill('Better with more lemon.');
  await page.reload();
  await expect(page.getByText('What you wrote here is not saved yet.')).toBeVisible();
  await expect(page.getByLabel('Recipe name')).toHaveValue('Lentil soup');
  await expect(page.getByLabel('Description')).toHaveValue('Better with more lemon.');

  // The notes change once more while the editor is open and were not touched in it, so saving must
  // leave them alone.
  await requestElsewhere(page, `PATCH ${recipe}`, { notes: 'Said once more' });
  await page.getByLabel('Recipe name').fill('Sunday soup');
  await button(page, 'Save changes').click();
  await expect(page.getByRole('main').getByRole('heading', { name: 'Sunday soup' })).toBeVisible();
  // Three sources meet here: the description from the draft, the notes from the last change
  // elsewhere, and the servings from the first.
  expect(await requestElsewhere(page, recipe)).toMatchObject({
    description: 'Better with more lemon.',
    notes: 'Said once more',
    servings: 7,
  });
});

test('a creator who is no longer followed looks so too after leaving and coming back offline', async ({
  signedIn: page,
}) => {
  await page.goto('/grocery/recipes');
  await page
    .getByRole('main')
    .getByRole('link', { name: /Spinach and feta/ })
    .click();
  // The cut first letter lets the pattern match both "Follow" and "Unfollow", so the locator still
  // finds the button after its name has changed.
  const follow = page.getByRole('button', { name: /ollow Eleni Varda/ });
  await expect(follow).toHaveText('Following');
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
  await follow.click();
  await expect(follow).toHaveText('Follow');
  // A link within the app works without a network, where loading a page would fail.
  await page.getByRole('link', { name: 'Journal', exact: true }).first().click();
  await expect(follow).toBeHidden();
  await page.goBack();
  // There is still no network, so the answer must come from what the page keeps. The state last
  // read from the server would say "Following".
  await expect(follow).toHaveText('Follow');
});
