/*
 * Drives the app through failing scripts and failing reads, and through data that goes stale while
 * a page is open. A test first waits until the page is drawn, then blocks requests or changes data
 * through requestElsewhere, and at last checks what the page says or shows. A returning user is
 * played by moving the clocks and then dispatching visibilitychange, in that order, so that the
 * data is already old when the page looks at it.
 */
import type { Page } from '@playwright/test';
import { failRequests, requestElsewhere, sentBodies } from '../requests.ts';
import { expect, test } from '../test.ts';

/**
 * Goes by a link, since page.goto would load the document anew while its scripts or requests are
 * blocked. The first match is taken because a click on a locator with several matches throws.
 */
const open = (page: Page, name: string) =>
  page.getByRole('link', { name, exact: true }).first().click();

test('widgets whose code could not be fetched appear once the server is back', async ({
  signedIn: page,
}) => {
  await page.goto('/apps');
  const failures = page.getByRole('main').getByText(/^Could not load/);
  // The list has to be drawn before scripts are blocked, or the block would hit this page's own
  // code.
  await page.getByRole('main').getByRole('link').first().waitFor();
  await page.route('**/*.js', (route) => route.abort());
  await open(page, 'Home');
  await expect(failures.first()).toBeVisible();
  // Neither a reload nor a click follows, so the widgets have to fetch their code again by
  // themselves.
  await page.unroute('**/*.js');
  await expect(failures).toHaveCount(0);
  await expect(page.getByRole('article', { name: 'Wallet · Balance' })).toContainText('€');
});

// Each row holds a page, the start of the script name that is blocked, and a text elsewhere on
// that page that must survive.
for (const [path, code, rest] of [
  ['/profile', 'health-screens', 'Display name'],
  ['/exercise', 'health-WatchTodayPanel', 'Reminders'],
] as const) {
  test(`a part of ${path} that can’t be fetched leaves the rest of the page`, async ({
    signedIn: page,
  }) => {
    // Set before the page is opened, so that the first fetch already fails. The last star covers
    // whatever follows the name in the file.
    await page.route(`**/assets/${code}-*`, (route) => route.abort());
    await page.goto(path);
    await expect(page.getByText('This part could not be shown.')).toBeAttached();
    await expect(page.getByText(rest, { exact: true })).toBeVisible();
  });
}

// The first pattern takes away everything, the second a single kind of read, so recovery is tested
// for a full and for a partial outage.
for (const lost of ['/**', 'GET /journal/spaces/*/journals'] as const) {
  test(`what could not be read is read again by itself once ${lost} is answered`, async ({
    signedIn: page,
  }) => {
    await page.goto('/apps');
    await page.getByRole('main').getByRole('link').first().waitFor();
    const comeBack = await failRequests(page, lost);
    await open(page, 'Journal');
    await expect(page.getByText('Could not open your journal.')).toBeVisible();
    comeBack();
    await expect(page.getByText('Fog over the harbour')).toBeVisible();
  });
}

test('a page that was left open shows what another device has done once the user is back', async ({
  signedIn: page,
  moveClocks,
}) => {
  await page.goto('/chat/settled');
  const [project] = await requestElsewhere<{ id: string; name: string }[]>(
    page,
    '/ai/chat/projects',
  );
  const sidebar = page.getByRole('navigation', { name: 'Chat history' });
  // The old name has to be on view first; the new one can then only come from a later read.
  await expect(sidebar).toContainText(project?.name ?? '');
  await requestElsewhere(page, `PUT /ai/chat/projects/${project?.id}`, {
    ...project,
    name: 'Harbour',
  });
  await moveClocks(30);
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(sidebar).toContainText('Harbour');
});

test('so does one that was left before, when it is opened again', async ({
  signedIn: page,
  moveClocks,
}) => {
  await page.goto('/grocery/shopping');
  const list = page.getByRole('link', { name: 'Fish for Friday' });
  // Read now, because the link is gone once the page is left.
  const path = await list.getAttribute('href');
  await page.getByRole('link', { name: 'Home', exact: true }).click();
  await expect(list).toBeHidden();
  // The id is the last segment of the link: an href that ends in /7 gives 7.
  await requestElsewhere(page, `DELETE /grocery/trip/${path?.split('/').at(-1)}`);
  await moveClocks(30);
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await page.goBack();
  // Awaited before the check below, because toBeHidden also passes on a page that has drawn
  // nothing yet.
  await expect(page.getByRole('link', { name: 'Midweek shop' })).toBeVisible();
  await expect(list).toBeHidden();
});

