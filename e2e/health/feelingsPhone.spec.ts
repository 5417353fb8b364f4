/*
 * Runs the app as it behaves inside the phone shell, where calls to the native side are answered
 * by window.standIn. Tests set what that side holds or make a named call fail, then check the
 * page, the calls it made and the requests it sent. A failure set with letFail stays until letFail
 * is called again for the same name without a message.
 */
import type { Page } from '@playwright/test';
import type { FeelingDay } from '#/apps/health/feelings/records.ts';
import type { PressStatus } from '#/platform/phoneServices.ts';
import { sentBodies } from '../requests.ts';
import { askedOf, expect, letFail, test } from '../standIns.ts';

/**
 * Only the event is sent; the document's visibility state itself stays as it was.
 */
const comeBack = (page: Page) =>
  page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
const waiting = {
  waiting: true,
  momentUuid: null,
  name: 'Calm',
  at: '2026-03-09T09:20:00Z',
  offline: true,
};
/**
 * The key "one" must match request=one in the address that the press test opens.
 */
const keepPress = (page: Page, one: PressStatus) =>
  page.evaluate((presses) => window.standIn?.keep({ presses }), { one });

test('the phone gets white icons, its switch works, and a failed setup leaves no device @phone', async ({
  page,
  openShell,
}) => {
  await openShell('phone', '/profile/app', { syncError: 'no_connection' });
  const reminders = page.getByRole('switch', { name: 'Feelings reminders' });
  await expect(reminders).toBeEnabled();
  await reminders.click();
  await expect(reminders).not.toBeChecked();
  await expect(page.getByText('The last sync failed (no_connection).')).toBeVisible();

  await expect.poll(() => askedOf(page, 'OstrelFeelings.setIcons')).not.toEqual([]);
  const [{ icons }] = (await askedOf(page, 'OstrelFeelings.setIcons'))[0] as [
    { icons: { png: string }[] },
  ];
  expect(icons).toHaveLength(8);
  // Read as 32-bit numbers, a pixel has its alpha in the top byte. Half-transparent edge pixels
  // are filtered out, leaving clear (0) and fully opaque ones, and the latter must all be white.
  // The set keeps the order of first sight, so a clear pixel has to come first.
  const pixels = await page.evaluate(async (src) => {
    const image = Object.assign(new Image(), { src });
    await image.decode();
    const context = new OffscreenCanvas(image.width, image.height).getContext('2d');
    context?.drawImage(image, 0, 0);
    const all = new Uint32Array(
      context?.getImageData(0, 0, 96, 96).data.buffer ?? new ArrayBuffer(0),
    );
    return [...new Set(all.filter((pixel) => pixel === 0 || pixel >>> 24 === 255))];
  }, icons[0]?.png);
  expect(pixels).toEqual([0, 0xffffffff]);

  const removed = sentBodies(page, 'DELETE /health/medicines/devices/*');
  // The failure has to be in place before the page is told it is visible again, as that is what
  // sets off the new attempt.
  await letFail(page, 'OstrelFeelings.configure', 'No room');
  await page.evaluate(() => window.standIn?.ask('OstrelFeelings.stop'));
  await comeBack(page);
  await expect.poll(() => removed.length).toBeGreaterThan(0);
});

test('the widget is offered until it is on the home screen @phone', async ({ page, openShell }) => {
  await openShell('phone', '/health/feelings');
  await expect.poll(() => askedOf(page, 'OstrelFeelings.setIcons')).not.toEqual([]);
  const offer = page.getByRole('button', { name: 'Put these on your home screen' });
  await letFail(page, 'OstrelFeelings.pinWidget', 'No launcher');
  await offer.click();
  await expect(
    page.getByText('Long-press the home screen, Widgets, Ostrel, Feelings.'),
  ).toBeVisible();
  // Without a message the call works again, so the same button can now succeed and disappear.
  await letFail(page, 'OstrelFeelings.pinWidget');
  await offer.click();
  await expect(offer).toBeHidden();
});

test('a press on the widget waits, becomes a moment or is dropped @phone', async ({
  page,
  openShell,
}) => {
  // Listening starts before the page opens, or the response could slip by; it is awaited only
  // further down.
  const today = page.waitForResponse(/feelings\/days\/2026-03-09/);
  await openShell('phone', '/health/feelings/check-in?request=one&from=widget', {
    presses: { one: waiting },
  });
  // 09:20 UTC in the kept press shows as 10:20 local time.
  await expect(page.getByText('Calm · 10:20 · kept')).toBeVisible();
  await expect(page.getByText('It will upload when your phone is back online.')).toBeVisible();
  // Nothing is clicked or reloaded here, so the page has to ask for the press's status again by
  // itself.
  await letFail(page, 'OstrelFeelings.pressStatus', 'Busy');
  await expect(page.getByText('Could not load this press.')).toBeVisible();
  await letFail(page, 'OstrelFeelings.pressStatus');
  // No longer waiting and still without a moment means the press was dropped, so the page asks the
  // question from the start.
  await keepPress(page, { ...waiting, waiting: false });
  await expect(page.getByRole('heading', { name: 'How do you feel?' })).toBeVisible();

  const { data }: { data: FeelingDay } = await (await today).json();
  // A real moment's uuid from the day's response lets the page open that moment at its second
  // step.
  await keepPress(page, { ...waiting, waiting: false, momentUuid: data.moments[0]?.uuid ?? null });
  await page.reload();
  await expect(page.getByText('2 of 7')).toBeVisible();
  await page.getByRole('button', { name: 'Close' }).click();
  await expect.poll(() => askedOf(page, 'OstrelShell.minimize')).toHaveLength(1);
  // When the shell cannot minimize, Close falls back to the feelings page.
  await letFail(page, 'OstrelShell.minimize', 'No');
  await page.getByRole('button', { name: 'Close' }).click();
  await expect(page).toHaveURL('/health/feelings');
});
