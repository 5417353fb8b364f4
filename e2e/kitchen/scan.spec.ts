/*
 * Drives the grocery scan page in a browser: a photo goes in, the answer becomes a receipt review
 * or a list of barcodes, and the outcome is sent on. Route helpers are set up before the press
 * that sends the request, and the functions returned by failRequests and holdRequests end the
 * failure or let the held request go. Arrays from sentBodies keep filling after the call, so later
 * checks poll the same array. Much of it concerns how long a review lives: it outlasts tab
 * changes, navigation and a reload, and is gone once discarded or imported.
 */
import type { Page } from '@playwright/test';
import { failRequests, holdRequests, sentBodies } from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';

/**
 * The bytes are plain text under a JPEG name, so the lines and barcodes that the tests expect
 * cannot come from the picture itself.
 */
const photo = { name: 'photo.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('a photo') };
const chooser = (page: Page, name: string) => page.locator(`input[aria-label="${name}"]`);

test('a receipt review survives a change of tab and a failure, and is imported once @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/grocery/inventory/scan');
  await expect(chooser(page, 'Receipt photo')).toHaveAttribute('capture', 'environment');
  await chooser(page, 'Receipt photo').setInputFiles(photo);
  const line = (name: string) => page.getByRole('article', { name });
  // Leaves EGGS and BANANAS, the two lines that the counts and the request body below are about.
  for (const name of ['SAMPLE', 'MILK', 'LEMONS']) await line(name).getByLabel('Import').uncheck();

  const imports = sentBodies(page, 'POST /grocery/scan/receipt/import');
  const importing = page.getByRole('button', { name: 'Import reviewed receipt' });
  await page.getByLabel('Bought on').fill('');
  await expect(importing).toBeInViewport();
  await importing.click();
  await expect(page.getByText('Name the store.')).toBeInViewport();
  await expect(page.getByText('Enter when you bought it.')).toBeVisible();
  // EGGS costs 2.49 and BANANAS has no cost yet, so the total is €2.49 although two lines are
  // counted.
  await expect(page.getByText('2 lines to import · €2.49 · 2 lines need attention')).toBeVisible();
  await page.getByLabel('Store').fill(' Corner Larder ');
  await page.getByLabel('Bought on').fill('2026-03-09T09:15');
  await line('EGGS').getByLabel('Ingredient').selectOption('Eggs');
  await line('BANANAS').getByLabel('Ingredient').selectOption('Bananas');
  await expect(line('BANANAS')).toContainText('Enter what this line cost.');
  await line('BANANAS').getByLabel('Line cost (€)').fill('1,5');
  // One key fills a single part of the date and leaves it incomplete. The import must then put the
  // focus here and send nothing, rather than drop the half-typed date.
  await line('BANANAS').getByLabel('Use by').pressSequentially('3');
  await importing.click();
  await expect(line('BANANAS').getByLabel('Use by')).toBeFocused();
  expect(imports).toEqual([]);
  await line('BANANAS').getByLabel('Use by').fill('2026-03-14');
  await expectAccessible(page);

  const mend = await failRequests(page, 'POST /grocery/scan/receipt/import', { status: 500 });
  await importing.click();
  await expect(page.getByText('The receipt could not be imported. Try again.')).toBeInViewport();
  mend();
  await page.getByRole('tab', { name: 'Barcode' }).click();
  await page.getByRole('tab', { name: 'Receipt' }).click();
  // Held so that a cost can be edited while the import is under way. The body was fixed at the
  // press: the page reports 2.49 + 1.50 = 3.99, not the 4.49 that the later '2' would give.
  const importNow = await holdRequests(page, 'POST /grocery/scan/receipt/import');
  await importing.click();
  await line('BANANAS').getByLabel('Line cost (€)').fill('2');
  importNow();
  await expect(
    page.getByText('Added 2 items to stock and recorded €3.99 spent at Corner Larder.'),
  ).toBeVisible();
  await expect(importing).toBeHidden();

  const bought = { ingredient_id: expect.any(String), location: 'fridge' };
  // The failed attempt is recorded too, hence two. Equal bodies, purchase_id included, show that
  // the retry repeats the same purchase instead of making a second one.
  await expect.poll(() => imports).toHaveLength(2);
  await expect.poll(() => imports[1]).toEqual(imports[0]);
  // The typed values arrive normalised: the spaces around the store are gone, 09:15 local time is
  // 08:15 UTC, and '1,5' is '1.50'. EGGS has no expires_at because its date was left empty.
  await expect
    .poll(() => imports[0])
    .toEqual({
      purchase_id: expect.stringMatching(/^[0-9a-f-]{36}$/),
      retailer_name: 'Corner Larder',
      purchased_at: '2026-03-09T08:15:00.000Z',
      lines: [
        { ...bought, quantity: { amount: 6, unit: 'piece' }, actual_cost: '2.49' },
        {
          ...bought,
          quantity: { amount: 5, unit: 'piece' },
          actual_cost: '1.50',
          expires_at: '2026-03-14T12:00:00.000Z',
        },
      ],
    });
});

