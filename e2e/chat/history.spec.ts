/*
 * Drives the chat history in a real browser: finding chats, renaming, settling, archiving and
 * dragging them, the menu of an open chat's title, the phone sheet and the home widgets. The tests
 * begin from the `signedIn` page and rely on its chats by title and on the counts beside the list
 * names. Functions returned by `failRequests` and `holdRequests` end the failure or let the held
 * requests go on, so a test can look at the page before, during and after an answer.
 * `requestElsewhere` changes or reads chats without using the page's own controls, as another
 * device would. Many tests go offline only once the menu or dialog they need is open.
 */
import type { Page } from '@playwright/test';
import type { ChatSession } from '#/apps/chat/records.ts';
import { failRequests, holdRequests, requestElsewhere, sentBodies } from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';
import { chatId, fingerOn, projectId } from './lists.ts';

const history = (page: Page) => page.getByRole('navigation', { name: 'Chat history' });
/**
 * A string matches any part of the accessible name and ignores case, so 'Boxes' would also find
 * “How many boxes”. Tests that must tell an old title from a new one pass an anchored pattern such
 * as /^Boxes/. Links to lists and projects are found this way too, with their count, as in 'Lisbon
 * 4'.
 */
const row = (page: Page, name: string | RegExp) => history(page).getByRole('link', { name });
/**
 * The exact match keeps 'New project' apart from 'New project…', and 'Dismiss' apart from 'Dismiss
 * notification'.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
/**
 * Matches part of the name, because an entry's name can carry more than its action, such as the
 * current project or the reason why it is disabled.
 */
const entry = (page: Page, name: string) => page.getByRole('menuitem', { name });
const updated = (page: Page) => page.getByText('Chat updated');

test('the sidebar finds a chat by its day, its text and its project', async ({
  signedIn: page,
}) => {
  await page.goto('/chat/settled');
  // An array must match the headings in number and order, so an additional or missing group fails
  // here as well. Before last week, the groups are months.
  await expect(history(page).getByRole('heading', { level: 3 })).toHaveText([
    'Today',
    'Yesterday',
    'Last week',
    'March',
    'February',
  ]);
  await expect(row(page, 'A room in Alfama').getByRole('img', { name: 'Working' })).toBeVisible();
  await expect(row(page, 'Two receipts Waiting for you')).toBeVisible();
  await expectAccessible(page);

  const search = page.getByRole('searchbox', { name: 'Search chats', exact: true });
  const results = page.getByRole('region', { name: 'Search results' });
  // The odd capitals check that case makes no difference to the search.
  await search.fill('job SEARCH');
  await expect(results.getByRole('link')).toHaveCount(3);
  await search.fill('xylophone');
  await expect(results).toContainText('No matching chats.');
  // These words are not in the title of the chat that is found, so the match has to come from the
  // text of its messages.
  await search.fill('a good lock');
  await results.getByRole('link', { name: 'The flat at the harbour' }).click();
  await expect(row(page, 'The flat at the harbour')).toHaveAttribute('aria-current', 'page');
  await expect(page.getByRole('banner').getByRole('link', { name: 'The move' })).toBeVisible();

  // The same kind of search, by keyboard: the shortcut opens a combobox whose options lead to the
  // chats.
  await page.keyboard.press('Control+k');
  await page.getByRole('combobox').fill('wall paint');
  await page.getByRole('option', { name: 'Two receipts' }).click();
  await expect(page.getByRole('heading', { level: 1, name: 'Two receipts' })).toBeVisible();
});

test("an error for chats that can't be loaded stays while they are requested again", async ({
  signedIn: page,
}) => {
  // Set up before the page is opened, so that the very first load of the list fails and there are
  // no earlier chats to show.
  const mend = await failRequests(page, 'GET /ai/chat/sessions');
  await page.goto('/chat/settled');
  await expect(history(page).getByRole('alert')).toContainText('Could not load or update chats.');
  // Holding the next request keeps the page in the state between asking again and getting an
  // answer. Without it the alert could be checked before or after that moment.
  const release = await holdRequests(page, 'GET /ai/chat/sessions');
  await page.waitForRequest('**/ai/chat/sessions');
  await expect(history(page).getByRole('alert')).toBeVisible();
  await expect(page.getByRole('main').getByRole('alert')).toHaveText('Could not load chats.');
  // The failure has to end before the held request is let go, otherwise the request could still
  // run into it.
  await mend();
  release();
  await expect(row(page, 'How many boxes')).toBeVisible();
  await expect(page.getByRole('alert')).toHaveCount(0);
  // Now the list fails after it was loaded once. The alert must also show while the sidebar is
  // being searched.
  await failRequests(page, 'GET /ai/chat/sessions');
  await page.getByRole('searchbox', { name: 'Search chats', exact: true }).fill('a good lock');
  await expect(history(page).getByRole('alert')).toBeVisible();
});

