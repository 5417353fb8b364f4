/*
 * Walks through planning issues in a browser: board, backlog, calendar, overview, graph and
 * settings. The tests find things by role and label, and use requestElsewhere to read or change
 * server data behind the page's back. Requests are made to fail or wait before the action that
 * sends them, and the function that comes back ends the failure or lets the request go. The order
 * of these calls, and of going offline and online, therefore decides what a test proves. Many
 * checks first wait for a sign that the page has caught up, because a check that something is
 * hidden also passes on a page that has not drawn it yet.
 */
import type { Page } from '@playwright/test';
import type { Issue } from '#/apps/issues/records.ts';
import { failRequests, holdRequests, requestElsewhere, sentBodies } from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';

/**
 * The card is found through the link inside it, with the exact title, so an issue whose longer
 * title contains this one does not match.
 */
const card = (page: Page, name: string) =>
  page.getByRole('article').filter({ has: page.getByRole('link', { name, exact: true }) });
const area = (page: Page, name: string) => page.getByRole('group', { name, exact: true });
/**
 * Looks only inside main and for the whole name. A partial match would make "Add" also find "Add
 * issue type", and a click on two matches fails.
 */
const button = (page: Page, name: string) =>
  page.getByRole('main').getByRole('button', { name, exact: true });

test('cards move by dragging and by menu, and finished ones are cleared and restored', async ({
  signedIn: page,
}) => {
  await page.goto('/issues');
  const sections = page.getByRole('list', { name: 'Issues sections' });
  // The label and count of each section run together in the text: 10 issues on the board and 20 in
  // the backlog.
  await expect(sections).toContainText('Board10Backlog20');
  await expectAccessible(page);

  const read = () => requestElsewhere<Issue>(page, '/issues/api/issues/by-identifier/FLAT-5');
  // The page has already loaded this issue, so its copy now lacks the new description. The request
  // carries the whole issue, which is why it is read first and one field replaced.
  await requestElsewhere(page, 'PUT /issues/api/issues/5', {
    ...(await read()),
    description: 'Written in Chat',
  });
  await card(page, 'Pack the kitchen').dragTo(area(page, 'FLAT-1 Done'));
  await expect(area(page, 'FLAT-1 Done')).toContainText('Pack the kitchen');
  // The move must change the status without writing the page's older description back over the
  // newer one.
  await expect.poll(read).toMatchObject({ status_id: 3, description: 'Written in Chat' });
  // A finished issue no longer counts, so moving one card to Done takes the board from 10 to 9.
  await expect(sections).toContainText('Board9');

  await button(page, 'Move FLAT-10 to…').press('Enter');
  await page.getByRole('menuitem', { name: 'In progress' }).press('Enter');
  // The card is now in another area, and keyboard focus has to arrive there with it rather than be
  // lost.
  await expect(
    area(page, 'FLAT-1 In progress').getByRole('button', { name: 'Move FLAT-10 to…' }),
  ).toBeFocused();

  await button(page, 'Clear finished').click();
  await expect(page.getByText('4 finished issues cleared')).toBeVisible();
  await expect(card(page, 'Pack the books')).toBeHidden();
  await button(page, 'Undo').click();
  // A cancelled issue is among the four that were cleared, and undo brings it back with its own
  // status instead of a common one.
  await expect(card(page, 'Rent a storage room')).toContainText('Cancelled');

  // Several parents can carry this same label, so the first is taken. The button opens a dialog,
  // which names the number again before anything is staged.
  await button(page, '3 more in the backlog · Stage').first().click();
  await page.getByRole('button', { name: 'Stage 3 issues' }).click();
  await expect(page.getByText('3 issues staged')).toBeVisible();
  await expect(area(page, 'FLAT-1 To do')).toContainText('Clear the cellar');
});

