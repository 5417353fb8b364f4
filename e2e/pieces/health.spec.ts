/*
 * Tests the Health pieces page in two ways: water drunk while offline has to reach the total with
 * a single refetch, and a corrected time of use has to survive a refusal and then be accepted.
 * Requests are recorded before the actions that cause them, so the final checks compare exactly
 * what was sent.
 */
import { failRequests, sentBodies } from '../requests.ts';
import { expect, expectAccessible, test } from './test.ts';

// Playwright sets up a fixture only when a test names it, so `signedIn` is named here although its
// value isn't used.
test.beforeEach(({ signedIn: _, openPieces }) => openPieces('health'));

test('writes wait for the network, and cause one refetch for a burst of them', async ({ page }) => {
  const water = page.getByRole('region', { name: 'Water' });
  await expect(water.getByRole('group')).toHaveAccessibleName(
    /^Water; dashed line: goal 2 L\. Tue 24 Feb: [\d.]+ L; .*Mon 9 Mar: [\d.]+ L$/,
  );
  await expectAccessible(page);
  // The card shows the day's total in bare millilitres, while the bars speak of litres, so a text
  // of digits alone finds the total.
  const total = water.getByText(/^\d{3,}$/);
  const before = Number(await total.textContent());
  const reads = sentBodies(page, 'GET /health/days');

  await page.context().setOffline(true);
  await page.waitForFunction(() => !navigator.onLine);
  // Three presses of 250 ml each, all made offline, give the 750 expected below.
  await water.getByRole('button', { name: 'Drink' }).click({ clickCount: 3 });
  await page.context().setOffline(false);

  await expect(total).toHaveText(String(before + 750));
  await expect(water.getByRole('alert')).toHaveCount(0);
  await expect.poll(() => reads).toHaveLength(1);
});

test('a rejected time stays in its box; an accepted one closes it', async ({ page }) => {
  const changes = 'PATCH /health/symptoms/headache/uses/use';
  const sent = sentBodies(page, changes);
  await page.route('**/uses/use?*', (route) => route.fulfill({ status: 204 }));
  const mend = await failRequests(page, changes, {
    status: 422,
    json: { detail: 'used_at_before_episode' },
  });
  const button = page.getByRole('button', { name: 'Correct use at 08:10' });
  const box = page.getByLabel('Time used');

  await button.click();
  // 11:00 never reaches the server: in the list at the end, 06:00 and 08:00 appear as 05:00Z and
  // 07:00Z, one hour behind local time, and there is no 10:00Z.
  await box.fill('2026-03-09T11:00');
  await box.press('Enter');
  await box.fill('2026-03-09T06:00');
  await box.press('Enter');
  await expect(page.getByRole('alert')).toHaveText(
    'The use must be at or after the episode started.',
  );
  await expect(box).toHaveValue('2026-03-09T06:00');

  // From here the save gets the 204 from the route above. It still expects revision 3, because the
  // refused attempt changed nothing.
  mend();
  await box.fill('2026-03-09T08:00');
  await box.press('Enter');
  await expect(button).toBeFocused();
  await expect(page.getByRole('alert')).toHaveCount(0);
  await expect
    .poll(() => sent)
    .toEqual([
      { expected_revision: 3, used_at: '2026-03-09T05:00:00.000Z' },
      { expected_revision: 3, used_at: '2026-03-09T07:00:00.000Z' },
    ]);
});
