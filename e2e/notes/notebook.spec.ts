/*
 * Checks the notebook as its users see it: its home page, the tree, moves, the trash, and the ways
 * in from chat and Home. The network is steered by taking the context offline or with
 * `failRequests`, `holdRequests` and `holdAnswers`; calling what these return ends the failure or
 * the hold. Assertions in between therefore tell what is shown before the server has done its
 * part. `sentBodies` returns a list that fills as requests are made, so it has to be set up before
 * them.
 */
import { boxOf, say } from '../chat/talking.ts';
import { failRequests, holdAnswers, holdRequests, sentBodies } from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';
import { bodyOf, openNote, press, titleOf, treeOf } from './pages.ts';

test('the home page sorts pages by their last edit, searches them, and creates missing ones', async ({
  signedIn: page,
}) => {
  await page.goto('/notes');
  const main = page.getByRole('main');
  await expect(main).toContainText('23 pages · last edit today');
  await expect(main.getByRole('link', { name: /^The move/ })).toContainText('Today · 3 sub-pages');
  await expectAccessible(page);
  await press(page, 'Show all 23 pages');
  await expect(main.getByRole('link', { name: /^Gift ideas/ })).toContainText('31 days ago');

  // The slash puts the caret into the search, where the next keys are typed.
  await page.keyboard.press('/');
  await page.keyboard.type('kettle');
  const results = page.getByRole('region', { name: 'Search results' });
  await expect(results.getByRole('heading')).toHaveText('1 page mentions “kettle”');
  await expect(results.locator('mark')).toHaveText('kettle');
  await page.keyboard.press('Escape');
  // Escape has emptied the search but left the caret in it; otherwise the message below would not
  // name `Mill Street` alone.
  await page.keyboard.type('Mill Street');
  await expect(main).toContainText('No pages mention “Mill Street”.');
  await press(page, 'New page “Mill Street”');
  // The new page already has its name from the search, so the typing goes straight into its body.
  await page.keyboard.type('Number 4');
  await expect(titleOf(page)).toHaveValue('Mill Street');
  await expect(bodyOf(page)).toHaveText('Number 4');
});

test("an empty notebook offers to start one; a notebook that failed to load doesn't @everywhere", async ({
  newcomer: page,
}) => {
  const mend = await failRequests(page, 'GET /kb/spaces/*/notebook', { status: 500 });
  await page.goto('/notes');
  const empty = page.getByRole('region', { name: 'Nothing here yet' });
  await expect(page.getByRole('main').getByRole('alert')).toContainText('Could not load pages.');
  // A failed read must not pass for a notebook without pages, which would invite the user to start
  // a new one.
  await expect(empty).toBeHidden();
  mend();
  await press(page, 'Try again');
  await empty.getByRole('button', { name: 'New page' }).click();
  await expect(titleOf(page)).toBeFocused();
  // The line end in the next text moves from the title into the editor, which has to be ready by
  // then.
  await expect(bodyOf(page)).toHaveAttribute('contenteditable', 'true');
  await page.keyboard.type('Fence\nOak posts');
  await expect(page).toHaveTitle('Fence — Ostrel');
  await expect(bodyOf(page)).toHaveText('Oak posts');
  // Two words are `Oak posts`; the title isn't counted.
  await expect(page.getByText('Edited just now · 2 words')).toBeVisible();
});

