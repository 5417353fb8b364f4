import type { Page } from '@playwright/test';
import { expect, test } from './test.ts';

test.beforeEach(({ openPieces }) => openPieces('presses'));

const button = (page: Page, name: string) => page.getByRole('button', { name }).first();

/** Presses the place of this text so often, with so many milliseconds between, whatever is there by then. */
async function press(page: Page, text: string, times: number, apart: number) {
  const box = await page.getByText(text, { exact: true }).first().boundingBox();
  if (!box) throw new Error('There is nothing to press.');
  const spot = [box.x + box.width / 2, box.y + box.height / 2] as const;
  const isTouched = await page.evaluate(() => navigator.maxTouchPoints > 0);
  // As on a device that is set to fast double clicks.
  const isDouble = apart < 300;
  for (let time = 0; time < times; time++) {
    await page.evaluate(passTime, time ? apart : 1000);
    if (isTouched) {
      // The browser counts taps in real time.
      if (time === 0 || !isDouble) await page.waitForTimeout(500);
      await page.touchscreen.tap(...spot);
    } else {
      await page.mouse.move(...spot);
      const clickCount = isDouble ? time + 1 : 1;
      await page.mouse.down({ clickCount });
      await page.mouse.up({ clickCount });
    }
  }
}

/** From the first call on, events happen when the test says, however slow the machine is. */
async function passTime(milliseconds: number): Promise<void> {
  // What the last press did is seen at once.
  await new Promise(requestAnimationFrame);
  const now = new Event('').timeStamp + milliseconds;
  Object.defineProperty(Event.prototype, 'timeStamp', { get: () => now });
}

test('a press is ignored only as the second half of a double press, on another element @everywhere', async ({
  page,
}) => {
  for (const [text, times, apart, outcome] of [
    ['Drink', 4, 100, '4 cups'],
    ['Bread', 3, 100, 'ticked'],
    ['Remove', 2, 150, '8 rows'],
    // An ignored press doesn't make the next one wait.
    ['Remove', 3, 200, '6 rows'],
    ['Remove', 5, 300, '1 rows'],
    ['Send', 2, 150, '1 rows'],
    // Beside the question, which closes it, and then on what was behind it.
    ['Ask', 1, 0, 'asking'],
    ['Drink', 2, 150, '4 cups, not asking'],
  ] as const) {
    await press(page, text, times, apart);
    await expect(page.locator('output')).toContainText(outcome);
  }
});

test('a press that only closed a menu is no first half @everywhere', async ({ page }) => {
  await button(page, 'Menu').click();
  await page.getByRole('menu').waitFor();
  await press(page, 'Drink', 2, 150);
  await expect(page.locator('output')).toContainText('1 cups');
});

test('a press reaches the page whole or not at all @everywhere', async ({ page }) => {
  await page.evaluate(() => {
    for (const type of ['pointerdown', 'pointerup', 'mousedown', 'mouseup', 'click']) {
      document.addEventListener(type, () => {
        document.body.dataset.events = `${document.body.dataset.events ?? ''} ${type}`;
      });
    }
  });
  const events = () =>
    page.evaluate(() => {
      const { events = '' } = document.body.dataset;
      delete document.body.dataset.events;
      return events.trim().split(' ');
    });
  await press(page, 'Remove', 2, 150);
  expect(await events()).toHaveLength(5);
  await press(page, 'Remove', 2, 350);
  expect(await events()).toHaveLength(10);
  // A program clicks faster than a hand.
  for (let time = 0; time < 2; time++) await button(page, 'Remove').click();
  expect(await events()).toHaveLength(10);
});

test('a held key presses once, and never the element that is focused next', async ({ page }) => {
  for (const name of ['Drink', 'Ask']) {
    await button(page, name).focus();
    for (let repeat = 0; repeat < 4; repeat++) await page.keyboard.down('Enter');
    await page.keyboard.up('Enter');
  }
  await expect(page.locator('output')).toContainText('1 cups, asking, 9 rows');
});

test('a press counts that moves its button, since it leaves a field @everywhere', async ({
  page,
}) => {
  for (const [text, outcome] of [
    ['Drink', '1 cups'],
    ['Bread', 'ticked'],
  ] as const) {
    await page.getByLabel('Note').fill(text);
    await press(page, text, 1, 0);
    await expect(page.locator('output')).toContainText(outcome);
    await expect(page.getByRole('heading', { name: text })).toBeVisible();
    await page.getByLabel('Note').fill('');
    await button(page, 'Menu').focus();
  }
  await page.getByLabel('Note').fill('Not the label, but the box');
  await page.getByLabel('Bread').click();
  await expect(page.getByLabel('Bread')).not.toBeChecked();
  // Who slides off a button takes the press back.
  const box = await button(page, 'Drink').boundingBox();
  if (!box) throw new Error('There is nothing to press.');
  await page.mouse.move(box.x + box.width - 2, box.y + 9);
  await page.mouse.down();
  await page.mouse.move(box.x + box.width + 5, box.y + 9);
  await page.mouse.up();
  // What opens over a button hasn't moved it.
  await button(page, 'Drink').hover();
  await page.mouse.down();
  await page.evaluate(() =>
    document.body.appendChild(document.createElement('dialog')).showModal(),
  );
  await page.mouse.up();
  await expect(page.locator('output')).toContainText('1 cups');
});
