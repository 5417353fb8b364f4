/*
 * Drives the page of an issue, and of a visit, which is an issue with a date, through editing,
 * moving, linking, commenting, attaching and deleting. Many tests disturb the network on purpose:
 * requests are held or refused, answers are lost or late, or the page is offline while another
 * device writes. They then check that a change shows at once, reaches the server one time and in
 * the right order, and does not overwrite newer data. What is stored is read with
 * requestElsewhere, which works past the page. Helpers that record or disturb requests have to be
 * set up before the action they concern.
 */
import type { Page } from '@playwright/test';
import type { Issue } from '#/apps/issues/records.ts';
import { appointmentWhen } from '#/apps/issues/when/reminders.ts';
import type { NoteDraft } from '#/apps/notes/records.ts';
import { statusIds } from '#server/issues/setup.ts';
import {
  failRequests,
  holdAnswers,
  holdRequests,
  loseAnswers,
  requestElsewhere,
  sentBodies,
} from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';

/**
 * Exact, because short names such as "When" could otherwise also match a longer one.
 */
const region = (page: Page, name: string) => page.getByRole('region', { name, exact: true });
/**
 * Limited to the main part and to the whole name, so "Add" does not match "Add comment". Buttons
 * of a dialog are looked up through the dialog instead.
 */
const button = (page: Page, name: string) =>
  page.getByRole('main').getByRole('button', { name, exact: true });

test('an issue is renamed, described, moved to another project and deleted', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/backlog');
  await page.getByRole('link', { name: 'Try out three bicycles' }).click();
  await button(page, 'Try out three bicycles').click();
  await page.getByRole('textbox', { name: 'Issue title' }).fill('Try out bicycles');
  await page.keyboard.press('Enter');
  await expect(button(page, 'Try out bicycles')).toBeFocused();

  await button(page, 'Add a description').click();
  await page
    .getByRole('textbox', { name: 'Description' })
    .fill('After #FLAT-1, not #FLAT-99 or [this](/issues/NO-1).');
  const mend = await failRequests(page, 'PUT /issues/api/issues/*');
  await button(page, 'Save description').click();
  await expect(page.getByRole('alert')).toContainText('Could not save this change.');
  mend();
  // Pressed again without typing: the refused text has to be still in the field.
  await button(page, 'Save description').click();
  const mention = region(page, 'Description').getByRole('link');
  await mention.hover();
  await expect(page.getByRole('tooltip')).toContainText('Move to the harbourMore light');
  await mention.press('Escape');
  await expect(page.getByRole('tooltip')).toBeHidden();

  await button(page, 'Project').click();
  // The move is stored but its answer never arrives. The page must find out by itself that the
  // issue is now FLAT-26.
  const answerAgain = await loseAnswers(page, 'PUT /issues/api/issues/*');
  await page.getByRole('menuitemcheckbox', { name: 'Harbour flat' }).click();
  await expect(page).toHaveURL('/issues/FLAT-26');
  answerAgain();
  await page.getByText('More properties').click();
  await button(page, 'Change').click();
  await page.getByLabel('Search parent issues').fill('a home');
  await page.getByRole('button', { name: 'Make it a home' }).click();
  await expect(page.getByText('Inherited from its parent.')).toBeVisible();
  await button(page, 'Stage').click();
  await expect(page.getByText('On the board', { exact: true })).toBeVisible();
  await expectAccessible(page);

  await button(page, 'Delete issue').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete issue' }).click();
  // Deleting leads back to the page from which the issue was opened.
  await expect(page).toHaveURL('/issues/backlog');
});

// The move itself succeeds and just the read under the new identifier fails. The page has to keep
// the issue it already has and show the error beside it.
test('an issue that moved to another project stays on view, though it can’t be read under its new identifier', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/DAY-8');
  await failRequests(page, 'GET /issues/api/issues/by-identifier/FLAT-26', { status: 500 });
  await button(page, 'Project').click();
  await page.getByRole('menuitemcheckbox', { name: 'Harbour flat' }).click();
  await expect(page.getByText('Could not load this issue.')).toBeVisible();
  await expect(region(page, 'When').getByText('To book')).toHaveCount(2);
});

// The list and the count of 20 drop the issue before the server has heard of it. When the deletion
// is refused, the issue returns and the failure is kept for "Retry".
test('an issue that is deleted without a network is gone, also from the counts, and back if that is refused', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/backlog');
  const listed = page.getByRole('main').getByRole('link', { name: 'Try out three bicycles' });
  const count = page.getByRole('link', { name: /^Backlog/ });
  await expect(count).toContainText('20');
  await listed.click();
  await page.getByText('More properties').click();
  await button(page, 'Delete issue').click();
  await page.context().setOffline(true);
  await page.getByRole('dialog').getByRole('button', { name: 'Delete issue' }).click();
  await expect(page).toHaveURL('/issues/backlog');
  await expect(listed).toBeHidden();
  await expect(count).toContainText('19');
  // Set up while still offline, as the waiting deletion is sent as soon as the network is back.
  const mend = await failRequests(page, 'DELETE /issues/api/issues/*', { status: 500 });
  await page.context().setOffline(false);
  const notSaved = page.getByRole('region', { name: 'Not saved' });
  await expect(notSaved).toContainText('Could not delete');
  await expect(listed).toBeVisible();

  // Another issue's page, which is being read meanwhile, is read to the end.
  mend();
  // Held until the deletion has been answered. What the deletion refreshes must not break off this
  // read, or the page of FLAT-11 would stay empty.
  const read = await holdRequests(page, 'GET /issues/api/issues/by-identifier/FLAT-11');
  await page.getByRole('link', { name: 'Register the new address' }).click();
  // Waiting starts before the press and is awaited after it; started later, it could miss a quick
  // answer.
  const deleted = page.waitForResponse((answer) => answer.request().method() === 'DELETE');
  await notSaved.getByRole('button', { name: 'Retry' }).click();
  await deleted;
  await expect(notSaved).toBeHidden();
  read();
  await expect(region(page, 'When').getByText('To book')).toHaveCount(2);
});

