/*
 * Drives the shopping lists in a browser, from the overview into one list and back, and checks
 * both what the page shows and what it sends. A press shows at once while its request waits, fails
 * or is queued without a network, so most tests first hold, fail or cut off requests, then press,
 * then let them through. requestElsewhere changes or reads lists without the page knowing, which
 * stands for another device or for the saved state. Page clocks and timers are moved where order,
 * delay or the month matters. Expected counts and sums build on the same starting lists, so a
 * change to those lists touches many tests.
 */
import type { Page } from '@playwright/test';
import type { ShoppingTrip } from '#/apps/kitchen/shopping/records.ts';
import { failRequests, holdRequests, requestElsewhere, sentBodies } from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';

/**
 * Shared by the tests that record, hold or fail changes to items; the stars stand for the ids of
 * the list and the item.
 */
const itemChanges = 'POST /grocery/trip/*/items/*/status';

/**
 * Waits for a button of the list page, so that the address has changed when this returns. Callers
 * rely on that when they take the list's id from the last part of page.url().
 */
async function openList(page: Page, name: string) {
  await page.goto('/grocery/shopping');
  await page.getByRole('link', { name }).click();
  await expect(page.getByRole('button', { name: 'More list actions' })).toBeVisible();
}

/** Ticks an item, and waits until that is saved. */
async function tick(page: Page, item: string) {
  // Starts to listen before the tick, or a quick response could be missed.
  const saved = page.waitForResponse('**/items/*/status');
  await page.getByLabel(`Bought ${item}`).check();
  await saved;
  // Lets requests that follow the save finish too, so that they don't run into the caller's next
  // step.
  await page.waitForLoadState('networkidle');
}

async function choose(page: Page, menu: string, action: string) {
  await page.getByRole('button', { name: menu }).click();
  await page.getByRole('menuitem', { name: action }).click();
}

test('a list is planned, shopped and completed, and counts in the budget @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/grocery/shopping');
  await expect(page.getByRole('meter')).toHaveAttribute('aria-valuetext', /^€44.87 spent/);
  await expectAccessible(page);
  await page.getByRole('button', { name: 'New list' }).click();
  await page.getByLabel('List name').fill(' Market ');
  await page.getByRole('button', { name: 'Create list' }).click();
  // A list without items cannot be shopped.
  await expect(page.getByRole('button', { name: 'Start shopping' })).toBeDisabled();
  await choose(page, 'More list actions', 'Edit details');
  await page.getByLabel('Store').fill('Hall 3');
  await page.getByRole('button', { name: 'Save details' }).click();
  await expect(page.getByRole('main')).toContainText('Hall 3');

  const added = sentBodies(page, 'POST /grocery/trip/*/items');
  await page.getByRole('button', { name: 'Add item' }).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel('Ingredient').selectOption('Potatoes');
  await dialog.getByLabel('Planned price').fill('2,5');
  // Keeps the dialog open after adding. The form is then ready for the next item: the focus is
  // back on the ingredient, which is empty, while the unit stays at kg.
  await dialog.getByLabel('Add another').check();
  await dialog.getByRole('button', { name: 'Add item' }).click();
  await expect(dialog.getByLabel('Ingredient')).toBeFocused();
  await expect(dialog.getByLabel('Ingredient')).toHaveValue('');
  await expect(dialog.getByLabel('Unit')).toHaveValue('kg');
  // Only the price was typed, and '2,5' is sent as '2.50'. The amount of 1 and the unit come from
  // the form.
  await expect
    .poll(() => added)
    .toMatchObject([{ quantity: { amount: 1, unit: 'kg' }, planned_cost: '2.50' }]);
  await dialog.getByRole('button', { name: 'Cancel' }).click();

  await page.getByRole('button', { name: 'From a recipe' }).click();
  await dialog.getByLabel('Recipe').selectOption('Mushroom risotto');
  await dialog.getByRole('button', { name: 'Add ingredients' }).click();
  await expect(page.getByRole('listitem').filter({ hasText: 'Mushrooms' })).toContainText('250 g');
  // The accessibility check that follows is meant for the list, so the dialog has to be gone
  // first.
  await expect(dialog).toBeHidden();
  await expectAccessible(page);

  await page.getByRole('button', { name: 'Start shopping' }).click();
  await page.getByLabel('Actual cost for Potatoes').fill('3');
  // Enter in a price field also ticks the item, as the next line expects without a press on the
  // checkbox.
  await page.keyboard.press('Enter');
  await expect(page.getByLabel('Bought Potatoes')).toBeChecked();
  await page.getByRole('button', { name: 'Complete' }).click();
  // The list holds Potatoes, which are ticked, and Mushrooms from the recipe, which are not.
  await expect(dialog).toContainText('1 item is not ticked as bought, so it will not be added');
  await dialog.getByRole('button', { name: 'Complete anyway' }).click();
  await expect(page.getByText('1 item bought · €3.00 paid')).toBeVisible();
  await expect(dialog).toBeHidden();

  // One step back reaches the overview, so neither the dialogs nor the completion may leave an
  // entry of their own in the history.
  await page.goBack();
  await expect(page).toHaveURL('/grocery/shopping');
  // The 3.00 paid for Potatoes is added to the spending: 44.87 + 3.00 = 47.87.
  await expect(page.getByRole('meter')).toHaveAttribute('aria-valuetext', /^€47.87 spent/);
  await expect(dialog).toBeHidden();
});

