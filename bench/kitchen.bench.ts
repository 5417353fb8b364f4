/*
 * Times the frames of the grocery screens with years of data: opening lists, searching them,
 * ticking off a shopping list and choosing in a long receipt. Two helpers do most of it and report
 * their own figures, one for following a link and one for typing a text and deleting it again.
 * Each test starts on a screen other than the first one it measures, so that the first link really
 * opens something.
 */
import type { Page } from '@playwright/test';
import { writeKitchenYears } from './kitchenYears.ts';
import { framesWhile, measuredFrames } from './measure.ts';
import { signIn, test } from './test.ts';

/**
 * The label is looked for within main, so one in the navigation can't end the wait. The half
 * second after it counts as part of opening.
 */
async function open(page: Page, link: string, awaited: string | RegExp) {
  const frames = await framesWhile(page, async () => {
    await page.getByRole('link', { name: link, exact: true }).first().click();
    await page.locator('main').getByLabel(awaited).first().waitFor();
    await page.waitForTimeout(500);
  });
  measuredFrames(`opening ${link}`, frames);
}

/**
 * One Backspace for each character leaves the field as it was. The click comes before measuring,
 * and last picks one field where several carry the label.
 */
async function search(page: Page, label: string, text: string) {
  await page.getByLabel(label).last().click();
  const frames = await framesWhile(page, async () => {
    await page.keyboard.type(text, { delay: 150 });
    for (const _ of text) await page.keyboard.press('Backspace', { delay: 150 });
  });
  measuredFrames(label.toLowerCase(), frames);
}

test('Catalog with 1,000 ingredients, and a list of 60 items among 300 trips', async ({
  page,
  server,
  fill,
}) => {
  fill(writeKitchenYears);
  await signIn(page, server);
  await page.goto('/grocery/shopping');
  await page.waitForLoadState('networkidle');

  await open(page, 'Catalog', 'Search ingredients');
  await search(page, 'Search ingredients', 'onions 1');
  await open(page, 'Products and prices', 'Search products');
  await search(page, 'Search products', 'pack 12');

  await page.goto('/grocery/shopping');
  await page.waitForLoadState('networkidle');
  await open(page, 'Big shop', 'Bought');
  // Handles stay with the elements found now. A locator would be looked up again for each click
  // and could point to another item if the list changes order after a tick.
  const ticks = await page.getByRole('checkbox').elementHandles();
  const ticking = await framesWhile(page, async () => {
    for (const tick of ticks.slice(0, 12)) {
      await tick.click();
      await page.waitForTimeout(300);
    }
  });
  measuredFrames('ticking', ticking);
});

test('Stock with 500 batches and 20,000 events, 600 recipes, and a receipt of 60 lines', async ({
  page,
  server,
  fill,
}) => {
  fill(writeKitchenYears);
  await signIn(page, server);
  await page.goto('/grocery/catalog');
  await page.waitForLoadState('networkidle');

  await open(page, 'Stock', 'Search stock by name');
  await search(page, 'Search stock by name', 'onions 1');
  await open(page, 'History', /day/);
  await open(page, 'Recipes', 'Search recipes');
  await search(page, 'Search recipes', 'rice dish 1');

  // The small server can't read pictures, so the long receipt is made here.
  const candidates = Array.from({ length: 60 }, (_, index) => ({
    line_number: index,
    text: `LINE ${index}`,
    quantity: '1',
    price: '2.50',
  }));
  // The answer is the same for any picture, which is why the photo below can be a few bytes of
  // text.
  await page.route('**/scan/receipt', (route) => route.fulfill({ json: { data: { candidates } } }));
  await page.goto('/grocery/inventory/scan');
  const photo = { name: 'receipt.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('a photo') };
  await page.locator('input[aria-label="Receipt photo"]').setInputFiles(photo);
  const lines = page.locator('article');
  // Lines are added as the end of the list comes into view, so this scrolls to the last one until
  // all 60 are there.
  while ((await lines.count()) < candidates.length) await lines.last().scrollIntoViewIfNeeded();

  const choosing = await framesWhile(page, async () => {
    // Starts at the last line, with all the others above it. The keys change its first choice,
    // move on and change the next field.
    await lines.last().locator('select').first().focus();
    for (const key of ['ArrowDown', 'Tab', 'ArrowDown'])
      await page.keyboard.press(key, { delay: 150 });
  });
  measuredFrames('choosing in a receipt', choosing);
  // Not a search, but the same typing and deleting, here in the last line's cost.
  await search(page, 'Line cost (€)', '12345678');
});
