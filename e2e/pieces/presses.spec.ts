import type { Locator, Page } from '@playwright/test';
import { expect, test } from './test.ts';

test.beforeEach(({ openPieces }) => openPieces('presses'));

const button = (page: Page, name: string) => page.getByRole('button', { name }).first();

/** Taps one point of the screen every 150 ms, whatever is there by then. */
async function tap(page: Page, target: Locator, times: number) {
  const box = await target.boundingBox();
  if (!box) throw new Error('There is nothing to press.');
  const finger = await page.context().newCDPSession(page);
  // Fixed timestamps, however long the machine takes to send each touch.
  const start = Date.now() / 1000;
  for (let time = 0; time < times; time++) {
    const touchPoints = [{ x: box.x + box.width / 2 + time, y: box.y + box.height / 2 }];
    const timestamp = start + time * 0.15;
    await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', timestamp, touchPoints });
    const end = { timestamp: timestamp + 0.05, touchPoints: [] };
    await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', ...end });
  }
}

const once = '1 cups, 2 rows, kept, off, episode 2, 1 doses';

test('the second half of a double click does nothing else', async ({ page }) => {
  await button(page, '+').click();
  for (const name of ['Delete workout', 'Disable', 'Mark watched', 'Record dose', 'Remove']) {
    await button(page, name).dblclick();
  }
  await expect(page.getByRole('status')).toContainText(once);
  // Separate presses all count, however quick they are.
  await button(page, 'Enable').click();
  await button(page, 'Disable').click();
  await button(page, '+').click({ clickCount: 4 });
  await button(page, 'Maybe').click({ clickCount: 4 });
  await expect(page.getByRole('status')).toContainText('5 cups, 2 rows, kept, off');
  await expect(page.getByRole('status')).toContainText('shelf 4');
});

test('the second half of a double tap does nothing else @phone', async ({ page }) => {
  await button(page, '+').tap();
  for (const name of ['Delete workout', 'Disable', 'Mark watched', 'Record dose', 'Remove']) {
    await tap(page, button(page, name), 3);
  }
  await expect(page.getByRole('status')).toContainText(once);
  await tap(page, button(page, '+'), 4);
  await tap(page, page.getByText('Bread'), 3);
  await expect(page.getByRole('status')).toContainText('5 cups, 2 rows, kept');
  await expect(page.getByRole('status')).toContainText('ticked');
});

test('a held key presses once, and never the element that is focused next', async ({ page }) => {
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
