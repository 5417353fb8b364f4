/*
 * Exercises appointment reminders and file saving in the phone shell, where calls such as
 * OstrelAppointmentReminders.configure can be made to fail or be counted. Each test opens the app
 * settings with openShell and then watches the screen, the requests and the native calls together.
 * Counts are polled, since a call or request may follow a click with some delay.
 */
import { sentBodies } from '../requests.ts';
import { askedOf, expect, letFail, test } from '../standIns.ts';

test('reminders are turned on, show what they still need, and are turned off @phone', async ({
  page,
  openShell,
}) => {
  await openShell('phone', '/profile/app', { notifications: 'denied', syncError: 'no_connection' });
  // Recording starts before the first click, so the count later on covers the whole test.
  const removed = sentBodies(page, 'DELETE /issues/api/devices/*');
  const reminders = page.getByRole('switch', { name: 'Appointment reminders' });
  const row = reminders.locator('..');
  await expect(reminders).toBeEnabled();
  await letFail(page, 'OstrelAppointmentReminders.configure', 'No room');
  await reminders.click();
  await expect(page.getByRole('alert')).toHaveText('No room');
  // A failed start still sends one device deletion, so no registration is left behind.
  await expect.poll(() => removed).toHaveLength(1);

  // Called without a message, this ends the failure, and the same switch then works.
  await letFail(page, 'OstrelAppointmentReminders.configure');
  await reminders.click();
  await expect(page.getByText('Android may delay reminders.')).toBeVisible();
  await page.getByText('Allow appointment notifications').getByRole('button').click();
  await expect(page.getByText('Allow appointment notifications')).toBeHidden();
  // The sync error is looked for once the page has been told of a visibility change.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(row.getByText('The last sync failed (no_connection).')).toBeVisible();

  await reminders.click();
  // The count adds up: one deletion from the failed start and one from turning off.
  await expect.poll(() => removed).toHaveLength(2);
  await expect(row.getByText('The last sync failed')).toBeHidden();
});

test('the phone syncs after a change, saves a file, and stops for another account @phone', async ({
  page,
  openShell,
}) => {
  await openShell('phone', '/profile/app', {
    services: { appointmentReminders: { account: 'another' } },
  });
  // Reminders that belong to another account are stopped on opening, before anything is clicked.
  await expect.poll(() => askedOf(page, 'OstrelAppointmentReminders.stop')).toHaveLength(1);
  await page.getByRole('switch', { name: 'Appointment reminders' }).click();
  await expect(page.getByText('Android may delay reminders.')).toBeVisible();

  await page.goto('/issues/FLAT-7');
  const syncs = () => askedOf(page, 'OstrelAppointmentReminders.syncNow');
  await expect.poll(syncs).toHaveLength(1);
  await page.getByRole('button', { name: 'Move back to the backlog' }).click();
  // Opening the issue accounts for the first sync, and changing its status for the second.
  await expect.poll(syncs).toHaveLength(2);
  await page.getByRole('link', { name: 'PDF' }).click();
  await expect.poll(() => askedOf(page, 'OstrelFiles.save')).toHaveLength(1);
});