test('an issue that was reopened elsewhere stays on the board, though it was cleared without a network', async ({
  signedIn: page,
}) => {
  const read = (identifier: string) =>
    requestElsewhere<Issue>(page, `GET /issues/api/issues/by-identifier/${identifier}`);
  await page.goto('/issues');
  // The board must be loaded before the network goes, as it could not be read afterwards.
  await button(page, 'Clear finished').waitFor();
  await page.context().setOffline(true);
  await button(page, 'Clear finished').click();
  await expect(card(page, 'Pack the books')).toBeHidden();
  // These reads and the change below reach the server while the page is offline. FLAT-4 takes over
  // the status of FLAT-7, which reopens it, while the page still has its clearing to send.
  const books = await read('FLAT-4');
  const { status_id } = await read('FLAT-7');
  await requestElsewhere(page, `PUT /issues/api/issues/${books.id}`, { ...books, status_id });

  await page.context().setOffline(false);
  // FLAT-16 is cleared by the same click, so its change on the server shows that the waiting
  // request has arrived. Checking FLAT-4 before that would pass without proving anything.
  await expect.poll(async () => (await read('FLAT-16')).staged).toBe(false);
  expect(await read('FLAT-4')).toMatchObject({ status_id, staged: true });
});

test('a branch that is staged without a network is said to be staged once it is', async ({
  signedIn: page,
}) => {
  await page.goto('/issues');
  await button(page, '3 more in the backlog · Stage').first().click();
  await page.context().setOffline(true);
  await page.getByRole('button', { name: 'Stage 3 issues' }).click();
  // The dialog closes without waiting for the network, but the message may not claim success yet.
  await expect(page.getByRole('dialog')).toBeHidden();
  await expect(page.getByText('3 issues staged')).toBeHidden();
  await page.context().setOffline(false);
  await expect(page.getByText('3 issues staged')).toBeVisible();
});

test('only the failed move is undone, and its error stays after later moves', async ({
  signedIn: page,
}) => {
  await page.goto('/issues');
  const mend = await failRequests(page, 'PUT /issues/api/issues/5');
  // The same request is both held and failed: it waits until letFirstGo is called and then fails.
  // That leaves time to make the second move while the first is still undecided.
  const letFirstGo = await holdRequests(page, 'PUT /issues/api/issues/5');
  const letSecondGo = await holdRequests(page, 'PUT /issues/api/issues/10');
  const done = area(page, 'FLAT-1 Done');
  await card(page, 'Pack the kitchen').dragTo(done);
  await card(page, 'Have the post forwarded').dragTo(done);
  letFirstGo();
  // The first card goes back while the second move is still on its way. Restoring the whole board
  // to its state before the first move would take the second card back too.
  await expect(area(page, 'FLAT-1 To do')).toContainText('Pack the kitchen');
  await expect(done).toContainText('Have the post forwarded');
  // The wait is set up before the second request is let go, since a quick answer could otherwise
  // be missed. The pattern needs a question mark after the slash, so it matches the list and not a
  // single issue.
  const readAgain = page.waitForResponse(/issues\/\?/);
  letSecondGo();
  await readAgain;
  // By now the later move is saved and the list has been read again, and neither may remove the
  // error of the first move.
  await expect(page.getByRole('alert')).toContainText('Could not save this change.');

  mend();
  // Making the failed move again with success is what takes the error away.
  await card(page, 'Pack the kitchen').dragTo(done);
  await expect(page.getByRole('alert')).toBeHidden();
});

test('a change that fails after Issues was left is reported by the shell', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/backlog');
  const mend = await failRequests(page, 'POST /issues/api/issues/stage');
  // Holding the request keeps its failure back until another app is on screen.
  const letGo = await holdRequests(page, 'POST /issues/api/issues/stage');
  await button(page, 'Stage FLAT-11').click();
  await page.getByRole('link', { name: 'Wallet', exact: true }).click();
  // The title shows that Issues has been left. Letting the request go sooner could have the
  // failure reported inside Issues instead.
  await expect(page).toHaveTitle('Wallet — Ostrel');
  letGo();
  await expect(page.getByText('Could not save a change in Issues.')).toBeVisible();
  mend();
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect(page.getByText('Could not save a change in Issues.')).toBeHidden();
  // A fresh load takes the board from the server, so the card proves that the retry was saved and
  // not just shown.
  await page.goto('/issues');
  await expect(card(page, 'Register the new address')).toBeVisible();
});

