/*
 * Drives the shopping pages while the network is cut, a request is held or the server answers 500,
 * and checks what is shown of changes that are not saved yet or cannot be read back. Pages are
 * opened while reads still work; only then does a test break something, act and look at the view.
 * Where the stored result matters, the network returns first and requestElsewhere reads it from
 * the server, also while the page itself is offline. The order of breaking, acting and mending is
 * what each test is about, so moving one of these steps changes what it proves.
 */
import type { ShoppingThing } from '#/apps/shopping/records.ts';
import { sampleThingId } from '#server/shopping/sample.ts';
import { failRequests, holdRequests, requestElsewhere } from '../requests.ts';
import { expect, test } from '../test.ts';

/**
 * With "as const" the type stays a template that begins with a slash; without it the constant
 * would be typed as a plain string.
 */
const thing = `/wallet/shopping/${sampleThingId(1)}` as const;

test('without a network, a new thing and what was bought are on view; the sums and stages are the server’s', async ({
  signedIn: page,
}) => {
  const main = page.getByRole('main');
  const looking = main.getByRole('region', { name: 'Looking' });
  const month = main.getByRole('link', { name: 'March Shopping' });
  const question = main.getByRole('button', { name: /^Did you buy the Skerry Shell/ });
  await page.goto('/shopping');
  await expect(question).toBeVisible();
  // Waits for the sums to be painted, as innerText below takes whatever text is there at that
  // moment.
  await expect(month).toContainText('Bought');
  // Kept from before any change, to be compared word for word once a purchase is waiting. A sum
  // worked out in the page would make the two texts differ.
  const figures = await month.innerText();
  await page.context().setOffline(true);
  const box = main.getByLabel('Paste a link, or say what you need');
  await box.fill('Door mat');
  await box.press('Enter');
  // A count of one fails for a missing entry and for a doubled one.
  await expect(looking.getByText('Door mat')).toHaveCount(1);
  await expect(page.getByText('You are offline')).toBeVisible();
  await page.context().setOffline(false);
  // Waits until nothing in the page is inert any more, so that the next count would also catch an
  // entry shown beside its saved copy.
  await expect(page.locator('main [inert]')).toHaveCount(0);
  await expect(looking.getByText('Door mat')).toHaveCount(1);

  await main.getByRole('link', { name: /^Rain jacket/ }).click();
  const buy = main.getByRole('button', { name: 'Bought it' });
  const purchases = main.getByRole('list', { name: 'Purchases' }).getByRole('listitem');
  await buy.click();
  // The dialog is opened with a network and confirmed without one, so the purchase is on view
  // before the server can have it.
  await page.context().setOffline(true);
  await page.getByRole('dialog').getByRole('button', { name: 'Bought', exact: true }).click();
  await expect(purchases).toHaveCount(1);
  await expect(buy).toBeDisabled();
  await page.goBack();
  // The question is still there but cannot be used while the purchase that answers it is unsent.
  await expect(question).toHaveJSProperty('inert', true);
  expect(await month.innerText()).toBe(figures);
  await month.click();
  // The thing stands in both regions for now: its purchase is shown at once, but its stage stays
  // as the server last gave it. It leaves Planned only after the network is back.
  await expect(main.getByRole('region', { name: 'Planned' })).toContainText('Rain jacket');
  await expect(main.getByRole('region', { name: 'Bought' })).toContainText('Rain jacket');

  await page.context().setOffline(false);
  await expect(main.getByRole('region', { name: 'Planned' })).not.toContainText('Rain jacket');
  const all = await requestElsewhere<ShoppingThing[]>(page, '/wallet/shopping');
  // If no thing is found, the value is undefined and the length check fails too, so a lost thing
  // cannot pass.
  expect(all.find(({ title }) => title.startsWith('Rain jacket'))?.purchases).toHaveLength(1);
});