test('a switch between two windows reads nothing anew that is fresh', async ({
  signedIn: page,
}) => {
  await page.goto('/wallet');
  await page.getByText('Coffee and cake').first().waitFor();
  const sent = sentBodies(page, 'GET /wallet/**');
  // This request shows that the page has noticed the return. Without waiting for it, the empty
  // list below could just mean that nothing had happened yet. It is awaited from before the
  // events, so that it can't be missed.
  const account = page.waitForRequest('**/user/me');
  for (const sign of ['blur', 'focus']) {
    await page.evaluate((type) => window.dispatchEvent(new Event(type)), sign);
  }
  await account;
  expect(sent).toEqual([]);
});

test('a read that fails is said, and moves nothing that is on view @everywhere', async ({
  signedIn: page,
  moveClocks,
}) => {
  await page.goto('/medicine');
  // On a slow machine, other switches are drawn first.
  const dose = page.getByRole('switch', { name: 'Magnesium, taken at 08:12' });
  await page.waitForLoadState('networkidle');
  const before = await dose.boundingBox();
  await failRequests(page, '/health/**');
  await moveClocks(30);
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(page.getByText(/^Could not load/).first()).toBeInViewport();
  // Position and size are both compared, so a message that pushes the switch down fails the test.
  expect(await dose.boundingBox()).toEqual(before);
});

test('in a sheet it is said there, with its button in view @phone', async ({
  signedIn: page,
  moveClocks,
}) => {
  await page.goto('/chat/settled');
  await page.getByRole('button', { name: 'Chat history' }).click();
  const sheet = page.getByRole('dialog');
  const chat = sheet.getByRole('link', { name: 'Two receipts' });
  await page.waitForLoadState('networkidle');
  // It slides in.
  await sheet.evaluate((one) => Promise.all(one.getAnimations().map(({ finished }) => finished)));
  const before = await chat.boundingBox();
  const comeBack = await failRequests(page, '/ai/**');
  await moveClocks(30);
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  const again = sheet.getByRole('button', { name: 'Try again' });
  // A ratio of 1 asks for the whole button, not just an edge of it.
  await expect(again).toBeInViewport({ ratio: 1 });
  expect(await chat.boundingBox()).toEqual(before);
  comeBack();
  await again.click();
  await expect(sheet.getByRole('alert')).toHaveCount(0);
  await expect(chat).toBeVisible();
});

test('a page says what it could not read again beside what the sidebar could not', async ({
  signedIn: page,
  moveClocks,
}) => {
  await page.goto('/wallet');
  await page.getByText('Coffee and cake').first().waitFor();
  const mends: (() => void)[] = [];
  // The failures come one after the other, so the page's own message has to find room while the
  // sidebar's requests are still failing.
  for (const [requests, failure] of [
    ['/ai/**', 'Could not load or update chats.'],
    ['/wallet/**', 'Could not load wallet.'],
  ] as const) {
    mends.push(await failRequests(page, requests));
    await moveClocks(30);
    await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
    await expect(page.getByText(failure)).toBeInViewport();
  }
  for (const mend of mends) mend();
  const again = page.getByRole('banner').getByRole('button', { name: 'Try again' }).first();
  // Pressed by keyboard, because the check at the end is about where the focus goes when the
  // button disappears.
  await again.press('Enter');
  await expect(again).toBeHidden();
  // The next key goes on from there.
  await expect(page.locator('header :focus')).toHaveCount(1);
});

test('what many rows could not read again is said once', async ({ signedIn: page, moveClocks }) => {
  await page.goto('/health/symptoms');
  await page.getByRole('img', { name: /^Recent episodes/ }).waitFor();
  await failRequests(page, '/health/**');
  await moveClocks(30);
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  const failures = page.getByText('Could not load recent episodes.');
  // Index 1 is the second match. It proves that several rows carry the message, without which the
  // single visible one below would prove nothing.
  await expect(failures.nth(1)).toBeAttached();
  await expect(failures.filter({ visible: true })).toHaveCount(1);
});
