/*
 * Drives the stock screens in a browser and compares what they show with what the server holds.
 * Most tests act through dialogs, while requestElsewhere plays a second device that changes or
 * reads the same data. The helpers from requests.ts are set up just before the press they concern,
 * and failRequests and holdRequests hand back a function that ends their effect. The clock stands
 * at 9 March 2026, so fixed dates such as 2026-03-10 can be expected as "tomorrow".
 */
import type { Page } from '@playwright/test';
import {
  failRequests,
  holdRequests,
  loseAnswers,
  requestElsewhere,
  sentBodies,
} from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';

/**
 * Looks for the name inside one place's region, so finding a row also proves where the food is
 * kept. Almonds that were moved to the freezer no longer match under 'Fridge'.
 */
const row = (page: Page, place: string, name: string) =>
  page.getByRole('region', { name: place }).getByRole('listitem').filter({ hasText: name });

/**
 * The menu item opens a dialog or a question, which the caller still has to fill in and submit.
 */
async function chooseMore(page: Page, name: string, action: string) {
  await page.getByRole('button', { name: `More actions for ${name}` }).click();
  await page.getByRole('menuitem', { name: action }).click();
}

test('food is added, used, corrected, moved and thrown away, and the history shows it @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/grocery/inventory?add=1');
  // A locator is looked up anew at each use, so this one serves every dialog that the test opens
  // in turn.
  const dialog = page.getByRole('dialog');
  const submit = (name: string) => dialog.getByRole('button', { name, exact: true });
  await dialog.getByLabel('Ingredient').selectOption('Almonds');
  await expect(dialog.getByLabel('Unit')).toHaveValue('g');
  await expect(dialog).toContainText('Leave empty to assume 180 days.');
  await dialog.getByLabel('Amount').fill('0');
  await expect(submit('Add to stock')).toBeDisabled();
  // A decimal comma is accepted: the row below shows 250,5 as 250.5 g.
  await dialog.getByLabel('Amount').fill('250,5');
  // The first press fails and leaves the dialog open with its input. After mend() the same button
  // is pressed again without filling in anything anew.
  const mend = await failRequests(page, 'POST /grocery/inventory/batch');
  await submit('Add to stock').click();
  await expect(dialog).toContainText('Could not add this food. Try again.');
  mend();
  await submit('Add to stock').click();
  await expect(page).toHaveURL('/grocery/inventory');
  await expectAccessible(page);
  // The leading space and the capitals must not matter: ' ALM' has to find Almonds. The search
  // stays in place for the steps that follow.
  await page.getByLabel('Search stock by name').fill(' ALM');
  await expect(row(page, 'Fridge', 'Almonds')).toContainText('250.5 g');

  await page.getByRole('button', { name: 'Use Almonds' }).click();
  // 300 is more than the 250.5 g in stock, so the dialog says what is left and blocks the button.
  // With 50 it goes through, and 250.5 - 50 leaves 200.5 g.
  await dialog.getByLabel('Amount used (g)').fill('300');
  await expect(dialog).toContainText('Only 250.5 g left.');
  await expect(submit('Use')).toBeDisabled();
  await dialog.getByLabel('Amount used (g)').fill('50');
  await page.keyboard.press('Enter');
  await expect(row(page, 'Fridge', 'Almonds')).toContainText('200.5 g');

  await chooseMore(page, 'Almonds', 'Correct amount');
  // A correction sets what is left instead of subtracting from it: 200.5 g becomes 180 g, which is
  // also the amount thrown away at the end.
  await dialog.getByLabel('Amount left (g)').fill('180');
  await dialog.getByLabel('Reason').fill('On the scales');
  await submit('Save amount').click();
  await chooseMore(page, 'Almonds', 'Move');
  await submit('Move to freezer').click();

  // Recording has to begin before the first change of the date, or the body with null would be
  // missed.
  const dates = sentBodies(page, 'PATCH /grocery/inventory/batch/*/expiry');
  await page.getByRole('button', { name: 'Add date for Almonds' }).click();
  await expect(dialog).toContainText('No date recorded. Based on its usual shelf life: until');
  await submit('Clear date').click();
  await expect(dialog).toBeHidden();
  // The button still says "Add date", since clearing left the batch without one.
  await page.getByRole('button', { name: 'Add date for Almonds' }).click();
  await dialog.getByLabel('Use by').fill('2026-03-10');
  await submit('Save date').click();
  await expect(row(page, 'Freezer', 'Almonds')).toContainText('Use by tomorrow');
  // The list fills up as requests go out, so it is polled. It proves that clearing sends null and
  // that a chosen day is sent as noon UTC.
  await expect
    .poll(() => dates)
    .toEqual([{ expires_at: null }, { expires_at: '2026-03-10T12:00:00.000Z' }]);

  await chooseMore(page, 'Almonds', 'Throw away');
  await submit('Throw away').click();
  // The search for ' ALM' still applies, so throwing away its one match leaves the message for a
  // search without results.
  await expect(page.getByText('Nothing matches')).toBeVisible();
  // The row from which the question was opened is gone.
  await expect(page.getByRole('main').locator(':focus')).toBeVisible();

  await page.getByRole('link', { name: 'History' }).click();
  const events = page.getByRole('region', { name: /9 March/ }).getByRole('listitem');
  // Adding, using, correcting, moving and throwing away make five events. Neither the failed first
  // attempt to add nor the two changes of the date count as one.
  await expect(events).toHaveCount(5);
  // The texts of neighbouring elements are joined without a space, hence "180 gOn the scales" for
  // an amount followed by its reason.
  for (const told of [
    'Threw away 180 g of Almonds',
    'Moved Almonds from fridge to freezer',
    'Corrected Almonds to 180 gOn the scales',
    'Used 50 g of Almonds',
    'Added 250.5 g of Almonds',
  ]) {
    await expect(events.filter({ hasText: told })).toBeVisible();
  }
  await page.getByRole('button', { name: 'Moved' }).click();
  await expect(events).toHaveCount(1);
});

