/*
 * Drives the sign-in, registration and email confirmation screens in a browser and checks the
 * message, focus and address that an attempt leaves behind. The tests start signed out, so opening
 * the app leads to the login form. In the second test the steps build on one another: the account
 * registered first makes the second registration fail, and is then the unapproved account that
 * tries to sign in.
 */
import { sentBodies } from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';

test('signs in with the sample account @everywhere', async ({ page }) => {
  await page.goto('/');
  await expect(page).toHaveURL('/login');
  // Waits until the start screen is gone, so that the accessibility check judges the login form
  // itself.
  await expect(page.locator('#ostrel-starting')).toHaveCount(0);
  await expectAccessible(page);

  await page.getByRole('button', { name: 'Sign In' }).click();
  await expect(page.getByText('Username or email is required')).toBeVisible();
  await expect(page.getByLabel('Username')).toBeFocused();
  // With the space that a phone's keyboard adds.
  await page.getByLabel('Username').fill('demo ');
  await page.getByLabel('Password', { exact: true }).fill('wrong');
  await page.getByRole('button', { name: 'Sign In' }).click();
  await expect(page.getByRole('alert')).toHaveText('Invalid credentials. Please try again.');

  // The username isn't filled in again, so it still ends in a space. Reaching Home shows that the
  // space doesn't count.
  await page.getByLabel('Password', { exact: true }).fill('demo');
  await page.getByLabel('Password', { exact: true }).press('Enter');
  await expect(page).toHaveURL('/');
});

test('shows why a sign-in failed: not approved, or no answer', async ({ page }) => {
  await page.goto('/register');
  await page.getByLabel('Username').fill('anna');
  await page.getByLabel('Email').fill('anna@example.com');
  await page.getByLabel('Password', { exact: true }).fill('secret123');
  await page.getByRole('button', { name: 'Create Account' }).click();
  await expect(page.getByRole('heading')).toHaveText('Waiting for approval');

  // The name is taken now. Whose it is can't be known.
  const tried = sentBodies(page, 'POST /iam/auth/password/sign-in');
  await page.goto('/register');
  await page.getByLabel('Username').fill('anna');
  await page.getByLabel('Email').fill('anna@example.com');
  await page.getByLabel('Password', { exact: true }).fill('secret123');
  await page.getByRole('button', { name: 'Create Account' }).click();
  await expect(page.getByRole('alert')).toHaveText('Registration failed. Please try again.');
  // Recording began before the second registration, so an empty list means that its failure wasn't
  // followed by a sign-in with the typed password.
  expect(tried).toEqual([]);

  await page.getByRole('link', { name: 'Sign In' }).click();
  await expect(page.getByRole('heading')).toHaveText('Sign In');
  await page.getByLabel('Username').fill('anna');
  await page.getByLabel('Password', { exact: true }).fill('secret123');
  await page.getByRole('button', { name: 'Sign In' }).click();
  const banner = page.getByRole('alert');
  await expect(banner).toHaveText('Your account is awaiting admin approval or is inactive.');

  // Added after the refused attempt, which therefore had a real answer. The form still holds both
  // values, so one more click is enough.
  await page.route('**/auth/password/sign-in', (route) => route.abort());
  await page.getByRole('button', { name: 'Sign In' }).click();
  await expect(banner).toHaveText(/^Ostrel could not be reached\./);
});

test('a confirmation link without a valid token shows how to get another', async ({ page }) => {
  for (const address of ['/verify-email', '/verify-email?token=used']) {
    await page.goto(address);
    await expect(page.getByRole('alert')).toContainText('Email not confirmed');
    await expect(page.getByRole('alert')).toContainText(
      'This confirmation link is invalid or has expired. You can send a new link from your profile.',
    );
  }
  await expect(page.getByRole('link', { name: 'Sign in' })).toHaveAttribute('href', '/login');
});
