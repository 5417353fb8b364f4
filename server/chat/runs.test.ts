/*
 * Tests whole replies through the client functions and a test server: streaming, storage,
 * steering, the queue, stopping and resuming. newChat signs in and creates an empty chat with
 * helpers bound to it. A test then either reads the event stream to its end, which means that the
 * reply is over, or polls the activity while the reply goes on by itself.
 */
import { expect, test, vi } from 'vitest';
import { apiRequest } from '#/api/apiRequest.ts';
import { readData, requestData } from '#/api/appData.ts';
import { readEventStream } from '#/api/eventStream.ts';
import {
  abortChatReply,
  chatSessionPath,
  getChatActivity,
  getChatMessages,
  postChatMessage,
} from '#/apps/chat/client.ts';
import type { ChatSession } from '#/apps/chat/records.ts';
import { reportPrompt } from '#/apps/health/trends/period.ts';
import { addDays } from '#/ui/dates/dates.ts';
import { Notes } from '../notes/notes.ts';
import { connectToTestServer, signIn } from '../testBed.ts';
import { createChatSession } from '../testSaves.ts';
import { Wallet } from '../wallet/wallet.ts';

/**
 * The periods in the Health questions are counted back from this fixed day.
 */
const today = '2026-03-09';
const headache = '5a3b1e00-0000-4000-8000-000000000510';

async function newChat() {
  const server = connectToTestServer({ accessTokenSeconds: 3600 });
  await signIn();
  const user = server.app.userId;
  const { id } = await createChatSession(user);
  const chats = () => readData<ChatSession[]>('/api/v1/ai/chat/sessions');
  return {
    ...server,
    chats,
    // Finds the chat in the list, which is fetched again at each call, so status and preview are
    // current.
    listed: async () => (await chats()).find((chat) => chat.id === id),
    send: (content: string) => postChatMessage(user, id, { content, file_ids: [] }),
    stop: () => abortChatReply(user, id),
    activity: () => getChatActivity(user, id),
    messages: () => getChatMessages(user, id),
    url: (rest: string) => `${chatSessionPath(id)}/${rest}`,
  };
}

/**
 * Resolves only when the stream closes, so awaiting it also waits for the reply to finish.
 */
async function eventsOf({ body }: Response) {
  const names = [];
  for await (const { event } of readEventStream(body as ReadableStream)) names.push(event);
  return names;
}

test('a reply is streamed, saves the records it names, and is stored in order', async () => {
  const chat = await newChat();
  const events = await eventsOf(await chat.send('I spent 12,5 on flowers.'));
  // A Set keeps the order of first appearance, so repeated deltas collapse and the order of the
  // phases remains.
  expect([...new Set(events)].join(' ')).toBe(
    'phase thinking_delta tool_start tool_end text_delta done',
  );
  const [booked] = new Wallet(chat.app.services.store, chat.app.userId)
    .transactions()
    .filter(({ description }) => description === 'Flowers');
  // The comma is read as a decimal sign: '12,5' is booked as 12.50.
  expect(booked?.amount.amount).toBe('12.50');

  const messages = await chat.messages();
  // Message 0 is the user's and message 1 holds the tool step. The text after that step opens
  // message 2.
  expect(messages[1]?.attachments?.items).toMatchObject([{ id: String(booked?.id) }]);
  expect(messages[2]?.content).toMatch(/^I recorded .*A script wrote this/s);
  const stamps = messages.map(({ created_at }) => created_at);
  // Holds only if the stamps are all different and already ascending, since duplicates would
  // shorten the left side.
  expect([...new Set(stamps)].sort()).toEqual(stamps);
  expect(await chat.listed()).toMatchObject({
    title: 'I spent 12,5 on flowers.',
    status: 'done',
    unread: true,
    preview: { role: 'assistant' },
  });
});

test('the link in a reply opens the page that it wrote', async () => {
  const chat = await newChat();
  // The first line names the page and the second becomes its body.
  await eventsOf(await chat.send('Write a page about the balcony\nThrift and lavender'));
  const [item] = (await chat.messages())[1]?.attachments?.items ?? [];
  // The last part of the link is the id of the draft.
  const page = new Notes(chat.app.services, chat.app.userId).draft(
    item?.href.split('/').at(-1) ?? '',
  );
  expect(page).toMatchObject({ title: 'The balcony', body: 'Thrift and lavender' });
});