test('an issue that was deleted without a network is no longer a link of another one', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/FLAT-11');
  const post = page.getByRole('main').getByRole('link', { name: 'Have the post forwarded' });
  await post.click();
  await page.getByText('More properties').click();
  await button(page, 'Delete issue').click();
  await page.context().setOffline(true);
  await page.getByRole('dialog').getByRole('button', { name: 'Delete issue' }).click();
  // Back on FLAT-11 the link is waited for first, so that its absence below means it was taken
  // away and not that the page was still loading.
  await post.waitFor();
  await page.context().setOffline(false);
  await expect(post).toBeHidden();
});

// The history runs FLAT-11, FLAT-10, FLAT-11, FLAT-10. Deleting returns to the third entry, and
// one step back from there opens the second, which is the issue that was just deleted.
test('the page of an issue that was deleted without a network says so, for who has gone back to it', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/FLAT-11');
  const link = (name: string) => page.getByRole('main').getByRole('link', { name });
  await link('Have the post forwarded').click();
  await link('Register the new address').click();
  await link('Have the post forwarded').click();
  await page.getByText('More properties').click();
  await button(page, 'Delete issue').click();
  await page.context().setOffline(true);
  await page.getByRole('dialog').getByRole('button', { name: 'Delete issue' }).click();
  await expect(page).toHaveURL('/issues/FLAT-11');
  await page.goBack();
  await expect(page).toHaveURL('/issues/FLAT-10');
  await page.context().setOffline(false);
  await expect(page.getByText('FLAT-10 no longer exists.')).toBeVisible();
});

// The overview keeps the past activity while the deletion waits, and has to be read again once it
// went through.
test('what was done in an issue that is deleted without a network is gone from the overview', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/overview');
  // The overview names this issue more than once, hence first() for the click and a count for the
  // check.
  const van = page.getByRole('main').getByRole('link', { name: 'Book a van for moving day' });
  await van.first().click();
  await page.getByText('More properties').click();
  await button(page, 'Delete issue').click();
  await page.context().setOffline(true);
  await page.getByRole('dialog').getByRole('button', { name: 'Delete issue' }).click();
  await expect(page).toHaveURL('/issues/overview');
  await expect(van).not.toHaveCount(0);
  await page.context().setOffline(false);
  await expect(van).toHaveCount(0);
});

// Three choices are made while the first save is held. The activity must show Low as a step of its
// own before Urgent, so the later choice is saved after the earlier one and does not replace it.
test('choices that follow while the first is saved all count, also one that is taken back', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/FLAT-7');
  const save = await holdRequests(page, 'PUT /issues/api/issues/*');
  const choose = async (menu: string, item: string) => {
    await button(page, menu).click();
    await page.getByRole('menuitemcheckbox', { name: item }).click();
    // Waits until the button shows the choice, so the next menu is opened on a page that has
    // already taken it over.
    await expect(button(page, menu)).toContainText(item);
  };
  await choose('Priority', 'Low');
  await choose('Priority', 'Urgent');
  await page.getByText('More properties').click();
  await choose('Issue type', 'Idea');
  save();
  await expect(region(page, 'Activity')).toContainText('Priority: Low → Urgent');
  const stored = () => requestElsewhere<Issue>(page, 'GET /issues/api/issues/by-identifier/FLAT-7');
  await expect.poll(stored).toMatchObject({ priority: 'urgent', issue_type_id: 5 });
});

