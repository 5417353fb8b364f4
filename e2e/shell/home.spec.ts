/*
 * Checks dashboards from the user's side: widgets are moved, resized, added and removed by mouse,
 * pen, finger and keyboard, and reading or saving is made to fail. Most tests turn on edit mode,
 * make a change, wait for its announcement or its request, and compare the order of the widgets
 * with firstHome. The page changes at once and saves in the background, so a test that reloads has
 * to wait for the save, either through reload or by asking the server. Tests about failures and
 * timing hold or replace the answers of the dashboards request, and let them go at a chosen
 * moment.
 */
import type { Locator, Page } from '@playwright/test';
import {
  failRequests,
  holdAnswers,
  holdRequests,
  requestElsewhere,
  sentBodies,
} from '../requests.ts';
import { expect, expectAccessible, test } from './test.ts';

const widgets = (page: Page) => page.locator('[data-widget]');
/**
 * Gives the keys in document order, read once without waiting. The tests wrap it in expect.poll,
 * since a layout may still be changing when they ask.
 */
const order = (page: Page) =>
  widgets(page).evaluateAll((all) => all.map((one) => one.getAttribute('data-widget')));
const widget = (page: Page, key: string) => page.locator(`[data-widget="${key}"]`);
const edit = (page: Page) => page.getByRole('button', { name: 'Edit', exact: true }).click();
/**
 * The announcement is a direct child of body. That keeps it apart from a status inside a widget,
 * such as the size shown while resizing.
 */
const said = (page: Page) => page.locator('body > [role=status]');

/** Waits until the change is stored, then reloads the page. */
async function reload(page: Page, write: () => Promise<unknown>) {
  // The wait is set up before the write, so that a quick answer is not missed. Reads use the same
  // address and are left out; otherwise a GET could end the wait before the change is stored.
  const saved = page.waitForResponse(
    (response) =>
      response.url().endsWith('/me/dashboards') && response.request().method() !== 'GET',
  );
  await write();
  await saved;
  await page.reload();
  // Edit stays disabled while the dashboards could not be read, so an enabled button tells that
  // the stored layout has arrived.
  await expect(page.getByRole('button', { name: 'Edit', exact: true })).toBeEnabled();
}

/** Drags an element by its middle, by this many pixels. */
async function pull(page: Page, element: Locator, by: { x?: number; y?: number }) {
  // Hovering scrolls the element into view and puts the pointer on its middle. The box is measured
  // afterwards, because its coordinates count from the edge of the window and scrolling changes
  // them.
  await element.hover();
  const box = await element.boundingBox();
  if (!box) throw new Error('Not on the page');
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];
  await page.mouse.down();
  // Moves in ten small steps, as a hand would, and leaves the button pressed. The caller can look
  // at the page during the drag and has to release the mouse itself.
  await page.mouse.move(x + (by.x ?? 0), y + (by.y ?? 0), { steps: 10 });
}

/**
 * Announced positions count from 1, so firstHome[0] is at position 1 and 'time/top-apps' at
 * position 5.
 */
const firstHome = [
  'grocery/shopping-trips',
  'shopping/month',
  'notes/recent-pages',
  'jobs/recent-postings',
  'time/top-apps',
];

test("Home starts with every widget but Chat’s; a broken one doesn't affect the others @everywhere", async ({
  home,
}) => {
  await expect(widgets(home)).toHaveCount(5);
  await expect.poll(() => order(home)).toEqual(firstHome);
  // Without exact, the name would also match longer ones that contain it, such as that of Shopping
  // trips.
  await expect(home.getByRole('article', { name: 'Shopping', exact: true })).toContainText(
    'Could not load Shopping.',
  );
  await expect(home.getByRole('article', { name: 'Notes · Recent pages' })).toBeVisible();
  await expectAccessible(home);
  await edit(home);
  // The surface that moves a widget also opens its settings when it is pressed without being
  // dragged.
  await home.getByRole('button', { name: 'Move Recent pages' }).click();
  await expect(home.getByRole('group', { name: 'Configure Recent pages' })).toBeVisible();
  await expectAccessible(home);
});

