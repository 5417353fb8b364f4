import type { Page } from '@playwright/test';
import { askedOf, expect, letFail, test } from '../standIns.ts';
import { expectAccessible, signIn } from '../test.ts';

/** What the server offers from now on, in addition to what is the same for every build. */
async function offerInterface(page: Page, build: string, desktop = 1) {
  // Playwright answers this request itself, so the server's own manifest is not used. With desktop
  // at 1 the running shell can take the interface; with 3, as one test passes, a newer app is
  // needed first. The hash has the 64 hex digits of a SHA-256 and is not computed from a bundle.
  await page.route('**/shell/manifest.json', (route) =>
    route.fulfill({
      json: {
        build,
        builtAt: '2026-03-08T12:00:00Z',
        requires: { desktop, android: 1 },
        bundle: { url: '/newer', sha256: 'a'.repeat(64), size: 1 },
      },
    }),
  );
}

test("uses the desktop shell's stored sign-in, and follows its requests", async ({
  page,
  openShell,
}) => {
  await openShell('desktop', '/');
  await expect(page.getByRole('button', { name: 'User menu' })).toBeVisible();
  expect(await askedOf(page, 'updates:confirm')).toHaveLength(1);
  // There is one entry for each call, holding its arguments: a single call with 'light'. A second
  // call would fail the test too.
  expect(await askedOf(page, 'appearance:set')).toEqual([['light']]);

  // Two slashes at the start make this an address on another host. The page has to ignore it and
  // still follow the next message.
  await page.evaluate(() => window.standIn?.tell('open-path', '//other.host'));
  await page.evaluate(() => window.standIn?.tell('open-path', '/apps'));
  await expect(page).toHaveURL('/apps');

  await page.getByRole('button', { name: 'User menu' }).click();
  await page.getByRole('menuitem', { name: 'Sign out' }).click();
  await expect(page).toHaveURL('/login');
  // Signing out has to empty the shell's store as well. Polled, because the address may change
  // before the store is empty.
  await expect.poll(() => page.evaluate(() => window.standIn?.state.secrets)).toEqual({});

  // A notification is pressed before any screen could open it.
  await page.evaluate(() => window.standIn?.tell('open-path', '/wallet'));
  await page.getByLabel('Username').fill('demo');
  await page.getByLabel('Password', { exact: true }).fill('demo');
  await page.getByRole('button', { name: 'Sign In' }).click();
  // The path told on the login page is kept through the sign-in and followed afterwards, instead
  // of ending on the start page.
  await expect(page).toHaveURL('/wallet');
});

test("asks for the server's address before anything else", async ({ page, server, openShell }) => {
  // A shell that knows no server and holds no secrets. The requested /wallet gives way to the
  // address form, and then to the sign-in.
  await openShell('desktop', '/wallet', { server: null, secrets: {} });
  await expect(page).toHaveURL('/server');
  await page.getByLabel('Server address').fill('nowhere');
  await page.getByRole('button', { name: 'Connect' }).click();
  await expect(page.getByRole('alert')).toHaveText('This is not the address of a server.');
  await page.getByLabel('Server address').fill(server);
  await page.getByRole('button', { name: 'Connect' }).click();
  await expect(page).toHaveURL('/login');
});

test('a newer interface is applied by one press, and reopens the same page', async ({
  page,
  openShell,
}) => {
  await offerInterface(page, '/assets/newer.js');
  await openShell('desktop', '/apps?a=1#b');
  const update = page.getByRole('button', { name: 'Update' });
  await expect(update).toBeVisible();
  // The download happens before the button is pressed, so the press has only to apply it.
  expect(await askedOf(page, 'updates:download')).toHaveLength(1);

  // When applying fails, the page is not reloaded: a dialog shows the shell's message. Closing it
  // with Escape has to give the focus back to the button that opened it.
  await letFail(page, 'updates:apply', 'The disk is full.');
  await update.click();
  const dialog = page.getByRole('dialog', { name: 'New interface' });
  await expect(dialog.getByRole('alert')).toHaveText('The disk is full.');
  await expectAccessible(page);
  await page.keyboard.press('Escape');
  await expect(dialog).toHaveCount(0);
  await expect(update).toBeFocused();

  await letFail(page, 'updates:apply');
  // Changes the address after the page was opened. Ending at #c and not at #b shows that the
  // address is taken at the time of the press.
  await page.evaluate(() => history.replaceState(null, '', '/apps?a=1#c'));
  // The wait begins together with the press: a load that came before the wait would be missed, and
  // the test would run into its timeout.
  await Promise.all([page.waitForEvent('load'), update.click()]);
  await expect(page).toHaveURL('/apps?a=1#c');
});