// The first two cases cover 30 days, as both ends count: 2026-02-08 to 2026-03-09. The third asks
// about a period without records, and the last names a day that doesn't exist, 30 February.
test.each([
  [
    reportPrompt(addDays(today, -29), today),
    /\*\*Sleep\*\*: \dh.*\*\*Headache\*\*: \d episodes.* doses taken/s,
  ],
  [
    `Headache (${headache}), from ${addDays(today, -29)} to ${today}.`,
    /\| \dh \d+m \|.*Still going/s,
  ],
  [reportPrompt('2001-01-01', '2001-01-31'), /^Health holds nothing/],
  ['Write a report on my health from 30 February 2026 to 9 March 2026.', /^I could not read/],
])('a question from Health is answered from its records: %s', async (draft, reply) => {
  const chat = await newChat();
  await eventsOf(await chat.send(draft));
  // Only the last message is checked, since tool steps may put other assistant messages before it.
  expect((await chat.messages()).at(-1)?.content).toMatch(reply);
});

test('a reply continues without its client and can be steered; the queue follows unless locked', async () => {
  const chat = await newChat();
  const post = (path: string, content?: string) =>
    ({ url: chat.url(path), method: 'POST', data: content && { content } }) as const;
  // Held so that the reply is still running while the test sends, steers and queues.
  const release = chat.hold(3);
  // Dropping the body closes the client's stream, and the reply has to finish without it.
  await (await chat.send('Help me plan my week')).body?.cancel();
  // A second message during a run is refused; steering and the queue are the ways to add one.
  await expect(chat.send('Hello')).rejects.toMatchObject({ status: 409 });
  await apiRequest(post('steer', 'Without Monday'));
  await apiRequest(post('waiting', 'First'));
  const second = await requestData<{ id: string }>(post('waiting', 'Second'));
  // Opening the second message for editing locks it, so the queue has to halt after 'First'.
  await apiRequest(post(`waiting/${second.id}/edit`));
  expect(await chat.activity()).toMatchObject({ running: true, steered: [{ read: false }] });

  const asked = async () =>
    (await chat.messages()).filter(({ role }) => role === 'user').map(({ content }) => content);
  // The activity's content is the question being answered, so this waits for the end of that
  // particular reply.
  const answered = (content: string) =>
    vi.waitFor(
      async () => expect(await chat.activity()).toMatchObject({ running: false, content }),
      10_000,
    );
  release();
  await answered('First');
  // The steering message is stored as a user message of its own, while 'Second' is still held
  // back.
  expect(await asked()).toEqual(['Help me plan my week', 'Without Monday', 'First']);
  // Saving the edit unlocks the message, and it is then sent with its new text.
  await apiRequest({ ...post(`waiting/${second.id}`, 'Help me decide'), method: 'PATCH' });
  await answered('Help me decide');
  expect(await chat.listed()).toMatchObject({ status: 'waiting' });
});

test('a stopped reply keeps its text so far, saves nothing more, and holds the queue', async () => {
  const chat = await newChat();
  // The stream is not awaited yet, because the test has to act while it is still open.
  const events = eventsOf(await chat.send('Take your time'));
  // Stops during a tool step, so that the step can be seen to fail instead of saving.
  await vi.waitFor(async () => expect((await chat.activity()).phase).toBe('tool'), 10_000);
  await apiRequest({ url: chat.url('steer'), method: 'POST', data: { content: 'Unread' } });
  await chat.stop();
  // A stopped reply still closes its stream with done, not with error.
  expect((await events).at(-1)).toBe('done');
  expect(await chat.activity()).toMatchObject({ running: false, stopped: true });
  expect((await chat.messages())[1]?.attachments?.activity).toMatchObject([{ status: 'failed' }]);
  // The steering message that the reply never read moves to the queue and stays there, since a
  // stop holds the queue.
  expect(await readData(chat.url('waiting'))).toMatchObject({ messages: [{ content: 'Unread' }] });
});

test('a reply that was interrupted by a server restart is resumed', async () => {
  const { chats, pass } = await newChat();
  const statuses = async () => (await chats()).map(({ status }) => status);
  // The account already lists a working chat, although this test has sent no message.
  expect(await statuses()).toContain('working');
  await vi.waitFor(async () => {
    // Repeated at each attempt, so the resumed reply moves on bit by bit until no chat is working.
    pass(20);
    expect(await statuses()).not.toContain('working');
  }, 10_000);
});
