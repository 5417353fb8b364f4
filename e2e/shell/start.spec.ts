/*
 * Covers how the app starts and how it stays current: the start screen, lost connections and
 * files, sessions that end or are renewed, the theme, and data changed elsewhere. The tests steer
 * what the page meets by intercepting requests, editing the tokens and theme in localStorage,
 * moving the clocks or dispatching window events, and then watch the page react. Listeners for a
 * response or a failed request are set up before the action that causes it, since the event could
 * otherwise pass unseen. Several tests open more windows in one browser context, which share
 * localStorage.
 */
import { requestElsewhere } from '../requests.ts';
import { expect, expectAccessible, signIn, test } from '../test.ts';

test('paints the start screen in the chosen theme before any script has loaded', async ({
  page,
}) => {
  // The handler does nothing, so the scripts stay pending and the colour can't come from them.
  await page.route('**/assets/*.js', () => {});
  const background = () =>
    page.locator('#ostrel-starting').evaluate((screen) => getComputedStyle(screen).backgroundColor);

  await page.emulateMedia({ colorScheme: 'light' });
  // With scripts pending the load event doesn't come, so waiting for more than the commit would
  // time out.
  await page.goto('/', { waitUntil: 'commit' });
  expect(await background()).toBe('rgb(255, 255, 255)');
  // The system still asks for light here, so the dark background of the next visit can come from
  // the stored choice alone.
  await page.evaluate(() => localStorage.setItem('ostrel-ui-theme', 'dark'));
  await page.goto('/', { waitUntil: 'commit' });
  expect(await background()).toBe('rgb(13, 13, 15)');
});

test('without the server it shows an error, and retries when the server is back', async ({
  page,
  server,
}) => {
  await signIn(page, server);
  await page.route('**/api/v1/iam/user/me', (route) => route.abort());
  await page.reload();
  const offline = page.getByRole('alert', { name: `Can’t reach ${new URL(server).host}` });
  await expect(offline).toBeVisible();
  await expect(offline.getByRole('button', { name: 'Change server' })).toHaveCount(0);
  await expectAccessible(page);

  // During the retry the screen stays, with its button busy.
  let fail = () => {};
  // Playwright asks the newest matching route first, so this one takes over from the abort above.
  // It holds a request until `fail` is called.
  await page.route('**/api/v1/iam/user/me', (route) => {
    fail = () => void route.abort();
  });
  // It also tries again by itself, and may just be doing so.
  await expect(async () => {
    // Ends a retry that the page has started by itself, which would keep the button busy. If the
    // click still misses its moment, it gives up after a second and the block runs again.
    fail();
    await offline.getByRole('button', { name: 'Try again' }).click({ timeout: 1000 });
  }).toPass();
  await expect(offline.getByRole('button')).toHaveText(/Loading\.\.\.$/);
  fail();
  await expect(offline.getByRole('button', { name: 'Try again' })).toBeEnabled();

  // Lets requests reach the server again before the event announces the network; in the other
  // order the retry could still fail.
  await page.unrouteAll();
  await page.evaluate(() => window.dispatchEvent(new Event('online')));
  await expect(offline).toHaveCount(0);
  await expect(page).toHaveURL('/');
});

test('a page whose script or style got lost starts once the server is back', async ({
  signedIn: page,
}) => {
  for (const file of ['js', 'css']) {
    const lost = `**/assets/index-*.${file}`;
    await page.route(lost, (route) => route.abort());
    const loss = page.waitForEvent('requestfailed', (request) => request.url().endsWith(file));
    await page.goto('/');
    await loss;
    // Lifted once the file is lost. The test doesn't reload, so the page itself has to fetch the
    // file again.
    await page.unroute(lost);
    await expect(page.getByRole('article').first()).toBeVisible();
    const isStyled = () => [...document.styleSheets].some(({ href }) => href?.includes('/index-'));
    // The page may be navigating while it is asked, which makes evaluate throw. That counts as not
    // styled yet, and the poll goes on.
    await expect.poll(() => page.evaluate(isStyled).catch(() => false)).toBe(true);
  }
});

test('a session that the server has ended leads to the sign-in page', async ({ page, server }) => {
  await signIn(page, server);
  await page.evaluate(() => {
    // Both tokens are replaced, so a renewal can't rescue the session either. The last check wants
    // the useless token removed, not just the address changed.
    localStorage.setItem('ostrel-auth-token', 'a.b.c');
    localStorage.setItem('ostrel-refresh-token', 'used');
  });
  await page.reload();
  await expect(page).toHaveURL('/login');
  expect(await page.evaluate(() => localStorage.getItem('ostrel-auth-token'))).toBe(null);
});

test('signing out or in applies to all windows', async ({ home, context }) => {
  const other = await context.newPage();
  await other.goto('/');
  await expect(other.locator('#ostrel-starting')).toHaveCount(0);
  // The browser reports a storage change to the other windows of the same origin, not to the one
  // that made it. The test doesn't touch `other` again, so it has to follow by itself.
  await home.evaluate(() => localStorage.clear());
  await expect(other).toHaveURL('/login');
  await expect(other).toHaveTitle('Sign In — Ostrel');

  await home.goto('/login');
  await home.getByLabel('Username').fill('demo');
  await home.getByLabel('Password', { exact: true }).fill('demo');
  await home.getByRole('button', { name: 'Sign In' }).click();
  await expect(home).toHaveURL('/');
  await expect(other).toHaveURL('/');
});