// The links part has two steps that can fail separately: a new note is created and then linked.
// After a failure of the second, the note must be used again and not created anew.
test('sub-issues and links are added, and a new note is linked at the second attempt', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/FLAT-21');
  await page.locator('summary', { hasText: 'Sub-issues' }).click();
  await page.getByLabel('Sub-issue title').fill('Buy filler');
  await page.keyboard.press('Enter');
  await expect(region(page, 'Sub-issues')).toContainText('1 to do');
  // The focus stays in the field, so that several sub-issues can be typed one after another.
  await expect(page.getByLabel('Sub-issue title')).toBeFocused();
  await page.getByLabel('Done: Buy filler').click();
  // The one sub-issue is done by now, so hiding it empties the list, and a sentence has to take
  // its place.
  await page.getByLabel('Hide done').check();
  await expect(page.getByText('All sub-issues are closed.')).toBeVisible();

  const dialog = page.getByRole('dialog');
  const add = async (item: string) => {
    await button(page, 'Add link').click();
    await page.getByRole('menuitem', { name: item }).click();
  };
  await page.locator('summary', { hasText: 'Links' }).click();
  await add('Link a related issue');
  await dialog.getByLabel('Search issues').fill('cellar');
  await dialog.getByRole('button', { name: 'FLAT-6 · Clear the cellar' }).click();
  await dialog.getByLabel('Relationship').selectOption('Depends on');
  await dialog.getByRole('button', { name: 'Add link' }).click();
  await add('Link a note');
  await dialog.getByLabel('Search Notes').fill('measurements');
  await dialog.getByRole('button', { name: 'Measurements' }).click();
  await dialog.getByRole('button', { name: 'Add link' }).click();
  await expect(region(page, 'Links').getByRole('listitem')).toContainText([
    'Depends on',
    'MeasurementsNote',
  ]);
  // The two stars reach across several path segments, so the refusal also covers the address of a
  // single link.
  const allow = await failRequests(page, 'DELETE /issues/**', { status: 500 });
  await button(page, 'Unlink FLAT-6').click();
  await expect(region(page, 'Links').getByRole('alert')).toHaveText('Could not remove this link.');
  allow();
  await button(page, 'Unlink FLAT-6').click();
  await expect(region(page, 'Activity')).toContainText('Unlinked FLAT-6 · Depends on');

  const pages = sentBodies(page, 'POST /kb/spaces/*/notes');
  // Just the linking is cut off; the note itself can be created.
  const mend = await failRequests(page, 'POST /issues/api/issues/*/note-links');
  await add('New note');
  await expect(button(page, 'Retry linking note')).toBeVisible();
  // The page does not give the identifier of the note it made, so it is looked up by its text. The
  // draft can then be addressed directly.
  const [made] = await requestElsewhere<{ entry_id: string }[]>(page, 'POST /kb/search', {
    query: 'Fill the holes',
    limit: 1,
  });
  const draft = `/kb/documents/${made?.entry_id}/draft` as const;
  const { version, body } = await requestElsewhere<NoteDraft>(page, `GET ${draft}`);
  // The version that was just read goes along with the new title, so the server can tell which
  // state of the draft the change is based on.
  const renamed = { title: 'Holes', body, expected_version: version };
  await requestElsewhere(page, `PUT ${draft}`, renamed);
  mend();
  await button(page, 'Retry linking note').click();
  await expect(page).toHaveURL(/\/notes\/documents\//);
  // One creation in all. The title given elsewhere in the meantime must survive too, so the retry
  // may not write the note again.
  await expect.poll(() => pages).toHaveLength(1);
  expect(await requestElsewhere(page, `GET ${draft}`)).toMatchObject({ title: 'Holes' });
});

// The note and its link both wait for the network, and the page is gone before it returns. What
// waits must therefore outlive the page.
test('a new note that had to wait for the network is linked too, though the page was closed', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/FLAT-21');
  await page.locator('summary', { hasText: 'Links' }).click();
  await button(page, 'Add link').click();
  const create = page.getByRole('menuitem', { name: 'New note' });
  // The menu has to be loaded before the network goes, as it could not be fetched afterwards.
  await create.waitFor();
  await page.context().setOffline(true);
  await create.click();
  await expect(region(page, 'Links').getByRole('listitem')).toHaveCount(1);
  // Unloads the app, so nothing that was kept just in memory is left.
  await page.goto('about:blank');
  await page.context().setOffline(false);
  await page.goto('/issues/FLAT-21');
  await expect(region(page, 'Links').getByRole('link')).toHaveAttribute('href', /\/notes\//);
});

test('what is added without a network is there at the press, and stands there once', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/FLAT-7');
  const [activity, subIssues] = [region(page, 'Activity'), region(page, 'Sub-issues')];
  await page.locator('summary', { hasText: 'Sub-issues' }).click();
  await page.context().setOffline(true);
  await page.getByLabel('Comment').fill('The van is **booked**');
  await button(page, 'Add comment').click();
  await page.getByLabel('Sub-issue title').fill('Pay the deposit');
  await page.keyboard.press('Enter');
  // The same checks run offline and then online. Offline they find the provisional entries; online
  // these have to be replaced by the stored ones, not joined by them, so the count stays at one.
  for (const isOnline of [false, true]) {
    await page.context().setOffline(!isOnline);
    await expect(activity.getByText('The van is booked')).toHaveCount(1);
    await expect(subIssues.getByRole('link', { name: 'Pay the deposit' })).toHaveCount(1);
  }
  // Only what the server knows can be opened.
  await subIssues.getByRole('link', { name: 'Pay the deposit' }).click();
  await expect(page).toHaveURL(/FLAT-\d+/);
});

// Both changes wait in line and have to be sent in the order they were made.
test('an issue is moved to another project before it gets a sub-issue there, both without a network', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/DAY-8');
  await page.locator('summary', { hasText: 'Sub-issues' }).click();
  await button(page, 'Project').click();
  await page.getByRole('menuitemcheckbox', { name: 'Harbour flat' }).waitFor();
  await page.context().setOffline(true);
  await page.getByRole('menuitemcheckbox', { name: 'Harbour flat' }).click();
  await page.getByLabel('Sub-issue title').fill('Ask for a ride');
  await page.keyboard.press('Enter');
  await expect(page.getByText('(2 changes)')).toBeVisible();
  await page.context().setOffline(false);
  // The moved issue takes FLAT-26, the next free number, and the sub-issue the one after it. Had
  // the sub-issue gone first, it would not carry this number.
  await expect(region(page, 'Sub-issues')).toContainText('FLAT-27');
});

