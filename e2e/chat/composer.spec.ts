/*
 * Follows the text in the chat box from typing to sending: skills, drafts, handed-off messages,
 * the model and dictation. What runs through the tests is that no text gets lost: a message that
 * can't be sent returns to the box, above whatever was typed since, with its files, skill, project
 * and model. To get there, a test makes a request fail or wait before it sends, and lifts that
 * again to see the second try succeed. What the server received is read from the collected bodies
 * or from the stored chat, because the screen alone wouldn't show it.
 */
import type { Page } from '@playwright/test';
import { plugInMicrophone } from '../microphone.ts';
import { failRequests, holdRequests, requestElsewhere, sentBodies } from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';
import { button, chatIsShown, messageBox, openNewChat, send } from './composing.ts';
import { chatNamed, openChat, repliesOf } from './talking.ts';

const messages = 'POST /ai/chat/sessions/*/messages';

/** Opens the new-chat page the way another screen sends the user there. */
const handOver = (page: Page, chatHandoff: object) =>
  page.evaluate(
    (usr) => {
      // The state has the shape in which the router keeps its own entries, with the hand-off under
      // usr. The index builds on the current entry, so the app must already be open.
      history.pushState(
        { usr, key: String(Math.random()), idx: history.state.idx + 1 },
        '',
        '/chat',
      );
      // pushState changes the address without telling anyone; the router only looks at the new
      // entry after this event.
      dispatchEvent(new PopStateEvent('popstate'));
    },
    { chatHandoff },
  );

test('a skill is picked with "/" and the keyboard, and sent with the message', async ({
  signedIn: page,
}) => {
  const sent = sentBodies(page, messages);
  await openNewChat(page);
  const box = messageBox(page);
  const options = page.getByRole('listbox', { name: 'Skills' }).getByRole('option');
  await expect(box).toBeFocused();

  await box.press('/');
  await expect(options.first()).toHaveAttribute('aria-selected', 'true');
  // From the first option, up leads round to the last, which also has to scroll into view.
  await box.press('ArrowUp');
  await expect(options.last()).toHaveAttribute('aria-selected', 'true');
  await expect(options.last()).toBeInViewport();
  await box.press('Escape');
  await expect(options).toHaveCount(0);
  await box.fill('/nothing like it');
  // The remark is an option of the list itself, which is why it is found as one.
  await expect(options).toHaveText(['No matching skills']);
  await box.fill('/COVER LETTER');
  await box.press('Enter');
  await expect(box).toHaveValue('');
  await expect(button(page, 'Remove Write a cover letter')).toBeVisible();

  await box.pressSequentially(' For');
  await box.press('Shift+Enter');
  await box.pressSequentially('Quay');
  // Enter during composition accepts a word from an input method. It must neither send the message
  // nor alter the text.
  await box.dispatchEvent('keydown', { key: 'Enter', isComposing: true });
  await expect(box).toHaveValue(' For\nQuay');
  await expectAccessible(page);
  await box.press('Enter');
  // The space in front is cut off while the line break inside stays. The skill travels in a field
  // of its own and leaves no trace in the text.
  await expect
    .poll(() => sent)
    .toEqual([{ content: 'For\nQuay', file_ids: [], skill: 'write-cover-letter' }]);
  await expect(button(page, 'Remove Write a cover letter')).toBeHidden();
  await expect(box).toBeFocused();
});

test("a draft survives a reload and a hand-off, and can't be sent while it is too long", async ({
  signedIn: page,
}) => {
  await openNewChat(page);
  const box = messageBox(page);
  const long = 'a'.repeat(7995);
  await box.fill(long);
  await page.reload();
  await expect(page.getByText('7,995 / 8,000')).toBeVisible();

  await handOver(page, { kind: 'draft', text: 'And this' });
  // 7,995 letters, two line breaks and the 8 characters of "And this" make 8,005, five more than
  // allowed.
  await expect(box).toHaveValue(`${long}\n\nAnd this`);
  await expect(page.getByText('8,005 / 8,000')).toBeVisible();
  await expect(button(page, 'Send')).toBeDisabled();
  // One Backspace for each of the five characters, which leaves exactly 8,000. The limit itself
  // can still be sent.
  for (const _ of ' this') await page.keyboard.press('Backspace');
  await expect(button(page, 'Send')).toBeEnabled();
});

