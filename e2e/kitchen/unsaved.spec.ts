/*
 * Checks that changes made without a network show at once, reach the server later and are neither
 * lost nor doubled. Each test opens what it needs while online, cuts the connection of the whole
 * browser context, acts, and in most cases reconnects and reads the result. requestElsewhere
 * doesn't go through the page's connection, so it can act as another device even while the page is
 * offline.
 */
import type { Page } from '@playwright/test';
import type { StockBatch } from '#/apps/kitchen/stock/records.ts';
import { failRequests, requestElsewhere } from '../requests.ts';
import { expect, test } from '../test.ts';

/**
 * Unlike a lookup by place, this searches all lists in the main area, so callers add a filter
 * where a name may occur twice.
 */
const rowOf = (page: Page, text: string) =>
  page.getByRole('main').getByRole('listitem').filter({ hasText: text });

/** What a menu and a dialog need is usually here before the network is gone. */
async function goOffline(page: Page, menu: string) {
  await page.getByRole('button', { name: menu }).first().click();
  // The menu is closed again, since the callers open it themselves once they are offline.
  await page.getByRole('menu').press('Escape');
  await expect(page.getByRole('menu')).toBeHidden();
  await page.context().setOffline(true);
}

test('without a network, food that was added, used or thrown away shows so at the press', async ({
  signedIn: page,
}) => {
  const dialog = page.getByRole('dialog');
  await page.goto('/grocery/inventory');
  await goOffline(page, 'More actions for Butter');

  // Two uses of 0.2 g take 250 g to 249.8 and then 249.6, so the second is worked out from the
  // first before either was sent. An amount with a long tail of decimals would not match the text.
  for (const left of ['249.8 g', '249.6 g']) {
    await page.getByRole('button', { name: 'Use Butter' }).click();
    await dialog.getByLabel('Amount used').fill('0.2');
    await dialog.getByRole('button', { name: 'Use', exact: true }).click();
    await expect(rowOf(page, 'Butter')).toContainText(left);
  }
  // Once there is a network, nobody else has changed what is left.
  await page.getByRole('button', { name: 'More actions for Butter' }).click();
  await page.getByRole('menuitem', { name: 'Correct amount' }).click();
  // The correction follows two uses that are still waiting. Sent in that order they end at 150 g;
  // a use that arrived after it would leave less.
  await dialog.getByLabel('Amount left').fill('150');
  await dialog.getByRole('button', { name: 'Save amount' }).click();
  await expect(rowOf(page, 'Butter')).toContainText('150 g');

  await page.getByRole('button', { name: 'More actions for Eggs' }).click();
  await page.getByRole('menuitem', { name: 'Throw away' }).click();
  await dialog.getByRole('button', { name: 'Throw away' }).click();
  await expect(rowOf(page, 'Eggs')).toHaveCount(0);

  await page.getByRole('button', { name: 'Add food' }).click();
  await dialog.getByLabel('Ingredient').selectOption('Lentils');
  await dialog.getByLabel('Amount').fill('400');
  await dialog.getByRole('button', { name: 'Add to stock' }).click();
  // The amount tells the new batch from any other row of lentils.
  await expect(rowOf(page, 'Lentils').filter({ hasText: '400' })).toHaveCount(1);

  await page.context().setOffline(false);
  const amounts = async () => {
    const all = await requestElsewhere<StockBatch[]>(page, '/grocery/inventory/batch');
    // Returns a list for each name, so that a missing batch and a doubled one both show: [150] is
    // one batch of butter, [] is no eggs at all.
    const amountOf = (name: string) =>
      all.filter((one) => one.ingredient_name === name).map((one) => one.remaining_quantity.amount);
    return { butter: amountOf('Butter'), eggs: amountOf('Eggs') };
  };
  // The changes go out some time after the connection is back, so the server is asked until all of
  // them have arrived.
  await expect.poll(amounts).toEqual({ butter: [150], eggs: [] });
  // Waits until nothing in the main area is inert any more. The row must then still be there once,
  // and not a second time beside the one from the server.
  await expect(page.locator('main [inert]')).toHaveCount(0);
  await expect(rowOf(page, 'Lentils').filter({ hasText: '400' })).toHaveCount(1);
});