test("a cooked dish is eaten from its page, which isn't requested again once it is deleted", async ({
  signedIn: page,
}) => {
  await page.goto('/grocery/inventory?view=soon');
  await page.getByRole('link', { name: 'Lentil soup' }).click();
  await expect(page.getByText('2 of 3 portions left · Fridge')).toBeVisible();
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Eat portions' }).click();
  const dialog = page.getByRole('dialog');
  // 1.5 lies between 1 and 2 and still brings up the hint, so portions have to be whole.
  await dialog.getByLabel('Portions').fill('1.5');
  await expect(dialog).toContainText('Choose 1 to 2.');
  await dialog.getByLabel('Portions').fill('2');
  await dialog.getByRole('button', { name: 'Eat 2 portions' }).click();
  await expect(page.getByRole('region', { name: 'Portions' })).toContainText('Finished');
  // An array must match the items one to one and in order. So there are exactly two such events
  // with the newest first, and 2 + 1 portions account for all 3 of the dish.
  await expect(page.getByRole('listitem').filter({ hasText: /^Ate/ })).toContainText([
    'Ate 2 portions',
    'Ate 1 portionWith bread',
  ]);
  await expect(page.getByRole('button', { name: 'Eat portions' })).toBeHidden();

  const mend = await failRequests(page, 'DELETE /grocery/prepared-food/*');
  await page.getByRole('button', { name: 'Delete record' }).click();
  await dialog.getByRole('button', { name: 'Delete' }).click();
  await expect(dialog).toContainText('Could not delete this record.');
  mend();
  // Recording starts after the failed attempt, so that reads covers just the deletion that
  // succeeds and the way back to the list. A page that asked again for its deleted dish would add
  // an entry.
  const reads = sentBodies(page, 'GET /grocery/prepared-food/*');
  await dialog.getByRole('button', { name: 'Delete' }).click();
  // The list from which it was opened.
  await expect(page.getByRole('region', { name: 'Use soon' })).toContainText('Mushrooms');
  expect(reads).toEqual([]);
});

test('a stock page left open overnight shows what is due on the new day', async ({
  signedIn: page,
  moveClocks,
}) => {
  const [food] = await requestElsewhere<{ id: string }[]>(page, '/grocery/ingredient');
  // The location 'other' marks the batches of this test, so that the filter on 'Other' below can
  // tell them from the rest of the stock.
  const addDueOn = (day: string, location: string) =>
    requestElsewhere(page, 'POST /grocery/inventory/batch', {
      ingredient_id: food?.id,
      quantity: { amount: 1, unit: 'kg' },
      location,
      expires_at: `${day}T12:00:00.000Z`,
      notes: null,
    });
  await addDueOn('2026-03-10', 'other');
  await addDueOn('2026-03-17', 'other');
  await page.goto('/grocery/inventory?view=soon');
  const due = page.getByRole('listitem').filter({ hasText: 'Other' });
  // An array with one text demands exactly one row. On 9 March the batch for the 17th is 8 days
  // away and not listed yet; a day later it is 7 days away and joins the one that is then due
  // today.
  await expect(due).toContainText(['Use by tomorrow']);
  await moveClocks(86_400);
  // Stands in for the event that a browser sends when someone returns to the tab. The page isn't
  // reloaded, so it has to notice the new day by itself.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(due).toContainText(['Use today', '7 days left']);
});