test('ticks show at once and are sent in order; failed ones are undone, and that is said once @phone', async ({
  signedIn: page,
}) => {
  await openList(page, 'Midweek shop');
  await expect(page.getByRole('heading', { level: 3 })).toHaveText([
    'Dairy',
    'Fruit',
    'Poultry',
    'Vegetables',
  ]);
  const sent = sentBodies(page, itemChanges);
  const release = await holdRequests(page, itemChanges);
  await page.getByLabel('Bought Milk').check();
  await page.getByLabel('Bought Milk').uncheck();
  await choose(page, 'More for Oranges', 'Not in the shop');
  await expect(page.getByRole('region', { name: 'Fruit' })).toContainText('Not in the shop');
  // Three changes are made, but one request is out: the others wait for its answer, which keeps
  // them in order.
  await expect.poll(() => sent).toHaveLength(1);
  release();
  // Ticking and unticking Milk don't cancel out; each change is sent, in the order of the presses.
  await expect
    .poll(() => sent)
    .toEqual([{ status: 'purchased' }, { status: 'pending' }, { status: 'not_found' }]);

  await failRequests(page, itemChanges);
  const items = ['Bought Broccoli', 'Bought Oranges'].map((name) => page.getByLabel(name));
  // Uses click, since check() itself fails if the box is not ticked afterwards, and a failed save
  // may already have undone it.
  for (const item of items) await item.click();
  for (const item of items) await expect(item).not.toBeChecked();
  // Once for both, and not among the items.
  await expect(page.getByRole('alert')).toHaveText('Could not save this change. Try again.');
  // The message must not push the button out of view.
  await expect(page.getByRole('button', { name: 'Complete' })).toBeInViewport();
  await expectAccessible(page);
});

test('a list whose categories come late stays on view until then, and its rows under the finger', async ({
  signedIn: page,
  timers,
}) => {
  const categories = 'GET /grocery/ingredient';
  // Without categories the list can't be grouped, but its rows must be there all the same.
  const mend = await failRequests(page, categories, { status: 500 });
  await openList(page, 'Midweek shop');
  const next = page.getByLabel('Bought Greek yogurt');
  await expect(next).toBeVisible();
  mend();
  const read = await holdRequests(page, categories);
  const asked = page.waitForRequest('**/grocery/ingredient');
  // Makes the page ask for the categories again, as on a return to its tab. The hold and the
  // listener have to be in place before this.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await asked;
  // Timers stand still from here until release, so the regrouping that the answer calls for cannot
  // happen between the two ticks.
  await timers.hold();
  await page.getByLabel('Bought Milk').check();
  // Taken before the categories arrive and compared after the second tick: an answer that comes in
  // while someone is ticking must not move the row they are about to press.
  const place = await next.boundingBox();
  const answered = page.waitForResponse('**/grocery/ingredient');
  read();
  await answered;
  await next.check();
  expect(await next.boundingBox()).toEqual(place);
  await timers.release();
  await expect(page.getByRole('region', { name: 'Dairy' })).toBeVisible();
});