test('a visit is moved to another project before it gets things to do there, all without a network', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/CARE-14');
  await page.getByText('More', { exact: true }).click();
  await button(page, 'Project').click();
  await page.getByRole('menuitemcheckbox', { name: 'Harbour flat' }).waitFor();
  await page.context().setOffline(true);
  await page.getByRole('menuitemcheckbox', { name: 'Harbour flat' }).click();
  await button(page, 'Add a thing to do or another visit').click();
  await page.getByLabel('Thing to do', { exact: true }).fill('Get the letter');
  await button(page, 'Add').click();
  await button(page, 'Something to do').click();
  await page.getByRole('dialog').getByLabel('Name').fill('Buy a mat');
  await page.keyboard.press('Enter');
  // The move, the thing to do and the follow-up. The last two are made while the visit still has
  // its old identifier on the server, yet both must end in the new project.
  await expect(page.getByText('(3 changes)')).toBeVisible();
  await page.context().setOffline(false);
  for (const name of ['Get the letter', 'Buy a mat']) {
    const made = page.getByRole('main').getByRole('link', { name }).first();
    await expect(made).toHaveAttribute('href', /FLAT-/);
  }
});

// FLAT-14 is linked at the start. Removal and addition have to arrive in that order, or the link
// would be gone in the end.
test('a link that was removed by mistake and added again without a network stays', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/FLAT-7');
  const openDialog = async () => {
    await button(page, 'Add link').click();
    await page.getByRole('menuitem', { name: 'Link a related issue' }).click();
  };
  const dialog = page.getByRole('dialog');
  // The search needs the network, so the dialog is filled in beforehand and closed. It keeps the
  // choice, and later one press on "Add link" is enough.
  await openDialog();
  await dialog.getByLabel('Search issues').fill('FLAT-14');
  await dialog.getByRole('button', { name: /^FLAT-14/ }).click();
  await dialog.getByLabel('Relationship').selectOption('Depends on');
  await page.keyboard.press('Escape');
  const sent: string[] = [];
  // Notes the methods of everything that is not a GET: for a GET the left side is true and the
  // push is skipped.
  page.on('request', (request) => request.method() === 'GET' || sent.push(request.method()));
  await page.context().setOffline(true);
  await button(page, 'Unlink FLAT-14').click();
  await openDialog();
  await dialog.getByRole('button', { name: 'Add link' }).click();
  await expect(dialog).toBeHidden();
  await page.context().setOffline(false);
  await expect.poll(() => sent).toEqual(['DELETE', 'POST']);
  await expect(button(page, 'Unlink FLAT-14')).toBeVisible();
});

// The tick was made on a state that another device has since changed to cancelled. It must be
// given up with a message, not written over the newer status.
test('a sub-issue that was ticked without a network keeps the status that it was given meanwhile', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/FLAT-1');
  const { page_items } = await requestElsewhere<{ page_items: Issue[] }>(
    page,
    'GET /issues/api/issues/',
  );
  // The empty object stands in when nothing is found, so that the id can be taken out without a
  // check.
  const { id: parent_id } = page_items.find(({ identifier }) => identifier === 'FLAT-1') ?? {};
  // A child that is still to do, since the test begins by ticking it.
  const child = page_items.find(
    (issue) => issue.parent_id === parent_id && issue.status_id === statusIds.toDo,
  );
  const tick = page.getByLabel(`Done: ${child?.name}`, { exact: true });
  await tick.waitFor();
  await page.context().setOffline(true);
  await tick.click();
  await expect(tick).toBeChecked();
  // The whole issue is sent back with a different status while the page is offline and cannot know
  // of it.
  await requestElsewhere(page, `PUT /issues/api/issues/${child?.id}`, {
    ...child,
    status_id: statusIds.cancelled,
  });
  await page.context().setOffline(false);
  await expect(page.getByText('Could not change task.')).toBeVisible();
  await expect(tick).not.toBeChecked();
  await tick.click();
  await expect(tick).toBeChecked();
  await expect(page.getByText('Could not change task.')).toBeHidden();

  // A second press takes back the first.
  const sent = sentBodies(page, `POST /issues/api/issues/${child?.id}/tick`);
  await page.context().setOffline(true);
  await tick.click();
  await expect(tick).not.toBeChecked();
  await tick.click();
  await page.context().setOffline(false);
  // Both presses are sent, and in their order, so the last one decides. slice(-2) leaves out what
  // was sent before these two.
  await expect.poll(() => sent.slice(-2)).toEqual([{ done: false }, { done: true }]);
  await expect(tick).toBeChecked();
});

// The tick comes first and the status second, on two different pages and both offline. The later
// choice has to be the one that is stored.
test('an issue that was ticked without a network, and then given another status, gets that', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/FLAT-10');
  const status = button(page, 'Status of FLAT-10: To do');
  // Menus are loaded with the first one.
  await status.click();
  await page.getByRole('menuitem', { name: 'In progress' }).waitFor();
  await page.keyboard.press('Escape');
  await page.getByRole('banner').getByRole('link', { name: 'FLAT-1' }).click();
  const tick = page.getByLabel('Done: Have the post forwarded');
  await tick.waitFor();
  await page.context().setOffline(true);
  await tick.click();
  await page.getByRole('link', { name: 'Have the post forwarded' }).click();
  await status.click();
  await page.getByRole('menuitem', { name: 'In progress' }).click();
  await page.context().setOffline(false);
  const stored = () =>
    requestElsewhere<Issue>(page, 'GET /issues/api/issues/by-identifier/FLAT-10');
  await expect.poll(stored).toMatchObject({ status_id: statusIds.inProgress });
});