test("a handed-off message doesn't touch the draft, and stays in the box if chat isn't set up", async ({
  signedIn: page,
}) => {
  const sent = sentBodies(page, messages);
  await openNewChat(page);
  const box = messageBox(page);
  await box.fill('Half a thought');
  await handOver(page, { kind: 'send', text: 'Judge it' });
  // A hand-off of the kind "send" goes out by itself and passes by the half-written draft.
  await expect.poll(() => sent).toEqual([{ content: 'Judge it', file_ids: [] }]);
  await chatIsShown(page);
  await expect(box).toHaveValue('Half a thought');

  const { files } = await requestElsewhere<{ files: object[] }>(page, '/ai/chat/files?q=Moving');
  // Takes away what chat needs to run. The page is loaded again afterwards so that it learns of
  // this.
  await requestElsewhere(page, 'PUT /ai/admin/settings', { remove_deepseek_api_key: true });
  await page.goto('/chat');
  await expect(page.getByText('No sandbox is configured for this account.')).toBeVisible();
  await expect(box).toBeDisabled();
  await handOver(page, {
    kind: 'send',
    text: 'Sort it',
    files,
    skill: { name: 'sort', title: 'Sorting' },
  });
  // With nothing to send it to, the message joins the draft, along with its file and skill.
  await expect(box).toHaveValue('Half a thought\n\nSort it');
  await expect(button(page, 'Remove Moving list.md')).toBeVisible();
  await expect(button(page, 'Remove Sorting')).toBeVisible();
  // Still only "Judge it" from before; the second hand-off must not have gone out.
  await expect.poll(() => sent).toHaveLength(1);
});

test('a first message that came back still creates its chat in its project, with its model', async ({
  signedIn: page,
}) => {
  await openNewChat(page);
  const [project] = await requestElsewhere<{ id: string }[]>(page, '/ai/chat/projects');
  const model = { model_id: 'ostrel-deep', thinking: 'high' };
  // Fails the creation of the chat, so project and model have nowhere to be stored yet and must
  // wait with the text in the box.
  const recover = await failRequests(page, 'POST /ai/chat/sessions');
  await handOver(page, { kind: 'send', text: 'Boxes', model, projectId: project?.id });
  await expect(messageBox(page)).toHaveValue('Boxes');
  recover();
  await button(page, 'Send').click();
  await expect(repliesOf(page)).toBeVisible();
  // Nobody chose the model or the project on screen, so both can only come from the hand-off that
  // failed.
  expect(await chatNamed(page, 'Boxes')).toMatchObject({ ...model, project_id: project?.id });
});

test('a first message that came back belongs to its project, also edited and after a reload', async ({
  signedIn: page,
}) => {
  await openNewChat(page);
  const [project] = await requestElsewhere<{ id: string }[]>(page, '/ai/chat/projects');
  const recover = await failRequests(page, 'POST /ai/chat/sessions');
  await handOver(page, { kind: 'send', text: 'Boxes', projectId: project?.id });
  await expect(messageBox(page)).toHaveValue('Boxes');
  // The project isn't part of the text, so it has to be kept beside it to survive this.
  await page.reload();
  await expect(messageBox(page)).toHaveValue('Boxes');
  recover();
  await send(page, 'Boxes and tape');
  await expect(repliesOf(page)).toBeVisible();
  expect(await chatNamed(page, 'Boxes and tape')).toMatchObject({ project_id: project?.id });
});

test("a message that wasn't sent comes back with its file, above what was typed since", async ({
  signedIn: page,
}) => {
  await failRequests(page, messages, { status: 500, json: { detail: 'The disk is full.' } });
  // The held request runs into the failure above once it is let go. That leaves time to type
  // "Second" while "First" is still on its way.
  const letGo = await holdRequests(page, messages);
  await openNewChat(page);
  await page
    .getByLabel('Attach file input')
    .setInputFiles({ name: 'Ideas.md', mimeType: 'text/markdown', buffer: Buffer.from('A boat') });
  await send(page, 'First');
  await chatIsShown(page);
  await messageBox(page).fill('Second');

  letGo();
  const notice = page.getByText(
    'Your message wasn’t sent. The disk is full. It’s back in the box below.',
  );
  await expect(notice).toBeVisible();
  // The older text comes first, and an empty line keeps the two apart.
  await expect(messageBox(page)).toHaveValue('First\n\nSecond');
  await expect(button(page, 'Remove Ideas.md')).toBeVisible();
  await button(page, 'Dismiss').click();
  await expect(notice).toBeHidden();
});

