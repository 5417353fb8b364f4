/*
 * Checks what happens to messages written while a reply is still running: they wait as cards, can
 * be edited, deleted or steered into the reply, and are sent once it ends. The tests begin with
 * startLongReply, then hold or fail chosen requests to act before the server has answered. Where a
 * reply has to end, moveClocks brings that about without real waiting. Reloads and visits to other
 * pages show what outlives the page.
 */
import type { Page } from '@playwright/test';
import {
  failRequests,
  holdAnswers,
  holdRequests,
  requestElsewhere,
  sentBodies,
} from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';
import { button, messageBox, send, startLongReply } from './composing.ts';
import { chatNamed } from './talking.ts';

const steers = 'POST /ai/chat/sessions/*/steer';
const cardsOf = (page: Page) => page.getByRole('article', { name: 'Waiting message' });

test('messages queue behind a reply, can be edited and deleted there, and are sent after it', async ({
  signedIn: page,
  moveClocks,
}) => {
  await startLongReply(page);
  const box = messageBox(page);
  const cards = cardsOf(page);
  await expect(box).toHaveAttribute('placeholder', 'Write your next message…');
  // The third message has ten lines, enough to be shortened. Two cards are on view and the third
  // is behind "1 more queued", so it must be unfolded before last() means that one.
  for (const text of ['One', 'Two', `Three${'\nand more'.repeat(9)}`]) await send(page, text);
  await expect(cards).toContainText(['One', 'Two']);
  await button(page, '1 more queued').click();
  await button(cards.last(), 'Show all').click();
  await button(cards.last(), 'Delete').click();
  await expect(cards).toHaveCount(2);

  // Editing borrows the message box. The draft has to be set aside and come back both when the
  // edit is given up with Escape and when it is saved with Enter.
  await box.fill('A draft');
  await button(cards.first(), 'Edit').click();
  await expect(box).toHaveValue('One');
  await expect(box).toBeFocused();
  await expectAccessible(page);
  await page.keyboard.press('Escape');
  await expect(box).toHaveValue('A draft');
  await button(cards.last(), 'Edit').click();
  await expect(box).toHaveValue('Two');
  await box.fill('Two, put better');
  await page.keyboard.press('Enter');
  await expect(cards).toContainText(['One', 'Two, put better']);
  await expect(box).toHaveValue('A draft');

  // The queue must not stay locked by an edit that a reload has ended.
  const locked = page.waitForResponse(/\/edit$/);
  await button(cards.first(), 'Edit').click();
  // The reload may come only after the server has answered the edit. Earlier, there might be no
  // lock yet, and the test would show nothing.
  await locked;
  await expect(box).toHaveValue('One');
  await page.reload();
  await expect(cards).toHaveCount(2);
  // Lets the long reply end, after which both messages leave the queue, the second with its edited
  // text.
  await moveClocks(120);
  await expect(cards).toHaveCount(0);
  await expect(page.getByText('You said: Two, put better')).toBeVisible();
});

test('messages typed while others are on their way are queued one by one, as typed', async ({
  signedIn: page,
}) => {
  await startLongReply(page);
  const queue = 'POST /ai/chat/sessions/*/waiting';
  const sent = sentBodies(page, queue);
  const go = await holdRequests(page, queue);
  const box = messageBox(page);
  for (const text of ['Tea', 'Jam', 'Rice']) {
    await box.pressSequentially(text);
    await box.press('Enter');
    // The box must be empty before the next message is typed, or "Tea" and "Jam" would run
    // together.
    await expect(box).toHaveValue('');
  }
  // On view before the server has them.
  await expect(cardsOf(page)).toContainText(['Tea', 'Jam']);
  await expect(button(page, '1 more queued')).toBeVisible();
  go();
  // The list must match in length and order: three requests, none joined, lost or swapped, though
  // all were typed while the first was held.
  await expect
    .poll(() => sent)
    .toMatchObject(['Tea', 'Jam', 'Rice'].map((content) => ({ content })));
});