test('a failed rename can be retried while its row comes and goes, and the focus returns', async ({
  signedIn: page,
}) => {
  // `as const` keeps the template literal type, which a plain string would lose, for the `PATCH
  // ${path}` calls below.
  const path = `/ai/chat/sessions/${await chatId(page, 'How many boxes')}` as const;
  await page.goto('/chat/archived');
  await row(page, 'How many boxes').press('Shift+F10');
  await expect(entry(page, 'Move to project The move')).toBeVisible();
  // The next key press goes to whatever has the focus, so the menu can only be opened again by
  // keyboard if Escape gave the focus back to the row.
  await page.keyboard.press('Escape');
  await expect(row(page, 'How many boxes')).toBeFocused();
  await page.keyboard.press('ContextMenu');
  await entry(page, 'Rename').click();

  // A title of nothing but spaces counts as empty and can't be saved.
  await page.getByLabel('Chat title').fill('  ');
  await expect(button(page, 'Save')).toBeDisabled();
  await page.getByLabel('Chat title').fill('Boxes');
  await page.keyboard.press('Escape');
  await page.keyboard.press('ContextMenu');
  await entry(page, 'Rename').click();
  // A title that was never saved doesn't come back.
  await expect(page.getByLabel('Chat title')).toHaveValue(/^How many boxes/);
  await page.getByLabel('Chat title').fill('Boxes');
  const mend = await failRequests(page, 'PATCH /ai/chat/sessions/*');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('dialog').getByRole('alert')).toHaveText(
    'Could not update this chat.',
  );
  mend();

  // The rename dialog is still open. A locator by attribute and text finds the row even if the
  // page behind the dialog is hidden from queries by role.
  const hidden = page.locator('[data-chat-row]', { hasText: 'How many boxes' });
  // Settling the chat elsewhere takes its row out of the sidebar, and setting it to done brings it
  // back. The dialog has to outlive the row from which it was opened.
  await requestElsewhere(page, `PATCH ${path}`, { status: 'settled' });
  await expect(hidden).toHaveCount(0);
  await requestElsewhere(page, `PATCH ${path}`, { status: 'done' });
  await expect(hidden).toHaveCount(1);
  await button(page, 'Save').click();
  // The focus must land on the row that came back, under its new title, since the one that had the
  // focus before is gone.
  await expect(row(page, /^Boxes/)).toBeFocused();
  await expect(updated(page)).toBeHidden();
});

test('a name given without a network does not replace a newer one unasked', async ({
  signedIn: page,
}) => {
  const path = `/ai/chat/sessions/${await chatId(page, 'How many boxes')}` as const;
  await page.goto('/chat/archived');
  await row(page, 'How many boxes').click({ button: 'right' });
  await entry(page, 'Rename').click();
  await page.getByLabel('Chat title').fill('Older');
  // The dialog is filled in first, so that only the saving happens without a network.
  await page.context().setOffline(true);
  await page.keyboard.press('Enter');
  // The new title shows at once, although it can't have reached the server yet.
  await expect(row(page, /^Older/)).toBeVisible();
  // This gets through while the page is offline, which makes “Newer” the later change on the
  // server.
  await requestElsewhere(page, `PATCH ${path}`, { title: 'Newer' });
  await page.context().setOffline(false);
  // Back online, the server's title wins over the waiting one. The user is told and has to press
  // Retry before “Older” replaces it.
  await expect(row(page, /^Newer/)).toBeVisible();
  const notice = page.getByRole('region', { name: 'Not saved' });
  await expect(notice).toContainText('It now reads: “Newer”');
  await notice.getByRole('button', { name: 'Retry' }).click();
  await expect(row(page, /^Older/)).toBeVisible();
});