test('food that is added without a network keeps for as long as was said in the catalogue before', async ({
  signedIn: page,
}) => {
  const dialog = page.getByRole('dialog');
  await page.goto('/grocery/inventory');
  // The stock has to be read before the network goes, because the test returns to it offline. From
  // here on it moves by links and by going back, as a fresh load would need the network.
  await expect(rowOf(page, 'Butter')).toBeVisible();
  await page.getByRole('link', { name: 'Catalog' }).click();
  await goOffline(page, 'More for Almonds');
  await page.getByRole('button', { name: 'More for Almonds' }).click();
  await page.getByRole('menuitem', { name: 'Edit' }).click();
  // This change and the new batch are both unsent for a while, and the batch depends on it. No
  // date is entered for the batch, so its expiry has to be estimated.
  await dialog.getByLabel('Keeps for').fill('30');
  await page.keyboard.press('Enter');
  await expect(dialog).toBeHidden();
  await page.goBack();
  await page.getByRole('button', { name: 'Add food' }).click();
  await dialog.getByLabel('Ingredient').selectOption('Almonds');
  await dialog.getByLabel('Amount').fill('200');
  await dialog.getByRole('button', { name: 'Add to stock' }).click();
  await expect(dialog).toBeHidden();
  await page.context().setOffline(false);
  const added = async () => {
    const all = await requestElsewhere<StockBatch[]>(page, '/grocery/inventory/batch');
    return all.find((one) => one.ingredient_name === 'Almonds')?.estimated_expiry_at;
  };
  // 30 days after 9 March is 8 April. If the batch were reckoned with the old shelf life, which
  // the add dialog in the stock tests gives as 180 days, the date would fall in September.
  await expect.poll(added).toContain('2026-04-08');
});

test('without a network, new recipes, lists, items and quick meals are in their lists at the press', async ({
  signedIn: page,
}) => {
  const dialog = page.getByRole('dialog');
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await page.goto('/grocery/recipes');
  await page.getByRole('link', { name: 'Add recipe' }).click();
  await page.getByText('Write it myself').click();
  await page.getByLabel('Recipe name').fill('Soup of the day');
  // The form is already open, so just the saving happens without a network.
  await page.context().setOffline(true);
  await button('Save recipe').click();
  await expect(rowOf(page, 'Soup of the day')).toHaveCount(1);
  await page.context().setOffline(false);
  await expect(page.locator('main [inert]')).toHaveCount(0);
  // Counted a second time after saving, since the recipe shown at the press could otherwise remain
  // next to the saved one.
  await expect(rowOf(page, 'Soup of the day')).toHaveCount(1);

  await page.goto('/grocery/shopping');
  await button('New list').click();
  await dialog.getByLabel('List name').fill('Garden party');
  await page.context().setOffline(true);
  await dialog.getByRole('button', { name: 'Create list' }).click();
  await expect(dialog).toBeHidden();
  await expect(rowOf(page, 'Garden party')).toContainText('0 items');
  await page.context().setOffline(false);
  // Opens the list right after reconnecting, without waiting for it to be saved.
  await page.getByRole('link', { name: 'Garden party' }).click();

  await button('Add item').first().click();
  await dialog.getByLabel('Ingredient').selectOption('Almonds');
  await page.context().setOffline(true);
  await dialog.getByRole('button', { name: 'Add item' }).click();
  await expect(dialog).toBeHidden();
  await expect(rowOf(page, 'Almonds')).toHaveCount(1);
  await page.goBack();
  // The overview of lists has to count an item that hasn't been sent, going from "0 items" to "1
  // item" while still offline.
  await expect(rowOf(page, 'Garden party')).toContainText('1 item');
  await page.getByRole('link', { name: 'Garden party' }).click();
  await page.context().setOffline(false);
  await expect(page.locator('main [inert]')).toHaveCount(0);
  await expect(rowOf(page, 'Almonds')).toHaveCount(1);

  await page.goto('/meals');
  await page.getByRole('link', { name: 'New quick meal' }).click();
  await page.getByLabel('Name').fill('Snack');
  await page.getByLabel('Ingredient 1', { exact: true }).selectOption('Walnuts');
  await page.getByLabel('Amount').fill('30');
  await page.context().setOffline(true);
  await button('Save quick meal').click();
  // Stays offline to the end: the row, with its amount and ingredient, comes from what was
  // entered.
  await expect(rowOf(page, 'Snack')).toContainText('30 g Walnuts');
});