test('a message like one that is queued already is on view while it is on its way', async ({
  signedIn: page,
}) => {
  await startLongReply(page);
  await send(page, 'Again');
  // The first message has its "Edit" button before the second is sent, so just the second is on
  // its way when the cards are counted.
  await expect(button(cardsOf(page), 'Edit')).toBeVisible();
  const go = await holdRequests(page, 'POST /ai/chat/sessions/*/waiting');
  await send(page, 'Again');
  await expect(cardsOf(page)).toHaveCount(2);
  go();
  await expect(button(cardsOf(page), 'Edit')).toHaveCount(2);
  // Still two: the card shown early must give way to the one from the server and not stand beside
  // it.
  await expect(cardsOf(page)).toHaveCount(2);
});

test('a queued message is edited, and the next ones deleted, before the server has answered', async ({
  signedIn: page,
}) => {
  await startLongReply(page);
  const box = messageBox(page);
  const cards = cardsOf(page);
  for (const text of ['Tea', 'Jam', 'Rice']) await send(page, text);
  await button(page, '1 more queued').click();
  await expect(cards).toHaveCount(3);
  const changes = '/ai/chat/sessions/*/waiting/**';
  const go = await holdRequests(page, changes);
  await button(cards.first(), 'Edit').click();
  // The keys go to whatever has focus, so this also checks that "Edit" puts the cursor behind
  // "Tea". After Enter, the draft is typed into the same box.
  await page.keyboard.type(' and milk');
  await page.keyboard.press('Enter');
  await page.keyboard.type('A draft');
  await expect(cards.first()).toContainText('Tea and milk');
  // Waiting for each count, 2 and then 1, makes sure that the next last() is another card and not
  // the one just deleted.
  for (const left of [2, 1]) {
    await button(cards.last(), 'Delete').click();
    await expect(cards).toHaveCount(left);
  }
  const { id } = await chatNamed(page, 'Take your time');
  go();
  await expect
    .poll(() => requestElsewhere(page, `/ai/chat/sessions/${id}/waiting`))
    .toMatchObject({ messages: [{ content: 'Tea and milk' }] });
  await page.reload();
  await expect(cards).toHaveText(/Tea and milk/);
  await expect(box).toHaveValue('A draft');
});

test('a queued message stays out of its box after a reload, also if nothing tells what is running', async ({
  signedIn: page,
}) => {
  await startLongReply(page);
  // The answer is never let go, so the page reloads without having heard that its message was
  // queued.
  await holdAnswers(page, 'POST /ai/chat/sessions/*/waiting');
  const queued = page.waitForRequest((request) => request.method() === 'POST');
  await messageBox(page).fill('Tea');
  await page.keyboard.press('Enter');
  await queued;
  await failRequests(page, 'GET /ai/chat/sessions/*/activity', { status: 500 });
  await page.reload();
  await expect(cardsOf(page)).toHaveText(/Tea/);
  // The box is empty right after the reload in any case. The pause gives a wrongly restored text
  // time to appear before the check.
  await page.waitForTimeout(1000);
  await expect(messageBox(page)).toHaveValue('');
});

test('changes saved by the reply to a queued message show in an app that was loaded before', async ({
  signedIn: page,
  moveClocks,
}) => {
  await startLongReply(page);
  await page.getByRole('button', { name: 'Show all apps' }).click();
  await page.getByRole('link', { name: 'Wallet', exact: true }).click();
  // The wallet's data must be loaded before the reply changes it. From here on there is no reload,
  // so "Tulips" can show only if the app takes in the change.
  await expect(page.getByText('Coffee and cake').first()).toBeVisible();
  await page.goBack();
  await send(page, 'I spent 4 on tulips');
  await expect(cardsOf(page)).toHaveCount(1);
  await moveClocks(121);
  await page.getByRole('link', { name: 'Tulips added' }).click();
  await expect(page).toHaveURL('/wallet');
  await expect(page.getByText('Tulips', { exact: true })).toBeVisible();
});