test('the backlog is sorted by keyboard and by dragging, and keeps its filters', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/backlog?project=2');
  const list = page.getByRole('list', { name: 'Backlog issues' });
  const rows = list.getByRole('link');
  // The full stop ends the identifier: names match by part, and without it DAY-4 would also match
  // DAY-40.
  const handle = (identifier: string) =>
    list.getByRole('button', { name: `Reorder ${identifier}.` });
  await handle('DAY-4').press('Alt+ArrowDown');
  // The titles must appear in this order, though other rows may stand between or after them.
  await expect(rows).toContainText(['Lisbon', 'Find a room', 'Compare night', 'Portuguese']);
  await expect(handle('DAY-4')).toBeFocused();
  // Waits until the list has finished its work on the first move before the next one starts.
  await expect(list).toHaveAttribute('aria-busy', 'false');
  await page.getByLabel('Issue title').focus();
  // Dropping 4 pixels below the top edge of the first row aims at the place before it, not after
  // it.
  await handle('DAY-8').dragTo(list.getByRole('listitem').first(), {
    targetPosition: { x: 300, y: 4 },
  });
  await expect(rows.first()).toContainText('three bicycles');

  await page.getByLabel('Issue title').fill('Oil the chain');
  await page.keyboard.press('Enter');
  await expect(rows.last()).toContainText('Oil the chain');
  await expect(page.getByLabel('Issue title')).toBeEmpty();
  await expectAccessible(page);

  // The space at the end is deliberate. It has to survive in the field and in the address, where
  // it becomes "the+", or typing a second word would be disturbed.
  await page.getByLabel('Search the backlog').pressSequentially('the ');
  await button(page, 'Filters').click();
  await page.getByRole('menuitemcheckbox', { name: 'High' }).click();
  await page.keyboard.press('Escape');
  await expect(rows).toHaveText([/tax return/]);
  // The handle worked with the project filter alone, but with a search and a priority it is
  // disabled.
  await expect(handle('DAY-7')).toBeDisabled();
  await page.getByRole('link', { name: 'History' }).click();
  // All three filters go along to the history: the project from the address, the search and the
  // priority.
  await expect(page).toHaveURL('/issues/history?project=2&search=the+&priority=high');
  await expect(page.getByLabel('Search closed issues')).toHaveValue('the ');
  await button(page, 'Reopen').click();
  // The reopened issue was the one match, so the list of closed issues is now empty under the same
  // filters.
  await expect(page.getByText('No issues match')).toBeVisible();
});

test('a new issue starts from its template, also in an archived project @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/issues?project=4');
  // The bodies are counted over the whole test: sent[0] is the try with the bad time, sent[1] the
  // corrected one and sent[2] the issue added from the backlog.
  const sent = sentBodies(page, 'POST /issues/api/issues/');
  await button(page, 'New issue').click();
  const dialog = page.getByRole('dialog');
  await expect(dialog.getByLabel('Project', { exact: true })).toHaveValue('4');
  await dialog.getByLabel('Title').fill(' Mend the fence ');
  await dialog.getByRole('button', { name: 'Repair' }).click();
  await expect(dialog.getByLabel('Description')).toHaveValue(/What is broken/);
  await dialog.getByLabel('Description').fill('Two boards');
  // Closing the dialog keeps the draft. The title is not typed again below, yet the issue is
  // created with it.
  await page.keyboard.press('Escape');
  await button(page, 'New issue').click();
  // The description was changed by hand, so choosing another type may not replace it with that
  // type's template.
  await dialog.getByRole('button', { name: 'Idea' }).click();
  await expect(dialog).toContainText('Your text was kept when the type changed.');
  // Not to the button beside it, which would replace the text.
  await dialog.getByLabel('Description').press('Tab');
  await expect(dialog.getByRole('button', { name: 'Create issue' })).toBeFocused();
  await dialog.getByLabel('Date (optional)').fill('2026-03-20');
  // A time without leading zeros is refused when the form is sent, not while it is typed.
  await dialog.getByLabel('Time (24-hour, optional)').fill('9:5');
  await dialog.getByLabel('Stage it now').check();
  await expectAccessible(page);
  await dialog.getByRole('button', { name: 'Create issue' }).click();
  await expect(dialog.getByRole('alert')).toHaveText('Enter the time as HH:MM.');
  // Only the date is emptied and "9:5" stays in its field. A time without a date is not used, so
  // the body carries null and the issue is accepted.
  await dialog.getByLabel('Date (optional)').fill('');
  await dialog.getByRole('button', { name: 'Create issue' }).click();
  await expect(card(page, 'Mend the fence')).toContainText('PLOT-5');
  await expect
    .poll(() => sent[1])
    .toMatchObject({
      name: 'Mend the fence',
      description: 'Two boards',
      scheduled_time: null,
    });

  await page.goto('/issues/backlog?project=99');
  await page.getByLabel('Project for the new issue').selectOption('Everyday');
  await page.getByLabel('Issue title').fill('Buy nails');
  await button(page, 'Add').click();
  // The project chosen in the form is sent, not the 99 from the address.
  await expect.poll(() => sent[2]).toMatchObject({ name: 'Buy nails', project_id: 2 });
});