test('pages can be filtered, dragged, and moved in a dialog', async ({ signedIn: page }) => {
  await openNote(page, 'Tomatoes');
  const tree = treeOf(page);
  const row = (name: string) => tree.getByRole('link', { name, exact: true });
  const trail = page.getByRole('navigation', { name: 'Page breadcrumbs' }).getByRole('link');
  await expect(row('Tomatoes')).toHaveAttribute('aria-current', 'page');
  await page.getByLabel('Filter pages').fill('cardboard');
  // `Compost` doesn't have the word in its name, so the filter looks further than names. `Garden`
  // is listed as the way to it.
  await expect(tree.getByRole('link')).toHaveText(['Garden', 'Compost']);
  await page.getByLabel('Filter pages').fill('tomatoes');
  await expect(tree.getByRole('link')).toHaveText(['Garden', 'Planting plan', 'Tomatoes']);

  // A page can't go below one of its own sub-pages: Tomatoes is in Planting plan, which is in
  // Garden.
  await row('Garden').dragTo(row('Tomatoes'));
  await expect(page.getByRole('alert')).toHaveText('Could not move this page.');
  const moves = sentBodies(page, 'PUT /kb/entries/*/move');
  const answer = await holdRequests(page, 'PUT /kb/entries/*/move');
  // While the first move is held, the second one already takes the page on to the top level. Both
  // must reach the server, and the late answer to the first must not put the page back into
  // Garden.
  await row('Tomatoes').dragTo(row('Garden'));
  await expect(trail).toHaveText(['Notes', 'Garden', 'Tomatoes']);
  await row('Tomatoes').dragTo(tree, { targetPosition: { x: 40, y: 104 } });
  await expect(trail).toHaveText(['Notes', 'Tomatoes']);
  answer();
  await expect.poll(() => moves).toHaveLength(2);
  await expect(trail).toHaveText(['Notes', 'Tomatoes']);

  await row('Garden').click();
  await press(page, 'Actions for Garden');
  await page.getByRole('menuitem', { name: 'Move to…' }).click();
  // Proves that the choices are there, since the count of zero below would also hold for an empty
  // list. Options of a closed select aren't visible, hence `toBeAttached`.
  await expect(page.getByRole('option', { name: 'Top level' })).toBeAttached();
  // The pattern also rules out paths such as `Garden / Planting plan`, so neither the page nor
  // anything below it is offered as its parent.
  await expect(page.getByRole('option', { name: /Garden/ })).toHaveCount(0);
  await page.getByLabel('Parent page').selectOption('The move / The new flat');
  await page.getByRole('button', { name: 'Move', exact: true }).click();
  await expect(trail).toHaveText(['Notes', 'The move', 'The new flat', 'Garden']);

  await row('Garden').hover();
  await tree.getByRole('button', { name: 'Add sub-page to Garden' }).click();
  await expect(trail.last()).toHaveText('Untitled');
  // The filter still held `tomatoes`, which would have hidden the new `Untitled` from the tree.
  await expect(page.getByLabel('Filter pages')).toBeEmpty();
});

test('without a network, a page is not said to be in the trash yet', async ({ signedIn: page }) => {
  await openNote(page, 'Books');
  await press(page, 'Actions for Books');
  const trash = page.getByRole('menuitem', { name: 'Move to trash' });
  // The menu is opened while there is a network, so that whatever it has to load is there when the
  // network goes.
  await expect(trash).toBeVisible();
  await page.context().setOffline(true);
  await trash.click();
  await expect(page.getByText('Moves to trash once you are back online')).toBeVisible();
  await expect(treeOf(page).getByRole('link', { name: 'Books' })).toBeHidden();
  // Taken back before anything was sent, the deletion must not happen when the connection returns.
  await press(page, 'Undo');
  await page.context().setOffline(false);
  await expect(treeOf(page).getByRole('link', { name: 'Books' })).toBeVisible();
});

test('an icon that was changed without a network is saved before its page goes to the trash', async ({
  signedIn: page,
}) => {
  await openNote(page, 'Books');
  await press(page, 'Actions for Books');
  const trash = page.getByRole('menuitem', { name: 'Move to trash' });
  // The menu is opened and closed again only to have it ready, as it is needed once more without a
  // network.
  await trash.waitFor();
  await page.keyboard.press('Escape');
  await press(page, 'Change page icon');
  const remove = page
    .getByRole('dialog', { name: 'Page icon' })
    .getByRole('button', { name: 'Remove' });
  await remove.waitFor();
  await page.context().setOffline(true);
  await remove.click();
  await press(page, 'Actions for Books');
  await trash.click();
  // The icon is read before it is sent.
  await page.route('**/notebook?*', (route) => setTimeout(() => route.fallback(), 500));
  const sent: string[] = [];
  // Listens from just before the network returns, so the list holds only what had been waiting.
  page.on('request', (request) => sent.push(request.method()));
  await page.context().setOffline(false);
  await expect(page.getByText('Moved to trash')).toBeVisible();
  expect(sent.filter((method) => /PUT|DELETE/.test(method))).toEqual(['PUT', 'DELETE']);
});