test('a first message that fails after "New chat" was pressed says why it is in the next box', async ({
  signedIn: page,
}) => {
  await openNewChat(page);
  await failRequests(page, 'POST /ai/chat/sessions');
  const create = await holdRequests(page, 'POST /ai/chat/sessions');
  await send(page, 'On a slow train');
  // Leaves before the chat exists, so the failure has no chat of its own to appear in and must
  // show up here.
  await page.getByRole('link', { name: 'New chat' }).first().click();
  await messageBox(page).pressSequentially('Once more');
  create();
  await expect(page.getByText('Your message wasn’t sent.')).toBeVisible();
  await expect(messageBox(page)).toHaveValue('On a slow train\n\nOnce more');
});

test('above a keyboard, a long text leaves its buttons visible @phone', async ({
  signedIn: page,
}) => {
  await openNewChat(page);
  // About the height that a phone has left above its keyboard. The ratio of 1 below asks for the
  // whole button, not just an edge of it.
  await page.setViewportSize({ width: 390, height: 420 });
  await messageBox(page).fill('A line\n'.repeat(20));
  await expect(button(page, 'Send')).toBeInViewport({ ratio: 1 });
});

test('a text typed while a chat is created moves to it, and so does an unsent file @everywhere', async ({
  signedIn: page,
}) => {
  const letGo = await holdRequests(page, 'POST /ai/chat/sessions');
  await openNewChat(page);
  // A file of a kind that chat doesn't take. It doesn't stop the message from being sent, but
  // stays behind and has to move along to the new chat.
  await page
    .getByLabel('Attach file input')
    .setInputFiles({ name: 'Talk.key', mimeType: '', buffer: Buffer.from('x') });
  await send(page, 'Hello');
  await messageBox(page).pressSequentially('And');
  letGo();
  await chatIsShown(page);
  // Typed at whatever has the focus, not at the box by name. "And more" therefore also proves that
  // the box kept its focus while the chat opened.
  await page.keyboard.type(' more');
  await expect(messageBox(page)).toHaveValue('And more');
  await expect(button(page, 'Remove Talk.key')).toBeVisible();
});

test('the model is chosen on screen for a new chat, and saved at once for an existing one @everywhere', async ({
  signedIn: page,
}) => {
  const model = 'PUT /ai/chat/sessions/*/model';
  const stored = sentBodies(page, model);
  await openNewChat(page);
  const picker = page.getByRole('dialog', { name: 'Model for this chat' });
  await button(page, 'Model: Ostrel Fast').click();
  await button(picker, 'High').click();
  await expect(button(picker, 'High')).toHaveAttribute('aria-pressed', 'true');
  await expectAccessible(page);
  await picker.getByRole('button', { name: 'Ostrel Deep Stronger reasoning, slower.' }).click();
  await expect(picker).toBeHidden();
  // There is no chat yet to save the choice for, so it stays on the page until the first message
  // creates one.
  expect(stored).toEqual([]);

  await send(page, 'Hello');
  await expect.poll(() => stored).toEqual([{ model_id: 'ostrel-deep', thinking: 'high' }]);
  await chatIsShown(page);
  await expect(page.getByText('A script wrote this reply').first()).toBeVisible();
  const mend = await failRequests(page, model);
  const failure = page.getByText('Unable to change the model. Try again.');
  await button(page, 'Model: Ostrel Deep').click();
  await button(picker, 'Off').click();
  await expect(failure).toBeVisible();
  await expect(picker).toBeHidden();

  mend();
  await button(page, 'Model: Ostrel Deep').click();
  await picker.getByRole('button', { name: 'Ostrel Fast' }).click();
  await expect(button(page, 'Model: Ostrel Fast')).toBeEnabled();
  await expect(failure).toBeHidden();
  // The thinking level is still "high" because the change to "Off" failed and must not slip in
  // with the next one. Only the last body counts, as the failed request may have been collected
  // too.
  await expect.poll(() => stored.at(-1)).toEqual({ model_id: 'ostrel-fast', thinking: 'high' });
});

test('a chosen model stays on view though the chats can’t be read again @phone', async ({
  signedIn: page,
}) => {
  await openChat(page, 'How many boxes');
  await button(page, 'Model: Ostrel Fast').click();
  // Fails only after the picker is open, so the choice itself is saved but the list that would
  // confirm it can't be read.
  await failRequests(page, 'GET /ai/chat/sessions');
  await page.getByRole('button', { name: /^Ostrel Deep/ }).click();
  await expect(button(page, 'Model: Ostrel Deep')).toBeEnabled();
});

