import type { Locator, Page } from '@playwright/test';
import { expect, test } from './test.ts';

test.beforeEach(({ openPieces }) => openPieces('presses'));

const button = (page: Page, name: string) => page.getByRole('button', { name }).first();

/** Taps on one place of the screen, whatever comes to stand there. */
async function tap(page: Page, target: Locator, times: number) {
  const box = await target.boundingBox();
  if (!box) throw new Error('There is nothing to press.');
  for (let time = 0; time < times; time++) {
    await page.touchscreen.tap(box.x + box.width / 2 + time, box.y + box.height / 2);
    await page.waitForTimeout(150);
  }
}

const once = '1 cups, 2 rows, kept, off, episode 2';

test('a double click does what its first half said, and no more', async ({ page }) => {
  await button(page, '+').click();
  for (const name of ['Delete workout', 'Disable', 'Mark watched', 'Remove']) {
    await button(page, name).dblclick();
  }
  await expect(page.getByRole('status')).toContainText(once);
  // Presses of their own, however quick, count all.
  await button(page, 'Enable').click();
  await button(page, 'Disable').click();
  await button(page, '+').click({ clickCount: 4 });
  await expect(page.getByRole('status')).toContainText('5 cups, 2 rows, kept, off');
});

test('a double tap does what its first half said, and no more @phone', async ({ page }) => {
  await button(page, '+').tap();
  for (const name of ['Delete workout', 'Disable', 'Mark watched', 'Remove']) {
    await tap(page, button(page, name), 3);
  }
  await expect(page.getByRole('status')).toContainText(once);
  await tap(page, button(page, '+'), 4);
  await tap(page, page.getByText('Bread'), 3);
  await expect(page.getByRole('status')).toContainText('5 cups, 2 rows, kept');
  await expect(page.getByRole('status')).toContainText('ticked');
});

test('a key held down presses once, and nothing that then has the focus', async ({ page }) => {
  for (const name of ['+', 'Disable']) {
    await button(page, name).focus();
    for (let repeat = 0; repeat < 4; repeat++) await page.keyboard.down('Enter');
    await page.keyboard.up('Enter');
  }
  await expect(page.getByRole('status')).toContainText('1 cups, 3 rows, kept, off');
  await button(page, '+').press('Enter');
  await button(page, '+').press('Enter');
  await expect(page.getByRole('status')).toContainText('3 cups');
});