test('a widget is dragged with the pointer and stays where it was dropped', async ({ home }) => {
  await edit(home);
  const surface = home.getByRole('button', { name: 'Move Top apps this week' });
  await pull(home, surface, { y: -500 });
  await expect(said(home)).toHaveText('Top apps this week at position 1 of 5.');
  // Letting go is what saves the layout, so the release itself is handed to reload as the write to
  // wait for.
  await reload(home, () => home.mouse.up());
  // The last widget goes to the front and the other four keep their order.
  const moved = ['time/top-apps', ...firstHome.slice(0, 4)];
  await expect.poll(() => order(home)).toEqual(moved);

  // Outside the grid nothing moves.
  await edit(home);
  await pull(home, surface, { x: -500 });
  await home.mouse.up();
  // A drop outside the grid counts as a cancel. The order stays that of the first drag, which was
  // stored, and does not fall back to firstHome.
  await expect(said(home)).toHaveText('Move cancelled.');
  await expect.poll(() => order(home)).toEqual(moved);
});

test("a widget is dragged with a pen; Escape cancels, and lifting the pen then isn't a press", async ({
  home,
}) => {
  await edit(home);
  const box = await home.getByRole('button', { name: 'Move Shopping trips' }).boundingBox();
  if (!box) throw new Error('Not on the page');
  // Playwright's mouse cannot act as a pen, so the events go through the DevTools protocol, which
  // works in Chromium only.
  const browser = await home.context().newCDPSession(home);
  // The distance counts from the middle of the button as it was before the drag. The box is not
  // measured again, so the coordinates don't depend on where the widget has moved meanwhile.
  const pen = (type: 'mousePressed' | 'mouseMoved' | 'mouseReleased', by: number) =>
    browser.send('Input.dispatchMouseEvent', {
      type,
      x: box.x + box.width / 2 + by,
      y: box.y + box.height / 2,
      button: 'left',
      buttons: 1,
      clickCount: 1,
      pointerType: 'pen',
    });
  await pen('mousePressed', 0);
  for (const by of [10, 150, 300]) await pen('mouseMoved', by);
  await expect(said(home)).toHaveText('Shopping trips at position 2 of 5.');
  await home.keyboard.press('Escape');
  await expect(said(home)).toHaveText('Move cancelled.');
  // The pen is lifted only after the cancel. Taken for a press, this would open the settings of
  // the widget, which the next check rules out.
  await pen('mouseReleased', 300);
  await expect(home.getByRole('group', { name: 'Configure Shopping trips' })).toHaveCount(0);
  await expect.poll(() => order(home)).toEqual(firstHome);
});

test('a widget moves with the arrow keys', async ({ home }) => {
  await edit(home);
  const surface = home.getByRole('button', { name: 'Move Shopping trips' });
  // Space picks the widget up, while Enter on the same button opens its settings, as other tests
  // here use it.
  await surface.press('Space');
  await expect(said(home)).toHaveText('Picked up Shopping trips.');
  await home.keyboard.press('ArrowRight');
  await expect(said(home)).toHaveText('Shopping trips at position 2 of 5.');
  await home.keyboard.press('Escape');
  await expect(said(home)).toHaveText('Move cancelled.');
  await expect.poll(() => order(home)).toEqual(firstHome);

  await surface.press('Space');
  await home.keyboard.press('ArrowRight');
  await expect(said(home)).toHaveText('Shopping trips at position 2 of 5.');
  // The second Space drops the widget and so starts the save. Escape above gave the order back
  // instead.
  await reload(home, () => home.keyboard.press('Space'));
  await expect.poll(() => order(home)).toEqual([firstHome[1], firstHome[0], ...firstHome.slice(2)]);
});

test('a widget stays picked up when the last change is saved', async ({ home }) => {
  await edit(home);
  const sent = sentBodies(home, 'PUT /iam/user/me/dashboards');
  const width = home.getByRole('slider', { name: 'Width (right edge) of Shopping trips' });
  await width.press('End');
  // The first save has to be on its way before answers are held, so that the second one is the one
  // that waits.
  await expect.poll(() => sent).toHaveLength(1);
  const answer = await holdAnswers(home, 'PUT /iam/user/me/dashboards');
  // End and Home go to opposite ends of the slider, so each press is a change and sends a body of
  // its own.
  await width.press('Home');
  await home.getByRole('button', { name: 'Move Recent pages' }).press('Space');
  await expect.poll(() => sent).toHaveLength(2);
  // A finished save is followed by a new read of the dashboards. The wait for it has to be set up
  // before answer() lets the save finish.
  const readAgain = home.waitForEvent(
    'requestfinished',
    (request) => request.method() === 'GET' && request.url().endsWith('/me/dashboards'),
  );
  answer();
  await readAgain;
  // If the read had ended the move, this Space would pick the widget up again and the text would
  // be 'Picked up'. Recent pages was not moved, so it is still third, at index 2 of firstHome.
  await home.keyboard.press('Space');
  await expect(said(home)).toHaveText('Dropped Recent pages at position 3 of 5.');
});

