import { sentBodies } from '../requests.ts';
import { askedOf, expect, letFail, test } from '../standIns.ts';
import { button, eczema, mainOf, region } from './symptomsSample.ts';

const service = 'OstrelMedicineReminders';

test('alarms are turned on, each failed check is fixed, and every dose reaches the phone @phone', async ({
  page,
  openShell,
}) => {
  // Starts with every check failing, notifications included, so that each one has to be put right
  // separately.
  const allowed = { exactAlarms: false, fullScreen: false, batteryUnrestricted: false };
  await openShell('phone', '/medicine', { notifications: 'denied', allowed });
  const removed = sentBodies(page, 'DELETE /health/medicines/devices/*');
  await page.getByRole('link', { name: /This phone will not ring for medicines/ }).click();
  const reminders = page.getByRole('switch', { name: 'Remind me on this phone' });
  // Turning alarms on involves both server and phone. When the phone refuses, the device must be
  // removed from the server again, which is the first DELETE counted below.
  await letFail(page, `${service}.configure`, 'No room');
  await reminders.click();
  await expect(page.getByRole('alert')).toHaveText('No room');
  await expect.poll(() => removed).toHaveLength(1);

  // Without a message the call works again, so the same switch can be tried a second time.
  await letFail(page, `${service}.configure`);
  await reminders.click();
  await button(page, 'Allow: Notifications are off').click();
  await button(page, 'Allow: Reminders may ring late').click();
  await button(page, 'Allow: The last call cannot take the screen').click();
  // Three of the four failed checks are settled. The button left belongs to battery saving, which
  // the overview goes on to mention as a reminder that may arrive late.
  await expect(region(page, 'This phone').getByRole('button')).toHaveCount(1);
  await page.goBack();
  await page.getByRole('switch', { name: /^Vitamin D, late/ }).click();
  await expect.poll(() => askedOf(page, `${service}.syncNow`)).toHaveLength(1);

  await page.getByRole('link', { name: /Reminders may arrive late on this phone/ }).click();
  await expect(mainOf(page)).toContainText('Last synced today at 10:30');
  await button(page, 'Allow: Battery saving may delay reminders').click();
  await expect(mainOf(page)).toContainText('Battery saving will not stop reminders');
  await reminders.click();
  await expect(mainOf(page)).not.toContainText('Battery saving');
  // The list runs on from the start of the test: one removal after the refused attempt, one for
  // switching the alarms off now.
  await expect.poll(() => removed).toHaveLength(2);
});

test('a treatment that is ticked off in Symptoms reaches the phone @phone', async ({
  page,
  openShell,
}) => {
  await openShell('phone', eczema, { services: { medicineReminders: { deviceId: 'mine' } } });
  // A function and not a value, so that each poll asks for the calls anew. Opening the page makes
  // one sync, and ticking the treatment must add exactly one.
  const syncs = () => askedOf(page, `${service}.syncNow`);
  await expect.poll(syncs).toHaveLength(1);
  await page.getByRole('switch', { name: 'Hydrocortisone cream 1% 21:00' }).click();
  await expect.poll(syncs).toHaveLength(2);
});

test('alarms that were set up for another user count as off @phone', async ({
  page,
  openShell,
}) => {
  await openShell('phone', '/medicine', {
    services: { medicineReminders: { deviceId: 'theirs' } },
    syncError: 'no_connection',
  });
  await page.getByRole('link', { name: /Reminders may arrive late/ }).click();
  await expect(mainOf(page)).toContainText('The last sync with the server failed (no connection).');

  // Makes the stored set-up belong to someone else. The page has to be loaded again to notice, and
  // must then show alarms as off and not sync for that account.
  await page.evaluate(() => localStorage.setItem('medicine-reminders-account', 'another'));
  await page.goto('/medicine');
  await page.getByRole('link', { name: /This phone will not ring for medicines/ }).click();
  expect(await askedOf(page, `${service}.syncNow`)).toHaveLength(0);
  await page.getByRole('switch', { name: 'Remind me on this phone', checked: false }).click();
  await expect(mainOf(page)).toContainText('Notifications are allowed');
  // Turning the alarms on here has to stop the set-up left by the other account, once.
  expect(await askedOf(page, `${service}.stop`)).toHaveLength(1);
});
