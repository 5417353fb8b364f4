/*
 * Drives the page for drawing a day's energy in a real browser, with pen, finger, mouse and
 * keyboard, and checks what gets stored. Gestures are aimed at shares of the canvas, so they do
 * not depend on screen size, and the stored day is read back by a separate request, so the checks
 * do not rest on what the page shows. 2026-03-08 has to count as yesterday, because the canvas is
 * found by a label that says so.
 */
import type { Page } from '@playwright/test';
import type { FeelingDay } from '#/apps/health/feelings/records.ts';
import { failRequests, requestElsewhere, sentBodies } from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';

const drawYesterday = '/health/feelings/draw?date=2026-03-08';
const press = (page: Page, name: string) =>
  page.getByRole('main').getByRole('button', { name, exact: true });

/**
 * A day without stored energy reads as empty lists, so a test can compare lines with [] instead of
 * failing on a missing level.
 */
async function energyOf(page: Page) {
  const day = await requestElsewhere<FeelingDay>(page, '/health/feelings/days/2026-03-08');
  return day.levels[0] ?? { lines: [], dots: [] };
}

/** Takes shares of the canvas's width and height. */
async function placeOn(page: Page, across: number, down: number) {
  // Measured anew on each call, since layout may shift between gestures. Shares count from the top
  // left, so a smaller down is a higher value.
  const box = await page.getByRole('img', { name: /^Energy yesterday so far/ }).boundingBox();
  if (!box) throw new Error('There is no canvas.');
  return { x: box.x + box.width * across, y: box.y + box.height * down };
}

async function drawWithPen(page: Page, from: number, to: number, down: number) {
  // Playwright's own mouse cannot pose as a pen, so the events go through the DevTools protocol,
  // which only Chromium offers.
  const pen = await page.context().newCDPSession(page);
  const act = async (type: 'mousePressed' | 'mouseMoved' | 'mouseReleased', across: number) =>
    pen.send('Input.dispatchMouseEvent', {
      type,
      pointerType: 'pen',
      button: 'left',
      clickCount: 1,
      ...(await placeOn(page, across, down)),
    });
  await act('mousePressed', from);
  await act('mouseMoved', (from + to) / 2);
  await act('mouseReleased', to);
}

test('a line goes through the day’s moments, and retrying a partly failed save adds it once @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto(drawYesterday);
  await drawWithPen(page, 0.04, 0.95, 0.3);
  await press(page, 'Undo').click();
  await expect(press(page, 'Skip')).toBeVisible();
  await drawWithPen(page, 0.04, 0.95, 0.7);
  await press(page, 'Next').click();
  await expect(page.getByText('2 of 2')).toBeVisible();
  const { lines, dots } = await energyOf(page);
  expect(dots.length).toBeGreaterThan(0);
  // Each stored dot must have a point on the line at the same instant and value, which proves that
  // the line bends to the moments.
  for (const { started_at: at, details } of dots) {
    expect(lines[0]?.points).toContainEqual({ at, value: details.value });
  }

  await page.reload();
  // Recording has to start before the stroke, or its request would be missed.
  const drawings = sentBodies(page, 'POST /health/feelings/drawings');
  const mend = await failRequests(page, 'POST /health/feelings/stretches');
  await drawWithPen(page, 0.4, 0.6, 0.25);
  await press(page, 'Close').click();
  await expect(page.getByRole('alert')).toContainText('Could not save. Try again.');
  await expect(press(page, 'Next')).toBeDisabled();
  // With the stretches request failing, not even the line saved earlier is stored at this point.
  expect((await energyOf(page)).lines).toEqual([]);
  mend();
  await press(page, 'Try again').click();
  await expect(page).toHaveURL('/health/feelings?date=2026-03-08');
  // The new stroke, 0.4 to 0.6, lies inside the old one, 0.04 to 0.95, leaving a piece on either
  // side.
  expect((await energyOf(page)).lines).toHaveLength(3);
  // Matching an array also checks its length, so a retry that posted the drawing again would fail
  // here.
  await expect.poll(() => drawings).toMatchObject([{ input: 'pen', date: '2026-03-08' }]);
});

test('a tap right after a quick stroke counts @phone', async ({ signedIn: page }) => {
  await page.goto(drawYesterday);
  const finger = await page.context().newCDPSession(page);
  // All places are measured beforehand, so no lookups slow the stroke down between touches.
  const places = await Promise.all([0.1, 0.3, 0.5, 0.7, 0.9].map((x) => placeOn(page, x, 0.3)));
  for (const [index, place] of places.entries()) {
    const type = index === 0 ? 'touchStart' : 'touchMove';
    await finger.send('Input.dispatchTouchEvent', { type, touchPoints: [place] });
  }
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await press(page, 'Undo').tap();
  await expect(press(page, 'Skip')).toBeVisible();
});

test('points can be placed, dragged, moved by keyboard and removed; leaving saves them', async ({
  signedIn: page,
}) => {
  await page.goto('/health/feelings?date=2026-03-08');
  await page.getByRole('button', { name: 'Yesterday. Press to redraw the day' }).click();
  // A point's button is named by its time and value, such as "07:00, 100". The locator is looked
  // up afresh on each use, so counts follow additions and removals.
  const handles = page.getByRole('button', { name: /^\d\d:\d\d, \d+$/ });
  for (const across of [0.3, 0.4, 0.5]) {
    const { x, y } = await placeOn(page, across, 0.85);
    await page.mouse.click(x, y);
  }
  await expect(handles).toHaveCount(3);
  await expectAccessible(page);
  // Clicking an existing point removes it.
  await handles.nth(1).click();
  await expect(handles).toHaveCount(2);

  await handles.first().hover();
  await page.mouse.down();
  const corner = await placeOn(page, 0, 0.15);
  await page.mouse.move(corner.x, corner.y, { steps: 3 });
  await page.mouse.up();
  await press(page, '07:00, 100').focus();
  // Together the keys move the point ten minutes later and five lower, from 07:00, 100 to 07:10,
  // 95.
  for (const key of ['ArrowLeft', 'ArrowRight', 'ArrowRight', 'ArrowDown'])
    await page.keyboard.press(key);
  await expect(press(page, '07:10, 95')).toBeFocused();
  await handles.last().press('Delete');
  await expect(handles).toHaveCount(1);
  await press(page, 'Add a point').press('Enter');
  await expect(handles.nth(1)).toBeFocused();

  await page.goBack();
  // Polled because the save may still be running after the page is left. The time 07:10 on screen
  // is stored as 06:10 UTC.
  await expect
    .poll(async () => (await energyOf(page)).lines[0]?.points[0])
    .toEqual({ at: '2026-03-08T06:10:00.000Z', value: 95 });
  await page.goto('/health/feelings/draw?date=2026-03-07');
  await expect(page.getByText('Only today and yesterday can still be drawn.')).toBeVisible();
});