test('edges resize a widget, by pointer and by keyboard', async ({ home }) => {
  await edit(home);
  const pages = widget(home, 'notes/recent-pages');
  const right = home.getByRole('slider', { name: 'Width (right edge) of Recent pages' });
  await pull(home, right, { x: 150 });
  // The size is shown while the button is still down. These 150 pixels lead to ⅔, and the same
  // distance back leads to ½ below.
  await expect(pages.getByRole('status')).toHaveText('⅔ wide · 4 rows minimum');
  await home.mouse.up();
  await expect(right).toHaveAttribute('aria-valuetext', '⅔ width');
  // A quick user has let go before the widget is rendered at its new size.
  await right.hover();
  await home.mouse.down();
  // Both events are sent within one call in the page, so nothing is drawn between them. The
  // release has to use the width the move led to, not the one last rendered. They bubble, so that
  // listeners further up receive them too.
  await right.evaluate((handle) => {
    const { x: clientX } = handle.getBoundingClientRect();
    for (const type of ['pointermove', 'pointerup']) {
      handle.dispatchEvent(new PointerEvent(type, { clientX: clientX - 150, bubbles: true }));
    }
  });
  // The handle has already had its pointerup; this releases the button that Playwright's mouse
  // still holds down.
  await home.mouse.up();
  await expect(right).toHaveAttribute('aria-valuetext', '½ width');
  // Three presses are enough to get from ½ to the full width, which is stored as w: 12.
  for (let step = 0; step < 3; step += 1) await right.press('ArrowRight');
  await expect(right).toHaveAttribute('aria-valuetext', 'Full width');

  const bottom = home.getByRole('slider', { name: 'Height of Recent pages' });
  // Each press adds one row: from the 4 rows shown during the drag to the h: 6 expected below.
  for (let step = 0; step < 2; step += 1) await bottom.press('ArrowDown');
  // Each step is saved separately: the page stays until the last one is stored.
  await expect
    .poll(() => requestElsewhere(home, '/iam/user/me/dashboards'))
    .toMatchObject({
      home: expect.arrayContaining([
        expect.objectContaining({ widget: 'notes/recent-pages', w: 12, h: 6 }),
      ]),
    });
  await home.reload();
  // Two extra rows show two more entries.
  await expect(pages.getByRole('link', { name: 'in Garden' })).toHaveCount(5);
  // For six rows this is 384 − 16 = 368 pixels. The comparison is exact, so a change to the size
  // of the rows has to be made here too.
  expect((await pages.boundingBox())?.height).toBe(6 * 64 - 16);
  await expect(home.getByRole('slider', { name: 'Height of Shopping trips' })).toHaveCount(0);
});

test('a failed save undoes the change and reports it', async ({ home }) => {
  await edit(home);
  let answer = () => {};
  // The Promise constructor runs its function at once, so answer already holds resolve when the
  // route below is set up.
  const answered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  await home.route('**/me/dashboards', async (route) => {
    // Reads go on as usual. Each write waits for the same promise and then fails, so after
    // answer() has been called later writes fail without a delay.
    if (route.request().method() === 'GET') return route.fallback();
    await answered;
    return route.fulfill({ status: 500 });
  });
  await home.getByRole('button', { name: 'Move Shopping trips' }).press('Enter');
  await home.getByRole('button', { name: 'Remove' }).click();
  // A widget that is being dragged is dropped, since the layout around it is replaced.
  await pull(home, home.getByRole('button', { name: 'Move Recent pages' }), { x: 20 });
  await expect(said(home)).toHaveText('Picked up Recent pages.');
  answer();
  await expect(home.getByRole('alert')).toHaveText('Could not save dashboards. Try again.');
  await expect(said(home)).toHaveText('Move cancelled.');
  await home.mouse.up();
  // Shopping trips, removed before the failed save, is back in its first place.
  await expect.poll(() => order(home)).toEqual(firstHome);
  await home.getByRole('alert').getByRole('button', { name: 'Dismiss' }).click();
  await expect(home.getByRole('alert')).toBeHidden();

  // While the gallery is open, the error is shown inside it.
  await home.getByRole('button', { name: 'Add widget' }).click();
  await home.getByRole('button', { name: 'Add Chat · Chats in a project' }).click();
  // Adding the widget writes again, and the route from above still answers with 500. The message
  // has to be within view, not just somewhere in the dialog.
  await home.getByRole('button', { name: 'Project 2' }).click();
  await expect(home.getByRole('dialog').getByRole('alert')).toBeInViewport();
});

