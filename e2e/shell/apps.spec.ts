/*
 * Checks on sample pages what becomes of a save that fails: it is reported in place while its
 * screen or dialog is open, and by the shell's "Not saved" region once that is gone. `holdWrites`
 * sets the pace, as a write stays unanswered until the test has typed, left or closed something
 * and then decides its outcome. The last tests cover scrolling and the service of the desktop
 * shell.
 */
import { mergeTests, type Page, type Route } from '@playwright/test';
import { addNewcomer } from '../newcomer.js';
import { test as withShells } from '../standIns.ts';
import { expect, expectAccessible } from '../test.ts';
import { test as withSampleApps } from './test.ts';

const test = mergeTests(withSampleApps, withShells);

const notice = (page: Page) => page.getByRole('region', { name: 'Not saved' });
/**
 * The page's messages end with `detail`, as in "Could not save the draft. The disk is full."
 */
const refusal = { status: 507, json: { detail: 'The disk is full.' } };

/** Holds the writes to a path. The returned function answers the next one, and returns its body. */
async function holdWrites(page: Page, path: string) {
  const held: Route[] = [];
  // Reads go on to routes added earlier or to the server. A write is only stored, and stays
  // pending because nothing answers it here.
  await page.route(`**/api/v1/${path}`, (route) =>
    route.request().method() === 'GET' ? route.fallback() : void held.push(route),
  );
  return async (answer: Parameters<Route['fulfill']>[0]) => {
    // Expects exactly one held write: two at the same time would keep the length at 2 and fail the
    // test. `pop` then empties the list, so the next call waits for the next write.
    await expect.poll(() => held.length).toBe(1);
    const route = held.pop();
    await route?.fulfill(answer);
    return route?.request().postDataJSON();
  };
}

/**
 * Waits for the new place, so that an answer given afterwards finds the old screen gone.
 */
async function leave(page: Page) {
  await page.getByRole('link', { name: 'Leave' }).click();
  await expect(page.getByTestId('place')).toHaveText('/jobs');
}

test('a save that fails after its screen was left is kept until Retry succeeds @everywhere', async ({
  signedIn: page,
}) => {
  const answer = await holdWrites(page, 'draft');
  await page.goto('/draft');
  await page.getByLabel('Draft').fill('Paint the fence');
  await leave(page);
  await answer(refusal);
  await expect(notice(page).getByRole('alert')).toHaveText(
    'Could not save the draft. The disk is full.',
  );
  await expect(notice(page).getByLabel('Unsaved text')).toHaveValue('Paint the fence');
  const [above, below] = [
    await notice(page).boundingBox(),
    await page.getByRole('main').boundingBox(),
  ];
  // The notice must push the page down and not cover it: one at 0 with a height of 80 needs `main`
  // to begin at 80 or lower.
  expect(below?.y).toBeGreaterThanOrEqual((above?.y ?? 0) + (above?.height ?? 0));
  await expectAccessible(page);

  await notice(page).getByRole('button', { name: 'Retry' }).click();
  await answer({ ...refusal, json: { detail: 'It failed again.' } });
  await expect(notice(page)).toContainText('It failed again.');
  await notice(page).getByRole('button', { name: 'Retry' }).click();
  expect(await answer({ status: 204 })).toEqual({ text: 'Paint the fence' });
  await expect(notice(page)).toBeHidden();
});

test('a kept save is replaced by a newer one, and is not shown to the next user', async ({
  signedIn: page,
  server,
}) => {
  const answer = await holdWrites(page, 'draft');
  await page.goto('/draft');
  // Needs the draft page to be open, and ends on `/jobs` with the notice in view.
  const failAfterLeaving = async () => {
    await page.getByLabel('Draft').fill('Old');
    await leave(page);
    await answer(refusal);
    await expect(notice(page)).toBeVisible();
  };
  await failAfterLeaving();
  await page.goBack();
  await page.getByLabel('Draft').fill('New');
  await page.getByLabel('Draft').blur();
  // The newer text is saved, so the older one has nothing left to offer and its notice goes
  // without a click.
  await answer({ status: 204 });
  await expect(notice(page)).toBeHidden();

  await failAfterLeaving();
  await page.getByRole('button', { name: 'User menu' }).click();
  await page.getByRole('menuitem', { name: 'Sign out' }).click();
  const { login, password } = await addNewcomer(server);
  await page.getByLabel('Username').fill(login);
  await page.getByLabel('Password', { exact: true }).fill(password);
  await page.getByRole('button', { name: 'Sign in' }).click();
  // The notice might be missing on the way in anyway, so its absence counts only once the app is
  // open for the newcomer.
  await expect(page.getByRole('complementary', { name: 'Sidebar' })).toBeVisible();
  await expect(notice(page)).toBeHidden();
});

