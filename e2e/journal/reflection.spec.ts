/*
 * Follows a check-in through the browser: it is started, answered in a log, turned into a page of
 * prose, and then kept as an entry or discarded. Many tests fail, hold or lose a request on the
 * way and check that typed text is neither lost nor recorded twice. Such a disturbance is set up
 * before the step that sends the request, and the function it returns ends it. Tests that need an
 * existing check-in continue the sample one, which already has two answers.
 */
import type { Page } from '@playwright/test';
import { hasPage, type ReflectionSession } from '../../src/apps/journal/records.ts';
import {
  failRequests,
  holdAnswers,
  holdRequests,
  requestElsewhere,
  sentBodies,
} from '../requests.ts';
import { expect, expectAccessible, openSession, test } from '../test.ts';
import { button, link, row } from './places.ts';

const turns = 'POST /journal/reflections/*/turns';
const saves = 'PATCH /journal/reflections/*';
const synthesis = 'POST /journal/reflections/*/synthesis';

const replyBox = (page: Page) => page.getByRole('textbox', { name: 'Your reply…' });
const prose = (page: Page) => page.getByRole('textbox', { name: 'Your page' });

/**
 * Waiting for the text also pins the starting point of two answers, on which a later count builds.
 */
async function continueSample(page: Page) {
  await page.goto('/journal');
  await expect(page.getByText("Yesterday's Open check-in is unfinished · 2 answers")).toBeVisible();
  await link(page, 'Continue').click();
}

/**
 * Filling focuses the box, so Enter goes to it. This returns without waiting for the reply to be
 * recorded; callers check that themselves.
 */
async function reply(page: Page, text: string) {
  await replyBox(page).fill(text);
  await page.keyboard.press('Enter');
}

/**
 * Only chooses the menu item. A check-in with replies then asks for confirmation, which the caller
 * has to answer; one without replies is gone at once.
 */
async function discard(page: Page) {
  await button(page, 'Reflection actions').click();
  await page.getByRole('menuitem', { name: 'Discard' }).click();
}

test('a check-in becomes an entry that shows how it began @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/journal?mode=reflect');
  await page.getByText('What are you trying to decide?').click();
  // Clicking the example question also selected its preset, and that choice has to survive the
  // reload.
  await page.reload();
  await expect(page.getByRole('radio', { name: /Think it through/ })).toBeChecked();
  await expectAccessible(page);
  await button(page, 'Start check-in').click();
  await expect(button(page, 'End the page')).toHaveAccessibleDescription(
    'Reply at least once first',
  );
  // The preset can be changed as long as nothing has been answered. After the first reply below,
  // the picker is gone.
  await page.getByLabel('Choose reflection preset').click();
  await page.getByRole('button', { name: /Evening review/ }).click();
  await expect(page.getByRole('log')).toContainText('What will you remember of today?');

  await reply(page, 'The fog');
  await expect(page.getByRole('log')).toContainText('My questions are fixed');
  await expect(page.getByLabel('Choose reflection preset')).toBeHidden();
  await expectAccessible(page);
  await replyBox(page).fill('Not sent');
  // Here Control+Enter ends the page instead of sending the box: the prose closes with "The fog",
  // the one reply that was sent, and "Not sent" is still in the box after Escape.
  await page.keyboard.press('Control+Enter');
  await expect(prose(page)).toHaveValue(/by a script\.\n\nThe fog$/);
  await expectAccessible(page);
  await page.keyboard.press('Escape');
  await expect(replyBox(page)).toHaveValue('Not sent');

  await button(page, 'End the page').click();
  await prose(page).fill('In my own words');
  // The address of the check-in is opened again at the end, when it has to lead to the entry that
  // came of it.
  const address = page.url();
  await button(page, 'Keep').click();
  await expect(page.getByText('Saved to your journal')).toBeVisible();
  await expect(page.getByText('Journal · Evening review')).toBeVisible();
  // Keeping the page doesn't drop the unsent reply: it is shown with the entry until it is
  // discarded explicitly.
  await expect(page.getByText('Not sent', { exact: true })).toBeVisible();
  await button(page, 'Discard reply').click();
  await expect(page.getByText('Not sent', { exact: true })).toHaveCount(0);
  await page.getByText('See how this began').click();
  await expect(page.getByRole('log')).toContainText('The fog');
  await link(page, 'Today').click();
  await expect(row(page, 'In my own words')).toContainText('Evening review');
  await page.goto(address);
  await expect(page).toHaveURL(/\/journal\/entries\//);
});

