/*
 * Tests sending, queueing and stopping against a test server, with `fetch` replaced where a
 * connection or an answer has to fail. `newChat` builds a signed-in conversation with stores of
 * its own and lets a test decide what a sent message gets back. The tests then compare views of
 * the same message: the result of `send`, the conversation's state, the outbox and the server's
 * records. As `sendMessage` resolves before the conversation has settled, some expectations have
 * to wait.
 */
import { expect, test, vi } from 'vitest';
import { createQueryCache } from '#/api/queryCache.ts';
import { safeStorage } from '#/platform/safeStorage.ts';
import { connectToTestServer, memoryStorage, signIn } from '#server/testBed.ts';
import { getChatActivity, getChatMessages, listChats } from '../client.ts';
import { outboxOf } from '../composer/outbox.ts';
import type { Outgoing } from '../shared/handoff.ts';
import { listWaitingMessages } from '../waiting/client.ts';
import { createLineOperations } from '../waiting/lineOperations.ts';
import { reviewOutbox } from './arrival.ts';
import { Conversation } from './conversation.ts';
import { queueMessage, sendMessage } from './sending.ts';

/**
 * Calling `real` lets the request reach the server, so a test can choose between a message that
 * didn't arrive and one whose answer got lost.
 */
type Answer = (real: () => Promise<Response>) => Response | Promise<Response>;

const message = { text: 'Hello', files: [], skill: null, model: null, projectId: null };

/**
 * The store is made once, outside the callback, so that each call of the callback gives the same
 * contents.
 */
function emptyStore() {
  const kept = memoryStorage();
  return safeStorage(() => kept);
}

/** A new chat, with a server that answers a sent message as the test defines. */
async function newChat(answer: Answer = (real) => real()) {
  const server = connectToTestServer();
  await signIn();
  // Taken before the stub is set, because inside the stub `fetch` would be the stub itself.
  const real = fetch;
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) =>
    init.method === 'POST' && url.endsWith('/messages')
      ? answer(() => real(url, init))
      : real(url, init),
  );
  const outbox = outboxOf({ local: emptyStore(), session: emptyStore() }, server.app.userId);
  const conversation = new Conversation(createQueryCache(), server.app.userId, outbox);
  const onReady = vi.fn();
  const send = (rest: Partial<Outgoing> = {}) =>
    sendMessage(
      conversation,
      { ...message, ...rest },
      {
        onReady,
        // Noted among the requests, so that a test can check when the address is shown relative to
        // them.
        onCreated: () => server.requests.push('POST /address'),
      },
    );
  return { ...server, conversation, outbox, send, onReady };
}

const refusal = (status: number, detail?: string) => () => Response.json({ detail }, { status });
const stream = (name: string, data: object) => () =>
  new Response(`event: ${name}\ndata: ${JSON.stringify(data)}\n\n`);
/** The answer up to its first chunk. */
const cut = async ({ body }: Response) => new Response((await body?.getReader().read())?.value);
const offline = () => Promise.reject(new TypeError('Failed to fetch'));

test('a first message creates its chat, shows its address, sets the model and then streams', async () => {
  const { send, requests, conversation, onReady } = await newChat();
  expect(await send({ model: { model_id: 'ostrel-deep', thinking: 'high' } })).toBe(true);
  const writes = requests.slice(1).filter((request) => !request.startsWith('GET'));
  expect(writes.map((request) => request.split('/').at(-1))).toEqual([
    'sessions',
    'address',
    'model',
    'messages',
  ]);
  expect(onReady).toHaveBeenCalledOnce();
  // `send` doesn't wait for `finish`, which reads the activity again before it clears the state.
  await vi.waitFor(
    () => expect(conversation.state).toEqual({ own: null, held: null, failure: null }),
    10_000,
  );
});

