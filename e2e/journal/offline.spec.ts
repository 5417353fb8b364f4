/*
 * Checks what the Journal shows without a network: a changed and a new entry are in the list at
 * once and still there after reconnecting and a reload, and in a check-in the offline notice
 * stands above the reply box. Both tests let the page load fully first, then cut the network
 * through the browser context.
 */
import { expect, test } from '../test.ts';

test('an entry is in the Journal as soon as it is saved, and as it was changed, also offline', async ({
  signedIn: page,
}) => {
  await page.goto('/journal');
  const rows = page.getByRole('article');
  await rows.first().waitFor();
  await rows.nth(1).getByRole('link').first().click();
  await page.getByRole('button', { name: 'Edit' }).waitFor();
  // Whatever is still loading when the network goes would fail, so the entry has to be complete
  // first.
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
  await page.getByRole('button', { name: 'Edit' }).click();
  await page.getByLabel('Entry text').fill('A changed evening');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('A changed evening')).toBeVisible();
  await page.getByRole('link', { name: 'Journal', exact: true }).first().click();
  await page.getByPlaceholder("What's on your mind?").fill('Rain over the harbour');
  await page.keyboard.press('Control+Enter');
  // Runs twice, offline and after the reload. The count of 1 also rules out that the changed entry
  // is listed a second time.
  const isAsWritten = async () => {
    await expect(rows.first()).toContainText('Rain over the harbour');
    await expect(rows.filter({ hasText: 'A changed evening' })).toHaveCount(1);
  };
  await isAsWritten();
  await page.context().setOffline(false);
  await expect(page.getByText(/^You are offline/)).toBeHidden();
  await page.reload();
  await isAsWritten();
});

test('in a check-in, the notice of what waits for the network is above the box @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/journal?mode=reflect');
  await page.getByRole('button', { name: 'Start check-in' }).click();
  await page.waitForURL(/reflections/);
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
  const box = page.getByRole('textbox', { name: 'Your reply…' });
  await box.fill('I walked home.');
  await page.getByRole('button', { name: 'Send' }).click();
  const notice = page.getByText(/^You are offline/);
  await expect(notice).toBeVisible();
  const [above, below] = [await notice.boundingBox(), await box.boundingBox()];
  // The notice's lower edge has to lie above the box's top, as in 500 + 40 < 560. A missing box
  // counts as 0 and fails.
  expect((above?.y ?? 0) + (above?.height ?? 0)).toBeLessThan(below?.y ?? 0);
});