test('what was bought is nowhere offered again, though nothing can be read since', async ({
  signedIn: page,
}) => {
  const main = page.getByRole('main');
  const question = main.getByRole('button', { name: /^Did you buy the Skerry Shell/ });
  await page.goto('/shopping');
  await expect(question).toBeVisible();
  await main.getByRole('link', { name: /^Rain jacket/ }).click();
  await main.getByRole('button', { name: 'Bought it' }).click();
  // Only reads fail, so the purchase itself still gets through. What is shown afterwards cannot
  // come from a fresh read.
  await failRequests(page, 'GET /wallet/**', { status: 500 });
  await page.getByRole('dialog').getByRole('button', { name: 'Bought', exact: true }).click();
  await expect(main.getByRole('list', { name: 'Purchases' }).getByRole('listitem')).toHaveCount(1);
  // Offline the button was merely disabled; after a purchase that was saved it has to be gone.
  await expect(main.getByRole('button', { name: 'Bought it' })).toBeHidden();
  await page.goBack();
  // Must come before the next check, since toBeHidden also passes for a page that has not been
  // painted yet.
  await expect(main.getByRole('region', { name: 'Looking' })).toBeVisible();
  await expect(question).toBeHidden();
});

test('a new thing is still listed after its page was open, though nothing can be read since', async ({
  signedIn: page,
}) => {
  const looking = page.getByRole('region', { name: 'Looking' });
  await page.goto('/shopping');
  await expect(looking).toBeVisible();
  // Set only after the list has been read once, so going back has a list to show although each
  // later read gets a 500.
  await failRequests(page, 'GET /wallet/**', { status: 500 });
  const box = page.getByLabel('Paste a link, or say what you need');
  await box.fill('Door mat');
  await box.press('Enter');
  await expect(page.getByRole('main').getByRole('heading', { name: 'Door mat' })).toBeVisible();
  // Here, the save is over.
  await expect(page.getByText('Could not load')).toBeVisible();
  await page.goBack();
  await expect(looking.getByText('Door mat')).toHaveCount(1);
});

