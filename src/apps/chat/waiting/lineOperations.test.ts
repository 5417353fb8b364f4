/*
 * Runs the operations on queued messages against the test server and checks the order of requests,
 * the state shown meanwhile and where a typed text ends up. Each test starts from `busyChat`,
 * whose reply doesn't end, so the two messages behind it stay queued. Lost connections are played
 * by wrapping `fetch`: throwing before the real call means that the request never arrived,
 * throwing after it that only the answer was lost.
 */
import { expect, test, vi } from 'vitest';
import { createQueryCache } from '#/api/queryCache.ts';
import { factsOf, unsaved } from '#/api/saves.ts';
import { connectToTestServer, signIn } from '#server/testBed.ts';
import { createChatSession } from '#server/testSaves.ts';
import { chatQueryKeys, getChatActivity, postChatMessage } from '../client.ts';
import { addWaitingMessage, deleteWaitingMessage, listWaitingMessages } from './client.ts';
import { createLineOperations, whenQueued } from './lineOperations.ts';
import type { WaitingMessage } from './records.ts';

const body = (content: string) => ({ content, file_ids: [] });

/** A chat with an endless reply, and "One" and "Two" queued behind it. */
async function busyChat() {
  const { app, requests } = connectToTestServer();
  await signIn();
  const user = app.userId;
  const { id: chat } = await createChatSession(user);
  await postChatMessage(user, chat, body('Take your time'));
  for (const text of ['One', 'Two']) await addWaitingMessage(user, chat, body(text));
  const waiting = await listWaitingMessages(user, chat);
  const [one, two] = waiting as [WaitingMessage, WaitingMessage];
  const cache = createQueryCache();
  // No component reads the line here, so the cache is filled by hand. The operations take from it
  // the ids that were already waiting.
  cache.setQueryData(chatQueryKeys.waiting(user, chat), waiting);
  const giveBack = vi.fn();
  // `read` gives the same draft each time, which means that the user hasn't typed in the box
  // during a save. A test replaces it to play typing.
  const drafts = { read: () => 'A draft', restore: giveBack };
  const visit = createLineOperations({ cache, user, chat, drafts });
  // Forgets the requests of the setup, so `sent` lists only those of the test.
  requests.length = 0;
  const sent = () =>
    requests.map((line) =>
      line
        .replace(/\/api.*waiting\//, '')
        .replace(one.id, 'one')
        .replace(two.id, 'two'),
    );
  return { cache, user, chat, one, two, visit, line: visit.operations, drafts, giveBack, sent };
}

test('holds one lock at a time, and none after leaving, even if it was still being requested', async () => {
  const { user, chat, one, two, visit, line, sent } = await busyChat();
  await line.edit(one);
  // Not awaited, so the user leaves before this lock is granted. Editing "Two" has already queued
  // the release of "One", and leaving queues the release of "Two" behind its lock.
  const second = line.edit(two);
  visit.leave();
  await second;
  // `second` resolves once the lock is granted; the release comes a turn later.
  await whenQueued(user, chat);
  expect(sent()).toEqual(['POST one/edit', 'DELETE one/edit', 'POST two/edit', 'DELETE two/edit']);
  expect(visit.state().editing).toBeNull();
});

test('a page that is closed gives back its lock at once, though the request for it is still under way', async () => {
  const { one, visit, line, sent } = await busyChat();
  line.edit(one);
  // The lock's request must be out before the page closes, or there would be nothing under way.
  await vi.waitFor(() => expect(sent()).toHaveLength(1));
  visit.close();
  // Checked without awaiting: closing sends this release past the queue, while the one that
  // leaving queues still waits for its turn.
  expect(sent()).toEqual(['POST one/edit', 'DELETE one/edit']);
});

test('text typed into a queued message returns to the box when the user leaves the chat', async () => {
  const { chat, one, two, visit, line, giveBack } = await busyChat();
  await line.edit(one);
  line.setEditValue('One, put better');
  visit.leave();
  visit.arrive();
  // Nothing is typed into "Two", so leaving it gives no text back and the single call is that of
  // "One".
  await line.edit(two);
  visit.leave();
  expect(giveBack.mock.calls).toEqual([['One, put better', chat]]);
});

test('each press shows at once, and is sent in its turn', async () => {
  const { one, two, visit, line, sent } = await busyChat();
  line.edit(one);
  expect(visit.state().editing).toMatchObject({ value: 'One' });
  // Typed before the lock's answer, which then must not replace the text with the server's.
  line.setEditValue('One, put better');
  const saved = line.save();
  const removed = line.remove(two);
  // Nothing has been awaited yet, so this is what shows while the requests wait. In `ahead`, a
  // text replaces the message's own and null hides the message.
  expect(visit.state()).toMatchObject({
    editing: null,
    ahead: { [one.id]: 'One, put better', [two.id]: null },
  });
  expect(await Promise.all([saved, removed])).toEqual([true, true]);
  expect(visit.state().ahead).toEqual({});
  const changes = sent().filter((request) => !request.startsWith('GET'));
  expect(changes).toEqual(['POST one/edit', 'PATCH one', 'DELETE two']);
});

test('what was queued, changed and removed stays so though the line can not be read again', async () => {
  const { cache, user, chat, one, two, visit, line } = await busyChat();
  const connected = fetch;
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    if (init.method === 'GET') throw new TypeError('Failed to fetch');
    return connected(address, init);
  });
  await line.edit(two);
  line.setEditValue('Two, put better');
  const done = [line.save(), line.remove(one), line.send(body('Three'), false)];
  expect(await Promise.all(done)).toEqual([true, true, true]);
  expect(visit.state().ahead).toEqual({});
  // With reads failing, each operation applies its own result to the cached line: "One", "Two"
  // becomes "One", "Two, put better", then loses "One", then gains "Three".
  const shown = cache.getQueryData<WaitingMessage[]>(chatQueryKeys.waiting(user, chat));
  expect(shown?.map(({ content }) => content)).toEqual(['Two, put better', 'Three']);
});

