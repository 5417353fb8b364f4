/*
 * Checks the trends page: how a day is selected in the chart, how the period is kept in the
 * address, and what a person without records sees. The expected dates follow from a clock on which
 * today is Monday 9 March 2026.
 */
import { requestElsewhere } from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';

test('selecting a day shows its values in all rows, and an episode can be opened @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/health/trends');
  const grid = page.getByRole('group', { name: /^Health trends/ });
  const comparison = grid.getByText('↑ ↓ against the 30 days before');
  await expect(comparison).toBeVisible();
  await expectAccessible(page);
  // The first step to the left goes from today, 9 March, to the day before. While a day is
  // selected, its values take the place of the comparison with the previous 30 days; Escape brings
  // that back.
  await grid.press('ArrowLeft');
  await expect(grid).toContainText('Sun 8 Mar');
  await expect(grid).toContainText(/\d\.\d cups/);
  await expect(comparison).toBeHidden();
  await grid.press('Escape');
  await expect(comparison).toBeVisible();
  // The pointer is put on the element around the image, 2 pixels from its left edge, which is the
  // first day of the range: 30 days ending on 9 March begin on 8 February.
  await grid
    .getByRole('img', { name: 'Steps over the selected range' })
    .locator('..')
    .hover({ position: { x: 2, y: 20 } });
  await expect(grid).toContainText('Sun 8 Feb');
  await grid
    .getByRole('link', { name: /^Open episode from 2026-03-04, \d+h/ })
    .first()
    .click();
  await expect(page).toHaveURL(/\/symptoms\/.+\/episodes\/.+/);
});

test('the period is stored in the address, and passed to Chat as a draft', async ({
  signedIn: page,
}) => {
  await page.goto('/health/trends?end=2026-02-27');
  // A full step of 30 days from 27 February would end on 29 March. The range stops at today
  // instead, and there is no later one.
  await page.getByRole('button', { name: 'Later range' }).click();
  await expect(page).toHaveURL('/health/trends?range=30&end=2026-03-09');
  await expect(page.getByRole('button', { name: 'Later range' })).toBeDisabled();
  await page.getByRole('button', { name: 'Year' }).click();
  await expect(page.getByRole('button', { name: 'Year', pressed: true })).toBeVisible();
  // A year is drawn in weeks, so one step left leads to the week before the current one.
  await page.getByRole('group', { name: /^Health trends/ }).press('ArrowLeft');
  await expect(page.getByText('Week of Mon 2 Mar')).toBeVisible();
  await page.getByRole('link', { name: 'Ask for a report on these 12 months' }).click();
  await expect(page.getByRole('main').getByRole('textbox')).toHaveValue(
    'Write a report on my health from 10 March 2025 to 9 March 2026.',
  );
});

test('a newcomer has no trends, and then starts with 14 days', async ({ newcomer: page }) => {
  await page.goto('/health/trends');
  await expect(page.getByText('No Health records yet.')).toBeVisible();
  // Recorded past the page, which therefore has to be reloaded to learn of it.
  await requestElsewhere(page, 'POST /health/events', {
    type: 'water',
    details: { amount_ml: 250 },
  });
  await page.reload();
  await expect(page.getByRole('button', { name: '14 days', pressed: true })).toBeVisible();
});