test('a move that failed is needless once the thing is bought, also if it was asked about', async ({
  signedIn: page,
}) => {
  const main = page.getByRole('main');
  const failure = page.getByText(/^Could not save/);
  await page.goto('/shopping');
  await main.getByRole('link', { name: /^Balcony chair/ }).click();
  // The returned function ends the failure. Only the stage request is hit; the purchase further
  // down goes to another path.
  const mend = await failRequests(page, 'PUT /wallet/shopping/*/stage', { status: 500 });
  await main.getByRole('button', { name: 'More' }).click();
  await page.getByRole('menuitem', { name: 'Later' }).click();
  await expect(failure).toBeVisible();
  mend();
  await main.getByRole('button', { name: 'Bought it' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Bought', exact: true }).click();
  // Once the purchase is listed, the message about the failed move must go without anyone having
  // pressed to try again.
  await expect(main.getByRole('list', { name: 'Purchases' }).getByRole('listitem')).toHaveCount(1);
  await expect(failure).toBeHidden();
});

test('a thing is dropped without a network, though its question goes meanwhile', async ({
  signedIn: page,
}) => {
  await page.goto('/shopping');
  await page.getByRole('button', { name: /^Balcony chair, still want it/ }).click();
  await page.context().setOffline(true);
  await page.getByRole('button', { name: 'Drop' }).click();
  await expect(page.getByRole('dialog')).toBeHidden();
  // Reads the thing anew at each call, as the poll below needs, and works while the page is
  // offline.
  const chair = async () => {
    const all = await requestElsewhere<ShoppingThing[]>(page, '/wallet/shopping');
    return all.find(({ title }) => title.startsWith('Balcony chair'));
  };
  const option = { name: 'Perch', shop: 'Quay', link: 'https://quay.example/' };
  // Changes the thing on the server while the page still holds an unsent drop, so the drop meets a
  // thing that is no longer as the page last read it.
  await requestElsewhere(page, `POST /wallet/shopping/${(await chair())?.uuid}/options`, option);
  await page.context().setOffline(false);
  // The drop is sent some time after the network returns, so one single read could come too early.
  await expect.poll(async () => (await chair())?.stage).toBe('dropped');
});

test('a new option can be chosen as what was bought once the server has it', async ({
  signedIn: page,
}) => {
  await page.goto(`/shopping/${sampleThingId(1)}`);
  const add = await holdRequests(page, 'POST /wallet/shopping/*/options');
  await page.getByRole('button', { name: 'Add', exact: true }).click();
  await page.getByLabel('Paste a link', { exact: true }).fill('https://quay.example/s8');
  await page.keyboard.press('Enter');
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('button', { name: 'Bought it' }).click();
  await page.getByRole('button', { name: 'Choose what you bought' }).click();
  const option = page.getByRole('menuitem', { name: 'quay.example' });
  // The option is listed while its request is held, but cannot be chosen until add() lets the
  // request go.
  await expect(option).toBeDisabled();
  add();
  await expect(option).toBeEnabled();
});

test('what is bought again without a network has the name that it was given just before', async ({
  signedIn: page,
}) => {
  const main = page.getByRole('main');
  await page.goto('/shopping');
  await main.getByRole('link', { name: 'March Shopping' }).click();
  await main.getByRole('link', { name: /Kettle/ }).click();
  await main.getByRole('button', { name: 'More' }).click();
  await page.getByRole('menuitem', { name: 'Edit' }).click();
  await page.getByLabel('Name', { exact: true }).fill('Quiet kettle');
  // Cut before Enter, so that the new name is still waiting when the thing is bought again.
  await page.context().setOffline(true);
  await page.keyboard.press('Enter');
  await main.getByRole('button', { name: 'Buy again' }).click();
  // Both changes have to be waiting before the network returns; otherwise the second could be made
  // online and the test would prove nothing.
  await expect(page.getByText('(2 changes)')).toBeVisible();
  await page.context().setOffline(false);
  const names = async () => {
    const all = await requestElsewhere<ShoppingThing[]>(page, '/wallet/shopping');
    // Matches the old name as well as the new one, so a copy made under the old name shows up in
    // the list and fails the comparison.
    return all.map(({ title }) => title).filter((title) => /kettle/i.test(title));
  };
  await expect.poll(names).toEqual(['Quiet kettle', 'Quiet kettle']);
});

test('a line that was added and then changed without a network is listed once', async ({
  signedIn: page,
}) => {
  const main = page.getByRole('main');
  const thing = main.getByRole('link', { name: /^Cabin bag/ });
  const dialog = page.getByRole('dialog');
  const edit = async () => {
    await main.getByRole('button', { name: 'More' }).click();
    await page.getByRole('menuitem', { name: 'Edit' }).click();
  };
  await page.goto('/shopping');
  await thing.click();
  await edit();
  await dialog.getByRole('button', { name: 'Add a line' }).click();
  await dialog.getByLabel('Line 2 label').fill('Colour');
  await page.context().setOffline(true);
  // The first round saves the added line with Red, the second changes that same line to Blue while
  // the first save is still unsent. Each round ends with the dialog open again, which is why a
  // Cancel follows the loop.
  for (const colour of ['Red', 'Blue']) {
    await dialog.getByLabel('Line 2 value').fill(colour);
    await dialog.getByRole('button', { name: 'Save' }).click();
    await expect(dialog).toBeHidden();
    await edit();
  }
  await dialog.getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('banner').getByRole('link', { name: 'Shopping' }).click();
  // The value must follow the size directly and be the last. "cm · Blue" passes; "cm · Red · Blue"
  // fails as Blue does not follow cm, and "cm · Blue · Blue" fails on the separator after the
  // first Blue.
  await expect(thing).toContainText(/cm · Blue(?! ·)/);
});

test('a thing whose stage the server leaves out is listed, and moved without a network', async ({
  signedIn: page,
}) => {
  const { title } = await requestElsewhere<ShoppingThing>(page, thing);
  // The pattern takes the list and a single thing, but no deeper path, so the request that moves
  // the stage is left alone.
  await page.route('**/v1/wallet/shopping{,/*}', async (route) => {
    const response = await route.fetch();
    // The comma is cut along with the field so that the rest stays valid JSON. Other stages are
    // kept, so "later" can still arrive.
    const body = (await response.text()).replaceAll('"stage":"looking",', '');
    await route.fulfill({ response, body });
  });
  await page.goto('/shopping');
  const main = page.getByRole('main');
  await main.getByRole('region', { name: 'Looking' }).getByRole('link', { name: title }).click();
  await main.getByRole('button', { name: 'More', exact: true }).click();
  const later = page.getByRole('menuitem', { name: 'Later' });
  await later.waitFor();
  await page.context().setOffline(true);
  await later.click();
  await expect(page.getByText('You are offline')).toBeVisible();
  await page.context().setOffline(false);
  const stage = async () => (await requestElsewhere<ShoppingThing>(page, thing)).stage;
  await expect.poll(stage).toBe('later');
});