test('a chat that was archived without a network while it worked is archived after its reply', async ({
  signedIn: page,
}) => {
  await page.goto('/chat/archived');
  await row(page, 'A room in Alfama').click({ button: 'right' });
  // The menu has to be open before the network goes away.
  await entry(page, 'Archive').waitFor();
  await page.context().setOffline(true);
  await entry(page, 'Archive').click();
  await expect(row(page, 'A room in Alfama')).toBeHidden();
  // Lets the page believe that the reply has ended: each list of chats is fetched for real, and
  // its “working” states are turned into “done”. The pattern ends at `sessions`, so requests for a
  // single chat, such as the PATCH awaited below, pass untouched.
  await page.route('**/ai/chat/sessions', async (route) => {
    const response = await route.fetch();
    const text = (await response.text()).replaceAll('"working"', '"done"');
    await route.fulfill({ response, body: text });
  });
  // Waiting starts before the network returns, because the PATCH may follow at once and would be
  // missed otherwise.
  const archived = page.waitForResponse((one) => one.request().method() === 'PATCH');
  await page.context().setOffline(false);
  expect((await archived).ok()).toBe(true);
});

test('two titles in a row, given without a network and with a space behind them, are sent as typed', async ({
  signedIn: page,
}) => {
  await page.goto('/chat/archived');
  const rename = async (from: string, to: string) => {
    await row(page, from).press('Shift+F10');
    await entry(page, 'Rename').click();
    await page.getByLabel('Chat title').fill(to);
    await button(page, 'Save').click();
    await expect(row(page, to)).toBeVisible();
  };
  // This rename happens online and before the recording starts, so it is not among the bodies
  // expected at the end.
  await rename('How many boxes', 'Boxes');
  const sent = sentBodies(page, 'PATCH /ai/chat/sessions/*');
  await page.context().setOffline(true);
  // The spaces are part of the test. The row is still found as “Crates”, since white space around
  // an accessible name is ignored.
  await rename('Boxes', ' Crates ');
  await rename('Crates', 'Bags ');
  await page.context().setOffline(false);
  // Both titles must arrive, in the order in which they were given and with their spaces. Sending
  // only the last one would fail, and so would trimming.
  await expect.poll(() => sent).toEqual([{ title: ' Crates ' }, { title: 'Bags ' }]);
});

test('a settled chat disappears at once, and comes back with an error if that fails', async ({
  signedIn: page,
}) => {
  await page.goto('/chat/archived');
  const mend = await failRequests(page, 'PATCH /ai/chat/sessions/*');
  // Together with the failure above, this makes the PATCH wait first and fail only when `go` is
  // called, which leaves time to look at the row in between.
  const go = await holdRequests(page, 'PATCH /ai/chat/sessions/*');
  const settle = async () => {
    await row(page, 'How many boxes').hover();
    await button(page, 'Settle How many boxes').click();
    await expect(row(page, 'How many boxes')).toBeHidden();
  };
  await settle();
  // While the PATCH is held, the server still lists the chat as open. The first answer may belong
  // to a request from before the click, so a second one is awaited too: neither may bring the row
  // back.
  for (const _poll of [1, 2]) await page.waitForResponse('**/ai/chat/sessions');
  // With a timeout of 1 ms this looks at the present state. A longer one would also accept a row
  // that came back briefly and vanished again.
  await expect(row(page, 'How many boxes')).toBeHidden({ timeout: 1 });
  go();
  await expect(history(page).getByRole('alert')).toHaveText('Could not settle this chat.');
  mend();
  await settle();
  // The count on the link shows that the second attempt was taken over.
  await expect(row(page, 'Settled 6')).toBeVisible();
  await expect(updated(page)).toBeHidden();

  // A chat that is still being worked on can be neither settled nor given another model. The first
  // entry gives the reason in its name.
  await row(page, 'A room in Alfama').click({ button: 'right' });
  await expect(entry(page, 'Settle Not while Ostrel works')).toBeDisabled();
  await expect(entry(page, 'Model')).toBeDisabled();
});