// Begins with a drop of three files and goes on with comments, a preview and the removal of a
// file, all around the same issues.
test('files are uploaded in order until one is too large; a reply keeps what was typed', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/FLAT-7');
  // Created in the page: sending it 16 MiB from here takes a busy machine very long.
  const dataTransfer = await page.evaluateHandle(() => {
    const dropped = new DataTransfer();
    // b has 16,777,217 bytes, one more than 16 MiB, while a.html just shows as 2.0 KB. The upload
    // ends at b, so c is not attached although it would fit.
    for (const [name, size] of Object.entries({ 'a.html': 2048, b: 2 ** 24 + 1, c: 1 })) {
      dropped.items.add(new File([new Uint8Array(size)], name, { type: 'text/html' }));
    }
    return dropped;
  });
  const attachments = region(page, 'Attachments');
  await attachments.dispatchEvent('drop', { dataTransfer });
  await expect(attachments.getByRole('alert')).toHaveText('b is larger than 16 MiB.');
  await expect(attachments.getByRole('listitem')).toContainText(['offer.pdf', 'a.html2.0 KB']);
  await expect(button(page, 'Upload')).toBeVisible();
  // The file was given as text/html but comes back as a general binary type, which a browser
  // downloads instead of running as a page.
  const type = await attachments
    .getByRole('link', { name: 'HTML' })
    .evaluate(async (link: HTMLAnchorElement) => (await (await fetch(link.href)).blob()).type);
  expect(type).toBe('application/octet-stream');

  // Recorded from here on, after the fetch above, to show that listing attachments does not load
  // their contents.
  const contents = sentBodies(page, 'GET /issues/api/issues/*/attachments/*/content');
  const comments = sentBodies(page, 'POST /issues/api/issues/*/comments');
  const box = page.getByLabel('Comment', { exact: true });
  await box.fill('Good');
  await button(page, 'Reply').first().click();
  // The quotation goes in front of the text that was already typed, with an empty line between
  // them.
  await expect(box).toHaveValue('> Mira can help. Only #FLAT-14 is missing now.\n\nGood');
  const mend = await failRequests(page, 'POST /issues/api/issues/*/comments');
  await button(page, 'Add comment').click();
  await expect(page.getByRole('alert').last()).toHaveText(/^Could not add this comment/);
  mend();
  // Emptied in place, because the recorder goes on filling this same array; a new array would stay
  // empty.
  comments.length = 0;
  await button(page, 'Add comment').click();
  await expect(box).toBeEmpty();
  await expect(region(page, 'Activity').getByText('Good', { exact: true })).toBeVisible();
  // The reply still names the comment it answers, although its first attempt failed.
  await expect.poll(() => comments).toMatchObject([{ reply_to_id: 2 }]);
  await button(page, 'Delete comment').first().click();
  // The comment that was answered is gone, so the reply stands as a plain comment that keeps the
  // quotation.
  await expect(region(page, 'Activity')).toContainText('Comment · > Mira can help.');
  expect(contents).toEqual([]);

  // Typed but not sent. The next issue has the same kind of field, and the text must not travel
  // into it.
  await box.fill('Meant for the van');
  await region(page, 'Links').getByRole('link', { name: 'Measure the living room' }).click();
  await button(page, 'View floor-plan.png').click();
  await expect(page.getByRole('dialog').getByRole('img', { name: 'floor-plan.png' })).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(box).toBeEmpty();
  // The file that was too large was told where it was chosen.
  await expect(region(page, 'Not saved')).toHaveCount(0);

  await button(page, 'Remove floor-plan.png').click();
  const question = page.getByRole('dialog');
  const remove = question.getByRole('button', { name: 'Remove attachment' });
  const allow = await failRequests(page, 'DELETE /issues/**', { status: 500 });
  await remove.click();
  // The dialog stays open after the refusal, so the same button can be pressed again.
  await expect(question).toContainText('Could not remove this file.');
  allow();
  // The section collapses with its last file, and the focus stays on its heading.
  await remove.click();
  await expect(page.locator('summary', { hasText: 'Attachments' })).toBeFocused();
});

test('files that were uploaded without an answer are there once after "Retry"', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/FLAT-7');
  const files = ['a.txt', 'b.txt'].map((name) => ({
    ...{ name, mimeType: 'text/plain' },
    buffer: Buffer.from(name),
  }));
  const attachments = region(page, 'Attachments');
  const url = '/issues/api/issues/*/attachments';
  // The file input need not be visible, so the test waits for it to be attached, not shown.
  await page.getByLabel('Upload attachments').waitFor({ state: 'attached' });
  // The uploads arrive but their answers do not, and the list cannot be read either. The page has
  // no way to know what is stored until both are mended.
  const mends = [await loseAnswers(page, `POST ${url}`), await failRequests(page, `GET ${url}`)];
  await page.getByLabel('Upload attachments').setInputFiles(files);
  await expect(attachments).toContainText('Could not upload all of a.txt, b.txt.');
  for (const mend of mends) mend();
  await attachments.getByRole('button', { name: 'Retry' }).click();
  // offer.pdf was there before. The retry must recognise that a.txt and b.txt have already arrived
  // and not store them twice.
  await expect(attachments.getByRole('listitem')).toHaveText([/offer.pdf/, /a.txt/, /b.txt/]);
});