// The kind follows from how far the message got. No event and no trace on the server gives
// 'unsent'; no event but a trace, or a stream that breaks off, gives 'lost'; an error event gives
// 'unanswered'. A 'done' with `recorded` or `synced` false gives 'backup', except that a stopped
// reply that was recorded reports nothing.
test.each<[string, Answer, string | undefined, string | undefined]>([
  [
    'no connection',
    offline,
    'unsent',
    'Could not reach Ostrel. Check your connection and try again.',
  ],
  [
    'a lost answer',
    (real) => {
      return real().then(offline);
    },
    'lost',
    'Could not reach Ostrel. Check your connection and try again.',
  ],
  [
    'a read-only chat',
    refusal(409, 'This chat is read-only.'),
    'unsent',
    'This chat is read-only.',
  ],
  ['a bare 502', refusal(502), 'unsent', 'DeepSeek could not answer right now.'],
  ['a bare 404', refusal(404), 'unsent', 'This conversation is no longer available.'],
  [
    'a cut stream',
    stream('text_delta', { delta: 'Hi' }),
    'lost',
    'Something went wrong. Try again.',
  ],
  [
    'a failed reply',
    stream('error', { message: 'Out of memory' }),
    'unanswered',
    'Something went wrong. Try again.',
  ],
  [
    'no history',
    stream('done', { synced: true, recorded: false, stopped: true }),
    'backup',
    'Your reply is ready, but saving the chat history failed.',
  ],
  [
    'no backup',
    stream('done', { synced: false, recorded: true }),
    'backup',
    'Your reply is ready, but the workspace backup failed.',
  ],
  [
    'no backup after a stop',
    stream('done', { synced: false, recorded: true, stopped: true }),
    undefined,
    undefined,
  ],
])('reports the state of a message after %s', async (_, answer, kind, message) => {
  const { send, conversation, hold } = await newChat(answer);
  hold();
  // Apart from 'unsent', the server counts as having the message, even if its reply failed.
  expect(await send()).toBe(kind !== 'unsent');
  expect(conversation.state.failure).toEqual(kind ? { kind, message } : null);
});

// The expected state is `undefined` if the outbox has nothing left. In the second and third case
// the answer is made up and `real` isn't called, so the server has no such message and the review
// marks it as 'unsent'.
test.each<[string, Answer, 'unsent' | undefined]>([
  ['kept, though its stream was cut', (real) => real().then(cut), undefined],
  ['lost with its stream', stream('text_delta', { delta: 'Hi' }), 'unsent'],
  ['not recorded', stream('done', { synced: true, recorded: false }), 'unsent'],
])('a message that was %s is recognised as such after the reply', async (_, answer, state) => {
  const { send, conversation, outbox } = await newChat(answer);
  await send();
  await vi.waitFor(() => expect(conversation.state.held).toBeNull());
  await reviewOutbox(conversation, true);
  expect(outbox.messages()[0]?.state).toBe(state);
});

test('a returned message that had arrived after all is not sent twice', async () => {
  let isOffline = false;
  const { send, conversation, outbox, requests } = await newChat(async (real) => {
    // The server gets the message before the connection goes. After that `arrivalOf` can't reach
    // the history, and the message comes back although it is stored.
    await real();
    isOffline = true;
    return offline();
  });
  const connected = fetch;
  vi.stubGlobal('fetch', (url: string, init: RequestInit) =>
    isOffline ? offline() : connected(url, init),
  );
  expect(await send()).toBe(false);
  expect(outbox.messages()).toMatchObject([{ text: 'Hello', state: 'unsent' }]);
  isOffline = false;
  const asked = requests.length;
  expect(await send()).toBe(true);
  // The second `send` finds the message in the history and skips `deliver`, so there is no POST. A
  // newly created chat would show up here too.
  expect(requests.slice(asked).filter((request) => request.startsWith('POST'))).toEqual([]);
  const stored = await getChatMessages(conversation.user, conversation.id ?? '');
  expect(stored.filter(({ role }) => role === 'user')).toHaveLength(1);
  expect(outbox.messages()).toEqual([]);
});

test('a chat that was created without an answer is the one that its message is sent to later', async () => {
  const { conversation, outbox, send, app } = await newChat();
  const { user } = conversation;
  const countChats = async () => (await listChats(user, AbortSignal.timeout(5000))).length;
  const before = await countChats();
  const connected = fetch;
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    // A POST reaches the server but its answer is lost, while other requests fail without reaching
    // it.
    if (init.method === 'POST') await connected(url, init);
    return offline();
  });
  expect(await send()).toBe(false);
  vi.stubGlobal('fetch', connected);
  // The page was closed meanwhile.
  const next = new Conversation(createQueryCache(), app.userId, outbox);
  await sendMessage(next, message, { onReady: vi.fn(), onCreated: vi.fn() });
  expect(await countChats()).toBe(before + 1);
});