test('what is added is recorded only once, even if the answer is lost; used food shows whether it was', async ({
  signedIn: page,
}) => {
  await loseAnswers(page, 'POST /grocery/**');
  await page.goto('/grocery/inventory?add=1');
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel('Ingredient').selectOption('Almonds');
  await dialog.getByLabel('Amount').fill('250');
  await dialog.getByRole('button', { name: 'Add to stock' }).click();
  // The dialog closes although the answer was lost. That the food was recorded once shows later:
  // 250 - 50 gives the 200 g below, where a second batch or a doubled one would not.
  await expect(dialog).toBeHidden();
  await page.getByRole('button', { name: 'Use Almonds' }).click();
  await dialog.getByLabel('Amount used').fill('50');
  // Holds back the reading of the stock, which keeps the dialog in the state where it can't tell
  // yet what is left and shows "…". It must be in place before Enter is pressed.
  const read = await holdRequests(page, 'GET /grocery/inventory/batch');
  await page.keyboard.press('Enter');
  await expect(dialog.getByRole('alert')).toHaveText(/^It may have been saved already/);
  await expect(dialog).toContainText('… left in this batch.');
  // Lets the reading through. 200 g instead of 250 g tells the user that the 50 g were recorded,
  // so the dialog can be cancelled instead of sent again.
  read();
  await dialog.getByLabel('Amount used').fill('60');
  await expect(dialog).toContainText('200 g left in this batch.');
  await dialog.getByRole('button', { name: 'Cancel' }).click();
  await expect(row(page, 'Fridge', 'Almonds')).toContainText('200 g');

  await page.goto('/grocery/shopping?new=1');
  await dialog.getByLabel('List name').fill('Market');
  await dialog.getByRole('button', { name: 'Create list' }).click();
  await expect(page.getByRole('main').getByRole('heading', { name: 'Market' })).toBeVisible();
  // Counts on the server, where a list that had been created twice would show up even if the page
  // displayed one heading.
  expect(
    (await requestElsewhere<{ name: string }[]>(page, '/grocery/trip/')).filter(
      ({ name }) => name === 'Market',
    ),
  ).toHaveLength(1);
});

test('food that another device has just added or used has the amount of its row in each dialog', async ({
  signedIn: page,
}) => {
  await page.goto('/grocery/inventory');
  // Waits until the list of all food has been read, so that the batch added next is missing from
  // it.
  await expect(page.getByRole('button', { name: 'Use Butter' })).toBeVisible();
  const [food] = await requestElsewhere<{ id: string }[]>(page, '/grocery/ingredient');
  const { id } = await requestElsewhere<{ id: string }>(page, 'POST /grocery/inventory/batch', {
    ingredient_id: food?.id,
    quantity: { amount: 500, unit: 'g' },
    location: 'other',
    expires_at: '2026-03-12T12:00:00.000Z',
    notes: null,
  });
  await page.getByRole('link', { name: 'Use soon' }).click();
  // A list that was read later than that of all food.
  await page.getByRole('button', { name: '2 weeks' }).click();
  const added = page.getByRole('listitem').filter({ hasText: 'Other' });
  await added.getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('menuitem', { name: 'Correct amount' }).click();
  await expect(page.getByLabel('Amount left (g)')).toHaveValue('500');
  await page.reload();
  await expect(added).toContainText('500 g');
  // The other device takes 100 of the 500 g after the page has read 500. Choosing "2 weeks" brings
  // the row to 400 g, and the dialog has to agree with the row.
  const use = { amount: 100, notes: null };
  await requestElsewhere(page, `POST /grocery/inventory/batch/${id}/consume`, use);
  await page.getByRole('button', { name: '2 weeks' }).click();
  await expect(added).toContainText('400 g');
  await added.getByRole('button', { name: /^Use / }).click();
  await expect(page.getByRole('dialog')).toContainText('400 g left in this batch.');
});