// The failures come after the user has moved on to another part of the app, so they have to be
// reported there, with the text and the files kept for a retry.
test('a text and files that fail after their page was left are kept, and sent once', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/FLAT-7');
  const file = (name: string) => ({ name, mimeType: 'text/plain', buffer: Buffer.from(name) });
  let isRefusing = true;
  // Refuses just the upload whose body mentions b.txt. a.txt gets through at the first attempt, so
  // the retry may send b.txt alone.
  await page.route('**/attachments', (route, request) =>
    isRefusing && request.postData()?.includes('b.txt') ? route.abort() : route.fallback(),
  );
  const mend = await failRequests(page, 'PUT /issues/api/issues/*');
  // These holds lie over the refusals, so nothing fails until Wallet is open.
  const letGo = [
    await holdRequests(page, 'PUT /issues/api/issues/*'),
    await holdRequests(page, 'POST /issues/api/issues/*/attachments'),
  ];
  await page.getByLabel('Upload attachments').setInputFiles([file('a.txt'), file('b.txt')]);
  await button(page, 'Edit').click();
  await page.getByRole('textbox', { name: 'Description' }).fill('Kranich it is');
  await button(page, 'Save description').click();
  await page.getByRole('link', { name: 'Wallet', exact: true }).click();
  await expect(page).toHaveTitle('Wallet — Ostrel');
  for (const go of letGo) go();
  await expect(page.getByText('Could not save the description of FLAT-7.')).toBeVisible();
  await expect(page.getByText('Could not attach all of a.txt, b.txt to FLAT-7.')).toBeVisible();

  mend();
  isRefusing = false;
  // One "Retry" settles one failure: one is left after the first press and none after the second.
  for (const left of [1, 0]) {
    await page.getByRole('button', { name: 'Retry' }).first().click();
    await expect(region(page, 'Not saved').getByText(/^Could not/)).toHaveCount(left);
  }
  await page.goBack();
  await expect(region(page, 'Description')).toContainText('Kranich it is');
  await expect(region(page, 'Attachments').getByRole('listitem')).toHaveText([
    /offer.pdf/,
    /a.txt/,
    /b.txt/,
  ]);
});

// Coming back to the window is a reason to read again only if something was changed in another
// window of the same browser.
test('what was saved in another window is on view as soon as one is back, and a mere switch reads nothing', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/FLAT-10');
  const title = (text: string, at = page) => button(at, text);
  await expect(title('Have the post forwarded')).toBeVisible();
  // The first load must be over before requests are counted, or its reads would look like a
  // reaction to the switch.
  await page.waitForLoadState('networkidle');
  // The events are sent by hand, since both pages stay open in the test browser and changing
  // between them need not fire them.
  const comeBack = () =>
    page.evaluate(() => {
      for (const sign of ['blur', 'focus']) window.dispatchEvent(new Event(sign));
    });
  const reads = sentBodies(page, 'GET /issues/**');
  const other = await page.context().newPage();
  await other.goto('/issues/FLAT-10');
  await expect(title('Have the post forwarded', other)).toBeVisible();
  await comeBack();
  await page.waitForLoadState('networkidle');
  // The other window has just opened the issue and changed nothing, so the return must not cause a
  // single read.
  expect(reads).toEqual([]);

  await title('Have the post forwarded', other).click();
  await other.getByRole('textbox', { name: 'Issue title' }).fill('Have the post sent to Lisbon');
  await other.keyboard.press('Enter');
  await expect(title('Have the post sent to Lisbon', other)).toBeVisible();
  await comeBack();
  await expect(title('Have the post sent to Lisbon')).toBeVisible();
});

// The address opens the dialog by itself. All answers to saves of the date are lost, so what shows
// must not depend on them.
test('a visit is moved from a link, and gets reminders and a repeat @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/CARE-7?move=1');
  const sent = sentBodies(page, 'PUT /issues/api/issues/*/when');
  await loseAnswers(page, 'PUT /issues/api/issues/*/when');
  const dialog = page.getByRole('dialog');
  const close = () => dialog.getByRole('button', { name: 'Close' }).first().click();
  // Half a time changes nothing.
  await dialog.getByLabel('New time (24-hour)').fill('1');
  await expect(dialog).toContainText('Was Tue 17 Mar · 10:30.');
  // The dialog saves by itself: what is typed just before closing it counts.
  await dialog.getByLabel('New date').pressSequentially('03032026');
  await dialog.getByLabel('New time (24-hour)').fill('9:45');
  await page.keyboard.press('Escape');
  // Closing also takes the "move" part out of the address, so a reload would not open the dialog
  // again.
  await expect(page).toHaveURL('/issues/CARE-7');
  await expect(region(page, 'When')).toContainText('Tue 3 Mar · 09:45');
  // The written number keeps its spaces, brackets and dash, while the address for dialling
  // contains just the plus sign and the digits.
  await expect(page.getByRole('link', { name: '+49 (40) 555 01-23' })).toHaveAttribute(
    'href',
    'tel:+49405550123',
  );

  // The reminder moved along with the visit: the Saturday before Tuesday 3 March is 28 February.
  await page.getByRole('button', { name: 'The Saturday before, 10:00 · Sat 28 Feb' }).click();
  await dialog.getByLabel('Reminder 2').selectOption('A date and time');
  await dialog.getByRole('button', { name: 'Remove reminder' }).first().click();
  // The new kind of reminder has no date yet, so the dialog says why nothing is saved.
  await expect(dialog).toContainText('Not saved until every reminder is complete.');
  await expect.poll(() => sent).toHaveLength(2);
  await dialog.getByLabel('Date and time', { exact: true }).fill('2026-03-23T18:00');
  await dialog.getByRole('button', { name: 'Add reminder' }).click();
  await dialog.getByLabel('At (24-hour)').fill('8:15');
  await expectAccessible(page);
  await close();

  // The record is sent whole, but what was moved on another device in the meantime stays.
  await expect(region(page, 'When')).toContainText('Mon 23 Mar · 18:00');
  await expect(region(page, 'When')).toContainText('The Saturday before, 08:15');
  const read = '/issues/api/issues/by-identifier/CARE-7';
  const readVisit = () => requestElsewhere<Issue>(page, read);
  // The other device may change the visit only after this page's reminders are stored; otherwise
  // the record read below would lack them and put the old ones back.
  await expect.poll(async () => JSON.stringify((await readVisit()).reminders)).toContain('08:15');
  const visit = await readVisit();
  // Plays the other device: the visit's own values are sent back with another day.
  await requestElsewhere(page, `PUT /issues/api/issues/${visit.id}/when`, {
    ...appointmentWhen(visit),
    scheduled_on: '2026-03-10',
  });
  await button(page, 'Does not repeat').click();
  await dialog.getByLabel('Repeat', { exact: true }).selectOption('Months');
  // 121 is not accepted, and the rule stays at one month. The day that was set elsewhere has to
  // remain through this save.
  await dialog.getByLabel('Repeat every').fill('121');
  await close();
  await expect(region(page, 'When')).toContainText('Every 1 month');
  await expect(region(page, 'When')).toContainText('Tue 10 Mar · 09:45');
  await expectAccessible(page);
});