test('the gallery adds widgets, one of them for a selected project @everywhere', async ({
  home,
}) => {
  await edit(home);
  await home.getByRole('button', { name: 'Move Shopping trips' }).press('Enter');
  await home.getByRole('button', { name: 'Remove' }).click();
  // The focus must not be lost with the removed widget: it goes to the one that followed it.
  // Without exact the name would also match Shopping trips.
  await expect(home.getByRole('button', { name: 'Move Shopping', exact: true })).toBeFocused();
  await home.getByRole('button', { name: 'Add widget' }).click();
  const search = home.getByRole('searchbox', { name: 'Search widgets' });
  await expectAccessible(home);
  await search.fill('zz');
  await expect(home.getByText('No widget matches.')).toBeVisible();
  await search.fill('grocery');
  const chats = home.getByRole('button', { name: 'Add Chat · Chats in a project' });
  await expect(chats).toBeHidden();
  // Before the last tile on view goes: the dialog then takes the focus a frame later, also from a field.
  await search.fill('');
  await home.getByRole('button', { name: 'Add Grocery · Shopping trips' }).click();

  // This widget needs a project, so the press opens a second step instead of adding it, and the
  // focus moves to the way back.
  await chats.click();
  await expect(home.getByRole('button', { name: 'Back to all widgets' })).toBeFocused();
  await home.getByRole('button', { name: 'Project 2' }).click();
  await chats.click();
  // The same project can't be chosen twice: its button is disabled and the reason is part of its
  // name, which is why a pattern is used.
  await expect(home.getByRole('button', { name: /^Project 2.*On this dashboard$/ })).toBeDisabled();
  await home.getByRole('button', { name: 'Back to all widgets' }).click();
  await home.getByRole('button', { name: 'Close' }).click();
  // New widgets go to the end in the order they were added, also one that was removed before. The
  // key of a widget for a project ends with # and the project.
  await expect
    .poll(() => order(home))
    .toEqual([...firstHome.slice(1), 'grocery/shopping-trips', 'chat/project-chats#p2']);
  await expect(home.getByRole('button', { name: 'Move Chats in Project 2' })).toBeVisible();

  await home.getByRole('button', { name: 'Reset' }).click();
  // exact keeps the title 'Reset Home?' from matching as well.
  await home
    .getByRole('dialog', { name: 'Reset Home?' })
    .getByText('Reset', { exact: true })
    .click();
  // A reset also ends edit mode, so Edit is back in place of Done.
  await expect(home.getByRole('button', { name: 'Edit', exact: true })).toBeVisible();
  await expect.poll(() => order(home)).toEqual(firstHome);
});