test('a message for a chat that is busy with another run is queued', async () => {
  // Posts the message twice and hands on the second answer: the first post starts a run, and that
  // run makes the server refuse the second.
  const { send, conversation, hold } = await newChat((real) => real().then(real));
  hold();
  expect(await send()).toBe(true);
  expect(await listWaitingMessages(conversation.user, conversation.id ?? '')).toMatchObject([
    { content: 'Hello' },
  ]);
});

test('messages are queued in the order in which they were sent, however slow each is', async () => {
  const { send, conversation, hold } = await newChat();
  const { cache, user } = conversation;
  const connected = fetch;
  let delay = 300;
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    if (init.method === 'POST' && url.endsWith('/waiting')) {
      // Lowered before each wait, the delay is 200, 100 and then 0 ms. Sent side by side, the
      // messages would arrive as Three, Two, One.
      delay -= 100;
      await new Promise((resolve) => setTimeout(resolve, delay));
    }
    return connected(url, init);
  });
  hold();
  // Not awaited, so the next two messages come while this one is still beginning, and they gather
  // in `early`.
  const first = send({ text: 'Take your time' });
  for (const text of ['One', 'Two']) queueMessage(conversation, { ...message, text }, false);
  await vi.waitFor(() => expect(conversation.early).toEqual([]), 10_000);
  const chat = conversation.id ?? '';
  const drafts = { read: () => '', restore: () => {} };
  // A second set of operations for the same chat, apart from those that `queueMessage` leads to;
  // the order must hold across them.
  const visit = createLineOperations({ cache, user, chat, drafts });
  await visit.operations.send({ content: 'Three', file_ids: [] }, false);
  expect(await listWaitingMessages(user, chat)).toMatchObject([
    { content: 'One' },
    { content: 'Two' },
    { content: 'Three' },
  ]);
  await conversation.stop();
  await first;
});

test('"Stop" also works while the chat is still being created', async () => {
  const { send, conversation, hold } = await newChat();
  hold();
  const sent = send();
  // `send` has already reset `stopWanted`, as it does so before its first await, so it can't undo
  // this call.
  await conversation.stop();
  expect(await sent).toBe(true);
  expect(await getChatActivity(conversation.user, conversation.id ?? '')).toMatchObject({
    running: false,
    stopped: true,
  });
});

test('a "Stop" that fails is told at once, and no longer once the reply has ended', async () => {
  const { send, conversation } = await newChat();
  const sent = send({ text: 'Take your time' });
  // Waits until the reply is under way, so that there is something to stop.
  await vi.waitFor(() => expect(conversation.state.own?.reply.phase).toBe('tool'), 10_000);
  const connected = fetch;
  vi.stubGlobal('fetch', offline);
  await conversation.stop();
  expect(conversation.state).toMatchObject({ own: {}, failure: { kind: 'unstopped' } });
  vi.stubGlobal('fetch', connected);
  await conversation.stop();
  expect(await sent).toBe(true);
  expect(conversation.state.failure).toBeNull();
});

test('an older message with the same text is not taken for one sent before the chat was loaded', async () => {
  let isOffline = false;
  // Just the posting of messages goes offline, so the history with the first 'Hello' can still be
  // read.
  const { send, conversation, outbox } = await newChat((real) => (isOffline ? offline() : real()));
  await send();
  await vi.waitFor(() => expect(conversation.state.held).toBeNull());
  // Without cached messages, `storedIn` gives `undefined`, so the outbox isn't told of the earlier
  // 'Hello' when the second is sent.
  conversation.cache.clear();
  // Moves `Date` one hour ahead, so that the two messages are clearly apart in time.
  vi.setSystemTime(Date.now() + 3_600_000);
  isOffline = true;
  expect(await send()).toBe(false);
  vi.useRealTimers();
  await reviewOutbox(conversation, true);
  expect(outbox.messages()).toMatchObject([{ text: 'Hello', state: 'unsent' }]);
});

test('a copy of a tab leaves alone what that one is sending', () => {
  const storage = { local: emptyStore(), session: emptyStore() };
  outboxOf(storage, 'ann').add(message, 'a chat', []);
  // The spread gives a new object around the same two stores, so both outboxes work on the same
  // contents.
  expect(outboxOf({ ...storage }, 'ann').messages()).toEqual([]);
});