test('a page that had to wait for the network is said to be in the trash once it is', async ({
  signedIn: page,
}) => {
  await openNote(page, 'Books');
  await press(page, 'Actions for Books');
  const trash = page.getByRole('menuitem', { name: 'Move to trash' });
  await expect(trash).toBeVisible();
  await page.context().setOffline(true);
  await trash.click();
  await expect(page.getByText('Moves to trash once you are back online')).toBeVisible();
  const answer = await holdAnswers(page, 'DELETE /kb/**');
  // Has to be set up before the network is back, or the request could slip by. Once it is seen
  // while its answer is held, the deletion is sent but not confirmed.
  const isSent = page.waitForRequest((request) => request.method() === 'DELETE');
  await page.context().setOffline(false);
  await isSent;
  // That the request is under way isn't enough for the message; it has to wait for the answer.
  await expect(page.getByText('Moved to trash')).toBeHidden();
  answer();
  await expect(page.getByText('Moved to trash')).toBeVisible();
});

test('a page keeps its name and its menu until the server has moved it to the trash', async ({
  signedIn: page,
}) => {
  await openNote(page, 'Books');
  const answer = await holdRequests(page, 'DELETE /kb/**');
  await press(page, 'Actions for Books');
  const trash = page.getByRole('menuitem', { name: 'Move to trash' });
  await trash.click();
  await expect(trash).toBeHidden();
  await press(page, 'Actions for Books');
  // The item is disabled while the deletion is on its way, so it can't be asked for twice.
  await expect(trash).toBeDisabled();
  await page.keyboard.press('Escape');
  await expect(treeOf(page).getByRole('link', { name: 'Books' })).toBeVisible();
  answer();
  await expect(page.getByText('Moved to trash')).toBeVisible();
  await expect(treeOf(page).getByRole('link', { name: 'Books' })).toBeHidden();
});