test('asks before an update that would lose typed text', async ({ page, openShell }) => {
  await offerInterface(page, '/assets/newer.js');
  await openShell('desktop', '/server');
  const update = page.getByRole('button', { name: 'Update' });
  // The address was filled in by the page, not by the user.
  await expect(page.getByLabel('Server address')).not.toHaveValue('');
  await Promise.all([page.waitForEvent('load'), update.click()]);

  await page.getByLabel('Server address').fill('https://my');
  await update.click();
  const dialog = page.getByRole('dialog', { name: 'New interface' });
  await expect(dialog).toContainText('What you have not saved on this page would be lost.');
  // The first press did apply an update, but its call is gone from the list after the load. An
  // empty list therefore means that the second press has only asked the user so far.
  expect(await askedOf(page, 'updates:apply')).toEqual([]);
  await Promise.all([
    page.waitForEvent('load'),
    dialog.getByRole('button', { name: 'Update' }).click(),
  ]);
});

test('an interface that needs a newer app links to its release', async ({ page, openShell }) => {
  await offerInterface(page, '/assets/newer.js', 3);
  await openShell('desktop', '/');
  await page.getByRole('button', { name: 'Update' }).click();
  const dialog = page.getByRole('dialog', { name: 'Ostrel needs an update' });
  // An interface that this app cannot run is not downloaded in advance.
  expect(await askedOf(page, 'updates:download')).toEqual([]);

  await dialog.getByRole('button', { name: 'Try again' }).click();
  await expect(dialog.getByRole('alert')).toHaveText('No newer Ostrel app has been published yet.');
  // Now there is a release to find, so the same button leads on to the installation. After the
  // failed installation below, a button of the same name repeats the installation instead.
  await page.evaluate(() => window.standIn?.keep({ release: '1.5.0' }));
  await dialog.getByRole('button', { name: 'Try again' }).click();
  await expect(dialog).toContainText('Fedora asks for your password');

  await letFail(page, 'app-update:install', 'The password was wrong.');
  await dialog.getByRole('button', { name: 'Update' }).click();
  await expect(dialog.getByRole('alert')).toHaveText('The password was wrong.');
  await letFail(page, 'app-update:install');
  await dialog.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByRole('status', { name: 'Updating to 1.5.0' })).toBeVisible();
});

test('shows and changes the settings of the desktop app', async ({ page, openShell }) => {
  // An aborted request is a failed connection, not an answer with an error status. It has to be in
  // place before the page opens, so that the first check already fails.
  await page.route('**/shell/manifest.json', (route) => route.abort());
  await openShell('desktop', '/profile', {
    secretsEncrypted: false,
    failedBuild: '/assets/bad.js',
  });
  const app = page.getByRole('region', { name: 'This app' });
  await expect(app).toContainText('No keyring found');
  await expect(app.getByRole('alert')).toHaveText(/^Could not check for a new interface\./);
  await expect(app).toContainText('Waiting for a newer one');

  const atLogin = app.getByRole('switch', { name: 'Start Ostrel at login' });
  // The switch follows what the shell accepted, not the press: after a refusal it stays off with
  // the message beside it, and the next success removes the message.
  await letFail(page, 'autostart:set', 'The system said no.');
  await atLogin.click();
  await expect(app).toContainText('The system said no.');
  await expect(atLogin).not.toBeChecked();
  await letFail(page, 'autostart:set');
  await atLogin.click();
  await expect(atLogin).toBeChecked();
  await expect(app).not.toContainText('The system said no.');

  // The server offers the interface that is already running.
  await page.unroute('**/shell/manifest.json');
  await app.getByRole('button', { name: 'Check now' }).click();
  await expect(app).toContainText('Up to date');
  // The app and the interface are checked by the same button, but have separate results: the
  // interface was up to date, and now a release of the app is found.
  await page.evaluate(() => window.standIn?.keep({ release: '1.5.0' }));
  await app.getByRole('button', { name: 'Check now' }).click();
  await expect(app).toContainText('1.5.0 is ready');
  await expectAccessible(page);
});

test('a plain browser loads no code for the shells', async ({ page, server }) => {
  const scripts: string[] = [];
  // Has to listen before signIn opens the page, or the first scripts would be missed.
  page.on('request', (request) => {
    if (request.resourceType() === 'script') scripts.push(request.url());
  });
  await signIn(page, server);
  await expect(page.getByRole('button', { name: 'User menu' })).toBeVisible();
  const manifest = await (await page.request.get('/shell/manifest.json')).json();
  // Shows that the list was really filled: an empty one would pass the next check as well.
  expect(scripts).toContain(server + manifest.build);
  // Goes by the names of the script files, so it relies on the built files keeping the names of
  // these modules.
  expect(scripts.filter((script) => /desktopPlatform|androidPlatform/.test(script))).toEqual([]);
});