test('calendar, overview and graph show the same issues in their own ways', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/calendar');
  // The title and the progress below it run together in the text, hence "results1 of 4 done".
  await expect(page.getByRole('gridcell', { name: 'Tue 17 Mar' })).toContainText(
    '10:30 Family doctor: results1 of 4 done',
  );
  await expectAccessible(page);
  await page.getByRole('link', { name: /After the move/ }).click();
  await page.getByRole('link', { name: 'Overview' }).click();
  await expect(
    page.getByRole('region', { name: 'Recent activity' }).getByRole('listitem'),
  ).toHaveCount(10);
  await expectAccessible(page);
  await page
    .getByRole('region', { name: 'Status' })
    .getByRole('link', { name: 'Cancelled' })
    .click();
  // The link in the status chart leads to a list with just the cancelled issues, three in number.
  await expect(page.getByRole('heading', { name: 'All issues · 3' })).toBeVisible();
  await expectAccessible(page);

  await page.getByRole('link', { name: 'Graph' }).click();
  await page.getByRole('button', { name: 'Pack the old flat' }).click();
  const parent = page.getByLabel('Parent of FLAT-2');
  await expect(parent).not.toContainText('Pack the kitchen');
  await parent.selectOption({ label: 'FLAT-13 · Make it a home' });
  await expectAccessible(page);
  await page.getByRole('link', { name: 'Open issue page' }).click();
  // The page of FLAT-2 now names its new parent, so the choice made in the graph was taken over.
  // The link back leads to the graph because the issue was opened from there.
  await expect(page.getByRole('banner').getByRole('link', { name: 'FLAT-13' })).toBeVisible();
  await expect(page.getByRole('link', { name: '← Graph' })).toBeVisible();
});

test('the lists of the overview stay in place when its charts can not be read', async ({
  signedIn: page,
}) => {
  const overview = 'GET /issues/api/overview';
  await failRequests(page, overview, { status: 500 });
  const go = await holdRequests(page, overview);
  await page.goto('/issues/overview');
  const list = page.getByRole('region', { name: 'In progress' });
  const top = async () => (await list.boundingBox())?.y;
  await expect(page.getByText('Loading overview…')).toBeVisible();
  // The position is measured while the charts are still loading, which is why their request is
  // held until go is called.
  const before = await top();
  go();
  await expect(page.getByText('Could not load overview.')).toBeVisible();
  // An error that took more or less room than the loading text would push the list up or down.
  expect(await top()).toBe(before);
});

test('the calendar says that it is read once more, and moves nothing for that', async ({
  signedIn: page,
}) => {
  const mend = await failRequests(page, 'GET /issues/api/issues/dated', { status: 500 });
  await page.goto('/issues/calendar');
  const again = page.getByRole('button', { name: 'Try again' });
  await expect(again).toBeVisible();
  const toBook = page.getByRole('region', { name: 'Appointments to book' });
  const before = await toBook.boundingBox();
  mend();
  // This request is never let go, so the calendar stays in its loading state while the box is
  // measured.
  await holdRequests(page, 'GET /issues/api/issues/dated');
  await again.click();
  await expect(page.getByText('Loading calendar…')).toBeVisible();
  // Compares the size as well as the position with those under the error message.
  expect(await toBook.boundingBox()).toEqual(before);
});

test('a visit that was moved is on its new day in the calendar, though that can’t be read again', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/calendar');
  const visit = page.getByRole('link', { name: /^10:30 Family doctor: results/ });
  await visit.click();
  // The failure begins after the calendar has been read once. From here on it can only show what
  // it already knows plus the change made below.
  await failRequests(page, 'GET /issues/api/issues/dated', { status: 500 });
  await button(page, 'Move').click();
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel('New date').fill('2026-03-19');
  // The wait comes before the key press because leaving the date field is what saves it.
  const saved = page.waitForResponse('**/when');
  await page.keyboard.press('Tab');
  await saved;
  await expect(dialog.getByText('Saving date…')).toBeHidden();
  await page.keyboard.press('Escape');
  // Going back stays within the running app. The calendar has no fresh dates to draw on, so the
  // move itself must have updated those it holds.
  await page.goBack();
  // The link is looked for inside the new day, so a visit left on its old day would not pass.
  await expect(page.getByLabel('Thu 19 Mar', { exact: true }).locator(visit)).toBeVisible();
});

