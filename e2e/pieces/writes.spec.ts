import { expect, test } from './test.ts';

test.beforeEach(({ openPieces }) => openPieces('writes'));

test('changes made faster than the server answers build on each other', async ({ page }) => {
  await page.getByRole('button', { name: 'Add one' }).click({ clickCount: 3 });
  await expect(page.getByRole('heading')).toHaveText('Count 3');
  await expect(page.getByRole('alert')).toHaveCount(0);
});

test('a deleted record is not asked for again, and its page is left', async ({ page }) => {
  await page.getByRole('button', { name: 'Delete' }).click();
  await expect(page.getByRole('heading')).toHaveText('Deleted, then asked for 0 times');
});