test('the first reply stays in view while its check-in is created @phone', async ({
  newcomer: page,
}) => {
  // As above the keyboard.
  await page.setViewportSize({ width: 390, height: 420 });
  await page.goto('/journal?mode=reflect');
  // While the creation is held, the reply box can already be used; the test types and scrolls in
  // that gap.
  const create = await holdRequests(page, 'POST /journal/journals/*/reflections');
  await button(page, 'Start check-in').click();
  // Twelve lines make the page long enough to be scrolled by 90 pixels in a view 420 high.
  await replyBox(page).fill('A long story\n'.repeat(12));
  await page.evaluate(() => window.scrollTo(0, 90));
  create();
  // The picker being enabled is awaited as the sign that the creation is through. Reading the
  // scroll position earlier would prove nothing.
  await expect(page.getByLabel('Choose reflection preset')).toBeEnabled();
  expect(await page.evaluate(() => window.scrollY)).toBe(90);
});

test('a check-in that was just started can be continued, though the list can’t be read again', async ({
  signedIn: page,
}) => {
  await page.goto('/journal?mode=reflect');
  await expect(page.getByText("Yesterday's Open check-in is unfinished")).toBeVisible();
  // The list has been read once by now. From here on reading it fails, so the new check-in can
  // only be shown from what the page already knows.
  await failRequests(page, 'GET /journal/journals/*/reflections', { status: 500 });
  await button(page, 'Start check-in').click();
  await expect(page).toHaveURL(/reflections\/[\da-f-]{36}$/);
  await link(page, 'Journal').click();
  await expect(page.getByText("Today's Open check-in is unfinished · 0 answers")).toBeVisible();
});

test('a reply only counts as sent once the server has recorded it @everywhere', async ({
  signedIn: page,
}) => {
  await continueSample(page);
  const log = page.getByRole('log');
  await expect(log).toBeVisible();
  // This fails the sending and also any reading of the reflection. The reply therefore goes back
  // to the box and doesn't stay in the log.
  const mend = await failRequests(page, '/journal/reflections/**');
  await reply(page, 'Nobody heard this');
  await expect(replyBox(page)).toHaveValue('Nobody heard this');
  await expect(replyBox(page)).toBeEnabled();
  await expect(log).toContainText('Could not complete this request.');
  await expect(log).not.toContainText('Nobody heard this');
  mend();

  // The server gets the request and records the reply, but its answer never reaches the page.
  // Since the reflection can be read again, the page finds the reply there: it is in the log once
  // and the box is empty.
  await page.route(
    '**/turns',
    async (route) => {
      await route.fetch();
      await route.abort();
    },
    { times: 1 },
  );
  await reply(page, 'Only the answer was lost');
  await expect(log).toContainText('Is there anything to add?');
  await expect(replyBox(page)).toHaveValue('');
  await expect(log.getByText('Only the answer was lost')).toHaveCount(1);

  // The request is held before it reaches the server, so a reply that is stopped now has not been
  // recorded.
  const go = await holdRequests(page, turns);
  await reply(page, 'Stopped');
  await expect(log).toContainText('Thinking…');
  await expect(button(page, 'Stop')).toBeInViewport();
  // With the focus on this button, another Enter would stop the reply that Enter has just sent.
  await expect(button(page, 'Stop')).not.toBeFocused();
  // Sets the page's clock instead of waiting. The 0:40 in the message is the time that has passed
  // since the reply was sent.
  await page.clock.setFixedTime('2026-03-09T10:30:40+01:00');
  await expect(log).toContainText('DeepSeek is slow right now. You can keep waiting or stop.0:40');
  await button(page, 'Stop').click();
  await expect(replyBox(page)).toHaveValue('Stopped');
  await expect(log).not.toContainText('Stopped');

  // A reply is sent to its end, also when its page is left.
  await reply(page, 'Left too soon');
  await expect(log).toContainText('Thinking…');
  await link(page, 'Journal').click();
  await expect(link(page, 'Continue')).toBeVisible();
  go();
  // Two answers from the sample, the one whose answer was lost, and this one make 4. The reply
  // that failed and the one that was stopped don't count.
  await expect(page.getByText('is unfinished · 4 answers')).toBeVisible();
});

