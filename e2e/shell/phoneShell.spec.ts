import type { Page } from '@playwright/test';
import { askedOf, expect, test } from '../standIns.ts';

/** The user leaves the app, and returns after this many minutes. */
async function leaveFor(page: Page, minutes: number) {
  const show = (state: 'hidden' | 'visible') =>
    page.evaluate((visibility) => {
      // An own property hides the browser's getter. It must be configurable, or the second call,
      // for 'visible', would throw.
      Object.defineProperty(document, 'visibilityState', { value: visibility, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }, state);
  await show('hidden');
  // Taken from the page's clock, not the test's, so that several breaks add up: 29 minutes and
  // then 31 end an hour after the start.
  const now = await page.evaluate(() => Date.now());
  await page.clock.setFixedTime(now + minutes * 60_000);
  await show('visible');
}

test('a newer app asks once for the permission to install @phone', async ({ page, openShell }) => {
  await openShell('phone', '/', { release: '1.5.0' });
  await page.getByRole('link', { name: 'Apps', exact: true }).click();
  await page.getByRole('button', { name: 'Update' }).click();
  const dialog = page.getByRole('dialog');
  await expect(dialog).toBeVisible();
  // Back closes the dialog but is no refusal: the button is still there to open it again.
  await page.goBack();
  await expect(dialog).toHaveCount(0);
  await page.getByRole('button', { name: 'Update' }).click();
  await expect(dialog).toContainText('A notification brings you back here.');
  await dialog.getByRole('button', { name: 'Update' }).click();
  await expect(dialog).toHaveAccessibleName('Allow installing');
  // Back from the settings, the installation continues by itself.
  await dialog.getByRole('button', { name: 'Open Settings' }).click();
  await expect(page.getByRole('status', { name: 'Installing 1.5.0' })).toBeVisible();
});

test('a new interface is applied after a long break, unless something was typed @phone', async ({
  page,
  openShell,
}) => {
  await page.route('**/shell/manifest.json', async (route) => {
    // The real manifest is kept except for its build, so the page sees nothing but a different
    // interface.
    const manifest = await (await route.fetch()).json();
    await route.fulfill({ json: { ...manifest, build: '/assets/newer.js' } });
  });
  await openShell('phone', '/login');
  await expect(page.getByRole('button', { name: 'Update' })).toBeVisible();
  await leaveFor(page, 29);
  await page.getByLabel('Username').fill('dem');
  await leaveFor(page, 31);
  // Covers both returns so far: 29 minutes were too short, and after 31 the typed text stood in
  // the way.
  expect(await askedOf(page, 'OstrelInterfaceUpdates.apply')).toEqual([]);
  await page.getByLabel('Username').fill('');
  // The load event is awaited from before the break, since the page may reload before leaveFor is
  // done.
  await Promise.all([page.waitForEvent('load'), leaveFor(page, 31)]);
});

test('a dialog stays clear of the safe areas given by the shell @phone', async ({
  page,
  openShell,
}) => {
  await openShell('phone', '/apps');
  await page.evaluate(() =>
    document.documentElement.style.setProperty('--safe-area-inset-top', '60px'),
  );
  await page.getByRole('button', { name: 'New dashboard' }).tap();
  const title = await page.getByRole('heading', { name: 'New dashboard' }).boundingBox();
  expect(title?.y).toBeGreaterThan(60);
});

const services = {
  medicineReminders: { deviceId: 'dose-alarms' },
  appointmentReminders: {},
  feelingsPhone: {},
};
/**
 * Names the services whose entry is truthy, so an empty object counts as running: { a: {}, b: null
 * } gives ['a'].
 */
const running = (page: Page) =>
  page.evaluate(() =>
    Object.entries(window.standIn?.state.services ?? {}).flatMap(([name, device]) =>
      device ? [name] : [],
    ),
  );

test('signing out removes every reminder from the phone @phone', async ({ page, openShell }) => {
  const deleted: string[] = [];
  // By its id: another service that is still registering tries to remove its own device.
  await page.route('**/api/v1/health/medicines/devices/dose-alarms', async (route) => {
    // Seven characters are just "Bearer ", so the test sees that a token was sent without
    // depending on its value. A missing header would give "DELETE undefined".
    const token = await route.request().headerValue('Authorization');
    deleted.push(`${route.request().method()} ${token?.slice(0, 7)}`);
    await route.fulfill({ status: 204 });
  });
  await openShell('phone', '/', { services });
  await page.getByRole('button', { name: 'User menu' }).click();
  await page.getByRole('menuitem', { name: 'Sign out' }).click();
  await expect(page).toHaveURL('/login');
  expect(deleted).toEqual(['DELETE Bearer ']);
  await expect.poll(() => running(page)).toEqual([]);
});

test('medicine alarms still ring after the sign-in has expired @phone', async ({
  page,
  server,
  openShell,
}) => {
  // A session is stored but can't be continued, so the app ends at the login page without anyone
  // signing out. Unlike after a sign-out, the medicine alarms must then keep running, while the
  // other two services stop.
  const ended = JSON.stringify({ access_token: 'a.b.c', refresh_token: 'used' });
  await openShell('phone', '/', { services, secrets: { [`session:${server}`]: ended } });
  await expect(page).toHaveURL('/login');
  await expect.poll(() => running(page)).toEqual(['medicineReminders']);
});