test('a visit that was deleted is gone from Home, though its dates can’t be read again', async ({
  home,
}) => {
  const visit = home.getByRole('link', { name: /Blood test/ });
  await visit.click();
  await failRequests(home, 'GET /issues/api/issues/dated', { status: 500 });
  await home.getByRole('main').getByText('More', { exact: true }).click();
  await button(home, 'Delete issue').click();
  await home.getByRole('dialog').getByRole('button', { name: 'Delete issue' }).click();
  // After deleting, the app goes to the calendar, although the visit was opened from Home.
  await expect(home).toHaveURL('/issues/calendar');
  await home.getByRole('link', { name: 'Home' }).first().click();
  // Another entry shows that Home has been drawn. Without this wait the next check could pass
  // before the list is there.
  await expect(home.getByRole('link', { name: /Book a van/ })).toBeVisible();
  await expect(visit).toBeHidden();
});

test('titles keep enough space in a small window beside the sidebar', async ({
  signedIn: page,
}) => {
  await page.setViewportSize({ width: 768, height: 800 });
  for (const [screen, name] of [
    ['backlog', 'Move to the harbour'],
    ['history', 'Pack the books'],
  ]) {
    await page.goto(`/issues/${screen}`);
    const title = await page.getByRole('main').getByRole('link', { name }).boundingBox();
    // A title squeezed into a narrow column would wrap over many lines and grow beyond 50 pixels.
    expect(title?.height).toBeLessThan(50);
  }
  await page.goto('/issues');
  const cancelled = page.getByRole('article').filter({ hasText: 'Cancelled' });
  await cancelled.hover();
  // Content wider than its card gives a positive number: 210 pixels in a card of 200 gives 10. It
  // is measured under the pointer, so whatever hovering shows counts too.
  const overhang = await cancelled.evaluate((card) => card.scrollWidth - card.clientWidth);
  expect(overhang).toBe(0);
});

test('a phone shows one column, four weeks and the graph as a list @phone', async ({
  signedIn: page,
}) => {
  await page.goto('/issues');
  await expect(card(page, 'Pack the kitchen')).toBeVisible();
  // A phone shows one status at a time, so choosing Done takes the card in another column off the
  // screen.
  await area(page, 'Board column').getByRole('button', { name: 'Done' }).click();
  await expect(card(page, 'Pack the kitchen')).toBeHidden();
  await expect(button(page, 'Clear finished')).toBeVisible();

  await page.goto('/issues/calendar');
  await button(page, 'Wed 11 Mar · 1 entry').click();
  await expect(page.getByRole('list', { name: 'Calendar entries' }).getByRole('link')).toHaveText([
    /Blood test/,
  ]);
  await expectAccessible(page);

  await page.goto('/issues/graph');
  await expect(page.getByRole('region', { name: 'Issue dependencies' })).toContainText(
    'Parent · Move to the harbour',
  );
  await button(page, 'Graph').click();
  await page.getByRole('button', { name: 'Move to the harbour' }).click();
  // Here a tap in the graph opens the issue at once, while the wide layout first offers a link to
  // its page.
  await expect(page).toHaveURL('/issues/FLAT-1');
});

test('it is said why a project could not be archived, though its row went with it', async ({
  newcomer: page,
}) => {
  const boat = { name: 'Boat', key: 'BT', icon: null, color: null };
  const { id } = await requestElsewhere<{ id: number }>(page, 'POST /issues/api/projects/', boat);
  await page.goto('/issues/settings');
  await button(page, 'Archive').waitFor();
  // The page has read the project by now and still offers to archive it, though the server has
  // none left.
  await requestElsewhere(page, `DELETE /issues/api/projects/${id}`);
  await button(page, 'Archive').click();
  await expect(button(page, 'Archive')).toBeHidden();
  // The row is gone, so an error shown in it would vanish too. It stands in a region of its own
  // and names the project.
  await expect(page.getByRole('region', { name: 'Not saved' })).toContainText(
    'Could not archive Boat.',
  );
});