test('a reply is recorded once if answer and refetch are lost; one that arrives late is kept', async ({
  signedIn: page,
}) => {
  await continueSample(page);
  await expect(page.getByRole('log')).toBeVisible();
  // With reading failing as well, the page can't find out that the server has recorded the reply,
  // so the text stays in the box to be sent again.
  const mend = await failRequests(page, 'GET /journal/reflections/*');
  await page.route(
    '**/turns',
    async (route) => {
      await route.fetch();
      await route.abort();
    },
    { times: 1 },
  );
  await reply(page, 'Said once');
  await expect(page.getByRole('log')).toContainText('Could not complete this request.');
  await expect(replyBox(page)).toHaveValue('Said once');
  mend();
  // Sends the same text a second time, though the server already has it. It must still be in the
  // log just once.
  await replyBox(page).press('Enter');
  await expect(page.getByRole('log').getByText('Said once')).toHaveCount(1);
  await expect(page.getByRole('log')).toContainText('Is there anything to add?');
  await expect(replyBox(page)).toHaveValue('');

  await replyBox(page).fill('Too late');
  const reflection = page.url().split('/').at(-1);
  // Keeps the check-in behind the page's back; the page still shows it as open when the reply is
  // sent. That reply can't be added any more, but its text has to stay visible next to the kept
  // prose.
  await requestElsewhere(page, `POST /journal/reflections/${reflection}/keep`, { prose: 'Kept' });
  await replyBox(page).press('Enter');
  await expect(page.getByText('kept before your last reply was sent')).toBeVisible();
  await expect(page.getByText('Too late')).toBeVisible();
  await expectAccessible(page);
  await expect(page.getByText('Kept', { exact: true })).toBeVisible();
});

test('without a network, replies wait for it, and one can write on', async ({ signedIn: page }) => {
  await continueSample(page);
  const log = page.getByRole('log');
  await expect(log).toBeVisible();
  await page.context().setOffline(true);
  await reply(page, 'On the ferry');
  await expect(log).toContainText('On the ferry');
  // A reply that waits for the network isn't being answered yet, so there is nothing to stop.
  await expect(button(page, 'Stop')).toBeHidden();
  // Typing goes to whatever has the focus, so this also checks that the box keeps it after a reply
  // was sent.
  await page.keyboard.type('No signal yet');
  await page.keyboard.press('Enter');
  await expect(log).toContainText('No signal yet');
  // One half is typed offline and the other after reconnecting. Sending the waiting replies in
  // between must neither clear the box nor take its focus.
  await page.keyboard.type('Half a ');
  await page.context().setOffline(false);
  await page.keyboard.type('thought');
  // The waiting replies go out in order, and the first has its answer before the second follows.
  await expect(log).toContainText(
    /On the ferry.*Is there anything to add.*No signal yet.*Is there/,
  );
  await expect(replyBox(page)).toHaveValue('Half a thought');
});

