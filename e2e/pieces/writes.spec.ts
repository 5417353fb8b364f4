/*
 * Checks how forms and saves deal with changes that overlap: a deletion, a change from elsewhere,
 * a reload, and typing during a save that succeeds or fails. The tests work on the simulated
 * server of the writes page, whose delays are page timers. Holding the timers therefore keeps a
 * save under way for as long as a test needs.
 */
import { expect, test } from './test.ts';

// Loads the page anew for each test, which also resets the trip, since it is kept in the page's
// memory.
test.beforeEach(({ openPieces }) => openPieces('writes'));

test("a deleted record isn't requested again, and its page is left", async ({ page }) => {
  await page.getByRole('button', { name: 'Delete' }).click();
  await expect(page.getByRole('heading')).toHaveText('Deleted, then asked for 0 times');
});

test('an open form keeps edited fields, follows the record in the others, and saves only the edited ones', async ({
  page,
}) => {
  await page.getByRole('button', { name: 'Edit' }).click();
  await page.getByLabel('Where to').fill('Madeira');
  // Changes both fields to Porto and Grace. Only the untouched one may follow, so the place stays
  // Madeira while Ada gives way to Grace.
  await page.getByRole('button', { name: 'Change elsewhere' }).click();
  await expect(page.getByLabel('With whom')).toHaveValue('Grace');
  await expect(page.getByLabel('Where to')).toHaveValue('Madeira');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByRole('heading', { name: 'To Madeira with Grace' })).toBeVisible();
});

test('a form opens on its record; only a long text comes back, says so, and can be thrown away', async ({
  page,
}) => {
  const edit = page.getByRole('button', { name: 'Edit' });
  const [place, plan] = [page.getByLabel('Where to'), page.getByLabel('Plan')];
  const notice = page.getByText('What you wrote here is not saved yet.');
  await edit.click();
  await place.fill('Madeira');
  await plan.fill('Walk along the levadas');
  await page.keyboard.press('Escape');
  // Clears what the page held in memory, so a plan that is still there afterwards must have been
  // stored outside it.
  await page.reload();
  await edit.click();
  // The place was typed over too, but it is a short field and starts again from the record.
  await expect(place).toHaveValue('Lisbon');
  await expect(plan).toHaveValue('Walk along the levadas');
  await expect(notice).toBeVisible();
  await expect(place).toBeFocused();
  await page.getByRole('button', { name: 'Throw it away' }).click();
  await expect(plan).toHaveValue('');
  await expect(plan).toBeFocused();
  await expect(notice).toBeHidden();

  await plan.fill('Eat');
  // Cancel drops the plan, unlike Escape followed by a reload above.
  await page.getByRole('button', { name: 'Cancel' }).click();
  await edit.click();
  await expect(plan).toHaveValue('');
});

test('what is typed into a form while it is saving stays in it, and is saved next', async ({
  page,
  timers,
}) => {
  const place = page.getByLabel('Where to');
  await page.getByRole('button', { name: 'Edit' }).click();
  await place.fill('Madeira');
  // Must come before Enter: the save then waits for its timers, and the next keys surely arrive
  // while it is under way.
  await timers.hold();
  await place.press('Enter');
  await place.pressSequentially(', by ship');
  // More than the 50 ms of a read and the 200 ms of a write together, so the save can finish.
  await timers.pass(1000);
  await timers.release();
  await expect(page.getByText('To Madeira with Ada')).toBeVisible();
  // The save wrote "Madeira" only. The dialog stays open with the longer text, which the second
  // Enter sends.
  await expect(place).toHaveValue('Madeira, by ship');
  await place.press('Enter');
  await expect(place).toBeHidden();
  await expect(page.getByRole('heading', { name: 'To Madeira, by ship with Ada' })).toBeVisible();
});

test('what is typed on while a save fails is saved with what had failed', async ({
  page,
  timers,
}) => {
  const bags = page.getByLabel('Bags');
  await page.getByRole('button', { name: 'Edit' }).click();
  // Refuses the next write only, so the second Enter below can succeed without any further
  // preparation.
  await page.getByRole('button', { name: 'Refuse once' }).click();
  await bags.fill('Tent');
  await timers.hold();
  await bags.press('Enter');
  // Typed while the first save is pending. After its refusal the form must still hold both bags,
  // not return to "Tent" or to none.
  await bags.fill('Tent,Rope');
  await timers.pass(1000);
  await timers.release();
  await expect(page.getByText('Refused.')).toBeVisible();
  await bags.press('Enter');
  await expect(bags).toBeHidden();
  await expect(page.getByText('Packed: Tent,Rope')).toBeVisible();
});