test('the theme follows the system until one is chosen, in every window', async ({
  home,
  context,
}) => {
  const other = await context.newPage();
  await other.goto('/theme-demo');
  // Emulation applies to this window alone. The light theme that it shows later must therefore
  // come from the choice made in `home`.
  await other.emulateMedia({ colorScheme: 'dark' });
  const theme = other.locator('html');
  await expect(theme).toHaveAttribute('data-theme', 'dark');

  await home.goto('/theme-demo');
  await home.getByRole('button', { name: 'Light mode' }).click();
  await expect(theme).toHaveAttribute('data-theme', 'default');
  await expect(theme).toHaveCSS('color-scheme', 'light');
  await home.evaluate(() => localStorage.removeItem('ostrel-ui-theme'));
  await expect(theme).toHaveAttribute('data-theme', 'dark');
});

test('neither a failed refetch nor a renewed token closes the page or loses typed text', async ({
  home,
  moveClocks,
}) => {
  await home.goto('/search');
  const box = home.getByRole('combobox').first();
  await box.fill('half a thought');
  const token = () => home.evaluate(() => localStorage.getItem('ostrel-auth-token'));
  const oldToken = await token();
  for (const status of [500, 401]) {
    // Just one request gets the false answer. After the 401 a repeated request reaches the server,
    // which can accept the renewed token.
    await home.route('**/user/me', (route) => route.fulfill({ status, json: {} }), { times: 1 });
    const answered = home.waitForResponse('**/user/me');
    await moveClocks(30);
    await home.evaluate(() => window.dispatchEvent(new Event('visibilitychange')));
    await answered;
  }
  // Shows that the 401 did lead to a renewal; without this the test could pass with nothing
  // renewed.
  await expect.poll(token).not.toBe(oldToken);
  await box.pressSequentially(' goes on');
  await expect(box).toHaveValue('half a thought goes on');
});

test('windows whose token expires at the same time renew it once', async ({ home, context }) => {
  const oldToken = await home.evaluate(() => localStorage.getItem('ostrel-auth-token'));
  // Set on the context, so it also covers the windows opened below. Whichever window still sends
  // the old token is refused, and a request with a new one goes through.
  await context.route('**/user/me', async (route, request) => {
    const isOld = (await request.headerValue('Authorization')) === `Bearer ${oldToken}`;
    return isOld ? route.fulfill({ status: 401, json: {} }) : route.continue();
  });
  const renewals: number[] = [];
  context.on('response', (answer) => {
    if (answer.url().endsWith('/token/refresh')) renewals.push(answer.status());
  });
  const windows = [home, await context.newPage(), await context.newPage()];
  await Promise.all(windows.map((window) => window.goto('/apps')));
  for (const window of windows) {
    await expect(window.getByRole('heading', { name: 'Apps', level: 1 })).toBeVisible();
  }
  // Three windows meet the 401, yet one renewal may happen. A second one would make this [200,
  // 200], or add an error status.
  expect(renewals).toEqual([200]);
});

test('an hour later the user is still signed in, and sees what changed elsewhere', async ({
  signedIn: page,
  moveClocks,
}) => {
  await page.goto('/apps');
  const menu = page.getByRole('button', { name: 'User menu' });
  await expect(menu).toContainText('Jonna');
  await requestElsewhere(page, 'PATCH /iam/user/me/profile', { display_name: 'Anna Berg' });
  // The chats in the sidebar are polled every few seconds, and may be the first to need a new token.
  const renewed = page.waitForResponse('**/token/refresh');
  await moveClocks(3600);
  await page.evaluate(() => window.dispatchEvent(new Event('visibilitychange')));
  await renewed;
  await expect(menu).toContainText('Anna Berg');
});

test('a page left open shows what another device has changed as soon as the user is back', async ({
  signedIn: page,
  moveClocks,
}) => {
  await page.goto('/profile');
  const about = page.getByLabel('About');
  // The first answer has to be in before the profile is changed, or the page could show the new
  // text without having fetched again.
  await expect(about).toBeVisible();
  // From another tab, or from a window beside this one.
  for (const sign of ['visibilitychange', 'focus']) {
    // The text differs in each round, so the second can't pass on what the first one fetched.
    await requestElsewhere(page, 'PATCH /iam/user/me/profile', { about: `Before ${sign}` });
    await moveClocks(30);
    await page.evaluate((type) => window.dispatchEvent(new Event(type)), sign);
    await expect(about).toHaveValue(`Before ${sign}`);
  }
});

test.describe('while the page is idle', () => {
  test.use({ idleFetching: true });

  test('an app is prefetched, and then opens without loading code', async ({ signedIn: page }) => {
    // The script is recognised by a sentence in its code, as its file name says nothing certain
    // about its content.
    const fetched = page.waitForResponse(
      async (answer) =>
        answer.request().resourceType() === 'script' &&
        (await answer.text()).includes('A place for your money'),
    );
    await page.goto('/apps');
    await fetched;
    // From here on a requested script stays pending, so the form can open only with code that is
    // already there.
    await page.route('**/assets/*.js', () => {});
    await page.getByRole('link', { name: 'Wallet', exact: true }).first().click();
    await expect(page.getByRole('form', { name: 'Quick transaction' })).toBeVisible();
  });
});

test('a page whose domain name points to this machine has no access', async ({
  request,
  server,
}) => {
  // Both requests go to the same server and path and differ just in the Host header, so that
  // header alone decides between 403 and 200.
  const statusFor = async (Host: string) =>
    (await request.get(`${server}/api/v1/iam/health`, { headers: { Host } })).status();
  expect(await statusFor('stranger.example')).toBe(403);
  expect(await statusFor('localhost:4600')).toBe(200);
});