test('leaving the review saves it first, whichever way is taken', async ({
  signedIn: page,
  timers,
}) => {
  await continueSample(page);
  // If the page can't be written, one stays in the conversation and can end it again.
  const mendWriting = await failRequests(page, synthesis);
  await button(page, 'End the page').click();
  await expect(page.getByRole('log')).toContainText('Could not complete this request.');
  mendWriting();
  await button(page, 'End the page').click();
  await expect(prose(page)).toBeVisible();

  // Held before the edit, so that time in the page moves on in the steps of 300 ms below, repeated
  // until the failure is shown.
  await timers.hold();
  const mend = await failRequests(page, saves);
  await prose(page).fill('Edited');
  await expect(page.getByText('Saving…')).toBeVisible();
  await button(page, 'Keep').click();
  // A failure is said a moment after it has happened.
  await expect(async () => {
    await timers.pass(300);
    await expect(page.getByRole('alert')).toHaveText('Could not save your edits.', {
      timeout: 500,
    });
  }).toPass();
  await expect(page.getByText('Not saved')).toBeVisible();
  mend();
  // Keeping was refused because the edit could not be saved; the retry saves it and the review
  // stays open.
  await button(page, 'Retry').click();
  await expect(page.getByText('Saved', { exact: true })).toBeVisible();

  // Writing the page anew is left with Escape while its answer is held, and the edit has to be
  // still there. Only the second try replaces it.
  const answer = await holdAnswers(page, synthesis);
  await button(page, 'Try again').click();
  await expect(page.getByText('Writing your page…')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(prose(page)).toHaveValue('Edited');
  answer();
  await button(page, 'Try again').click();
  await expect(prose(page)).toHaveValue(/packing in my head/);

  // There is deliberately no wait for "Saved" before the click: leaving has to save the text by
  // itself.
  await prose(page).fill('Typed just before leaving');
  await link(page, 'Journal').click();
  await link(page, 'Continue').click();
  await expect(prose(page)).toHaveValue('Typed just before leaving');

  const sent = sentBodies(page, saves);
  await prose(page).fill('For nobody');
  await discard(page);
  // Choosing "Discard" saves the pending edit before the question is answered, so cancelling would
  // lose nothing.
  await expect.poll(() => sent.at(-1)).toEqual({ prose: 'For nobody' });
  // Emptied in place, because later requests are added to this same array. Once the discard is
  // confirmed, no further save may follow.
  sent.length = 0;
  await page.getByRole('button', { name: 'Discard reflection' }).click();
  // Waits until the Journal is back, so that the empty array is checked after the discard and not
  // before it.
  await expect(row(page, 'Fog over the harbour')).toBeVisible();
  await expect(link(page, 'Continue')).toBeHidden();
  expect(sent).toEqual([]);
});

test('a page that was written after one had left is there for who comes back', async ({
  signedIn: page,
}) => {
  await continueSample(page);
  // The answer is never released, so the page can't learn from it that the text was written and
  // has to get it from the server on return.
  await holdAnswers(page, synthesis);
  await button(page, 'End the page').click();
  // The path in the address is also the one under which the server has the reflection. The cast
  // only satisfies the type of the parameter.
  const session = new URL(page.url()).pathname as '/';
  const isWritten = async () => hasPage(await requestElsewhere<ReflectionSession>(page, session));
  // Leaving has to wait until the server has the page, or the test would cover a page still being
  // written.
  await expect.poll(isWritten).toBe(true);
  await link(page, 'Journal').click();
  await link(page, 'Continue').click();
  await expect(prose(page)).toHaveValue(/packing in my head/);
});

test('a text that a forced sign-out kept from being saved is saved after signing in', async ({
  signedIn: page,
  server,
}) => {
  await continueSample(page);
  await button(page, 'End the page').click();
  await expect(prose(page)).toHaveValue(/packing in my head/);
  // Holds the save, so that the session is revoked before the save reaches the server.
  const go = await holdRequests(page, saves);
  // Started before the typing and awaited after it: the request could otherwise be gone before
  // anyone listens for it.
  const saving = page.waitForRequest((request) => request.method() === 'PATCH');
  await prose(page).fill('Typed in vain');
  await saving;
  const elsewhere = await openSession(page, server);
  // Called with the token of a second session, this ends the session of the page. The save that is
  // released next is refused and the page asks for a sign-in.
  await page.request.post('/api/v1/iam/user/me/sessions/revoke-others', {
    headers: { Authorization: `Bearer ${elsewhere.access_token}` },
    failOnStatusCode: true,
  });
  go();
  await page.getByLabel('Username').fill('demo');
  // The unsaved text is kept, but must not be shown while nobody is signed in.
  await expect(page.getByText('Typed in vain')).toBeHidden();
  await page.getByLabel('Password', { exact: true }).fill('demo');
  await page.getByRole('button', { name: 'Sign In' }).click();
  await expect(page.getByRole('button', { name: 'User menu' })).toBeVisible();
  await page.goto('/journal');
  await link(page, 'Continue').click();
  await expect(prose(page)).toHaveValue('Typed in vain');
});

test('a check-in without a reply is discarded at once, also offline; others ask for confirmation @everywhere', async ({
  signedIn: page,
  context,
}) => {
  const discarded = sentBodies(page, 'DELETE /journal/reflections/*');
  await page.goto('/journal?mode=reflect');
  await button(page, 'Start check-in').click();
  // The address contains "new-" until the server has created the check-in, which has to happen
  // before the network is cut.
  await expect(page).not.toHaveURL(/new-/);
  await button(page, 'Reflection actions').click();
  const item = page.getByRole('menuitem', { name: 'Discard' });
  await item.waitFor();
  await context.setOffline(true);
  await item.click();
  // The check-in without a reply went without a question. The sample, which has answers, is next
  // and does ask.
  await expect(page.getByText("Yesterday's Open check-in")).toBeVisible();
  await button(page, 'Discard').click();
  await page.getByRole('button', { name: 'Discard reflection' }).click();
  await expect(page.getByRole('dialog')).toBeHidden();
  await expect(page.getByText('is unfinished')).toBeHidden();
  await context.setOffline(false);
  // Both deletions waited for the network and are sent after reconnecting.
  await expect.poll(() => discarded).toHaveLength(2);
  await expect(page.getByText('is unfinished')).toBeHidden();
});

test('what is typed while a check-in is being created stays with it, also over a reload', async ({
  newcomer: page,
}) => {
  // Holds the creation of both check-ins, so that all typing and the reload happen before the
  // server has created either.
  const create = await holdRequests(page, 'POST /journal/journals/*/reflections');
  await page.goto('/journal');
  for (const text of ['Slept badly', 'Slept well']) {
    await button(page, 'Reflect').click();
    await button(page, 'Start check-in').click();
    await expect(replyBox(page)).toHaveValue('');
    await replyBox(page).fill(text);
    // The first check-in is left through the Journal, the second is still open at the reload, so
    // both ways of interrupting are covered.
    if (text === 'Slept badly') await link(page, 'Journal').click();
  }
  await page.reload();
  create();
  // The second may still be being created when the first can be continued.
  const replies: string[] = [];
  // Each round continues one check-in, notes its text and discards it, so the next round gets the
  // other. Without replies, discarding asks nothing.
  for (const _ of ['one', 'other']) {
    await link(page, 'Continue').click();
    // Reading the value doesn't retry, so the restored text has to be awaited first.
    await expect(replyBox(page)).toHaveValue(/^Slept/);
    replies.push(await replyBox(page).inputValue());
    await discard(page);
  }
  // Which check-in is offered first isn't fixed, hence the sorting.
  expect(replies.sort()).toEqual(['Slept badly', 'Slept well']);
});

test('a refused "Discard" keeps its question open, with the reason', async ({ signedIn: page }) => {
  await page.goto('/journal');
  // The dialog has to show this detail from the server's answer as the reason.
  const json = { detail: 'Not now.' };
  await failRequests(page, 'DELETE /journal/reflections/*', { status: 500, json });
  await button(page, 'Discard').click();
  const question = page.getByRole('dialog', { name: 'Discard reflection?' });
  await question.getByRole('button', { name: 'Discard reflection' }).click();
  await expect(question.getByRole('alert')).toHaveText('Not now.');
  await question.getByRole('button', { name: 'Cancel' }).click();
  await expect(link(page, 'Continue')).toBeVisible();
});

test('without an interviewer on the server, no check-in starts', async ({ signedIn: page }) => {
  const data = { transcription_configured: false, interview_configured: false };
  // Replaces the status answer, so the app sees a server that has no interviewer configured.
  await page.route('**/ai/journal/status', (route) => route.fulfill({ json: { data } }));
  await page.goto('/journal?mode=reflect');
  await expect(page.getByText('Ask an admin to configure DeepSeek in Settings')).toBeVisible();
  await expect(page.getByRole('radio')).toHaveCount(4);
  await expect(button(page, 'Start check-in')).toBeDisabled();
});

test('nobody is sent to an admin because the server can’t be reached', async ({
  signedIn: page,
}) => {
  // The status can't be read at all here, unlike an answer that says "not configured". Not knowing
  // must not block the start.
  await failRequests(page, 'GET /ai/journal/status');
  await page.goto('/journal?mode=reflect');
  await button(page, 'Start check-in').click();
  await expect(page.getByRole('log')).toContainText('How are you, right now?');
});