test('a new project gets the key that another one has just given up, both without a network', async ({
  newcomer: page,
}) => {
  const boat = { name: 'Boat', key: 'BT', icon: null, color: null };
  await requestElsewhere(page, 'POST /issues/api/projects/', boat);
  await page.goto('/issues/settings');
  await button(page, 'Rename').waitFor();
  const key = page.getByRole('dialog').getByLabel('Key');
  // Both changes are made offline and have to wait. The order matters once they are sent, because
  // BT is free only after Boat has become BOAT.
  await page.context().setOffline(true);
  await button(page, 'Rename').click();
  await key.fill('BOAT');
  await page.keyboard.press('Enter');
  await expect(key).toBeHidden();
  await button(page, 'New project').click();
  await page.getByLabel('Project name').fill('Boots');
  await key.fill('BT');
  await page.keyboard.press('Enter');
  await expect(page.getByText('(2 changes)')).toBeVisible();
  await page.context().setOffline(false);
  await expect(page.getByText('(2 changes)')).toBeHidden();
  const read = () => requestElsewhere<object[]>(page, 'GET /issues/api/projects/');
  // The list must hold exactly these two projects in this order, so a lost or doubled change fails
  // here.
  await expect.poll(read).toMatchObject([{ key: 'BOAT' }, { name: 'Boots', key: 'BT' }]);
});

test('what was added, ticked and deleted stays so, though the list can’t be read again', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/settings');
  await button(page, 'Add issue type').click();
  // Only reads fail, so the new type itself can still be saved. The dialog is opened first because
  // the page needs its data for that.
  const mend = await failRequests(page, 'GET /issues/**', { status: 500 });
  await page.getByRole('dialog').getByLabel('Name').fill('Errand');
  await page.keyboard.press('Enter');
  // The error proves that reading again was tried and failed, so the new type below can't come
  // from a fresh list.
  await expect(page.getByText('Could not load issues.')).toBeVisible();
  await expect(button(page, 'Edit Errand')).toBeVisible();
  // The pattern also covers the address of the next page, which could not be opened while it
  // fails.
  mend();

  await page.goto('/issues/FLAT-1');
  const title = page.getByLabel('Sub-issue title');
  await title.waitFor();
  const mendAgain = await failRequests(page, 'GET /issues/**', { status: 500 });
  const tick = page.getByLabel('Done: Have the post forwarded');
  await tick.check();
  await expect(page.getByText('Could not load issues.')).toBeVisible();
  await title.fill('Oil the hinges');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('link', { name: 'Oil the hinges' })).toBeVisible();
  // The tick was made before the sub-issue was added, and neither the failed reads nor that second
  // change may undo it.
  await expect(tick).toBeChecked();
  mendAgain();

  await page.goto('/issues/backlog');
  const listed = page.getByRole('main').getByRole('link', { name: 'Try out three bicycles' });
  await listed.click();
  await page.getByText('More properties', { exact: true }).click();
  await failRequests(page, 'GET /issues/**', { status: 500 });
  await button(page, 'Delete issue').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete issue' }).click();
  await expect(page.getByText('Could not load issues.')).toBeVisible();
  // The deleted issue was opened from the backlog, so that is where the app returns, with the row
  // gone from the list it already had.
  await expect(page).toHaveURL('/issues/backlog');
  await expect(listed).toBeHidden();
});

test('issues that are added in a row are sent, though the list is still being read', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/backlog');
  const title = page.getByLabel('Issue title');
  await title.waitFor();
  // The list has been read once, and later reads now hang for good. An issue that waited for the
  // list after the one before it would never be sent.
  await holdRequests(page, 'GET /issues/api/issues/');
  const sent = sentBodies(page, 'POST /issues/api/issues/');
  for (const name of ['Tea', 'Jam']) {
    await title.fill(name);
    await page.keyboard.press('Enter');
  }
  await expect.poll(() => sent).toMatchObject([{ name: 'Tea' }, { name: 'Jam' }]);
});