test('a dashboard is created, renamed and deleted', async ({ home }) => {
  await home.getByRole('button', { name: 'New dashboard' }).click();
  // A locator is looked up again at each use, so this one also stands for the rename form and the
  // delete question further down.
  const dialog = home.getByRole('dialog');
  await dialog.getByLabel('Name').fill('  Garden ');
  await home.keyboard.press('Control+b');
  await dialog.getByRole('button', { name: 'Heart' }).click();
  await dialog.getByRole('button', { name: 'Create' }).click();
  await expect(home).toHaveURL(/\/dashboards\/[\da-f]{8}$/);
  // A new dashboard is empty, so it starts with the gallery open. The hint lies below it.
  await expect(home.getByRole('dialog', { name: 'Add widget' })).toBeVisible();
  await home.keyboard.press('Escape');
  await expect(home.getByText('Nothing here yet. Press Add widget to choose some.')).toBeVisible();

  // Edit mode belongs to this visit: it is off on another page, and on again on the way back.
  await home.getByRole('link', { name: 'Home', exact: true }).click();
  await expect(home.getByRole('button', { name: 'Edit', exact: true })).toBeVisible();
  await home.goBack();
  // Following this link must not count as leaving the page: edit mode has to be on still, for Done
  // is pressed below.
  await home.getByRole('link', { name: 'Skip to content' }).press('Enter');
  await expect(home.getByRole('main')).toBeFocused();
  await home.getByRole('button', { name: 'Rename Garden' }).click();
  await dialog.getByLabel('Name').fill('Balcony');
  await dialog.getByRole('button', { name: 'Delete dashboard' }).click();
  // Cancelling the question returns to the form with the new name still in it, so Save stores
  // 'Balcony'.
  await dialog.getByRole('button', { name: 'Cancel' }).click();
  await dialog.getByRole('button', { name: 'Save' }).click();
  await home.getByRole('button', { name: 'Done' }).click();
  await expect(home.getByRole('heading', { level: 1 })).toHaveText('Balcony');
  await expect(home).toHaveTitle('Balcony — Ostrel');
  await home.reload();
  // The text for an empty dashboard outside edit mode, which a reload ends. It doesn't mention a
  // button that isn't there.
  await expect(home.getByText('No widgets on this dashboard.')).toBeVisible();

  // Kept for the visit after the deletion, when no link leads there any more.
  const address = home.url();
  await home.getByRole('button', { name: 'More for Balcony' }).click();
  await home.getByRole('menuitem', { name: 'Delete' }).click();
  await dialog.getByRole('button', { name: 'Delete dashboard' }).click();
  await expect(home).toHaveURL('/');
  await home.goto(address);
  await expect(home.getByText('This dashboard no longer exists.')).toBeVisible();
});

test("a new dashboard stays, though the dashboards can't be read again", async ({ home }) => {
  await home.getByRole('button', { name: 'New dashboard' }).click();
  await home.getByRole('dialog').getByLabel('Name').fill('Garden');
  // The order matters: the answer is held, the save is sent, reads are made to fail, and only then
  // is the answer let go. The read that follows the save is therefore sure to fail.
  const answer = await holdAnswers(home, 'PUT /iam/user/me/dashboards');
  const saving = home.waitForRequest((request) => request.method() === 'PUT');
  await home.getByRole('button', { name: 'Create' }).click();
  await saving;
  await failRequests(home, 'GET /iam/user/me/dashboards', { status: 500 });
  answer();
  // Both texts have to be in the page together: the failed read is reported, and the dashboard
  // just created is not replaced by what was known before.
  await expect(home.getByText('Could not load dashboards.')).toBeAttached();
  await expect(home.getByText('Nothing here yet. Press Add widget to choose some.')).toBeAttached();
});

test('on a phone Back closes the gallery, and Home can be edited on @phone', async ({ home }) => {
  await edit(home);
  await home.getByRole('button', { name: 'Add widget' }).tap();
  const gallery = home.getByRole('region', { name: 'Widget gallery' });
  await expect(gallery).toBeVisible();
  await home.goBack();
  await expect(gallery).toBeHidden();
  // Back took away the gallery only: the page is the same and edit mode is still on.
  await expect(home.getByRole('button', { name: 'Done' })).toBeVisible();
});