test('Ctrl+Enter steers, a rejected message comes back, and an empty box stops the reply', async ({
  signedIn: page,
}) => {
  const steered = sentBodies(page, steers);
  await startLongReply(page);
  const box = messageBox(page);
  await box.fill('Shorter, please');
  await box.press('Control+Enter');
  // Compared as a whole: exactly one steer, with no files.
  await expect.poll(() => steered).toEqual([{ content: 'Shorter, please', file_ids: [] }]);

  await failRequests(page, 'POST /ai/chat/sessions/*/waiting', {
    status: 429,
    json: { detail: 'The line is full.' },
  });
  await box.fill('And then?');
  await button(page, 'Send').click();
  await expect(page.getByRole('alert')).toHaveText('The line is full.');
  await expect(box).toHaveValue('And then?');
  await expect(cardsOf(page)).toHaveCount(0);

  await box.clear();
  // With text in the box the button is "Send"; with none, and a reply running, it is "Stop".
  // "Dictate" in its place shows that the reply has ended.
  await button(page, 'Stop').click();
  await expect(button(page, 'Dictate')).toBeVisible();
});

test('a refused message comes back, also if its text was sent into the reply before', async ({
  signedIn: page,
  moveClocks,
}) => {
  await startLongReply(page);
  await messageBox(page).fill('Shorter');
  await messageBox(page).press('Control+Enter');
  await expect(messageBox(page)).toHaveValue('');
  await moveClocks(121);
  await expect(button(page, 'Dictate')).toBeVisible();
  await failRequests(page, 'POST /ai/chat/sessions/*/messages', { status: 500 });
  // The same text already stands in the chat from the steer. The page must not take that for proof
  // that this message arrived, and has to put it back into the box.
  await send(page, 'Shorter');
  await expect(page.getByRole('alert')).toBeVisible();
  await expect(messageBox(page)).toHaveValue('Shorter');
});

test('why a message could not be queued is over once "Retry" has queued it from elsewhere', async ({
  signedIn: page,
}) => {
  await startLongReply(page);
  const queue = 'POST /ai/chat/sessions/*/waiting';
  const mend = await failRequests(page, queue, { status: 429 });
  // The request is held until the chat has been left and is refused with 429 only then, so that
  // the failure shows up in the "Not saved" region of another page.
  const go = await holdRequests(page, queue);
  await send(page, 'And then?');
  await page.getByRole('link', { name: 'Home', exact: true }).click();
  // Until its own page is gone, that says it.
  await expect(messageBox(page)).toBeHidden();
  go();
  const retry = button(page.getByRole('region', { name: 'Not saved' }), 'Retry');
  await retry.waitFor();
  mend();
  await retry.click();
  await page.goBack();
  await expect(button(cardsOf(page), 'Edit')).toBeVisible();
  await expect(page.getByRole('alert')).toHaveCount(0);
});

test('on a phone Enter starts a new line, and a long press turns Send into Send now @phone', async ({
  signedIn: page,
}) => {
  const steered = sentBodies(page, steers);
  await startLongReply(page);
  const box = messageBox(page);
  await box.fill('Wait');
  await box.press('Enter');
  await expect(box).toHaveValue('Wait\n');

  const finger = { pointerType: 'touch' };
  await button(page, 'Send').dispatchEvent('pointerdown', finger);
  // The long press has renamed the button, so the finger is lifted from "Send now". The click that
  // ends the press must not send, which the unchanged text shows; only a tap of its own does.
  await button(page, 'Send now').dispatchEvent('pointerup', finger);
  await button(page, 'Send now').dispatchEvent('click');
  await expect(box).toHaveValue('Wait\n');
  await button(page, 'Send now').tap();
  // The box held "Wait" and a line break, and the break is trimmed before sending.
  await expect.poll(() => steered).toEqual([{ content: 'Wait', file_ids: [] }]);
  await expect(box).toBeFocused();

  await send(page, 'Later');
  await expect(cardsOf(page)).toContainText(['Later']);
});