test('a new date is in the calendar when its dialog closes', async ({ signedIn: page }) => {
  await page.goto('/issues/calendar');
  await button(page, 'Add calendar entry').click();
  const answer = await holdRequests(page, 'GET /issues/api/issues/dated');
  await page.getByLabel('Title').fill('Buy tea');
  await page.getByLabel('Date (optional)').fill('2026-03-12');
  // Recording begins after the calendar's first read, so what arrives here is the read that
  // follows creating the issue.
  const reads = sentBodies(page, 'GET /issues/api/issues/dated');
  await page.getByRole('button', { name: 'Create issue' }).click();
  await expect.poll(() => reads).not.toEqual([]);
  // The answer comes half a second after it was asked for. A dialog that closed without waiting
  // for it would be gone well before the entry is there.
  setTimeout(answer, 500);
  await page.getByRole('dialog').waitFor({ state: 'hidden' });
  // The text is read once, without the retries of toContainText, so the entry must be there at the
  // moment the dialog has closed.
  expect(await page.getByRole('gridcell', { name: 'Thu 12 Mar' }).innerText()).toContain('tea');
});

test('an issue that was deleted elsewhere does not come back with an older list of its project', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/backlog?project=2');
  const link = (name: string) => page.getByRole('main').getByRole('link', { name });
  const project = page.getByLabel('Filter by project');
  // The list of this one project is now known to the page, with the issue still in it. That is the
  // older list which may not bring it back.
  await link('Try out three bicycles').waitFor();
  await project.selectOption('');
  await requestElsewhere(page, 'DELETE /issues/api/issues/33');
  // Staging some issue makes the page read its list again, and that is how it learns of the
  // deletion.
  await page
    .getByRole('main')
    .getByRole('button', { name: /^Stage/ })
    .first()
    .click();
  await expect(link('Try out three bicycles')).toBeHidden();
  // With the read held, switching back to the project can show only what the page already holds.
  await holdRequests(page, 'GET /issues/api/issues/');
  await project.selectOption('2');
  // An issue of another project disappears once the filter has taken effect. Only then does the
  // absence of the deleted one mean something.
  await expect(link('Register the new address')).toBeHidden();
  await expect(link('Try out three bicycles')).toBeHidden();
});

test('a newcomer sets up a project and a type, and can undo archiving it', async ({
  newcomer: page,
}) => {
  const mend = await failRequests(page, 'GET /issues/api/statuses/', { status: 500 });
  await page.goto('/issues/backlog');
  await expect(page.getByRole('alert')).toContainText('Could not load issues.');
  mend();
  await button(page, 'Try again').click();
  // The same link is offered twice, on the empty backlog and in the dialog for a new issue, so
  // both are found with this name.
  const toSettings = { name: 'Create a project in Settings' };
  await expect(page.getByRole('link', toSettings)).toBeVisible();
  await button(page, 'New issue').click();
  const dialog = page.getByRole('dialog');
  await dialog.getByRole('link', toSettings).click();

  await button(page, 'New project').click();
  await dialog.getByLabel('Project name').fill('Boat');
  await dialog.getByLabel('Key').fill('b');
  // A key of one letter is too short. Two are enough, and small letters are turned into capitals,
  // as "BT" shows below.
  await expect(dialog.getByRole('button', { name: 'Create project' })).toBeDisabled();
  await dialog.getByLabel('Key').fill('bt');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('region', { name: 'Projects' })).toContainText('BoatBT0 open');

  await button(page, 'Archive').click();
  await expect(page.getByText('Boat archived')).toBeVisible();
  // Undo restores the project through this request, whose star stands for its number. The failure
  // is set after archiving and ended before the retry.
  const letRestore = await failRequests(page, 'POST /issues/api/projects/*/archive');
  await button(page, 'Undo').click();
  await expect(page.getByText('Could not restore Boat.')).toBeVisible();
  letRestore();
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect(button(page, 'Archive')).toBeVisible();

  await button(page, 'Add issue type').click();
  await expect(dialog).toContainText('New issues start with this text.');
  await dialog.getByLabel('Type name').fill('Chore');
  await dialog.getByRole('button', { name: 'Create type' }).click();
  await expect(dialog).toBeHidden();
  await expectAccessible(page);
  await button(page, 'Delete Chore').click();
  await dialog.getByRole('button', { name: 'Delete type' }).click();
  // The name must be gone from the whole page, not just from its row.
  await expect(page.getByText('Chore')).toHaveCount(0);
});
