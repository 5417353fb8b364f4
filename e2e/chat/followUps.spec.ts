/*
 * Tests a chat's follow-up from its panel: editing, pausing, deleting, undoing and retrying.
 * `openChat` goes to a chat by its title and returns the path of its follow-up, with which a test
 * can read or change the record behind the page's back, as another device would. Such a change
 * carries the revision it was based on, and the page's own edits are checked against it. The title
 * is edited in the details dialog, the schedule in an editor opened from there.
 */
import type { Page } from '@playwright/test';
import type { ChatFollowUp } from '#/apps/chat/followUps/records.ts';
import { failRequests, requestElsewhere, sentBodies } from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';
import { chatId } from './lists.ts';

const bicycle = 'Which bicycle for the quay';
/**
 * `exact` matters here: "Save" would otherwise fit "Save changes" too.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const panel = (page: Page) => page.getByRole('region', { name: 'Chat follow-up' });
const details = (page: Page) => page.getByRole('dialog', { name: 'Follow-up in this chat' });
const editor = (page: Page) => page.getByRole('dialog', { name: 'Edit schedule' });
/**
 * The name goes on with the schedule in words, so just its start is fixed. The colon keeps
 * "Follow-up actions" out.
 */
const chip = (page: Page) => page.getByRole('button', { name: /^Follow-up: / });

async function openChat(page: Page, title: string) {
  const id = await chatId(page, title);
  await page.goto(`/chat/${id}`);
  return `/ai/chat/sessions/${id}/follow-up` as const;
}

test('a schedule can only be saved after its preview @everywhere', async ({
  signedIn: page,
  moveClocks,
}) => {
  // Listens from the start. The array fills up as the page sends, and is read after saving.
  const sent = sentBodies(page, 'PUT /ai/chat/sessions/*/follow-up');
  await openChat(page, bicycle);
  await chip(page).click();
  // Not saved here: the new title has to travel with the schedule in one request.
  await details(page).getByLabel('Title').fill('Bicycle');
  await details(page).getByRole('button', { name: 'Edit schedule' }).click();
  await expect(editor(page)).toContainText('Next 5 runs · Europe/Berlin');
  await expectAccessible(page);

  // This 0 must not get through: the schedule that is sent at the end has `every: 1`.
  await page.getByLabel('Every', { exact: true }).fill('0');
  // The chat runs on Saturdays only, so pressing that day takes away the last one chosen.
  await button(page, 'Saturday').click();
  await expect(editor(page).getByRole('alert')).toHaveText('Choose at least one weekday.');
  const start = page.getByLabel('Start date and time');
  // Kept so that the valid time can be put back after the empty one has been refused.
  const time = await start.inputValue();
  await start.fill('');
  await expect(editor(page).getByRole('alert')).toHaveText('Enter a valid date and time.');
  await start.fill(time);
  await button(page, 'Once').click();
  await expect(editor(page)).toContainText('No upcoming runs within these bounds.');
  // A preview without a single run doesn't allow saving either.
  await expect(button(page, 'Save')).toBeDisabled();

  // Laid before the kind of schedule is changed, because that change asks for a new preview.
  const mend = await failRequests(page, 'POST /ai/chat/follow-ups/preview');
  await button(page, 'After a delay').click();
  await expect(editor(page)).toContainText('Could not preview this schedule.');
  mend();
  await button(page, 'Try preview again').click();
  await expect(editor(page)).toContainText('Once on 9 March 2026 at 11:30');
  // A minute passes between preview and saving. The delay counts from the saving, so the 11:30 of
  // the preview becomes 11:31.
  await moveClocks(60);
  await button(page, 'Save').click();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(chip(page)).toHaveAccessibleName(/Once on 9 March 2026 at 11:31/);
  // Exactly one body is expected, so the title and the schedule weren't sent apart.
  await expect.poll(() => sent).toMatchObject([{ title: 'Bicycle', schedule: { every: 1 } }]);

  await button(page, 'Undo').click();
  await expect(page.getByText('Follow-up restored')).toBeVisible();
  await expect(panel(page)).toContainText('Every Saturday at 09:00');
});