test('a model that was chosen without a network leaves the thinking level that was set elsewhere', async ({
  signedIn: page,
}) => {
  const id = await openChat(page, 'How many boxes');
  await button(page, 'Model: Ostrel Fast').click();
  await page.context().setOffline(true);
  await page.getByRole('button', { name: /^Ostrel Deep/ }).click();
  // Set from elsewhere while the page is offline. The waiting choice was about the model alone, so
  // the outcome joins its "ostrel-deep" with the "high" from here; sending the old level along
  // would undo it.
  const elsewhere = { model_id: 'ostrel-fast', thinking: 'high' };
  await requestElsewhere(page, `PUT /ai/chat/sessions/${id}/model`, elsewhere);
  await page.context().setOffline(false);
  await expect
    .poll(() => chatNamed(page, 'How many boxes'))
    .toMatchObject({ model_id: 'ostrel-deep', thinking: 'high' });
});

test('a first message that came back because its model failed is sent to that model after all', async ({
  signedIn: page,
}) => {
  await openNewChat(page);
  await button(page, 'Model: Ostrel Fast').click();
  await page.getByRole('button', { name: /^Ostrel Deep/ }).click();
  // Answers a single request with an error. The next one for the model goes through to the server,
  // so no later step has to lift the failure.
  await page.route('**/sessions/*/model', (route) => route.fulfill({ status: 500, json: {} }), {
    times: 1,
  });
  await send(page, 'Which one?');
  await chatIsShown(page);
  await expect(messageBox(page)).toHaveValue('Which one?');
  await expect(button(page, 'Model: Ostrel Deep')).toBeEnabled();
  await button(page, 'Send').click();
  await expect(repliesOf(page)).toContainText('A script wrote');
  // The second try has to store the model again before it sends, or the chat would answer with the
  // one it was created with.
  expect(await chatNamed(page, 'Which one?')).toMatchObject({ model_id: 'ostrel-deep' });
});

test('dictated text is added to what was typed, and a recording ends when its chat is left', async ({
  signedIn: page,
}) => {
  // Comes before the page is opened, so that the app finds a microphone. What it returns tells how
  // many are open at the moment.
  const openMicrophones = await plugInMicrophone(page);
  await openNewChat(page);
  await expect(button(page, 'Dictate')).toBeEnabled();
  await messageBox(page).fill('Typed');
  await page.keyboard.press('Control+m');
  // Waits until something has been recorded, as the second press of the shortcut would otherwise
  // end a recording of no length.
  await expect(page.getByRole('timer')).not.toHaveText('0:00');
  await expect(button(page, 'Send')).toBeDisabled();
  await page.keyboard.press('Control+m');
  await expect(messageBox(page)).toHaveValue(/^Typed\nNothing was listened to/);
  await expect(messageBox(page)).toBeFocused();

  await page.keyboard.press('Enter');
  await chatIsShown(page);
  await button(page, 'Dictate').click();
  await expect.poll(openMicrophones).toBe(1);
  await handOver(page, { kind: 'draft', text: 'Elsewhere' });
  // Leaving the chat must let go of the microphone, without anyone pressing stop.
  await expect.poll(openMicrophones).toBe(0);
  await expect(messageBox(page)).toHaveValue('Elsewhere');
});

test('a settled chat can be reopened, and a read-only one has no box', async ({
  signedIn: page,
}) => {
  type Chat = { id: string; status: string; read_only: boolean };
  const chats = await requestElsewhere<Chat[]>(page, '/ai/chat/sessions');
  // Read-only chats are left out because they have no box and so can't be reopened. If no chat
  // fitted, the address would end in "undefined" and the test would fail at the button.
  await page.goto(
    `/chat/${chats.find((chat) => chat.status === 'settled' && !chat.read_only)?.id}`,
  );
  const notice = page.getByText('This chat is settled. Sending a message reopens it.');
  const mend = await failRequests(page, 'PATCH /ai/chat/sessions/*');
  await button(page, 'Reopen').click();
  // A failed try must leave the button in place, since the next step presses it again.
  await expect(page.getByRole('alert')).toContainText('Could not reach Ostrel.');
  mend();
  await button(page, 'Reopen').click();
  await expect(notice).toBeHidden();

  await page.goto(`/chat/${chats.find((chat) => chat.read_only)?.id}`);
  await expect(page.getByText('This chat is from before the workspace')).toBeVisible();
  await expect(messageBox(page)).toBeHidden();
});
