import type { Page } from '@playwright/test';
import { writeKitchenYears } from './kitchenYears.ts';
import { framesWhile, measuredFrames } from './measure.ts';
import { signIn, test } from './test.ts';

async function open(page: Page, link: string, awaited: string) {
  const frames = await framesWhile(page, async () => {
    await page.getByRole('link', { name: link, exact: true }).first().click();
    await page.getByLabel(awaited).first().waitFor();
    await page.waitForTimeout(500);
  });
  measuredFrames(`opening ${link}`, frames);
}

async function search(page: Page, label: string, text: string) {
  await page.getByLabel(label).click();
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
  const ticks = await page.getByRole('checkbox').elementHandles();
  const ticking = await framesWhile(page, async () => {
    for (const tick of ticks.slice(0, 12)) {
      await tick.click();
      await page.waitForTimeout(300);
    }
  });
  measuredFrames('ticking', ticking);
});