test('an edited text that could not be saved is in the box again, or told if that is in use', async () => {
  const { cache, chat, one, visit, line, drafts, giveBack } = await busyChat();
  await line.edit(one);
  line.setEditValue('One, put better');
  const connected = fetch;
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    if (init.method === 'PATCH') throw new TypeError('Failed to fetch');
    return connected(address, init);
  });
  expect(await line.save()).toBe(false);
  // The draft in the box is still the one from before the save, so the edit opens again with its
  // text.
  expect(visit.state()).toMatchObject({ editing: { value: 'One, put better' }, ahead: {} });

  const saved = line.save();
  // Saving has already read the old draft, so this counts as typing since. The edit can't take the
  // box back, and its text goes to the unsaved changes.
  drafts.read = () => 'Someth';
  expect(await saved).toBe(false);
  expect(visit.state()).toMatchObject({ editing: null, ahead: {} });
  expect(unsaved(cache).map((save) => factsOf(save).text)).toEqual(['One, put better']);

  await line.edit(one);
  line.setEditValue('One, put best');
  const late = line.save();
  // Leaving finds no open edit, as saving has ended it. The failure comes after that and puts the
  // text into the chat's draft.
  visit.leave();
  expect(await late).toBe(false);
  expect(giveBack.mock.calls).toEqual([['One, put best', chat]]);
});

test('what fails once the user has left and come back is told there', async () => {
  const { cache, user, chat, one, visit, line, drafts } = await busyChat();
  const next = createLineOperations({ cache, user, chat, drafts });
  vi.stubGlobal('fetch', async () => Response.json({ detail: 'Not now.' }, { status: 429 }));
  visit.arrive();
  const removal = line.remove(one);
  // Must come before the next visit arrives, because leaving removes whichever view is registered
  // for this chat.
  visit.leave();
  next.arrive();
  expect(await removal).toBe(false);
  expect(next.state().notice).toBe('Not now.');
  // The registered views outlive a test, so this one is taken out again.
  next.leave();
});

test('"Send now" sends the edited text', async () => {
  const { user, chat, one, visit, line } = await busyChat();
  await line.edit(one);
  line.setEditValue(' One more ');
  // The change is saved first, trimmed, which also releases the lock; then the message is sent.
  expect(await line.sendNow(one)).toBe(true);
  expect(visit.state().editing).toBeNull();
  await vi.waitFor(async () =>
    expect((await getChatActivity(user, chat)).steered).toMatchObject([{ content: 'One more' }]),
  );
});

