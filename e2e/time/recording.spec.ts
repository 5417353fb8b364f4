import { failRequests } from '../requests.ts';
import { expect, test } from '../standIns.ts';
import { expectAccessible } from '../test.ts';

test('a computer is set up, and its key is revoked at the second attempt after a failed stop', async ({
  page,
  openShell,
}) => {
  await openShell('desktop', '/time/settings/computer');
  await page.getByRole('button', { name: 'Record this computer' }).click();
  await expect(
    page.getByRole('button', { name: 'All 7 checks passed · Show checks' }),
  ).toBeVisible();
  await page.getByRole('main').getByRole('button', { name: 'More' }).click();
  await page.getByRole('menuitem', { name: 'Stop recording this computer' }).click();
  // Set only now, so that the setup above goes through and just the revoking of the key fails.
  const mend = await failRequests(page, 'DELETE /time/devices/*');
  const question = page.getByRole('dialog');
  const stop = question.getByRole('button', { name: 'Stop recording', exact: true });
  await stop.click();
  // Recording has ended on the computer although the request for its key failed. The question
  // stays open with an alert, so the same button can be pressed again.
  await expect(page.getByText('Not recording yet')).toBeVisible();
  await expect(question.getByRole('alert')).toBeVisible();
  mend();
  await stop.click();
  await expect(question).toBeHidden();
  await page.goto('/time/settings');
  await expect(page.getByRole('listitem').filter({ hasText: 'stand-in-computer' })).toContainText(
    'Revoked',
  );
});

test('a failed setup leaves no valid key @phone', async ({ page, openShell }) => {
  await openShell('phone', '/time/settings/computer', { recorderSituation: 'unsupported' });
  await page.getByRole('button', { name: 'Record this phone' }).click();
  await expect(page.getByText('It does not tell which app is in use.')).toBeVisible();
  // The setup had made a key before it failed, so the phone is in the list, but as revoked.
  await page.goto('/time/settings');
  await expect(page.getByRole('listitem').filter({ hasText: 'Stand-in phone' })).toContainText(
    'Revoked',
  );
});

test('a problem is reported, hidden for the day, and fixed by logging out', async ({
  page,
  openShell,
}) => {
  await openShell('desktop', '/time', {
    recorderDevice: 'known',
    recorderSituation: 'needs-login',
  });
  const banner = page.getByRole('region', { name: 'Recording problem' });
  await expect(banner).toContainText('One step left to record this computer');
  await expect(page.getByLabel('Recording needs attention')).toBeVisible();
  await banner.getByRole('button', { name: 'Hide until tomorrow' }).click();
  await expect(banner).toBeHidden();
  await page.goto('/time/settings/computer');
  await expect(page.getByText('One login, 3 days long')).toBeVisible();
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Log out now' }).click();
  // Without `exact`, 'Log out' would match 'Log out now' as well.
  await page.getByRole('button', { name: 'Log out', exact: true }).click();
  await page.getByRole('button', { name: 'Check again' }).click();
  await expect(page.getByText('Everything reaches your server.')).toBeVisible();
  expect(await page.evaluate(() => window.standIn?.state.startsAtLogin)).toBe(true);
});

test('the tray shows the running timer, stops it, and is cleared by signing out', async ({
  page,
  openShell,
  moveClocks,
}) => {
  await openShell('desktop', '/time');
  const start = async () => {
    await page.getByRole('button', { name: 'Start a timer' }).click();
    await page.getByLabel('Category').selectOption('Work › Mail');
    await page.getByRole('button', { name: 'Start', exact: true }).click();
  };
  await start();
  // Undefined once the tray has no timer, which is what the later polls wait for.
  const label = () => page.evaluate(() => window.standIn?.state.trayTimer?.label);
  await expect.poll(label).toBe('Work › Mail');
  const mend = await failRequests(page, 'POST /time/entries/*/stop');
  await page.evaluate(() =>
    window.standIn?.tell('tray:stop-timer', window.standIn.state.trayTimer?.entryId),
  );
  const notice = page.getByRole('region', { name: 'Not saved' });
  await expect(notice).toContainText('Could not stop the timer.');
  mend();
  // Waited for from before the press, or a quick answer could be missed.
  const isStopped = page.waitForResponse(/\/stop$/);
  await notice.getByRole('button', { name: 'Retry' }).click();
  await expect.poll(label).toBe(undefined);
  await isStopped;

  // The page's clock stands still, so without this minute the second timer would start at the very
  // time at which the first one was stopped.
  await moveClocks(60);
  await start();
  await expect.poll(label).toBe('Work › Mail');
  await page.getByRole('button', { name: 'User menu' }).click();
  await page.getByRole('menuitem', { name: 'Sign out' }).click();
  await expect.poll(label).toBe(undefined);
});
