/*
 * Tests the pages of projects: creating, editing and deleting a project, searching its chats, and
 * changing several selected chats at once. A change is made through the page, often while requests
 * fail, are held or have no network, and then checked in the page, in the recorded requests or by
 * asking the server through `requestElsewhere`. The counts in link names, such as 'Archived 3',
 * depend on the chats that the `signedIn` page starts with.
 */
import type { Page } from '@playwright/test';
import type { ChatProject } from '#/apps/chat/projects/records.ts';
import { failRequests, holdRequests, requestElsewhere, sentBodies } from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';
import { chatId, fingerOn, projectId } from './lists.ts';
import { chatNamed } from './talking.ts';

const main = (page: Page) => page.getByRole('main');
/**
 * Exact, so that 'Edit' does not also find 'Edit instructions'.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const toolbar = (page: Page) => page.getByRole('toolbar', { name: 'Selected chats' });

async function openProject(page: Page, name: string) {
  await page.goto(`/chat/projects/${await projectId(page, name)}`);
}

test('a project is created, given instructions, used for a chat and deleted', async ({
  newcomer: page,
}) => {
  // No project has this id. The page must say so and still offer a way to create one.
  await page.goto('/chat/projects/nowhere');
  await expect(page.getByText('Project not found')).toBeVisible();
  await button(page, 'New project').click();
  await page.getByLabel('Name').fill('Garden');
  await button(page, 'Save').click();
  await page.getByRole('link', { name: 'Garden 0' }).click();
  await expect(page.getByText('No chats yet')).toBeVisible();

  await button(page, 'Add instructions').click();
  await page.getByLabel('Project instructions').fill(' No roses. ');
  // The counter includes the spaces at both ends: 9 characters of text and 2 spaces make 11. They
  // are gone once it is saved, as the dialog shows further down.
  await expect(page.getByText('11 / 12,000')).toBeVisible();
  const mend = await failRequests(page, 'PUT /ai/chat/projects/*');
  await button(page, 'Save').click();
  await expect(page.getByRole('alert')).toHaveText(
    'Could not save the instructions. Please try again.',
  );
  mend();
  // The text is not typed again, so the failed attempt must have left it in the field.
  await button(page, 'Save').click();
  await expect(button(page, 'Edit instructions')).toBeVisible();

  await page.getByLabel('Start a chat in Garden').fill('What grows in shade');
  await page.keyboard.press('Enter');
  await page.getByRole('banner').getByRole('link', { name: 'Garden' }).click();
  await button(page, 'Edit').click();
  await expect(page.getByRole('dialog').getByLabel('Instructions')).toHaveValue('No roses.');
  await button(page, 'Delete project (chats go to Unfiled)').click();
  await expect(page).toHaveURL('/chat/projects/unfiled');
  // Deleting a project keeps its chats, which move to Unfiled.
  await expect(main(page).getByRole('link', { name: 'What grows in shade' })).toBeVisible();
});

test('text typed into a project stays until it is saved, and is applied to its newest version', async ({
  signedIn: page,
}) => {
  await openProject(page, 'Lisbon');
  const dialog = page.getByRole('dialog');
  // This draft and the description below are both left unsaved, to be looked for after the reload.
  await main(page).getByLabel('Start a chat in Lisbon').fill('Half a thought');
  await button(page, 'Edit').click();
  await dialog.getByLabel('Description').fill('Ten days in May');
  await page.keyboard.press('Escape');
  await expect(dialog).toBeHidden();
  const projects = await requestElsewhere<ChatProject[]>(page, '/ai/chat/projects');
  const lisbon = projects.find(({ name }) => name === 'Lisbon');
  // Sends the whole project as it was read above, with the changes on top. The second call has to
  // repeat the new name, or it would set the old one again.
  const changeElsewhere = (change: Partial<ChatProject>) =>
    requestElsewhere(page, `PUT /ai/chat/projects/${lisbon?.id}`, { ...lisbon, ...change });
  await changeElsewhere({ name: 'Lisbon in May' });

  await page.reload();
  // The label is matched by its beginning, because the project was renamed elsewhere.
  await expect(main(page).getByLabel(/^Start a chat in/)).toHaveValue('Half a thought');
  await button(page, 'Edit').click();
  await expect(dialog.getByLabel('Description')).toHaveValue('Ten days in May');
  // Changed while the dialog is open, so the dialog was filled from a version that is now out of
  // date.
  await changeElsewhere({ name: 'Lisbon in May', color: '5' });
  await button(page, 'Save').click();
  await expect(dialog).toBeHidden();
  await expect(main(page).getByText('Ten days in May')).toBeVisible();
  // The result combines both sides: name and colour from elsewhere, the description from the
  // dialog. Saving the dialog's older copy as a whole would have lost the colour.
  expect(await requestElsewhere(page, '/ai/chat/projects')).toContainEqual(
    expect.objectContaining({ name: 'Lisbon in May', color: '5', description: 'Ten days in May' }),
  );
});

test('chats moved offline are in their new project once the network is back, until that is deleted', async ({
  signedIn: page,
  context,
}) => {
  await page.goto('/chat/projects/unfiled');
  await page.getByLabel('Select Three floor lamps').check();
  await page.getByLabel('Select Two receipts').check();
  await button(page, 'Move to').click();
  const newProject = page.getByRole('menuitem', { name: 'New project…' });
  // The menu must be open before the network is cut.
  await newProject.waitFor();
  await context.setOffline(true);
  await newProject.click();
  await page.keyboard.type('Lamps');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(toolbar(page)).toBeHidden();
  // The same chat is moved a second time while the first move still waits. The later one has to
  // win, so Lamps ends up with 1 chat and this one is in Lisbon.
  await page.getByLabel('Select Two receipts').check();
  await button(page, 'Move to').click();
  await page.getByRole('menuitem', { name: 'Lisbon' }).click();
  await page.getByLabel('Select Which bicycle for the quay').check();
  await page.getByLabel('Select Headaches after short nights').check();
  await button(page, 'Archive').click();
  await expect(main(page).getByText('Which bicycle for the quay')).toBeHidden();
  // What was changed elsewhere meanwhile stays as it is, and keeps no other chat from being archived.
  const headaches = await chatId(page, 'Headaches after short nights');
  await requestElsewhere(page, `PATCH /ai/chat/sessions/${headaches}`, { status: 'settled' });
  await context.setOffline(false);
  await page.getByRole('link', { name: 'Lamps 1' }).click();
  await expect(main(page).getByRole('link', { name: 'Three floor lamps' })).toBeVisible();
  // Two chats were archived from the start, and only the bicycle one joins them. The chat that was
  // settled elsewhere is skipped without stopping the other.
  await expect(page.getByRole('link', { name: 'Archived 3' })).toBeVisible();
  const lisbon = await projectId(page, 'Lisbon');
  // Polled, because the waiting changes are sent one after another once the network is back.
  await expect.poll(async () => (await chatNamed(page, 'Two receipts')).project_id).toBe(lisbon);

  await button(page, 'Edit').click();
  // The second half repeats this for deleting: the page moves on at once, and the chat must be in
  // Unfiled after the project is gone.
  await context.setOffline(true);
  await button(page, 'Delete project (chats go to Unfiled)').click();
  await expect(page).toHaveURL('/chat/projects/unfiled');
  await context.setOffline(false);
  await expect(main(page).getByRole('link', { name: 'Three floor lamps' })).toBeVisible();
});

test('a chat is moved before the project that it was in is deleted, both without a network', async ({
  signedIn: page,
}) => {
  await openProject(page, 'Lisbon');
  await button(page, 'Edit').click();
  const remove = button(page, 'Delete project (chats go to Unfiled)');
  // Opens the dialog once with a network and closes it again, before it is needed offline.
  await remove.waitFor();
  await page.keyboard.press('Escape');
  await page.getByLabel('Select When to go to Lisbon').check();
  await button(page, 'Move to').click();
  const sent: string[] = [];
  // Notes the method of each request that isn't a GET. The left side is true for a GET, so `push`
  // is not reached.
  page.on('request', (request) => request.method() === 'GET' || sent.push(request.method()));
  await page.getByRole('menuitem', { name: 'The move' }).waitFor();
  await page.context().setOffline(true);
  await page.getByRole('menuitem', { name: 'The move' }).click();
  await button(page, 'Edit').click();
  await remove.click();
  await expect(page).toHaveURL('/chat/projects/unfiled');
  await page.context().setOffline(false);
  // The move has to be sent first. After the DELETE, the chat would already have been taken out of
  // its project by the server.
  await expect.poll(() => sent).toEqual(['POST', 'DELETE']);
});

test('a new project and what was done with chats stay on view though nothing can be read again', async ({
  signedIn: page,
}) => {
  await page.goto('/chat/projects/unfiled');
  await page.getByLabel('Select Three floor lamps').check();
  // From here on neither list can be read again, while changes still succeed. Whatever shows below
  // must come from what the page knows about its own changes.
  for (const list of ['projects', 'sessions']) {
    await failRequests(page, `GET /ai/chat/${list}`, { status: 500 });
  }
  await button(page, 'Move to').click();
  await page.getByRole('menuitem', { name: 'New project…' }).click();
  await page.keyboard.type('Lamps');
  await page.keyboard.press('Enter');
  await expect(toolbar(page)).toBeHidden();
  await page.getByLabel('Select Which bicycle for the quay').check();
  await button(page, 'Archive').click();
  await expect(toolbar(page)).toBeHidden();
  // The 2 chats archived before and the one from this test.
  await expect(page.getByRole('link', { name: 'Archived 3' })).toBeVisible();
  await page.getByRole('link', { name: 'Lamps 1' }).click();
  await expect(main(page).getByRole('link', { name: 'Three floor lamps' })).toBeVisible();
});

test('a search covers every status, and is reset on another page', async ({ signedIn: page }) => {
  await openProject(page, 'The move');
  await expect(main(page).getByRole('region', { name: 'Pinned' })).toContainText('The flat at');
  await expectAccessible(page);
  // Leaves a filter on that matches nothing, so the search below only finds a chat if it ignores
  // the status.
  await button(page, 'Waiting 0').click();
  await expect(page.getByText('Nothing is waiting on you.')).toBeVisible();

  const search = page.getByLabel('Search chats in this list');
  await search.fill('good LOCK');
  await expect(page.getByText('1 chat matches across every status')).toBeVisible();
  // The mark shows the words as they stand in the message, not as they were typed.
  await expect(page.getByText('In a message:').locator('mark')).toHaveText('good lock');
  // There is a chat with this word in Lisbon, so the search has to stay within the project.
  await search.fill('Alfama');
  await expect(page.getByText('No chats match “Alfama”')).toBeVisible();
  await page.getByRole('link', { name: 'Lisbon 4' }).click();
  // On the other project both the search and the filter are back at their start, with Open pressed
  // instead of Waiting.
  await expect(search).toHaveValue('');
  await expect(button(page, 'Open 4')).toHaveAttribute('aria-pressed', 'true');
});

test('a selection only counts the chats to which the change applies', async ({
  signedIn: page,
}) => {
  const sent = sentBodies(page, 'POST /ai/chat/sessions/batch');
  const titles = ['A room in Alfama', 'When to go to Lisbon', 'Saving for Lisbon'];
  // The ids come back in the order of the titles, whichever request ends first.
  const [working, done, leaving] = await Promise.all(titles.map((title) => chatId(page, title)));
  await openProject(page, 'Lisbon');
  for (const title of titles) await page.getByLabel(`Select ${title}`).check();
  // The third chat leaves the project while it is selected, so the count must drop from 3 to 2.
  await requestElsewhere(page, `PATCH /ai/chat/sessions/${leaving}`, { project_id: null });
  await expect(toolbar(page)).toContainText('2 selected');

  const mend = await failRequests(page, 'POST /ai/chat/sessions/batch', { status: 500 });
  await toolbar(page).getByRole('button', { name: 'Settle' }).click();
  await expect(toolbar(page)).toContainText('Could not update chats.');
  mend();
  await button(page, 'Move to').click();
  await expect(page.getByRole('menuitem', { name: 'Lisbon' })).toBeDisabled();
  await page.getByRole('menuitem', { name: 'Unfiled' }).click();
  await expect(toolbar(page)).toBeHidden();
  // The first body is that of the failed attempt: a working chat can't be settled, so it only
  // names the other one. Moving applies to both, and neither request names the chat that left.
  await expect
    .poll(() => sent)
    .toEqual([
      { session_ids: [done], status: 'settled' },
      { session_ids: [working, done], project_id: null },
    ]);
});

test('a chat selected while others are being archived stays selected', async ({
  signedIn: page,
}) => {
  await page.goto('/chat/projects/unfiled');
  // Keeps the first change unanswered while another chat is selected.
  const go = await holdRequests(page, 'POST /ai/chat/sessions/batch');
  await page.getByLabel('Select Three floor lamps').check();
  await button(page, 'Archive').click();
  await page.getByLabel('Select Which bicycle for the quay').check();
  go();
  // This needs the second chat to be still selected. If the end of the first change cleared the
  // whole selection, there would be nothing to archive.
  await button(page, 'Archive').click();
  await expect(toolbar(page)).toBeHidden();
  // 2 archived chats at the start and 2 from this test.
  await expect(page.getByRole('link', { name: 'Archived 4' })).toBeVisible();
});

test('a long press starts a selection, and taps add to it @phone', async ({ signedIn: page }) => {
  await page.goto('/chat/archived');
  const press = await fingerOn(main(page).getByRole('link', { name: 'Flats to view' }));
  // Checked before the finger is lifted: the press itself selects, and lifting must not undo that
  // or open the chat.
  await expect(toolbar(page)).toContainText('1 selected');
  await press.lift();
  // While a selection exists, a tap on a link adds the chat instead of opening it.
  await main(page).getByRole('link', { name: 'A present for Sam' }).tap();
  await expect(toolbar(page)).toContainText('2 selected');
  // Both chats are archived already, so only Reopen is offered.
  await expect(button(page, 'Archive')).toBeHidden();
  await expectAccessible(page);
  await button(page, 'Reopen').tap();
  await expect(page.getByText('No archived chats')).toBeVisible();
  // It is where "Reopen" was: an immediate tap would be the second half of a double tap.
  await expect(async () => {
    await button(page, 'Undo').tap();
    // The short timeout makes a tap without effect fail soon, so that the block is tried again.
    await expect(button(page, 'Undo')).toBeHidden({ timeout: 500 });
  }).toPass();

  // The other way into a selection, which starts with no chat chosen. After Done, a tap opens a
  // chat again.
  await button(page, 'Project actions').tap();
  await page.getByRole('menuitem', { name: 'Select chats' }).tap();
  await expect(toolbar(page)).toContainText('Tap chats to select them');
  await button(page, 'Done').tap();
  await main(page).getByRole('link', { name: 'Flats to view' }).tap();
  await expect(page.getByRole('heading', { level: 1, name: 'Flats to view' })).toBeVisible();
});
