/*
 * Follows body weight and its goal through the health pages, with requests held, refused or made
 * from another device at chosen moments. The first test is one long story in which each step
 * builds on the weight and goal left by the one before. The others cover a retry, an edit that
 * meets a change from elsewhere, and a last page that loses its only row.
 */
import { failRequests, holdRequests, requestElsewhere } from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';

test('a weight is logged from a link, and the goal is updated', async ({ signedIn: page }) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  // Holds back the earlier measurements, so that the form is open and focused before there is a
  // weight to suggest.
  const release = await holdRequests(page, 'GET /fitness/measurements');
  await page.goto('/health/body?log=1');
  const weight = page.getByLabel('Weight (kg)', { exact: true });
  await expect(weight).toBeFocused();
  release();
  await expect(weight).toHaveValue(/^7\d/);
  await weight.click();
  // Typed without clearing the field: the click has to select the suggested weight, or the digits
  // would be added to it. The comma must stay as typed.
  await page.keyboard.type('76,5');
  await expect(weight).toHaveValue('76,5');
  await page.getByLabel('Measured at').fill('2026-03-09T10:31');
  // The weight is valid, so it is the time that keeps the button disabled. Half an hour earlier is
  // accepted.
  await expect(button('Save measurement')).toBeDisabled();
  await page.getByLabel('Measured at').fill('2026-03-09T10:00');
  await button('Save measurement').click();
  await expect(page).toHaveURL('/health/body');
  // Half done with 2.5 kg left means that the goal spans 5 kg, with the new 76.5 kg in its middle.
  await expect(page.getByText('50% complete · 2.5 kg remaining')).toBeVisible();
  await expectAccessible(page);

  const mend = await failRequests(page, 'DELETE /fitness/**');
  await button('Delete').nth(9).click();
  // The tenth row can be far down the list, so the error has to show where the user is looking,
  // not just exist on the page.
  await expect(page.getByRole('alert')).toBeInViewport();
  await mend();

  // It has gone, though that can't be read again.
  const mendReads = await failRequests(page, 'GET /fitness/goal', { status: 500 });
  await button('Abandon goal').click();
  await button('Set a goal').click();
  mendReads();
  await page.getByLabel('Target weight (kg)').fill('76.5');
  // A target equal to the present weight of 76.5 kg leaves nothing to reach, and is refused.
  await expect(button('Save goal')).toBeDisabled();
  await page.getByLabel('Target weight (kg)').fill('75');
  await button('Save goal').click();
  // The new goal starts from the latest weight: 76.5 − 75 = 1.5 kg, and nothing done yet.
  await expect(page.getByText('0% complete · 1.5 kg remaining')).toBeVisible();
  await page.goto('/health');
  await expect(page.getByRole('region', { name: 'Body' })).toContainText('76.5 kg toward 75 kg');
});

test('"Retry" sets a refused goal, though the old one was abandoned on another device', async ({
  signedIn: page,
}) => {
  await page.goto('/health/body');
  const mend = await failRequests(page, 'PUT /fitness/goal', { status: 500 });
  await page.getByRole('button', { name: 'Replace goal' }).click();
  await page.getByLabel('Target weight (kg)').fill('68');
  await page.getByRole('button', { name: 'Save goal' }).click();
  await expect(page.getByRole('alert')).toHaveText('Could not save goal.');
  // Closes the form, so the retry has to work from outside it, with the values of the refused
  // attempt.
  await page.keyboard.press('Escape');
  await requestElsewhere(page, 'POST /fitness/goal/abandon', {});
  mend();
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect(page.getByText('76 kg toward 68 kg')).toBeVisible();
});

test('an edited measurement keeps changes from another device, and its form keeps what was typed', async ({
  signedIn: page,
}) => {
  await page.goto('/health/body');
  const edit = page.getByRole('button', { name: 'Edit', exact: true }).first();
  await edit.click();
  const notes = page.getByLabel('Notes');
  await notes.fill('After the run');
  await page.keyboard.press('Escape');
  const { page_items } = await requestElsewhere<{ page_items: [{ uuid: string }] }>(
    page,
    'GET /fitness/measurements',
  );
  const [{ uuid, ...measurement }] = page_items;
  // Everything but the waist goes back as it was read, so that is the one difference the edit has
  // to keep.
  const changed = { ...measurement, waist_cm: 81 };
  await requestElsewhere(page, `PATCH /fitness/measurements/${uuid}`, changed);
  await edit.click();
  // Closing the form with Escape didn't discard the note.
  await expect(notes).toHaveValue('After the run');
  await page.getByRole('button', { name: 'Save measurement' }).click();
  const row = page.getByRole('region', { name: 'Measurements' }).getByRole('listitem').first();
  await expect(row).toContainText('After the run');
  // Both changes are in the row: saving the note must not send back the waist from before.
  await expect(row).toContainText('Waist 81 cm');
});

test('the only row of the last page is gone at its press, and the page before it follows', async ({
  newcomer: page,
}) => {
  await page.goto('/health/body');
  await expect(page.getByText('No measurements yet.')).toBeVisible();
  const measurement = { weight_kg: 70, measured_at: '2026-03-01T08:00:00Z' };
  // With 100 rows to a page, the 101st is alone on the second.
  await Promise.all(
    Array.from({ length: 101 }, () =>
      requestElsewhere(page, 'POST /fitness/measurements', measurement),
    ),
  );
  await page.reload();
  // By keyboard: the list grows when its end comes near, which would move the button away from a
  // click.
  await page.getByRole('button', { name: 'Next' }).press('Enter');
  const rows = page.getByRole('region', { name: 'Measurements' }).getByRole('listitem');
  await expect(rows).toHaveCount(1);
  // While the answer is held, the row can only vanish because of the press itself.
  const answer = await holdRequests(page, 'DELETE /fitness/**');
  await rows.getByRole('button', { name: 'Delete' }).click();
  await expect(rows).toHaveCount(0);
  answer();
  // A sixth row proves that the full page before has taken the place of the emptied one.
  await expect(rows.nth(5)).toBeVisible();
});