test('editing ends when the message is no longer queued; saving returns its text to the box', async () => {
  const { user, chat, one, two, visit, line, giveBack } = await busyChat();
  await line.edit(one);
  line.setEditValue('One more ');
  // Deleted directly, so the operations learn of it only from the 404 to their save. The box gets
  // the text as typed, with its trailing space.
  await deleteWaitingMessage(user, chat, one.id);
  expect(await line.save()).toBe(false);
  expect(giveBack.mock.calls).toEqual([['One more ', chat]]);
  expect(visit.state()).toMatchObject({ editing: null, notice: 'Waiting message not found' });

  await line.edit(two);
  await deleteWaitingMessage(user, chat, two.id);
  // Releasing the lock of a message that is gone counts as done, so there is no notice.
  await line.cancel();
  expect(visit.state()).toMatchObject({ editing: null, notice: null });
});

test.each(['edit', 'remove', 'sendNow'] as const)(
  '"%s" is done though its answer was lost, and holds up no other message',
  async (operation) => {
    const { user, chat, one, visit, line } = await busyChat();
    const connected = fetch;
    let isLost = false;
    vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
      // The server has handled the request by the time its answer is dropped. Editing and removing
      // are then repeated; sending now isn't, but counts as done because the message has left the
      // line.
      const answer = await connected(address, init);
      if (init.method === 'GET' || isLost) return answer;
      isLost = true;
      throw new TypeError('Failed to fetch');
    });
    expect(await line[operation](one)).toBe(true);
    expect(visit.state().notice).toBeNull();
    await line.cancel();
    const left = await listWaitingMessages(user, chat);
    expect(left.map(({ content }) => content)).toEqual(
      operation === 'edit' ? ['One', 'Two'] : ['Two'],
    );
  },
);

test.each([
  ['only its answer was lost', true],
  ['it never arrived, though the same words were waiting before', false],
])('a send has reached the server when %s: %s', async (_, arrives) => {
  const { visit, line } = await busyChat();
  const connected = fetch;
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    if (init.method === 'GET') return connected(address, init);
    if (arrives) await connected(address, init);
    throw new TypeError('Failed to fetch');
  });
  // "One" is already waiting under a known id, so only a new id with these words proves arrival.
  // The notice appears in both cases, as the request itself failed.
  expect(await line.send(body('One'), false)).toBe(arrives);
  expect(visit.state().notice).toMatch(/^Could not reach Ostrel/);
});

test.each([
  ['queued', false],
  ['steered', true],
])('a %s message that arrived without a sign is not sent again', async (_, steer) => {
  const { user, chat, line } = await busyChat();
  const connected = fetch;
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    if (init.method === 'POST') await connected(address, init);
    throw new TypeError('Failed to fetch');
  });
  let first: string[] | undefined;
  // Keeps the ids of the first turn, as a caller that tries again would. On the second try the
  // arrived message isn't among them, so it is recognized and not sent twice.
  const onTurn = (queued: string[]) => {
    first ??= queued;
    return first;
  };
  expect(await line.send(body('Three'), steer, onTurn)).toBe(false);
  vi.stubGlobal('fetch', connected);
  expect(await line.send(body('Three'), steer, onTurn)).toBe(true);
  // Said once more, it is another one.
  expect(await line.send(body('Three'), steer)).toBe(true);
  const { steered } = await getChatActivity(user, chat);
  const all = [...(await listWaitingMessages(user, chat)), ...steered];
  expect(all.filter(({ content }) => content === 'Three')).toHaveLength(2);
});

test('of two equal messages, only the one that arrived counts as sent', async () => {
  const { line } = await busyChat();
  const connected = fetch;
  let sent = 0;
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    if (init.method === 'POST') sent += 1;
    if (init.method === 'POST' && sent > 1) throw new TypeError('Failed to fetch');
    return connected(address, init);
  });
  // The second send takes its turn only after the line was read again, so the first one's id is
  // known by then and isn't mistaken for its own arrival.
  const both = [body('Again'), body('Again')].map((message) => line.send(message, false));
  expect(await Promise.all(both)).toEqual([true, false]);
});