test('a drop can be undone from another screen, unless the chat has changed since', async ({
  signedIn: page,
}) => {
  const id = await chatId(page, 'Two receipts');
  // The tall window gives the sidebar room for the dragged row and its targets.
  await page.setViewportSize({ width: 1280, height: 1400 });
  await page.goto('/chat/archived');
  const mend = await failRequests(page, 'POST /ai/chat/sessions/batch', { status: 500 });
  await row(page, 'Two receipts').dragTo(row(page, 'Lisbon 4'));
  const failure = page.getByRole('banner').getByRole('alert');
  await expect(failure).toContainText('Could not load or update chats.');
  mend();
  // Recording starts after the failed drop, so that one is not in the list below.
  const sent = sentBodies(page, 'POST /ai/chat/sessions/batch');
  // The chat already is in Unfiled, so this drop must not send anything: the expected list holds
  // just the move to Lisbon.
  await row(page, 'Two receipts').dragTo(row(page, /^Unfiled/));
  await row(page, 'Two receipts').dragTo(row(page, 'Lisbon 4'));
  // Opening the project does two things: its count, now 5 instead of 4, proves the move, and the
  // Undo below is pressed on another screen than the one where the chat was dropped.
  await row(page, 'Lisbon 5').click();
  await expect
    .poll(() => sent)
    .toEqual([{ session_ids: [id], project_id: await projectId(page, 'Lisbon') }]);
  await button(page, 'Undo').click();
  await expect(row(page, 'Lisbon 4')).toBeVisible();
  await expect(updated(page)).toBeHidden();

  await row(page, 'Two receipts').dragTo(row(page, /^Archived/));
  await expect(updated(page)).toBeVisible();
  // Pinning the chat elsewhere after the drop makes it newer than the state that Undo would
  // restore, so the undo has to be refused.
  await requestElsewhere(page, `PATCH /ai/chat/sessions/${id}`, { pinned: true });
  await button(page, 'Undo').click();
  await expect(page.getByText('This change could not be undone.')).toBeVisible();
  await button(page, 'Dismiss notification').click();
  await expect(button(page, 'Undo')).toBeHidden();
});

test('the title’s menu moves a chat to a new project and changes its model', async ({
  signedIn: page,
}) => {
  await page.goto(`/chat/${await chatId(page, 'Two receipts')}`);
  const title = page.getByRole('banner').getByRole('button', { name: 'Two receipts' });
  const created = sentBodies(page, 'POST /ai/chat/projects');
  await title.click();
  await entry(page, 'Move to project Unfiled').click();
  // The project in which the chat already is can't be chosen.
  await expect(button(page, 'Unfiled')).toBeDisabled();
  await button(page, 'New project…').click();
  await expect(page.getByLabel('Name')).toBeFocused();
  await page.getByLabel('Name').fill('Money');
  // Only the move fails, while creating the project succeeds. The form therefore stays open with a
  // project that already exists.
  const mend = await failRequests(page, 'POST /ai/chat/sessions/batch');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Could not move this chat.')).toBeVisible();
  mend();
  await button(page, 'Save').click();
  await expect(page.getByRole('banner').getByRole('link', { name: 'Money' })).toBeVisible();
  await expect(title).toBeFocused();
  // One body for two presses of Save: the retry repeats the move and must not create “Money” a
  // second time. The fields that were not filled in are sent with their defaults.
  await expect
    .poll(() => created)
    .toEqual([
      { name: 'Money', icon: 'icon:folder', color: '0', description: '', instructions: '' },
    ]);

  // Run twice, first against the failure and then without it, so the whole way through the menu is
  // repeated.
  const chooseDeep = async () => {
    await title.click();
    await entry(page, 'Model').click();
    await page.getByRole('button', { name: /^Ostrel Deep/ }).click();
  };
  const mendModel = await failRequests(page, 'PUT /ai/chat/sessions/*/model');
  await chooseDeep();
  await expect(page.getByText('Unable to change the model. Try again.')).toBeVisible();
  mendModel();
  await chooseDeep();
  await expect(button(page, 'Model: Ostrel Deep')).toBeVisible();
  await expect(page.getByText('Unable to change the model.')).toBeHidden();
});