test('quick changes show at once; a failure is reported, also after leaving the screen', async ({
  signedIn: page,
}) => {
  let count = 5;
  await page.route('**/api/v1/count', (route) => route.fulfill({ json: { data: { count } } }));
  // Routes added later run first, so writes are held here and reads fall back to the route above.
  // In the other order that one would answer the writes too.
  const answer = await holdWrites(page, 'count');
  await page.goto('/count');
  // Three clicks take 5 to 8 on the screen at once, while the writes follow one by one with 6, 7
  // and 8.
  await page.getByRole('button', { name: 'Count 5' }).click({ clickCount: 3 });
  await expect(page.getByRole('button', { name: 'Count 8' })).toBeVisible();
  expect(await answer(refusal)).toEqual({ count: 6 });
  // The later changes of the same value speak for it.
  await expect(page.getByRole('button', { name: 'Count 8' })).toBeVisible();
  // The route above reads this variable at each request, so a page that loads the count again gets
  // the 7 it has just saved.
  count = 7;
  expect(await answer({ status: 204 })).toEqual({ count });
  await expect(notice(page)).toBeHidden();

  await leave(page);
  // No later change follows the 8, so this failure has to be reported, unlike that of the 6.
  expect(await answer(refusal)).toEqual({ count: 8 });
  await expect(notice(page)).toContainText('Could not count. The disk is full.');
  await notice(page).getByRole('button', { name: 'Dismiss' }).click();
  await expect(notice(page)).toBeHidden();
});

test('a failed save is reported in its dialog, or by the shell once that is closed', async ({
  signedIn: page,
}) => {
  const answer = await holdWrites(page, 'draft');
  await page.goto('/rename');
  await page.getByRole('button', { name: 'Rename' }).click();
  const save = page.getByRole('dialog').getByRole('button', { name: 'Save' });
  await save.click();
  await answer(refusal);
  await expect(page.getByRole('dialog')).toContainText('The disk is full.');
  await expect(notice(page)).toBeHidden();

  await save.click();
  // Closes the dialog while the second save is still held, so its failure can only be shown by the
  // shell.
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toBeHidden();
  await answer(refusal);
  await expect(notice(page)).toContainText('Could not rename it.');
  await page.getByRole('button', { name: 'Rename' }).click();
  await expect(save).toBeVisible();
  await expect(page.getByRole('dialog')).not.toContainText('The disk is full.');
});

test('what was too large is said once', async ({ signedIn: page, timers }) => {
  const answer = await holdWrites(page, 'draft');
  await page.goto('/rename');
  const rename = page.getByRole('button', { name: 'Rename' });
  await rename.waitFor();
  await timers.hold();
  await rename.click();
  await page.getByRole('dialog').getByRole('button', { name: 'Save' }).click();
  await answer({ status: 413, json: { detail: 'This is too large.' } });
  // A failure is said a moment after it has happened.
  await expect(async () => {
    await timers.pass(300);
    await expect(page.getByRole('dialog')).toContainText('This is too large.', { timeout: 500 });
  }).toPass();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toBeHidden();
  // Absence can't be waited for, so 3000 ms pass on the held timers and 300 ms in real time,
  // enough for a second report to show up.
  await timers.pass(3000);
  await page.waitForTimeout(300);
  await expect(notice(page)).toBeHidden();
});

test('a save waits for the one before it; of two that fail, only the later one is reported', async ({
  signedIn: page,
}) => {
  const answer = await holdWrites(page, 'draft');
  await page.goto('/draft');
  for (const text of ['First', 'Second']) {
    await page.getByLabel('Draft').fill(text);
    await page.getByLabel('Draft').blur();
  }
  // The second text is already entered, but its write is sent only after this answer. The refusal
  // must not put "First" back into the field.
  expect(await answer(refusal)).toEqual({ text: 'First' });
  await expect(page.getByLabel('Draft')).toHaveValue('Second');
  expect(await answer(refusal)).toEqual({ text: 'Second' });
  await expect(page.getByRole('alert')).toHaveText('The disk is full.');
  await leave(page);
  await expect(notice(page).getByLabel('Unsaved text')).toHaveValue('Second');
});

test('a page that fills the window scrolls its own content @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/notes/long');
  // How much of the content doesn't fit: 900 high in a box of 600 gives 300, and 0 means nothing
  // to scroll.
  const overflowOf = (element: Element) => element.scrollHeight - element.clientHeight;
  await expect.poll(() => page.getByTestId('scroller').evaluate(overflowOf)).toBeGreaterThan(100);
  expect(await page.locator('html').evaluate(overflowOf)).toBe(0);
});

test("the desktop shell's service isn't loaded in a browser", async ({ signedIn: page }) => {
  await page.goto('/jobs');
  // The attribute is also missing before the page has loaded, so the check has to wait for its
  // content.
  await expect(page.getByTestId('place')).toBeVisible();
  await expect(page.locator('html')).not.toHaveAttribute('data-tray-service');
});

test("the desktop shell's service is loaded there", async ({ page, openShell }) => {
  await openShell('desktop', '/jobs');
  await expect(page.locator('html')).toHaveAttribute('data-tray-service');
});