test('on a phone Back closes a form and keeps the page below open @phone', async ({ home }) => {
  await home.getByRole('link', { name: 'Apps', exact: true }).tap();
  const form = home.getByRole('dialog', { name: 'New dashboard' });
  const open = home.getByRole('button', { name: 'New dashboard' });
  await open.tap();
  // Also after a reload with the form open.
  await home.reload();
  await open.tap();
  await form.getByLabel('Name').fill('Garden');
  await form.getByRole('button', { name: 'More…' }).tap();
  await expect(home.getByRole('dialog', { name: 'Choose icon' })).toBeVisible();
  // Each Back closes one layer. The first closes the choice of icons and leaves the typed name,
  // the second closes the form, and the address is still /apps.
  await home.goBack();
  await expect(form.getByLabel('Name')).toHaveValue('Garden');
  await home.goBack();
  await expect(form).toBeHidden();
  await expect(open).toBeFocused();
  await expect(home).toHaveURL('/apps');

  await open.tap();
  await form.getByLabel('Name').fill('W'.repeat(24));
  await form.getByRole('button', { name: 'Create' }).tap();
  await expect(home).toHaveURL(/\/dashboards\//);
  // The finished form must not remain in the history: a single Back leads from the new dashboard
  // to /apps, without opening the form again.
  await home.goBack();
  await expect(home).toHaveURL('/apps');
  await expect(form).toBeHidden();
  // A ratio of 1 asks for the whole button, so a name of 24 wide letters must not push it over the
  // edge.
  await expect(home.getByRole('button', { name: /^More for W/ })).toBeInViewport({ ratio: 1 });
});

test("Home opens with the user's layout, which is requested together with the account", async ({
  signedIn: page,
}) => {
  // While the account is held back, the dashboards must be answered all the same. If they were
  // requested only after the account, the wait below would never end and the test would time out.
  const answer = await holdRequests(page, 'GET /iam/user/me');
  const arrangement = page.waitForResponse('**/me/dashboards');
  await page.goto('/');
  await arrangement;
  answer();
  await expect(widgets(page)).toHaveCount(5);
});

test('if dashboards fail to load, the default Home is shown, and they can be reloaded', async ({
  home,
}) => {
  await home.route('**/me/dashboards', (route) => route.fulfill({ status: 500 }));
  await home.reload();
  await expect(home.getByRole('alert')).toContainText('Could not load dashboards.');
  await expect(widgets(home)).toHaveCount(5);
  // The layout shown is the default and the user's own is unknown, so it must not be possible to
  // change and save it.
  await expect(home.getByRole('button', { name: 'Edit', exact: true })).toBeDisabled();
  await home.goto('/apps');
  await expect(home.getByRole('alert')).toContainText('Could not load dashboards.');
  await home.goto('/');
  // The failed read has to be over before the route is removed. Otherwise this read could still
  // succeed, and there would be no 'Try again' to press.
  await home.getByRole('alert').waitFor();
  await home.unroute('**/me/dashboards');
  await home.getByRole('button', { name: 'Try again' }).click();
  await expect(home.getByRole('alert')).toHaveCount(0);
  await expect(home.getByRole('button', { name: 'Edit', exact: true })).toBeEnabled();
});

test('on a phone a widget moves after a long press; a swipe scrolls @phone', async ({
  home,
  timers,
}) => {
  await edit(home);
  await expect(home.getByRole('button', { name: 'Move Shopping trips' })).toBeVisible();
  await expect(home.getByRole('slider')).toHaveCount(0);
  const touch = await home.context().newCDPSession(home);
  // Sends real touches through the DevTools protocol, so the browser itself decides whether they
  // scroll. x stays at 200; the finger moves only up and down.
  const finger = (type: 'touchStart' | 'touchMove', y: number) =>
    touch.send('Input.dispatchTouchEvent', { type, touchPoints: [{ x: 200, y }] });
  // The protocol wants an empty list of points when the last finger is lifted, so this can't go
  // through finger.
  const letGo = () => touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });

  // With the clock held, the length of a press is set by timers.pass and not by how fast the
  // machine runs the test.
  await timers.hold();
  await finger('touchStart', 120);
  // The finger rests for 250 ms before it moves, which picks the widget up.
  await timers.pass(250);
  await expect(said(home)).toHaveText('Picked up Shopping trips.');
  for (const y of [140, 200, 260, 300]) await finger('touchMove', y);
  await expect(said(home)).toHaveText('Shopping trips at position 2 of 5.');
  await letGo();
  const moved = [firstHome[1], firstHome[0], ...firstHome.slice(2)];
  await expect.poll(() => order(home)).toEqual(moved);

  await finger('touchStart', 600);
  // Here the finger moves before the 250 ms have passed, so this is a swipe and the time
  // afterwards must not pick anything up.
  for (const y of [560, 500, 440, 400]) await finger('touchMove', y);
  await timers.pass(250);
  await letGo();
  await expect.poll(() => home.evaluate(() => window.scrollY)).toBeGreaterThan(100);
  // Still the announcement of the first drop: the swipe has not added one.
  await expect(said(home)).toHaveText('Dropped Shopping trips at position 2 of 5.');
  await expect.poll(() => order(home)).toEqual(moved);
});