test('a tick on a list that another device has completed is not lost in silence', async ({
  signedIn: page,
}) => {
  await openList(page, 'Midweek shop');
  await expect(page.getByLabel('Bought Milk')).toBeVisible();
  // The page isn't told of this and still offers the list for shopping when Milk is pressed.
  await requestElsewhere(page, `POST /grocery/trip/${page.url().split('/').at(-1)}/complete`);
  // Uses click because the checkbox goes away once the list turns out to be completed, and check()
  // would expect it to be ticked.
  await page.getByLabel('Bought Milk').click();
  await expect(page.getByRole('region', { name: 'Not saved' })).toContainText(
    'Could not save a change to Milk on Midweek shop. This trip is completed already.',
  );
  await expect(page.getByLabel('Bought Milk')).toBeHidden();
});

test('a list that another device has deleted is said to be, and its changes offer no "Retry"', async ({
  signedIn: page,
}) => {
  await openList(page, 'Midweek shop');
  await expect(page.getByLabel('Bought Milk')).toBeVisible();
  await requestElsewhere(page, `DELETE /grocery/trip/${page.url().split('/').at(-1)}`);
  await page.getByLabel('Bought Milk').click();
  // Has to come first: before the failure is shown, there would be no "Retry" in any case.
  await expect(page.getByText('It may have been deleted.')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Retry' })).toBeHidden();
});

test('what was saved shows though the list cannot be read afterwards: a new item, and its end', async ({
  signedIn: page,
}) => {
  await openList(page, 'Midweek shop');
  await expect(page.getByLabel('Bought Milk')).toBeVisible();
  // Reads of trips fail from here to the end, while writes still work. What shows from now on has
  // to come from what the page knows of its own changes and their answers.
  await failRequests(page, 'GET /grocery/trip/**', { status: 500 });
  await page.getByRole('button', { name: 'Add item' }).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel('Ingredient').selectOption('Almonds');
  await dialog.getByRole('button', { name: 'Add item' }).click();
  await expect(dialog).toBeHidden();
  await page.getByLabel('Bought Almonds').check();
  await page.getByRole('button', { name: 'Complete' }).click();
  await dialog.getByRole('button', { name: 'Complete anyway' }).click();
  await expect(dialog).toBeHidden();
  await expect(page.getByText('Completed. Purchased items went into stock')).toBeVisible();
  await page.goBack();
  // The overview can't be read either, yet the completed list must have moved to the past trips.
  await expect(page.getByRole('region', { name: 'Past trips' })).toContainText('Midweek shop');
});

test('a list opens as its overview has it, without a network too, and stands there as it was read since', async ({
  signedIn: page,
}) => {
  await page.goto('/grocery/shopping');
  const open = page.getByRole('region', { name: 'Open lists' }).getByRole('link');
  const fish = page.getByRole('link', { name: 'Fish for Friday' });
  await expect(fish).toBeVisible();
  // The overview must have loaded in full before the network goes, as the list is then opened from
  // what the page already has.
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
  await fish.click();
  await expect(page.getByRole('main')).toContainText('Salmon');
  await page.getByRole('button', { name: 'Start shopping' }).click();
  await page.getByLabel('Bought Salmon').check();
  // Listens before the network is back, because the queued changes may be sent at once.
  const sent = page.waitForResponse('**/items/*/status');
  await page.context().setOffline(false);
  await sent;
  await page.waitForLoadState('networkidle');

  // The last one that was changed comes first. It has its place before the lists are read again.
  await page.goBack();
  await expect(open.first()).toHaveText('Fish for Friday');
  await page.getByRole('link', { name: 'Midweek shop' }).click();
  await tick(page, 'Milk');
  // Holds the read of the overview, so that the order checked next can't come from a fresh answer.
  const readOn = await holdRequests(page, 'GET /grocery/trip/');
  await page.goBack();
  // Midweek shop moves to the front on the strength of the tick alone. The pattern /./ accepts any
  // name, but there must be exactly three lists.
  await expect(open).toHaveText(['Midweek shop', 'Fish for Friday', /./]);
  readOn();

  const lists = await requestElsewhere<{ id: string; name: string }[]>(page, 'GET /grocery/trip/');
  const gone = lists.find(({ name }) => name === 'Breakfast things');
  // Deleted behind the page's back, so the overview still has a link to a list that is gone.
  await requestElsewhere(page, `DELETE /grocery/trip/${gone?.id}`);
  await page.getByRole('link', { name: 'Breakfast things' }).click();
  await expect(page.getByRole('main')).toContainText('List not found');
  await expect(page.getByRole('main').getByRole('alert')).toHaveText(
    'This list could not be loaded. It may have been deleted.',
  );
});

test('after a long time on one list without a network, the next one opens as the overview has it', async ({
  signedIn: page,
  timers,
  moveClocks,
}) => {
  await openList(page, 'Midweek shop');
  await tick(page, 'Oranges');
  // What this page keeps of the list was not read for the overview.
  await page.reload();
  await expect(page.getByLabel('Bought Oranges')).toBeVisible();
  const lists = await requestElsewhere<ShoppingTrip[]>(page, 'GET /grocery/trip/');
  const { id, items } = lists.find(({ name }) => name === 'Midweek shop') as ShoppingTrip;
  const milk = items.find((item) => item.ingredient_name === 'Milk');
  // Now the page's own copy of the list still has Milk, and a newer overview will not.
  await requestElsewhere(page, `DELETE /grocery/trip/${id}/items/${milk?.id}`);
  await moveClocks(5);
  await page.goBack();
  // Shows that the overview was read again. The list starts with 3 of 8 done; Oranges makes 4, and
  // without Milk, which was not ticked, 7 items remain.
  await expect(page.getByRole('main')).toContainText('4 of 7 done');

  await page.context().setOffline(true);
  await timers.hold();
  await page.getByRole('link', { name: 'Fish for Friday' }).click();
  await expect(page.getByRole('main')).toContainText('Salmon');
  // Lets a long time pass on the other list, so that whatever the page drops or renews by timer
  // has had its turn before the way back.
  await timers.pass(600_000);
  await page.goBack();
  await page.getByRole('link', { name: 'Midweek shop' }).click();
  // Oranges proves that the list is drawn; only then does the absence of Milk say that the
  // overview's newer state was used and not the older copy.
  await expect(page.getByLabel('Bought Oranges')).toBeVisible();
  await expect(page.getByLabel('Bought Milk')).toBeHidden();
});

test('a list that was opened by its address is there on Back, also without a network', async ({
  signedIn: page,
}) => {
  await openList(page, 'Midweek shop');
  // Starts the page afresh at the list's own address, so that no overview was visited since it
  // loaded.
  await page.reload();
  await expect(page.getByLabel('Bought Milk')).toBeVisible();
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
  await page.getByRole('link', { name: 'Home', exact: true }).click();
  // Waits until the list has really been left, or the check after Back could pass on the old view.
  await expect(page.getByRole('main')).not.toContainText('Oranges');
  await page.goBack();
  await expect(page.getByLabel('Bought Milk')).toBeVisible();
});

test('without a network, lists stand in the order in which they were made and changed', async ({
  signedIn: page,
  moveClocks,
}) => {
  await page.goto('/grocery/shopping');
  const open = page.getByRole('region', { name: 'Open lists' }).getByRole('link');
  await expect(open.first()).toBeVisible();
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
  // Moves the clock before each list is made, so that no two changes share a time and the order is
  // certain.
  const add = async (name: string) => {
    await moveClocks(60);
    await page.getByRole('button', { name: 'New list' }).click();
    await page.getByLabel('List name').fill(name);
    await page.getByRole('button', { name: 'Create list' }).click();
  };
  await add('Market');
  await moveClocks(60);
  await open.filter({ hasText: 'Fish for Friday' }).click();
  // The price is not confirmed with Enter; leaving the page has to be enough to keep it and to
  // count as a change.
  await page.getByLabel('Planned cost for Cod').fill('8');
  await page.goBack();
  // Fish for Friday was changed a minute after Market was made, so it stands before it. The two
  // lists in front keep their places, and Bakery, made last, later comes in right behind them.
  await expect(open).toHaveText([/./, /./, 'Fish for Friday', 'Market']);
  await add('Bakery');
  await expect(open).toHaveText([/./, /./, 'Bakery', 'Fish for Friday', 'Market']);
});

test('a tick pressed right after typing its price saves both @everywhere', async ({
  signedIn: page,
  hasTouch,
}) => {
  await openList(page, 'Midweek shop');
  const sent = sentBodies(page, itemChanges);
  // Taps where the device has touch, because tap() fails in a browser context without it.
  const press = (name: string) => page.getByLabel(name)[hasTouch ? 'tap' : 'click']();
  // Fills without Enter, so the price is still unsaved when the checkbox is pressed.
  await page.getByLabel('Actual cost for Milk').fill('1,25');
  await press('Bought Milk');
  await press('Bought Oranges');
  // Two ticks on top of the 3 items already done make 5 of 8, and the sum includes the 1.25 just
  // typed.
  await expect(page.getByText('5 of 8 done · €6.52 paid').first()).toBeVisible();
  await press('Bought Milk');
  // Price and tick travel in one request. Two separate ones would show up here as an extra entry.
  await expect
    .poll(() => sent)
    .toEqual([
      { status: 'purchased', actual_cost: '1.25' },
      { status: 'purchased' },
      { status: 'pending' },
    ]);
});

test('"Complete" pressed in a price field waits for that price to be saved, and stops if that fails', async ({
  signedIn: page,
}) => {
  await openList(page, 'Fish for Friday');
  await page.getByRole('button', { name: 'Start shopping' }).click();
  const ticked = page.waitForResponse(/\/items\//);
  await page.getByLabel('Bought Salmon').check();
  // Salmon has to be saved before the failures start, so that the price of Cod is the only change
  // at stake.
  await ticked;
  const completions = sentBodies(page, 'POST /grocery/trip/*/complete');
  const complete = page.getByRole('button', { name: 'Complete' });
  const price = page.getByLabel('Actual cost for Cod');

  const mend = await failRequests(page, itemChanges);
  await price.fill('11.4');
  // The press takes the focus out of the price field, which starts the save. As that fails, the
  // list must not be completed, and the typed price stays for another try.
  await complete.click();
  await expect(page.getByText('Could not save this change. Try again.')).toBeVisible();
  await expect(price).toHaveValue('11.4');
  expect(completions).toEqual([]);
  mend();

  const release = await holdRequests(page, itemChanges);
  // Puts the focus back without typing, so that leaving the field again is what sends the kept
  // price.
  await price.focus();
  await complete.click();
  await expect(page.locator('[aria-busy=true]')).toBeVisible();
  // The button is busy, but the completion has to wait until the price is saved.
  expect(completions).toEqual([]);
  release();
  // Only Salmon was ticked by hand, so the price alone has marked Cod as bought. Salmon has no
  // price, which leaves 11.40 as the whole sum.
  await expect(page.getByText('2 items bought · €11.40 paid')).toBeVisible();
  // One completion in total, sent without a body.
  await expect.poll(() => completions).toEqual([null]);
});

test('a shop without a network is no obstacle: each press shows, and is saved later @phone', async ({
  signedIn: page,
}) => {
  await openList(page, 'Fish for Friday');
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
  await page.getByRole('button', { name: 'Start shopping' }).click();
  await page.getByLabel('Bought Salmon').check();
  await page.getByLabel('Actual cost for Cod').fill('11.4');
  await page.keyboard.press('Enter');
  // Its price is not lost with a tick that was taken back by mistake.
  await page.getByLabel('Bought Cod').uncheck();
  // Salmon has no price, so with Cod unticked there is no sum to show. The 11.40 must return when
  // Cod is ticked again.
  await expect(page.getByText('paid')).toHaveCount(0);
  await page.getByLabel('Bought Cod').check();
  // Taken while the list is open, as the address changes with the next step. The const assertion
  // keeps the method and path in the type instead of widening it to string.
  const path = `GET /grocery/trip/${page.url().split('/').at(-1)}` as const;
  await page.goBack();
  const list = page.getByRole('listitem').filter({ hasText: 'Fish for Friday' });
  await expect(list).toContainText('2 of 2 done');
  await list.getByRole('link').click();
  // Nor after a look at the other lists.
  await page.getByLabel('Bought Cod').uncheck();
  await page.getByLabel('Bought Cod').check();
  const busy = page.locator('[aria-busy=true]');
  await page.getByRole('button', { name: 'Complete' }).click();
  await expect(busy).toHaveText(/Complete/);
  // The completion is still waiting for the network, and the items must not change under it.
  await expect(page.getByLabel('Bought Cod')).toBeDisabled();
  await page.goBack();
  await list.getByRole('link').click();
  // The waiting completion belongs to the list and not to the view: it is still shown after
  // leaving and coming back.
  await expect(busy).toHaveText(/Complete/);
  await page.context().setOffline(false);
  await expect(page.getByText('2 items bought · €11.40 paid')).toBeVisible();
  // Asks outside the page, because the page also shows changes that have not been saved yet.
  const status = async () => (await requestElsewhere<ShoppingTrip>(page, path)).status;
  await expect.poll(status).toBe('completed');
  await expect(page.getByRole('alert')).toBeHidden();
});

test('without a network, what was unticked can be bought at its old price or another one', async ({
  signedIn: page,
}) => {
  await openList(page, 'Midweek shop');
  const path = `GET /grocery/trip/${page.url().split('/').at(-1)}` as const;
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
  // Each round unticks Mushrooms and buys them again through Enter in the price field. Both rounds
  // are queued without a network, and the later price, 5.26, has to be the one that remains.
  for (const price of ['2,19', '5.26']) {
    await page.getByLabel('Bought Mushrooms').uncheck();
    await page.getByLabel('Actual cost for Mushrooms').fill(price);
    await page.keyboard.press('Enter');
    await expect(page.getByLabel('Bought Mushrooms')).toBeChecked();
  }
  await page.context().setOffline(false);
  await expect
    .poll(async () => (await requestElsewhere<ShoppingTrip>(page, path)).items)
    .toContainEqual(expect.objectContaining({ status: 'purchased', actual_cost: '5.26' }));
});

test('a deleted list is left without being requested again; a failure is shown in the dialog', async ({
  signedIn: page,
}) => {
  await openList(page, 'Saturday market');
  const mend = await failRequests(page, 'DELETE /grocery/trip/*');
  await choose(page, 'More list actions', 'Delete list');
  const dialog = page.getByRole('dialog', { name: 'Delete Saturday market?' });
  await dialog.getByRole('button', { name: 'Delete list' }).click();
  // The dialog stays open after a failure, so the same button can be pressed again.
  await expect(dialog.getByRole('alert')).toHaveText('It could not be deleted.');
  mend();
  // Records reads of this one list from just before the second attempt. The id has to be taken
  // now, since a successful delete leaves the page.
  const reads = sentBodies(page, `GET /grocery/trip/${page.url().split('/').at(-1)}`);
  await dialog.getByRole('button', { name: 'Delete list' }).click();
  // Waits for the overview, so that a wrongful read of the deleted list would have had time to
  // show in the array.
  await expect(page.getByRole('region', { name: 'Past trips' }).getByRole('link')).toHaveCount(3);
  expect(reads).toEqual([]);
});

test('the budget is set in steps of ten, and belongs to the next month once that has started', async ({
  signedIn: page,
  moveClocks,
}) => {
  await page.goto('/grocery/shopping');
  const sent = sentBodies(page, 'PUT /grocery/trip/budget');
  const card = page.getByRole('region', { name: 'March budget' });
  await card.getByRole('button', { name: 'Change' }).click();
  const amount = card.getByLabel('Monthly budget in euro');
  await expect(amount).toHaveValue('260.00');
  // 55 is not a multiple of ten and must be refused without a request; the field stays open, and
  // 50 is then accepted.
  for (const typed of ['55', '50']) {
    await amount.fill(typed);
    await amount.press('Enter');
  }
  // 50.00 minus 73.15 gives -23.15, so 73.15 counts against the budget.
  await expect(card).toContainText('-€23.15 over budget');
  await expect(card.getByRole('button', { name: 'Change' })).toBeFocused();
  // One request, for 50 alone. The month is given as its first day.
  await expect.poll(() => sent).toEqual([{ month: '2026-03-01', amount: '50.00' }]);
  // 86,400 seconds make a day, so the clock goes 23 days ahead, into April. The event after it
  // makes the page notice, as on a return to its tab.
  await moveClocks(23 * 86_400);
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  // The amount set for March isn't carried over: April asks for a budget of its own.
  await expect(page.getByRole('region', { name: 'April budget' })).toContainText('Set budget');
});