test('what was dismissed is not said again elsewhere', async ({ signedIn: page }) => {
  await page.goto(`/chat/${await chatId(page, 'Two receipts')}`);
  const title = page.getByRole('banner').getByRole('button', { name: 'Two receipts' });
  // The double star also covers deeper paths, so moving (POST), changing the model (PUT) and
  // pinning (PATCH) all fail. Reading is left alone, and the lists go on loading.
  for (const method of ['PATCH', 'PUT', 'POST'] as const) {
    await failRequests(page, `${method} /ai/chat/sessions/**`, { status: 500 });
  }
  await title.click();
  await entry(page, 'Move to project Unfiled').click();
  await button(page, 'Lisbon').click();
  await expect(page.getByText('Could not move this chat.')).toBeVisible();
  // Cancel closes the form together with its error, which counts as having seen it, just like
  // Dismiss below.
  await button(page, 'Cancel').click();

  await title.click();
  await entry(page, 'Model').click();
  await page.getByRole('button', { name: /^Ostrel Deep/ }).click();
  await expect(page.getByText('Unable to change the model. Try again.')).toBeVisible();
  await button(page, 'Dismiss').click();

  await title.click();
  await entry(page, 'Pin').click();
  await expect(page.getByText('Could not update this chat.')).toBeVisible();
  await button(page, 'Dismiss').click();
  // Going to another screen is the point where an error that is still remembered would appear
  // again.
  await row(page, 'Archived').click();
  await expect(page.getByRole('heading', { level: 1, name: 'Archived' })).toBeVisible();
  await expect(page.getByRole('alert')).toHaveCount(0);
});

test('a failure is reported even if its notice or its selection was closed before', async ({
  signedIn: page,
}) => {
  await page.setViewportSize({ width: 1280, height: 1400 });
  await page.goto('/chat/archived');
  await row(page, 'Two receipts').dragTo(row(page, 'Lisbon 4'));
  await expect(updated(page)).toBeVisible();
  await failRequests(page, 'POST /ai/chat/**', { status: 500 });
  // The undo is held so that its notice can be closed first. The failure then has no notice left
  // in which to appear, and must be reported by other means.
  const failUndo = await holdRequests(page, 'POST /ai/chat/batches/*/undo');
  await button(page, 'Undo').click();
  await button(page, 'Dismiss notification').click();
  failUndo();
  await expect(page.getByText('Could not undo the last change of your chats.')).toBeVisible();

  const failBatch = await holdRequests(page, 'POST /ai/chat/sessions/batch');
  await page.getByLabel('Select Flats to view').check();
  await button(page, 'Reopen').click();
  // The chat leaves the list at once, before the held request is answered.
  await expect(page.getByRole('main').getByText('Flats to view')).toBeHidden();
  // Leaving the screen ends the selection, so the error can't be shown in its toolbar any more.
  await row(page, 'Settled').click();
  failBatch();
  await expect(page.getByText('Could not move or update chats.')).toBeVisible();
});

test('in the sheet, a swipe settles a chat and a long press opens its menu @phone', async ({
  signedIn: page,
}) => {
  await page.goto('/chat/archived');
  await button(page, 'Chat history').click();
  // The finger is already down when `fingerOn` returns, so the two calls below complete the swipe.
  const swipe = await fingerOn(row(page, 'How many boxes'));
  await swipe.moveLeft(120);
  await swipe.lift();
  await expect(row(page, 'Settled 6')).toBeVisible();

  // The finger stays down until the menu appears, which makes this a long press. Lifting it must
  // neither close the menu nor open the chat.
  const press = await fingerOn(row(page, 'Two receipts'));
  await expect(page.getByRole('menu')).toBeVisible();
  await press.lift();
  await entry(page, 'Rename').tap();
  await page.getByLabel('Chat title').fill('Paint');
  await button(page, 'Save').tap();
  await expect(page.getByLabel('Chat title')).toBeHidden();
  // Neither the long press nor the taps in the dialog may count as a tap on the row, which would
  // have opened the chat.
  await expect(page).toHaveURL('/chat/archived');
  await row(page, /^Paint/).tap();
  await expect(history(page)).toBeHidden();
  await expect(page.getByRole('heading', { level: 1, name: 'Paint' })).toBeVisible();
  await page.getByRole('banner').getByRole('link', { name: 'New chat' }).tap();
  await expect(page).toHaveURL('/chat');
});