test('a deleted follow-up is restored unchanged, but paused', async ({ signedIn: page }) => {
  await openChat(page, 'Plants for a windy balcony');
  await expect(chip(page)).toHaveAccessibleName('Follow-up: Every 3 days at 19:30. Next: paused');
  await button(page, 'Follow-up actions').click();
  // A paused follow-up has no next run to skip.
  await expect(page.getByRole('menuitem', { name: 'Skip next run' })).toBeDisabled();
  await page.getByRole('menuitem', { name: 'Delete follow-up' }).click();
  // The menu item has the same words, but another role; this is the button that confirms.
  await button(page, 'Delete follow-up').click();
  await expect(panel(page)).toContainText('Deleted · Past runs and replies remain in this chat.');
  await expect(chip(page)).toBeHidden();
  await button(page, 'Undo').click();
  await expect(page.getByText('Follow-up restored')).toBeVisible();
  await expect(page.getByText('This chat’s follow-up is paused.')).toBeVisible();

  await panel(page).getByRole('button', { name: 'Resume' }).click();
  await button(page, 'Follow-up actions').click();
  await page.getByRole('menuitem', { name: 'Skip next run' }).click();
  // At every 3 days, skipping the run of 10 March leads to 13 March.
  await expect(panel(page)).toContainText('13 Mar 2026');
  await expect(page.getByText('Next run skipped', { exact: true })).toBeVisible();
  // Skipping can't be undone, and the "Undo" of the deletion is gone too.
  await expect(button(page, 'Undo')).toBeHidden();
});

test('a pause made elsewhere is no conflict, but a changed field is', async ({
  signedIn: page,
}) => {
  const path = await openChat(page, bicycle);
  const current = () => requestElsewhere<ChatFollowUp>(page, path);
  await button(page, 'Details').click();
  // Left unsaved while the pause is made elsewhere, so the draft is older than the record.
  await details(page).getByLabel('Title').fill('Mine');
  const pause = { action: 'pause', expected_revision: (await current()).revision };
  await requestElsewhere(page, `POST ${path}/actions`, pause);
  // The page has to find out about the pause by itself, hence the longer wait.
  await expect(details(page)).toContainText('paused · Europe/Berlin', { timeout: 20_000 });
  // The pause left the title alone, so saving it goes through although the revision has moved on.
  await button(page, 'Save changes').click();
  await expect(panel(page)).toContainText('Mine');

  await button(page, 'Details').click();
  await expect(details(page)).toBeVisible();
  const theirs = await current();
  // A PUT replaces the whole record, so the current fields go along with the new title.
  await requestElsewhere(page, `PUT ${path}`, {
    ...theirs,
    title: 'Theirs',
    expected_revision: theirs.revision,
  });
  await button(page, 'Save changes').click();
  await expect(details(page).getByRole('alert')).toContainText('This follow-up changed elsewhere.');
  await button(page, 'Reload latest version').click();
  await expect(details(page).getByLabel('Title')).toHaveValue('Theirs');
  // This would undo the saving of "Mine". It is refused, as it would overwrite "Theirs".
  await button(page, 'Undo').click();
  await expect(details(page).getByRole('alert')).toContainText('This follow-up changed elsewhere.');
  expect((await current()).title).toBe('Theirs');
});

test('a follow-up that was paused without a network is paused for who edits it or comes back', async ({
  signedIn: page,
}) => {
  await openChat(page, bicycle);
  await button(page, 'Details').click();
  await details(page).getByLabel('Title').fill('Bicycles');
  // Stays so to the end: the pause and the title have to come from what the page itself remembers.
  await page.context().setOffline(true);
  await details(page).getByRole('button', { name: 'Pause' }).click();
  await button(page, 'Save changes').click();
  await expect(panel(page)).toContainText(/paused.*Bicycles/);
  // Leaves by a link, as loading a page would fail without a network.
  await page.getByRole('link', { name: /^Settled/ }).click();
  await expect(panel(page)).toBeHidden();
  await page.goBack();
  await expect(panel(page)).toContainText(/paused.*Bicycles/);
});

test('a failed run can be retried from a row’s menu, waits its turn, and can be opened', async ({
  signedIn: page,
  moveClocks,
}) => {
  await page.goto('/chat/archived');
  await page.getByRole('link', { name: bicycle }).click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Follow-up Every Saturday at 09:00' }).click();
  const runs = page.getByRole('region', { name: 'Previous runs' }).getByRole('article');
  // The list is matched in order, so the failed run stands above the other two.
  await expect(runs).toContainText([/Failed.*did not answer/, 'Notified', 'Quiet']);
  await expectAccessible(page);
  await button(page, 'Retry run').click();
  // The retried run is now the first one, and waits because another chat is still working.
  await expect(runs.first()).toContainText('Queued · waiting for your other chat to finish');
  // Past the two minutes that the other chat's reply takes, which frees the turn.
  await moveClocks(130);
  await expect(runs.first()).toContainText('Quiet', { timeout: 20_000 });
  await runs.first().getByRole('link', { name: 'Open run' }).click();
  await expect(page).toHaveURL(/#scheduled-run-/);
  // The link must lead to the run's own reply, and not just to its chat.
  await expect(page.getByRole('main').getByText('It is time for')).toBeInViewport();
});
