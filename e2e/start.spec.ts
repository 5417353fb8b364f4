/*
 * Checks how the app starts when something it needs is late or gone: its scripts, the server, or
 * the sign-in itself. Each test brings about the state from outside, by routes or by writing to
 * localStorage, and then looks at the screen or the address that follows.
 */
import { expect, signIn, test } from './test.ts';

test('paints the start screen in the chosen theme before any script has loaded', async ({
  page,
}) => {
  // A handler that does nothing leaves the requests open, so the scripts never arrive and the
  // colour can only come from the document and its styles.
  await page.route('**/assets/*.js', () => {});
  const background = () =>
    page.locator('#ostrel-starting').evaluate((screen) => getComputedStyle(screen).backgroundColor);

  await page.emulateMedia({ colorScheme: 'light' });
  // Waiting for the load event would hang here, as the scripts stay unanswered.
  await page.goto('/', { waitUntil: 'commit' });
  expect(await background()).toBe('rgb(255, 255, 255)');
  await page.evaluate(() => localStorage.setItem('ostrel-ui-theme', 'dark'));
  await page.goto('/', { waitUntil: 'commit' });
  expect(await background()).toBe('rgb(13, 13, 15)');
});

test('without the server it says so and reads again when it is back', async ({ page, server }) => {
  await signIn(page, server);
  await page.route('**/api/v1/iam/user/me', (route) => route.abort());
  await page.reload();
  const offline = page.getByRole('alert', { name: `Can’t reach ${new URL(server).host}` });
  await expect(offline).toBeVisible();
  await expect(offline.getByRole('button', { name: 'Change server' })).toHaveCount(0);

  // While it reads again the screen stays, with its button busy.
  let fail = () => {};
  // The newest matching route goes first, so this one holds the request that the earlier route
  // would abort at once.
  await page.route('**/api/v1/iam/user/me', (route) => {
    fail = () => void route.abort();
  });
  await offline.getByRole('button', { name: 'Try again' }).click();
  await expect(offline.getByRole('button')).toHaveText(/Loading\.\.\.$/);
  fail();
  await expect(offline.getByRole('button', { name: 'Try again' })).toBeEnabled();

  await page.unrouteAll();
  await page.evaluate(() => window.dispatchEvent(new Event('online')));
  await expect(offline).toHaveCount(0);
  await expect(page).toHaveURL('/');
});

test('a sign-in that the server has ended leads to the sign-in page', async ({ page, server }) => {
  await signIn(page, server);
  await page.evaluate(() => {
    localStorage.setItem('ostrel-auth-token', 'a.b.c');
    localStorage.setItem('ostrel-refresh-token', 'used');
  });
  await page.reload();
  await expect(page).toHaveURL('/login');
  expect(await page.evaluate(() => localStorage.getItem('ostrel-auth-token'))).toBe(null);
});

test('signing out in one window signs out the others', async ({ home, context }) => {
  const other = await context.newPage();
  await other.goto('/');
  await expect(other.locator('#ostrel-starting')).toHaveCount(0);
  // A storage event reaches the other windows of the same origin, not the one that made the
  // change.
  await home.evaluate(() => localStorage.clear());
  await expect(other).toHaveURL('/login');
});
