import { expect, test } from './test.ts';

test.beforeEach(({ openPieces }) => openPieces('writes'));

test('changes made faster than the server answers build on each other', async ({ page }) => {
  await page.getByRole('button', { name: 'Add one' }).click({ clickCount: 3 });
  await expect(page.getByRole('heading')).toHaveText('Count 3');
  await expect(page.getByRole('alert')).toHaveCount(0);
});

test("a deleted record isn't requested again, and its page is left", async ({ page }) => {
  await page.getByRole('button', { name: 'Delete' }).click();
  await expect(page.getByRole('heading')).toHaveText('Deleted, then asked for 0 times');
});

test('a form keeps edited fields, follows the record in the others, and only saves the edited ones', async ({
  page,
}) => {
  const edit = page.getByRole('button', { name: 'Edit' });
  const [place, company] = [page.getByLabel('Where to'), page.getByLabel('With whom')];
  await edit.click();
  await place.fill('Madeira');
  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: 'Change elsewhere' }).click();
  await edit.click();
  await expect(place).toHaveValue('Madeira');
  await expect(company).toHaveValue('Grace');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('To Madeira with Grace')).toBeVisible();
  await edit.click();
  await expect(place).toHaveValue('Madeira');

  await company.fill('Katherine');
  await page.reload();
  await edit.click();
  await expect(place).toHaveValue('Lisbon');
  await expect(company).toHaveValue('Katherine');
});

test('text typed into a form while it is saving is there when it opens again', async ({
  page,
  timers,
}) => {
  const edit = page.getByRole('button', { name: 'Edit' });
  const place = page.getByLabel('Where to');
  await edit.click();
  await place.fill('Madeira');
  await timers.hold();
  await place.press('Enter');
  await place.pressSequentially(', by ship');
  await timers.pass(200);
  await timers.release();
  await expect(place).toBeHidden();
  await expect(page.getByText('To Madeira with Ada')).toBeVisible();

  await edit.click();
  await expect(place).toHaveValue('Madeira, by ship');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('To Madeira, by ship with Ada')).toBeVisible();
  await edit.click();
  await expect(place).toHaveValue('Madeira, by ship');
});