test('nutrition that is changed twice without a network, and on another device, has all changes', async ({
  signedIn: page,
}) => {
  await page.goto('/grocery/catalog');
  const open = page.getByRole('button', { name: 'Edit nutrition for Chicken thighs' });
  await open.click();
  const protein = page.getByLabel('Protein (g)');
  await expect(protein).toHaveValue('18.5');
  const foods = await requestElsewhere<{ id: string; name: string }[]>(page, '/grocery/ingredient');
  const { id } = foods.find(({ name }) => name === 'Chicken thighs') ?? {};
  const path = `/grocery/ingredient/${id}/nutrition` as const;
  // The values before any change serve as the base for each expectation, so that fields nobody
  // touched are compared too.
  const before = await requestElsewhere<object>(page, path);

  await page.context().setOffline(true);
  await protein.fill('19');
  await page.keyboard.press('Enter');
  await expect(protein).toBeHidden();
  await open.click();
  // The form opens with the unsent 19 and not with the 18.5 of the server, so the second change
  // builds on the first.
  await expect(protein).toHaveValue('19');
  await page.getByLabel('Calories (kcal)').fill('170');
  await page.keyboard.press('Enter');
  await expect(protein).toBeHidden();
  // The other device changes the fat alone and is saved first, while two changes wait here.
  await requestElsewhere(page, `PUT ${path}`, { ...before, fat_g: 7 });
  await page.context().setOffline(false);
  // Protein 19 and calories 170 come from here and fat 7 from the other device. Sending the whole
  // form as it was read would have put the old fat back.
  await expect
    .poll(() => requestElsewhere(page, path))
    .toEqual({ ...before, protein_g: 19, calories_kcal: 170, fat_g: 7 });

  // Values for another amount are not mixed with those on view.
  await open.click();
  // Waits until the merged values are on view. The other device then replaces them while the form
  // is open.
  await expect(page.getByLabel('Fat (g)')).toHaveValue('7');
  const ofOne = { basis_quantity: { amount: 1, unit: 'piece' }, calories_kcal: 300, fat_g: 20 };
  await requestElsewhere(page, `PUT ${path}`, { ...before, ...ofOne });
  await protein.fill('20');
  await page.keyboard.press('Enter');
  await expect(protein).toBeHidden();
  // The other device's values were for 1 piece. Its 300 kcal and 20 g of fat would be wrong for
  // the amount shown here, so saving brings back the full set on view with protein 20.
  const own = { ...before, protein_g: 20, calories_kcal: 170, fat_g: 7 };
  expect(await requestElsewhere(page, path)).toEqual(own);
});

/** Returns the first product that was found. */
async function scanBarcode(page: Page) {
  await page.goto('/grocery/inventory');
  await page.getByRole('link', { name: 'Scan receipt or barcode' }).click();
  await page.getByRole('tab', { name: 'Barcode' }).click();
  // The content is plain text, and just the name and the type present it as a picture.
  const photo = { name: 'photo.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('a photo') };
  await page.locator('input[aria-label="Barcode photo"]').setInputFiles(photo);
  const product = page.getByRole('region', { name: 'Decoded barcodes' }).getByRole('listitem');
  await expect(product.first()).toContainText('Matched');
  // The callers cut the network next, so whatever is still loading has to finish first.
  await page.waitForLoadState('networkidle');
  return product.first();
}

test('without a network, scanned food is in the stock under its product’s name', async ({
  signedIn: page,
}) => {
  const product = await scanBarcode(page);
  await page.context().setOffline(true);
  await product.getByRole('button', { name: 'Add to stock' }).click();
  await page.goBack();
  // The row carries the product's name although the server hasn't answered yet, so the name comes
  // from what was read before the connection was cut.
  await expect(rowOf(page, 'Added 9 Mar')).toContainText('Free-range eggs, six');
});

test('the stock can be shown while scanned food is on its way whose product could not be read', async ({
  signedIn: page,
}) => {
  // Has to be set before the scan, which may already read the products. Without their names the
  // row falls back to the amount, "6 piece", and the page must still be displayed.
  await failRequests(page, 'GET /grocery/product', { status: 500 });
  const product = await scanBarcode(page);
  await page.context().setOffline(true);
  await product.getByRole('button', { name: 'Add to stock' }).click();
  await page.goBack();
  await expect(rowOf(page, 'Added 9 Mar')).toContainText('6 piece');
});

test('what was refused after its page was closed is said by its name', async ({
  signedIn: page,
  context,
}) => {
  await page.goto('/grocery/inventory');
  await page.getByRole('button', { name: 'Use Butter' }).click();
  await page.getByLabel('Amount used').fill('10');
  await context.setOffline(true);
  await page.keyboard.press('Enter');
  // Once the dialog has closed, the use has been accepted on this side and the page can go.
  // Closing it earlier could lose the change.
  await expect(page.getByRole('dialog')).toBeHidden();
  await page.close();
  await context.setOffline(false);
  // A new page of the same context shares its storage with the closed one, so it can take over the
  // waiting change.
  const next = await context.newPage();
  // Set before the page is opened, because the waiting request may go out as soon as it loads. It
  // is then refused with 422.
  await failRequests(next, 'POST /grocery/inventory/batch/*/consume', { status: 422 });
  // Nothing on this page concerns butter, so the message has to name the action itself for the
  // user to know what failed.
  await next.goto('/wallet');
  await expect(next.getByRole('alert')).toContainText('Use Butter: Could not record this.');
});
