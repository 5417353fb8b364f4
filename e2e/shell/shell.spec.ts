/*
 * Browser tests of the shell around the sample apps, in one group for a computer and one for a
 * phone. They find things by role and accessible name, as assistive technology would, and read the
 * current address from the sample page's "place" text. Many steps build on the history, focus or
 * stored state that earlier steps in the same test left behind, so their order matters. The paths,
 * labels and counts they expect are set in sampleApps.tsx.
 */
import { mergeTests, type Page } from '@playwright/test';
import { test as withShells } from '../standIns.ts';
import { expect, expectAccessible } from '../test.ts';
import { test as withSampleApps } from './test.ts';

/**
 * Joins the fixtures of both, so that one test can ask for fixtures from either.
 */
const test = mergeTests(withSampleApps, withShells);

const sidebar = (page: Page) => page.getByRole('complementary', { name: 'Sidebar' });
/**
 * Shows path and query together. Waiting for this text also confirms that the new page has been
 * drawn, not just that the address changed.
 */
const place = (page: Page) => page.getByTestId('place');

test.describe('on a computer', () => {
  test('the sidebar can be hidden and shown, by button and keyboard, and stays so after a reload', async ({
    home,
  }) => {
    await sidebar(home).getByRole('button', { name: 'Hide sidebar' }).click();
    await expect(sidebar(home)).toBeHidden();
    const show = home.getByRole('button', { name: 'Show sidebar' });
    // The pressed button goes away with the sidebar, so the focus has to land on its counterpart
    // or a keyboard user would lose their place.
    await expect(show).toBeFocused();
    await home.reload();
    // After the reload this button can only be pressed if the sidebar was remembered as hidden.
    await show.press('Enter');
    await expect(sidebar(home).getByRole('button', { name: 'Hide sidebar' })).toBeFocused();

    await home.goto('/jobs');
    const note = home.getByLabel('Note');
    // The shortcut works even while the focus is in a text field.
    await note.press('Control+b');
    await expect(sidebar(home)).toBeHidden();
    // An editor that uses the key itself, for example for bold text, keeps it.
    await note.evaluate((editor) =>
      editor.addEventListener('keydown', (event) => event.preventDefault()),
    );
    await note.press('Control+b');
    await expect(sidebar(home)).toBeHidden();
  });

  test('the apps expand their sections, and collapse to the current one', async ({ home }) => {
    await home.goto('/issues?status=open');
    const apps = sidebar(home).getByRole('list', { name: 'Apps' });
    const sections = apps.getByRole('list', { name: 'Issues sections' });
    // "Board12" is the label followed directly by the count of 12 from useSectionCounts. Backlog
    // has no count.
    await expect(sections.getByRole('link')).toHaveText(['Board12', 'Backlog']);
    // Board stays current although the address carries ?status=open, since the query plays no part
    // in the match.
    await expect(sections.getByRole('link', { name: 'Board' })).toHaveAttribute(
      'aria-current',
      'page',
    );
    // Opens the sections of an app that is not the current one, without going to it.
    await apps.getByRole('button', { name: 'Grocery sections' }).click();
    await apps.getByRole('link', { name: 'Stock' }).click();
    await expect(place(home)).toHaveText('/grocery/inventory');
    await expect(apps.getByRole('img', { name: 'Recording needs attention' })).toBeVisible();
    await expectAccessible(home);

    await sidebar(home).getByRole('button', { name: 'Show only the current app' }).click();
    // The current app keeps all three of its sections, not just the one that is open.
    await expect(apps.getByRole('listitem').getByRole('link')).toHaveText([
      'Grocery',
      'Today',
      'Stock',
      'Recipes',
    ]);
    // Beside a chat the list is collapsed separately, which is not remembered.
    await sidebar(home).getByRole('link', { name: 'New chat' }).click();
    // Chat has no entry in the list, so there is no current app to leave standing and the whole
    // list goes.
    await expect(apps).toBeHidden();
    await sidebar(home).getByRole('button', { name: 'Show all apps' }).press('Enter');
    await expect(
      sidebar(home).getByRole('button', { name: 'Show only the current app' }),
    ).toBeFocused();
    await apps.getByRole('link', { name: 'Jobs' }).click();
    // Away from the chat the earlier choice applies again. Had "Show all apps" been remembered,
    // the other apps would be listed here too.
    await expect(apps.getByRole('link')).toHaveText(['Jobs']);
    const visits = await home.evaluate(() => localStorage.getItem('ostrel:home:app-visits'));
    const { issues, grocery, jobs } = JSON.parse(visits ?? '');
    // The apps were visited in the order issues, grocery, jobs, so the stored values must already
    // be sorted. Equal values would pass this check, which is why the next one demands that jobs
    // be strictly greater than issues.
    expect([issues, grocery, jobs].toSorted()).toEqual([issues, grocery, jobs]);
    expect(jobs).toBeGreaterThan(issues);
  });

  test("the header shows the page's location", async ({ home }) => {
    await home.goto('/issues/AB-12');
    const header = home.getByRole('banner');
    await expect(header.getByRole('heading', { level: 1 })).toHaveText('AB-12 Mend the fence');
    await expect(home).toHaveTitle('AB-12 Mend the fence — Ostrel');
    // The link carries a query, and it has to survive the navigation.
    await header.getByRole('link', { name: 'Garden' }).click();
    await expect(home).toHaveURL('/issues?project=garden');
    await home.goto('/chat/abc');
    await expect(header).toContainText('A chat about fences');
    // The app's own Middle takes the place of the heading.
    await expect(header.getByRole('heading')).toHaveCount(0);
    // If an app fails to render its part there, nothing else is affected.
    await home.goto('/chat/broken');
    await expect(header).toContainText('This part could not be shown.');
    await expect(place(home)).toHaveText('/chat/broken');
  });

  test('the focus moves to the next page; the account is only requested once', async ({ home }) => {
    await expect(sidebar(home)).toBeVisible();
    // Recording starts once the first load has shown the sidebar. The goto below then loads the
    // document afresh, so the single account request expected at the end belongs to that load, and
    // the moves after it inside the app must add none.
    const reads: string[] = [];
    home.on('request', (request) => reads.push(new URL(request.url()).pathname));
    await home.goto('/issues/AB-12');
    const main = home.getByRole('main');
    await home.getByRole('banner').getByRole('link', { name: 'Garden' }).press('Enter');
    await expect(place(home)).toHaveText('/issues?project=garden');
    // The pressed link belonged to the header of the page just left, so the focus moves to the new
    // page's main part.
    await expect(main).toBeFocused();
    await sidebar(home).getByRole('link', { name: 'Notes' }).press('Enter');
    await expect(place(home)).toHaveText('/notes');
    // This link is still there after the navigation, so it keeps the focus.
    await expect(sidebar(home).getByRole('link', { name: 'Notes' })).toBeFocused();
    expect(reads.filter((path) => path.endsWith('/user/me'))).toHaveLength(1);
  });

  test('on its own paths, an app fills the lower part of the sidebar', async ({ home }) => {
    await expect(sidebar(home).getByRole('region', { name: 'Chats' })).toBeVisible();
    await sidebar(home).getByRole('link', { name: 'Notes' }).click();
    // The notes sidebar is limited to /notes and below, where it replaces the chats, which name no
    // path of their own.
    await expect(sidebar(home).getByRole('region', { name: 'Pages' })).toBeVisible();
    await expect(sidebar(home).getByRole('region', { name: 'Chats' })).toHaveCount(0);
  });

  test('a dialog that fails to load reports it on the page', async ({ home }) => {
    // The pattern relies on the built file keeping the name DashboardForm. The reload after it
    // makes the page start over with the block in place.
    await home.route('**/DashboardForm-*.js', (route) => route.abort());
    await home.reload();
    await sidebar(home).getByRole('button', { name: 'New dashboard' }).click();
    const failure = home.getByRole('alert').filter({ hasText: 'This part could not be shown.' });
    await expect(failure).toBeVisible();
    // The button is in the sidebar, but its failure must not be reported there.
    await expect(sidebar(home).getByRole('alert')).toHaveCount(0);
    await expectAccessible(home);
    await failure.getByRole('button', { name: 'Close' }).click();
    await expect(failure).toHaveCount(0);
  });

  test('a menu that fails to load reports it, and opens at a later press', async ({ home }) => {
    const code = '**/menu-*.js';
    await home.route(code, (route) => route.abort());
    await home.reload();
    const button = home.getByRole('button', { name: 'User menu' });
    const failure = home.getByRole('alert').filter({ hasText: 'Could not open this menu.' });
    await button.click();
    await expect(failure).toBeVisible();
    await home.keyboard.press('Escape');
    await expect(failure).toHaveCount(0);
    // The code is still blocked, so a second attempt has to report the failure again instead of
    // doing nothing.
    await button.press('Enter');
    await expect(failure).toBeVisible();
    await expectAccessible(home);
    await home.unroute(code);
    // The earlier report is still on screen at this press; opening the menu has to clear it.
    await button.click();
    await expect(home.getByRole('menuitem', { name: 'Sign out' })).toBeVisible();
    await expect(failure).toHaveCount(0);
  });

  test('the user menu changes the appearance and signs out', async ({ home }) => {
    await home.getByRole('button', { name: 'User menu' }).press('Enter');
    const menu = home.getByRole('menu');
    // Choosing a mode leaves the menu open, and the steps below go on using it.
    await menu.getByRole('menuitemradio', { name: 'Dark mode' }).click();
    await expect(home.locator('html')).toHaveAttribute('data-theme', 'dark');
    await expectAccessible(home);
    await expect(menu.getByRole('menuitem', { name: 'Change server' })).toHaveCount(0);
    await menu.getByRole('menuitem', { name: 'Sign out' }).click();
    await expect(home).toHaveURL('/login');
    // Signing out must also remove the stored token, not merely show the login page.
    expect(await home.evaluate(() => localStorage.getItem('ostrel-auth-token'))).toBe(null);
  });
});

