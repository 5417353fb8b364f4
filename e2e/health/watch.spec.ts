import { sentBodies } from '../requests.ts';
import { askedOf, expect, letFail, test } from '../standIns.ts';

// Steps stay refused throughout. The rest of the watch data must still arrive, and the refusal
// shows just where steps matter: on their own page and once in the settings.
test('a phone removes the watch data, connects and uploads everything again @phone', async ({
  page,
  openShell,
}) => {
  await openShell('phone', '/profile/health', { refusedHealthKinds: ['steps'] });
  const watch = page.getByRole('region', { name: 'Watch' });
  await watch.getByRole('button', { name: 'Remove watch data…' }).click();
  await watch.getByRole('button', { name: 'Remove', exact: true }).click();
  await expect(watch.getByRole('button')).toHaveText(['Connect']);

  await page.goto('/health');
  // Set before "Allow" is pressed, because the permission is followed at once by a read. The page
  // must then offer another attempt instead of asking for permission again.
  await letFail(page, 'OstrelHealthData.read', 'The store is locked.');
  await page.getByRole('button', { name: /not allowed to read Health Connect\. Allow/ }).click();
  const again = page.getByRole('button', { name: /Could not read Health Connect\. Try again/ });
  await again.waitFor();
  await letFail(page, 'OstrelHealthData.read');
  await again.click();
  await expect(page.getByRole('img', { name: /^Heart rate by hour/ })).toBeVisible();
  await expect(page.getByRole('button', { name: /Health Connect/ })).toHaveCount(0);

  await page.goto('/exercise/steps');
  await expect(page.getByRole('button', { name: 'Ostrel may not read steps Allow' })).toBeVisible();
  await expect(page.getByText('No steps recorded for this day')).toBeVisible();
  await page.goto('/profile/health');
  await expect(watch).toContainText('Last read today at 10:30');
  await expect(watch.getByText('Not allowed')).toHaveCount(1);
});

test('a removal of the watch data that waits for the network leaves no "Cancel", which would not end it @phone', async ({
  page,
  openShell,
}) => {
  await openShell('phone', '/profile/health');
  const watch = page.getByRole('region', { name: 'Watch' });
  await watch.getByRole('button', { name: 'Remove watch data…' }).click();
  // The network goes after the question was opened, so just the removal itself has to wait.
  await page.context().setOffline(true);
  await watch.getByRole('button', { name: 'Remove', exact: true }).click();
  await expect(page.getByText(/^You are offline/)).toBeVisible();
  await expect(watch.getByRole('button', { name: 'Cancel' })).toBeHidden();
});

test('health nudges are set up once on a phone, and follow their switches @phone', async ({
  page,
  openShell,
}) => {
  // Listening starts before the shell opens, since the phone may register itself during the first
  // load.
  const devices = sentBodies(page, 'POST /health/medicines/devices');
  await openShell('phone', '/water/coffee', { notifications: 'prompt' });
  // The preferences are handed over anew after a change, so the last call holds the current ones,
  // as a list with one argument.
  const switches = async () => (await askedOf(page, 'OstrelHealthNudges.preferences')).at(-1);
  await expect.poll(switches).toEqual([{ water: true, coffee: true, episode: true }]);
  await page.getByRole('switch', { name: 'Nudge: coffee' }).click();
  await expect.poll(switches).toEqual([{ water: true, coffee: false, episode: true }]);

  await letFail(page, 'OstrelNotifications.request', 'No.');
  // Turning the nudge on again asks for permission, which fails here. The page then keeps a button
  // for another attempt.
  await page.getByRole('switch', { name: 'Nudge: coffee' }).click();
  await expect(page.getByText('Could not request notifications. Try again.')).toBeVisible();
  await letFail(page, 'OstrelNotifications.request');
  await page.getByRole('button', { name: 'Allow notifications' }).click();
  await expect(page.getByRole('button', { name: 'Allow notifications' })).toHaveCount(0);

  // Imitates a return to the app. The status is asked a second time, but the phone must not be
  // registered a second time.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect.poll(() => askedOf(page, 'OstrelHealthNudges.status')).toHaveLength(2);
  expect(
    devices.filter((sent) => JSON.stringify(sent).includes('Health nudges on this phone')),
  ).toHaveLength(1);
});