test('food that is used here and on another device is taken each time, until none is left', async ({
  signedIn: page,
}) => {
  interface Batch {
    id: string;
    ingredient_name: string;
    remaining_quantity: { amount: number };
  }
  // Asks the server each time, so that a comparison doesn't depend on what the page shows.
  const butter = async () => {
    const batches = await requestElsewhere<Batch[]>(page, '/grocery/inventory/batch');
    return batches.find((batch) => batch.ingredient_name === 'Butter');
  };
  await page.goto('/grocery/inventory');
  const use = page.getByRole('button', { name: 'Use Butter' });
  await use.click();
  const { id, remaining_quantity } = (await butter()) as Batch;
  // "as const" keeps the type a template that starts with the method and path, where a plain
  // string type would lose that. Both longer paths below are built from it.
  const path = `POST /grocery/inventory/batch/${id}` as const;
  // Taken after the dialog was opened and before its amount is sent. The amount equals the one
  // entered below on purpose, so that the two can be told apart by request alone.
  await requestElsewhere(page, `${path}/consume`, { amount: 10, notes: null });
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel('Amount used').fill('10');
  const mend = await failRequests(page, 'POST /grocery/inventory/batch/*/consume');
  await page.keyboard.press('Enter');
  // What the other device took isn't mistaken for this request.
  await expect(dialog.getByRole('alert')).toBeVisible();
  mend();
  await page.keyboard.press('Enter');
  await expect(dialog).toBeHidden();
  // 10 g from each device makes 20. A result of 10 less would mean that one of them was lost, and
  // 30 less that the failed press was counted too.
  expect((await butter())?.remaining_quantity.amount).toBe(remaining_quantity.amount - 20);

  await use.click();
  // The batch disappears while its dialog is open, so using 1 g is refused. After cancelling, its
  // row has to go as well.
  await requestElsewhere(page, `${path}/discard`);
  await dialog.getByLabel('Amount used').fill('1');
  await page.keyboard.press('Enter');
  await expect(dialog.getByText('Batch not found')).toBeVisible();
  await dialog.getByRole('button', { name: 'Cancel' }).click();
  await expect(use).toBeHidden();
});

test('data that failed to load is never shown as empty', async ({ newcomer: page }) => {
  await failRequests(page, 'GET /grocery/prepared-food/');
  await page.goto('/grocery/inventory');
  // The message of failure is awaited first. Before the page has loaded, the check that the empty
  // text is hidden would pass without proving anything.
  await expect(page.getByText('Could not load your cooked food.')).toBeVisible();
  await expect(page.getByText('No food recorded yet')).toBeHidden();
  await page.goto('/grocery');
  await expect(page.getByText('Could not load food that needs using.')).toBeVisible();
  await expect(page.getByText('Nothing urgent to use up')).toBeHidden();

  await failRequests(page, 'GET /grocery/ingredient');
  await page.goto('/grocery/inventory?add=1');
  await expect(page.getByRole('dialog')).toContainText('Could not load ingredients.');
  await expect(page.getByText('Your catalog has no ingredients yet.')).toBeHidden();
});

test('a history of years is parsed in a worker, and rendered from its newest event on', async ({
  signedIn: page,
}) => {
  // One event an hour from 1 January 2025. Date.UTC carries hours past 23 into later days, so
  // index 2999 falls on 5 May at 23:00 UTC. The index is also the amount, which makes each event
  // recognisable by its text.
  const data = Array.from({ length: 3000 }, (_, index) => ({
    id: String(index),
    activity_type: 'consumed',
    occurred_at: new Date(Date.UTC(2025, 0, 1, index)).toISOString(),
    ingredient_id: 1,
    quantity_change: { amount: index, unit: 'g' },
    notes: null,
  }));
  // With status 200 and a body, failRequests serves made-up data instead of an error.
  await failRequests(page, 'GET /grocery/inventory/activity', { status: 200, json: { data } });
  // Waiting begins before the page is opened and is awaited after it, as a worker that started
  // during loading would otherwise be missed.
  const worker = page.waitForEvent('worker');
  await page.goto('/grocery/inventory?view=history');
  await worker;
  const events = page.getByRole('main').getByRole('listitem');
  await expect(events.first()).toContainText('Used 2999 g of Aubergines');
  // Scrolling to the last item has to bring in further ones, so both steps are repeated until more
  // than 200 are there.
  await expect(async () => {
    await events.last().scrollIntoViewIfNeeded();
    expect(await events.count()).toBeGreaterThan(200);
  }).toPass({ intervals: [50] });
  // nth counts from 0, so this is the 201st newest event: 2999 - 200 = 2799. A gap or a repeated
  // event where the list was extended would shift it.
  await expect(events.nth(200)).toContainText('Used 2799 g');
});