test('a known barcode is added to the stock, an unknown one links to the catalogue', async ({
  signedIn: page,
}) => {
  await page.goto('/grocery/inventory/scan');
  await page.getByRole('tab', { name: 'Barcode' }).click();
  const mend = await failRequests(page, 'POST /grocery/scan/barcode');
  await chooser(page, 'Barcode photo').setInputFiles(photo);
  await expect(page.getByText('The image could not be read.')).toBeVisible();
  mend();
  await chooser(page, 'Barcode photo').setInputFiles(photo);
  const found = page.getByRole('region', { name: 'Decoded barcodes' }).getByRole('listitem');
  // With an array, the list must have exactly two items, in this order.
  await expect(found).toContainText(['Matched', 'No match']);
  await expect(found.last().getByRole('link', { name: 'catalog' })).toBeVisible();

  const sent = sentBodies(page, 'POST /grocery/scan/barcode/stock');
  // A locator that matches two fields makes fill fail, so this also shows that the unmatched
  // barcode offers no date.
  await found.getByLabel('Use by').fill('2026-03-20');
  // A second scan fails on purpose: the results of the first must stay on view and usable.
  await failRequests(page, 'POST /grocery/scan/barcode');
  await chooser(page, 'Barcode photo').setInputFiles(photo);
  await expect(page.getByText('The image could not be read.')).toBeVisible();
  await found.getByRole('button', { name: 'Add to stock' }).click();
  await expect(found.first()).toContainText('Added to stock.');
  await expect
    .poll(() => sent)
    .toMatchObject([
      { quantity: { amount: 6, unit: 'piece' }, expires_at: '2026-03-20T11:00:00.000Z' },
    ]);
  await expectAccessible(page);
});

test('a review survives a visit to the catalogue and a reload, until it is discarded', async ({
  signedIn: page,
}) => {
  await page.goto('/grocery/inventory/scan');
  await chooser(page, 'Receipt photo').setInputFiles(photo);
  const cost = page.getByRole('article', { name: 'BANANAS' }).getByLabel('Line cost (€)');
  await cost.fill('1,5');
  await page.getByLabel('Store').fill('Corner Larder');
  await page.getByRole('link', { name: 'Stock' }).first().click();
  await expect(page).toHaveURL(/inventory$/);
  await page.goBack();
  // The text comes back as it was typed, comma included, not as a parsed number.
  await expect(cost).toHaveValue('1,5');
  await page.reload();
  await expect(page.getByLabel('Store')).toHaveValue('Corner Larder');
  // The reload that follows shows that the discard also reached what a reload restores from, not
  // just the view.
  await page.getByRole('button', { name: 'Start over' }).click();
  await page.reload();
  // Waits for the empty form first, since toBeHidden also passes on a page that has not drawn yet.
  await expect(chooser(page, 'Receipt photo')).toBeAttached();
  await expect(cost).toBeHidden();
});

test('a receipt that is read after its page was left can be reviewed, and an import is not offered again', async ({
  signedIn: page,
}) => {
  await page.goto('/grocery/inventory');
  const scan = page.getByRole('link', { name: 'Scan receipt or barcode' });
  await scan.click();
  // Back needs the inventory page in the history, which is why the test starts there. Waiting for
  // its link makes sure that the scan page was really left before Forward.
  const leaveAndComeBack = async () => {
    await page.goBack();
    await expect(scan).toBeVisible();
    await page.goForward();
  };
  // The answer is held back until the page was left and opened again, so it arrives during a later
  // visit than the one that asked.
  const read = await holdRequests(page, 'POST /grocery/scan/receipt');
  await chooser(page, 'Receipt photo').setInputFiles(photo);
  await leaveAndComeBack();
  read();
  const eggs = page.getByRole('article', { name: 'EGGS' });
  await eggs.getByLabel('Ingredient').selectOption('Eggs');
  for (const name of ['SAMPLE', 'MILK', 'LEMONS', 'BANANAS'])
    await page.getByRole('article', { name }).getByLabel('Import').uncheck();
  await page.getByLabel('Store').fill('Corner Larder');

  const importNow = await holdRequests(page, 'POST /grocery/scan/receipt/import');
  await page.getByRole('button', { name: 'Import reviewed receipt' }).click();
  await leaveAndComeBack();
  // The import has no answer yet, but the review is already gone, so it cannot be sent a second
  // time.
  await expect(chooser(page, 'Receipt photo')).toBeAttached();
  await expect(eggs).toBeHidden();
  // Listens before the release, or a quick response could be missed.
  const imported = page.waitForResponse('**/scan/receipt/import');
  importNow();
  expect((await imported).ok()).toBe(true);
  await expect(eggs).toBeHidden();
});

test('a scan that fails is reported in its own tab', async ({ signedIn: page }) => {
  await page.goto('/grocery/inventory/scan');
  await failRequests(page, 'POST /grocery/scan/receipt');
  // Both helpers act on the same request: it waits until answer() is called, and then fails.
  const answer = await holdRequests(page, 'POST /grocery/scan/receipt');
  await chooser(page, 'Receipt photo').setInputFiles(photo);
  await page.getByRole('tab', { name: 'Barcode' }).click();
  answer();
  // Shows that the Barcode tab is drawn and usable before the absence of the message is checked.
  await expect(page.getByRole('button', { name: 'Choose barcode photo' })).toBeEnabled();
  await expect(page.getByText('The image could not be read.')).toBeHidden();
  await page.getByRole('tab', { name: 'Receipt' }).click();
  await expect(page.getByText('The image could not be read.')).toBeVisible();
});