// Reading the issues again never ends here. A tick that waited for it would never be sent.
test('a tick is sent, though the issues are still being read after the last tick, or a new date', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/CARE-7?move=1');
  const tick = page.getByLabel('Ask about magnesium');
  await tick.waitFor();
  await holdRequests(page, 'GET /issues/api/issues/');
  const sent = sentBodies(page, 'POST /issues/api/issues/*/tick');
  await page.getByRole('dialog').getByLabel('New date').fill('2026-03-27');
  await page.keyboard.press('Escape');
  await tick.click();
  await tick.click();
  // The second press takes back the first, and both have to go out in that order.
  await expect.poll(() => sent).toEqual([{ done: true }, { done: false }]);
});

// The day beside a reminder belongs to its stored rule. After an offline change it is left out
// until the server has answered, as the old day would be wrong.
test('a reminder that was changed without a network does not show the day of its old rule', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/CARE-7');
  const reminders = page.getByRole('button', { name: /^The Saturday before/ });
  await expect(reminders).toContainText('2 hours before · Tue 17 Mar');
  await reminders.click();
  const hours = page.getByRole('dialog').getByLabel('Hours before', { exact: true });
  await hours.waitFor();
  await page.context().setOffline(true);
  await hours.fill('72');
  await page.keyboard.press('Escape');
  await expect(reminders).toHaveText('The Saturday before, 10:00 · Sat 14 Mar\n72 hours before');
  await page.context().setOffline(false);
  // 72 hours before Tuesday 17 March, 10:30, is Saturday 14 March, the same day as the other
  // reminder.
  await expect(reminders).toContainText('72 hours before · Sat 14 Mar');
});

// Another visit is created as an issue first and then attached as a task. The attaching fails at
// first, and a second press must not create another issue.
test('a visit gets things to do, another visit at the second attempt, and a follow-up', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/CARE-7');
  const before = region(page, 'Before the visit');
  await expect(before.getByLabel('Blood test')).toBeDisabled();
  await before.getByLabel('Ask about magnesium').click();
  await expect(region(page, 'When')).toContainText('2 of 4 done');
  await expect(before.getByRole('link', { name: 'Ask about magnesium' })).toHaveCSS(
    'text-decoration-line',
    'line-through',
  );

  // This address ends with the slash, so it counts the creation of issues and not the requests
  // that attach them.
  const created = sentBodies(page, 'POST /issues/api/issues/');
  const mend = await failRequests(page, 'POST /issues/api/issues/*/tasks', { status: 500 });
  await button(page, 'Add a thing to do or another visit').click();
  await before.getByLabel('Add', { exact: true }).selectOption('Another visit');
  await before.getByLabel('Thing to do', { exact: true }).fill('Scan');
  await button(page, 'Add').click();
  await expect(before.getByRole('alert')).toHaveText('Could not add this task.');
  mend();
  await expect(button(page, 'Retry linking visit')).toBeVisible();
  // The date is filled in between the two attempts and still has to count, as the entry with "1
  // Apr" shows.
  await before.getByLabel('Date (optional)').fill('2026-04-01');
  await button(page, 'Add').click();
  await expect(before.getByRole('listitem').last()).toHaveText(/Scan.*1 Apr.*Ticks itself/);
  await expect.poll(() => created).toHaveLength(1);

  await button(page, 'See another doctor').click();
  await page.getByRole('dialog').getByLabel('Name').fill('Neurologist');
  await page.keyboard.press('Enter');
  await expect(region(page, 'From this visit')).toContainText(
    'NeurologistNew appointment · to book',
  );

  // It is deleted with its things to do, which its page does not call sub-issues.
  await page.getByText('More', { exact: true }).click();
  await button(page, 'Delete issue').click();
  const dialog = page.getByRole('dialog');
  // The pattern /./ accepts any text, so this asks for three entries of which just the first is
  // named.
  await expect(dialog.getByRole('listitem')).toHaveText(['Ask about magnesium', /./, /./]);
  await dialog.getByRole('button', { name: 'Delete issue' }).click();
  await expect(page).toHaveURL('/issues');
});