test.describe('on a phone', () => {
  const bar = (page: Page) => page.getByRole('navigation', { name: 'Main navigation' });

  test('the bars lead everywhere, and make way for the keyboard @phone', async ({ home }) => {
    await bar(home).getByRole('link', { name: 'Apps' }).click();
    await home.getByRole('navigation', { name: 'Apps' }).getByText('Grocery').click();
    // On a phone the sections are a select, and choosing one navigates.
    await home.getByLabel('Sections', { exact: true }).selectOption('Stock');
    await expect(place(home)).toHaveText('/grocery/inventory');
    // Apps counts as the current place while one of the apps is open.
    await expect(bar(home).getByRole('link', { name: 'Apps' })).toHaveAttribute(
      'aria-current',
      'page',
    );
    await expectAccessible(home);

    // Moving from one field to the next could bring the bar back for an instant, too briefly for
    // an ordinary check to see. The observer records it by changing the title, which is compared
    // after the second tap.
    await home.evaluate(() => {
      const { dataset } = document.documentElement;
      new MutationObserver(() => {
        if (dataset.bottomBar) document.title = 'The bar came back';
      }).observe(document.documentElement, { attributeFilter: ['data-bottom-bar'] });
    });
    await home.getByLabel('Amount').tap();
    await expect(bar(home)).toHaveCount(0);
    await home.getByLabel('Note').tap();
    await expect(home.getByLabel('Sections', { exact: true })).toBeVisible();
    // Still the title of the Stock page, so the observer never saw the bar return.
    await expect(home).toHaveTitle('Stock — Ostrel');

    // The field disappears with its page, and the keyboard with it.
    await home.evaluate(() => history.go(-2));
    await expect(bar(home)).toBeVisible();
    await expect(home).toHaveURL('/apps');
    await home.goto('/grocery/recipes/1/cook');
    await expect(place(home)).toBeVisible();
    await expect(bar(home)).toHaveCount(0);
    await expect(home.getByLabel('Sections', { exact: true })).toHaveCount(0);
  });

  test('a new page starts at the top, and Back restores the scroll position @phone', async ({
    home,
  }) => {
    // Reads the position anew on each call, so the poll at the end can repeat it until the page
    // has settled. A precision of -1 there accepts less than 5 pixels of difference: 297 passes,
    // 294 does not.
    const scrolled = () => home.evaluate(() => window.scrollY);
    await home.goto('/jobs');
    await expect(place(home)).toBeVisible();
    await home.evaluate(() => window.scrollTo(0, 300));
    await bar(home).getByRole('link', { name: 'Chat' }).tap();
    await expect(place(home)).toHaveText('/chat');
    // Read once, without polling, so the page must already be at the top when its text appears.
    expect(await scrolled()).toBe(0);
    await home.goBack();
    await expect(place(home)).toHaveText('/jobs');
    // The browser moves it by a pixel or two when what is above loads late.
    await expect.poll(scrolled).toBeCloseTo(300, -1);
  });

  test('the header leads back up @phone', async ({ home }) => {
    await home.goto('/issues/AB-12');
    // The phone shows the short phoneLabel, without "Mend the fence".
    await expect(home.getByRole('heading', { level: 1 })).toHaveText('AB-12');
    await expect(home.getByLabel('Sections', { exact: true })).toHaveCount(0);
    await home.getByRole('link', { name: 'Back to Garden' }).tap();
    await expect(home).toHaveURL('/issues?project=garden');
    // Issues leads back to its root, and this is the root, so there is nothing further up.
    await expect(home.getByRole('link', { name: /^Back/ })).toHaveCount(0);

    await home.goto('/shopping/7');
    // On /shopping/7 phoneParentLabel is true, so the header shows the parent's name in place of a
    // heading. On /shopping it is false, and the same word is the heading.
    await expect(home.getByRole('banner').getByRole('heading')).toHaveCount(0);
    await home.getByText('Shopping', { exact: true }).tap();
    await expect(home.getByRole('heading', { level: 1 })).toHaveText('Shopping');
  });

  test('Back goes up through a sheet, then closes it @phone', async ({ home }) => {
    // Puts a known page below the notes in the history, for the last step to return to.
    await home.goto('/jobs');
    await home.goto('/notes/fence');
    await home.getByRole('button', { name: 'Pages' }).tap();
    const sheet = home.getByRole('dialog', { name: 'Notes pages' });
    // The sheet opened in garden, because the page is fence; this goes one level deeper.
    await sheet.getByRole('button', { name: 'Sub-pages of fence' }).tap();
    await expect(sheet.getByRole('navigation', { name: 'Pages in fence' })).toBeVisible();
    await expectAccessible(home);
    // Going up by button counts as a step up, not as a new one: the next Back leads to Notes and
    // not to fence again.
    await sheet.getByRole('button', { name: 'garden', exact: true }).tap();
    await expect(sheet.getByRole('navigation', { name: 'Pages in garden' })).toBeVisible();
    await home.goBack();
    await expect(sheet.getByRole('navigation', { name: 'Pages in Notes' })).toBeVisible();
    // From the top level Back closes the sheet, and the page below it stays where it was.
    await home.goBack();
    await expect(sheet).toHaveCount(0);
    await expect(place(home)).toHaveText('/notes/fence');

    await home.getByRole('button', { name: 'Pages' }).tap();
    await sheet.getByRole('button', { name: 'Close' }).tap();
    await expect(sheet).toHaveCount(0);
    // Closing by button must leave no history of the sheet behind, or this single Back would not
    // reach /jobs.
    await home.goBack();
    await expect(place(home)).toHaveText('/jobs');
  });

  for (const [link, target] of [
    ['garden', '/notes/garden'],
    ['A chat', '/chat/abc'],
  ] as const) {
    test(`after "${link}" in a sheet, Back leads to the page below it @phone`, async ({ home }) => {
      await home.goto('/notes/fence');
      await home.getByRole('button', { name: 'Pages' }).tap();
      const sheet = home.getByRole('dialog', { name: 'Notes pages' });
      // The sheet opens in garden, which lists fence. The link to garden is only found one level
      // up.
      await sheet.getByRole('button', { name: 'Notes' }).tap();
      await sheet.getByRole('link', { name: link }).tap();
      await expect(sheet).toHaveCount(0);
      await expect(place(home)).toHaveText(target);
      // The sheet's own steps must be gone from the history, so that one Back returns to the page
      // and does not reopen the sheet.
      await home.goBack();
      await expect(place(home)).toHaveText('/notes/fence');
      await expect(sheet).toHaveCount(0);
    });
  }

  test('pulling the page down reloads everything @phone', async ({ page, openShell, timers }) => {
    await openShell('phone', '/jobs');
    await expect(place(page)).toBeVisible();
    let reads = 0;
    page.on('request', (request) => {
      if (request.url().endsWith('/api/v1/iam/health')) reads += 1;
    });
    const status = page.getByText('Refreshing…');
    // Held so that the status stays on screen long enough to be checked; it may only disappear
    // after the release below.
    await timers.hold();

    // None of these may reload: 126 pixels down is just too short, 130 to the right and 71 up is
    // the wrong direction, and 200 down begins while the page is scrolled by 100.
    await pull(page, { x: 200, y: 326 });
    await pull(page, { x: 330, y: 129 });
    await page.evaluate(() => window.scrollTo(0, 100));
    await pull(page, { x: 200, y: 400 });
    await page.evaluate(() => window.scrollTo(0, 0));
    await expect(status).toHaveCount(0);
    expect(reads).toBe(0);

    // 128 pixels is enough, two more than the first attempt, so the two together pin down the
    // distance needed.
    await pull(page, { x: 200, y: 328 });
    await expect(status).toBeVisible();
    await timers.release();
    await expect(status).toHaveCount(0);
    expect(reads).toBe(1);
  });
});

/** One finger from (200, 200) to the given point. */
async function pull(page: Page, to: { x: number; y: number }) {
  // Sends raw touch events through the DevTools protocol, which Playwright offers only for
  // Chromium.
  const touch = await page.context().newCDPSession(page);
  // A pull starts soon after the touch, however long the machine takes to send both.
  const timestamp = Date.now() / 1000;
  // Leaving out x sends an empty list of touch points, which is how the protocol expresses that
  // the finger was lifted.
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', x?: number, y = 0) =>
    touch.send('Input.dispatchTouchEvent', {
      type,
      timestamp,
      touchPoints: x === undefined ? [] : [{ x, y }],
    });
  await send('touchStart', 200, 200);
  // Moves in four equal steps, as a finger would, instead of one jump. A pull to y 328 passes 232,
  // 264 and 296 on the way.
  for (const part of [0.25, 0.5, 0.75, 1]) {
    await send('touchMove', 200 + (to.x - 200) * part, 200 + (to.y - 200) * part);
  }
  await send('touchEnd');
}
