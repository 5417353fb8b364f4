/*
 * Takes the sign-in form through an empty, a refused and an accepted attempt, in one visit. The
 * last attempt fills in only the password, so it relies on the form keeping the username after a
 * refusal, and it is sent with Enter instead of the button.
 */
import { expect, expectAccessible, test } from './test.ts';

test('signs in with the sample account @everywhere', async ({ page }) => {
  await page.goto('/');
  await expect(page).toHaveURL('/login');
  await expect(page.locator('#ostrel-starting')).toHaveCount(0);
  await expectAccessible(page);

  await page.getByRole('button', { name: 'Sign In' }).click();
  await expect(page.getByText('Username or email is required')).toBeVisible();
  await page.getByLabel('Username').fill('demo');
  await page.getByLabel('Password', { exact: true }).fill('wrong');
  await page.getByRole('button', { name: 'Sign In' }).click();
  await expect(page.getByRole('alert')).toHaveText('Invalid credentials. Please try again.');

  await page.getByLabel('Password', { exact: true }).fill('demo');
  await page.getByLabel('Password', { exact: true }).press('Enter');
  await expect(page).toHaveURL('/');
});