// Lost answers look like failures although the server has done its work. The page may try again,
// but a repetition must not leave a second copy.
test('anything added to a visit is added only once, even if the answers are lost', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/CARE-7');
  // Never mended, and wide enough for tasks, follow-ups, comments and attachments alike.
  await loseAnswers(page, 'POST /issues/**');
  const before = region(page, 'Before the visit');
  await button(page, 'Add a thing to do or another visit').click();
  await before.getByLabel('Thing to do', { exact: true }).fill('Get the letter');
  await button(page, 'Add').click();
  await button(page, 'Something to do').click();
  await page.getByRole('dialog').getByLabel('Name').fill('Buy the pills');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('dialog')).toBeHidden();
  await page.getByLabel('Comment', { exact: true }).fill('She is back in May');
  await button(page, 'Add comment').click();
  const file = { name: 'letter.txt', mimeType: 'text/plain', buffer: Buffer.from('Dear') };
  await page.getByLabel('Upload attachments').setInputFiles(file);

  await expect(before.getByRole('link', { name: 'Get the letter' })).toHaveCount(1);
  const made = region(page, 'From this visit').getByRole('link', { name: 'Buy the pills' });
  await expect(made).toHaveCount(1);
  await expect(page.getByText('She is back in May', { exact: true })).toHaveCount(1);
  await expect(region(page, 'Attachments').getByText('letter.txt')).toHaveCount(1);
  await expect(page.getByRole('alert')).toHaveCount(0);

  // Deleting something that the server has already deleted succeeds.
  const hear = await loseAnswers(page, 'DELETE /issues/**');
  await button(page, 'Delete comment').first().click();
  await expect(page.getByText('She is back in May', { exact: true })).toBeHidden();
  const retry = page.getByRole('button', { name: 'Retry' });
  await expect(retry).toBeVisible();
  hear();
  await retry.click();
  await expect(retry).toBeHidden();
});

// The writes succeed while all reads fail. The page must then show what it knows from the writes
// and report the sections it could not load.
test('what was added or removed stays so, though nothing can be read again', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/CARE-7');
  const before = region(page, 'Before the visit');
  await button(page, 'Add a thing to do or another visit').click();
  await before.getByLabel('Thing to do', { exact: true }).fill('Get the letter');
  await page.getByLabel('Comment', { exact: true }).fill('She is back in May');
  // Set after the page has loaded and the fields are filled in, so just the reads that follow the
  // changes are refused.
  await failRequests(page, 'GET /issues/**', { status: 500 });
  await button(page, 'Add').click();
  await button(page, 'Add comment').click();
  const file = { mimeType: 'text/plain', buffer: Buffer.from('Dear') };
  const files = ['a.txt', 'b.txt'].map((name) => ({ ...file, name }));
  await page.getByLabel('Upload attachments').setInputFiles(files);
  await button(page, 'Something to do').click();
  await page.getByRole('dialog').getByLabel('Name').fill('Buy the pills');
  await page.keyboard.press('Enter');
  for (const what of ['activity', 'attachments', 'follow-ups', 'things to do']) {
    await expect(page.getByText(`Could not load ${what}.`).first()).toBeVisible();
  }
  await expect(page.getByRole('dialog')).toBeHidden();
  await expect(before).toContainText('Get the letter');
  await expect(page.getByText('She is back in May', { exact: true })).toBeVisible();
  await expect(region(page, 'From this visit')).toContainText('Buy the pills');

  await button(page, 'Remove a.txt').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Remove attachment' }).click();
  await expect(page.getByRole('dialog')).toBeHidden();
  // The removed file has to leave the list although the list cannot be fetched, and the other file
  // must stay.
  await expect(region(page, 'Attachments').getByRole('listitem')).toHaveText([/b.txt/]);
});

// The same comment can come from three places: the page's own provisional entry, the activity that
// is read again, and the late answer. They have to be recognised as one.
test('a comment stands once, though its answer is late, or doesn’t have it', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/CARE-7');
  const answer = await holdAnswers(page, 'POST /issues/**/comments');
  await page.getByLabel('Comment', { exact: true }).fill('She is back in May');
  // Waiting starts before the press, and the test goes on once the comment is on its way, though
  // its answer is held.
  const sending = page.waitForRequest((request) => request.method() === 'POST');
  await button(page, 'Add comment').click();
  await sending;
  const files = { name: 'a.txt', mimeType: 'text/plain', buffer: Buffer.from('Dear') };
  await page.getByLabel('Upload attachments').setInputFiles(files);
  // This entry shows that the activity was renewed while the answer to the comment was still
  // outstanding, which is when a double could appear.
  await expect(page.getByText('a.txt attached')).toBeVisible();
  const comment = page.getByText('She is back in May', { exact: true });
  await expect(comment).toHaveCount(1);
  await failRequests(page, 'GET /issues/**', { status: 500 });
  answer();
  await expect(page.getByText('Could not load activity.')).toBeVisible();
  await expect(comment).toHaveCount(1);

  // Answers with success but without the comment itself. The page must take it as sent, empty the
  // field and keep showing the typed text once.
  await failRequests(page, 'POST /issues/**/comments', { status: 200 });
  await page.getByLabel('Comment', { exact: true }).fill('Until then, ring Mira');
  await button(page, 'Add comment').click();
  await expect(page.getByLabel('Comment', { exact: true })).toBeEmpty();
  await expect(page.getByText('Until then, ring Mira', { exact: true })).toHaveCount(1);
});

test('the widget links to the next appointment, and from there back to the calendar', async ({
  home: page,
}) => {
  await page
    .getByRole('article', { name: 'Issues · Coming up' })
    .getByRole('link', { name: /Book a van/ })
    .click();
  // The issue was reached through a widget about the calendar, so its way back leads there.
  await expect(page.getByRole('link', { name: '← Calendar' })).toBeVisible();
});