test('a dialog above the sheet adds no extra step for Back @phone', async ({ signedIn: page }) => {
  const heading = (name: string) => page.getByRole('heading', { level: 1, name });
  // The test leaves two pages behind, Settled and then Archived, to which Back has to lead at the
  // end.
  await page.goto('/chat/settled');
  await button(page, 'Chat history').tap();
  await row(page, /^Archived/).tap();
  await expect(heading('Archived')).toBeVisible();

  await button(page, 'Chat history').tap();
  await button(page, 'New project').tap();
  await page.getByLabel('Name').fill('Garden');
  await button(page, 'More…').tap();
  await expect(page.getByRole('dialog', { name: 'Choose icon' })).toBeVisible();
  // Back closes only the topmost dialog. The form below it keeps what was typed.
  await page.goBack();
  await expect(page.getByLabel('Name')).toHaveValue('Garden');
  await button(page, 'Save').tap();
  await expect(row(page, /^Garden/)).toBeVisible();

  const press = await fingerOn(row(page, 'Which bicycle for the quay'));
  await expect(page.getByRole('menu')).toBeVisible();
  await press.lift();
  await entry(page, 'Follow-up').tap();
  await page.getByRole('link', { name: 'Open run' }).first().tap();
  await expect(heading('Which bicycle for the quay')).toBeVisible();
  // One step back per page: the sheet, the menu and the dialogs used since Archived must not have
  // left entries of their own in the browser's history.
  await page.goBack();
  await expect(heading('Archived')).toBeVisible();
  await page.goBack();
  await expect(heading('Settled')).toBeVisible();
});

test('the widgets follow the chats, and one can be added for a project', async ({
  signedIn: page,
}) => {
  // Read in advance, because the address is checked against it later and the project is deleted in
  // this test.
  const lisbon = await projectId(page, 'Lisbon');
  await page.goto('/');
  await page.getByRole('banner').getByRole('button', { name: 'Edit' }).click();
  await button(page, 'Add widget').click();
  for (const name of ['Waiting on you', 'Projects', 'Recent chats', 'Chats in a project']) {
    await page.getByRole('button', { name: `Add Chat · ${name}` }).click();
  }
  // The last widget asks for its project, which is picked here by the summary of its chats.
  await page.getByRole('dialog').getByText('4 chats · 4 open · A room in Alfama').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click();
  await button(page, 'Done').click();
  const widget = (name: string) => page.getByRole('article', { name: `Chat · ${name}` });
  await expect(widget('Chats in Lisbon')).toContainText('When to go to Lisbon');
  await expect(widget('Waiting on you')).toContainText('Two receipts');
  // The texts of neighbouring elements are joined without spaces: the name, “4 open” and the count
  // 4.
  await expect(widget('Projects')).toContainText('Lisbon4 open4');
  await widget('Chats in Lisbon').getByRole('link', { name: 'New chat' }).click();
  await expect(page).toHaveURL(`/chat/projects/${lisbon}`);
  await button(page, 'Edit').click();
  await button(page, 'Delete project (chats go to Unfiled)').click();
  await expect(page).toHaveURL('/chat/projects/unfiled');
  // The widget outlives its project, and has to say so instead of failing or showing an empty
  // list.
  await page.getByRole('link', { name: 'Home', exact: true }).click();
  await expect(page.getByText('This project no longer exists.')).toBeVisible();
});

test('three chats archived from top to bottom by their menus are those that were meant', async ({
  signedIn: page,
}) => {
  // Asks the server rather than the page, as the page may show a change before it is stored.
  const archived = async () => {
    const chats = await requestElsewhere<ChatSession[]>(page, '/ai/chat/sessions');
    return chats.filter(({ status }) => status === 'archived').map(({ title }) => title);
  };
  await page.goto('/chat/archived');
  const chats = history(page).locator('[data-chat-row]');
  // A fourth visible row means that the three measured below are there, with one more that could
  // move up.
  await expect(chats.nth(3)).toBeVisible();
  const before = await archived();
  // All three places are measured before anything is archived. A click goes 60 px into the row and
  // 12 px down, so a row at (8, 200) is clicked at (68, 212).
  const meant = await chats.evaluateAll((rows) =>
    rows.slice(0, 3).map((row) => {
      const { x, y } = row.getBoundingClientRect();
      return { x: x + 60, y: y + 12, title: row.querySelector('span[class*=title]')?.textContent };
    }),
  );
  // Clicks at fixed points instead of on locators, like a hand that goes down the list. If the
  // rows closed the gap after the first chat, the second click would hit a chat that wasn't meant.
  for (const { x, y } of meant) {
    await page.mouse.click(x, y, { button: 'right' });
    await entry(page, 'Archive').click();
  }
  const titles = meant.map(({ title }) => title).sort();
  // Chats that were archived before are left out, and both sides are sorted, since only the choice
  // of chats matters.
  await expect
    .poll(async () => (await archived()).filter((title) => !before.includes(title)).sort())
    .toEqual(titles);
});