test('a refused deletion is over for who has taken it back', async ({ signedIn: page }) => {
  await openNote(page, 'Books');
  await press(page, 'Actions for Books');
  const trash = page.getByRole('menuitem', { name: 'Move to trash' });
  await trash.waitFor();
  await page.context().setOffline(true);
  await trash.click();
  await press(page, 'Undo');
  await failRequests(page, 'DELETE /kb/**', { status: 500 });
  // The answer to this request marks the point where the undo has run its course; only then does
  // the absence of `Retry` mean anything.
  const isRestored = page.waitForResponse('**/recover');
  await page.context().setOffline(false);
  await isRestored;
  await expect(treeOf(page).getByRole('link', { name: 'Books' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Retry' })).toHaveCount(0);
});

test('a failed deletion is over once a later one has put the page into the trash', async ({
  signedIn: page,
}) => {
  await openNote(page, 'Books');
  const trash = async () => {
    await press(page, 'Actions for Books');
    await page.getByRole('menuitem', { name: 'Move to trash' }).click();
  };
  const mend = await failRequests(page, 'DELETE /kb/**');
  await trash();
  await expect(page.getByText('Could not change this entry.')).toBeVisible();
  mend();
  // Leaves the page and comes back, so the second deletion starts from a fresh view while the
  // first failure may still be remembered.
  await treeOf(page).getByRole('link', { name: 'Bicycle' }).click();
  await treeOf(page).getByRole('link', { name: 'Books' }).click();
  await trash();
  await press(page, 'Undo');
  await expect(treeOf(page).getByRole('link', { name: 'Books' })).toBeVisible();
  // A late `Retry` needs time to show up. Waiting for a count of zero would pass at once, so the
  // test waits first and then counts a single time.
  await page.waitForTimeout(500);
  expect(await page.getByRole('button', { name: 'Retry' }).count()).toBe(0);
});

test('what is below a page that is in the trash is in no list, though they are not read yet', async ({
  signedIn: page,
}) => {
  await openNote(page, 'The move');
  const read = await holdRequests(page, 'GET /kb/**');
  await press(page, 'Actions for The move');
  await page.getByRole('menuitem', { name: 'Move to trash' }).click();
  // 23 − 17 = 6: the page itself and five below it, more than its three direct sub-pages. They
  // have to vanish while the reads that would say so are still held.
  await expect(page.getByText('17 pages', { exact: true })).toBeVisible();
  read();
  await press(page, 'Undo');
  await expect(page.getByText('23 pages', { exact: true })).toBeVisible();
});

test('a page that was moved out without a network stays, though the one above it then goes to the trash', async ({
  signedIn: page,
}) => {
  // All rows are on view, and none moves while one is dragged.
  await page.setViewportSize({ width: 1280, height: 1600 });
  await openNote(page, 'The move');
  const row = (name: string) => treeOf(page).getByRole('link', { name, exact: true });
  await treeOf(page).getByRole('button', { name: 'Expand The move' }).click();
  await press(page, 'Actions for The move');
  const trash = page.getByRole('menuitem', { name: 'Move to trash' });
  await trash.waitFor();
  await page.keyboard.press('Escape');
  await page.context().setOffline(true);
  // Takes The new flat and the two pages below it out of The move, so three fewer go to the trash:
  // 23 − 3 = 20.
  await row('The new flat').dragTo(row('Garden'));
  await press(page, 'Actions for The move');
  await trash.click();
  await expect(page.getByText('20 pages', { exact: true })).toBeVisible();
  await page.context().setOffline(false);
  await expect(page.getByText('Moved to trash')).toBeVisible();
  // Checked again after the server has done it: had the deletion overtaken the move, 17 pages
  // would be left.
  await expect(page.getByText('20 pages', { exact: true })).toBeVisible();
});

test('a page is moved to the trash after a checkpoint, and restored', async ({
  signedIn: page,
}) => {
  await openNote(page, 'Books');
  const books = treeOf(page).getByRole('link', { name: 'Books' });
  const trash = async () => {
    await press(page, 'Actions for Books');
    await page.getByRole('menuitem', { name: 'Move to trash' }).click();
  };
  const deletions = sentBodies(page, 'DELETE /kb/entries/*');
  const mend = await failRequests(page, 'POST /kb/documents/*/checkpoint');
  await trash();
  await expect(page.getByText('Not saved')).toBeVisible();
  // The checkpoint is what keeps the last text; as long as it fails, no deletion may be sent.
  expect(deletions).toEqual([]);
  mend();
  const read = await holdRequests(page, 'GET /kb/**');
  await trash();
  await expect(page).toHaveURL('/notes');
  // The reads are held, so the page must leave the tree without a new list from the server.
  await expect(books).toBeHidden();
  read();
  await press(page, 'Undo');
  await expect(books).toBeVisible();
  await expect(page.getByText('Moved to trash')).toBeHidden();

  await page.getByRole('link', { name: 'Trash' }).click();
  const flats = page.getByRole('listitem').filter({ hasText: 'Flats to view' });
  await expect(flats).toContainText('The move');
  await expectAccessible(page);
  await flats.getByRole('button', { name: 'Restore' }).click();
  await expect(flats).toBeHidden();
  // Another entry is left after the first is restored; only when that is gone, too, is the trash
  // empty.
  await press(page, 'Restore');
  await expect(page.getByText('Trash is empty.')).toBeVisible();
});

test('a phone has a sheet of pages, a way back, and the panels in its menu @phone', async ({
  signedIn: page,
}) => {
  await openNote(page, 'Measurements');
  await expect(page.getByRole('button', { name: 'History', exact: true })).toBeHidden();
  await press(page, 'Actions for Measurements');
  await page.getByRole('menuitem', { name: 'Links' }).click();
  await expect(page.getByLabel('Note links')).toContainText('Backlinks 2');

  await page.getByRole('button', { name: 'Pages', exact: true }).click();
  const sheet = page.getByRole('dialog', { name: 'Notes pages' });
  // The sheet opens at the level of the current page, here the pages below The move.
  await expect(sheet).toContainText('Notes / The move');
  await expect(sheet.getByRole('link', { name: 'Measurements' })).toHaveAttribute('aria-current');
  await expectAccessible(page);
  await page.goBack();
  await sheet.getByRole('button', { name: 'Notes', exact: true }).click();
  await sheet.getByLabel('Filter pages').fill('sardines');
  // Name and path are joined without a space in the text content: `Places to eat`, found in
  // `Lisbon / Days in town`.
  await expect(sheet.getByRole('link')).toHaveText('Places to eatLisbon / Days in town');
  await sheet.getByLabel('Filter pages').clear();
  await sheet.getByRole('button', { name: 'Sub-pages of Lisbon' }).click();
  await sheet.getByRole('button', { name: 'New sub-page' }).click();
  await expect(sheet).toBeHidden();
  await expect(titleOf(page)).toHaveValue('Untitled');
  // The link in the page's own trail proves that the new page was made below Lisbon.
  await page.getByRole('main').getByRole('link', { name: 'Lisbon' }).click();
  await expect(titleOf(page)).toHaveValue('Lisbon');
});

test('a long page scrolls under its top bar, without scrolling the window @everywhere', async ({
  signedIn: page,
}) => {
  await openNote(page, 'Bicycle', `${'A line.\n\n'.repeat(80)}The end.`);
  await page.getByText('The end.').scrollIntoViewIfNeeded();
  await expect(titleOf(page)).not.toBeInViewport();
  await expect(page.getByText('Saved', { exact: true })).toBeInViewport();
  // Zero means that the document is no taller than the window, so the 80 lines scroll in an area
  // of their own.
  expect(await page.evaluate(() => document.documentElement.scrollHeight - innerHeight)).toBe(0);
});

test('"Search or jump" finds and creates pages; so does Home', async ({ home: page }) => {
  const widget = page.getByRole('article', { name: 'Notes · Recent pages' });
  // The placeholder is replaced when the widget has loaded.
  await expect(() => widget.scrollIntoViewIfNeeded()).toPass();
  await expect(widget.getByRole('link', { name: /^Van quotes/ })).toContainText('in The move');
  await widget.getByRole('button', { name: 'New page' }).click();
  await expect(titleOf(page)).toHaveValue('Untitled');

  await page.keyboard.press('Control+k');
  await page.getByRole('option', { name: /^New page/ }).click();
  // `Untitled` is taken by the page made from the widget, so the next one gets a number.
  await expect(titleOf(page)).toHaveValue('Untitled 2');
  await page.keyboard.press('Control+k');
  await page.getByRole('dialog').getByRole('combobox').fill('tomatoes');
  // The page that has the word in its own name must come before `Planting plan`, which is found
  // without it.
  await expect(page.getByRole('group', { name: 'Pages' }).getByRole('option')).toContainText([
    /Tomatoes.*Notes · Garden \/ Planting plan/,
    'Planting plan',
  ]);
});

test('a page written by Ostrel in a chat appears in the notebook at once', async ({
  newcomer: page,
}) => {
  await page.goto('/notes');
  await page.getByRole('link', { name: 'Ask Ostrel to write one' }).click();
  await expect(boxOf(page)).toHaveValue('Help me write a page.');
  // The caret is put behind these words, once more in the next frame.
  await expect(boxOf(page)).toBeFocused();
  await page.evaluate(() => new Promise(requestAnimationFrame));
  await say(page, 'Write a page about camping\n- [ ] Stove');
  await expect(page.getByRole('main')).toContainText('“Camping” is in your notebook.');
  // Goes back without a reload, so the tree has to learn of the new page by itself.
  await page.goBack();
  await treeOf(page).getByRole('link', { name: 'Camping' }).click();
  await expect(page.getByLabel('Task: Stove')).not.toBeChecked();
});
