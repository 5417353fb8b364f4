/*
 * Runs DraftKeeper and saveText against a server in memory, with a fetch that can fail and timers
 * moved by hand. Each open() stands for a window: its keeper has its own text and version, but
 * shares the server and the one local copy of the page with the others. A new page has version 1
 * and each saved draft raises it by one, which is how the tests provoke conflicts. Most of them
 * end by comparing the server's text with the local copy.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { requestData } from '#/api/appData.ts';
import { getAccessToken, userIdOf } from '#/api/tokens.ts';
import { connectToTestServer, signIn } from '#server/testBed.ts';
import { getNoteDraft, saveNoteDraft } from './client.ts';
import { DraftKeeper, keepers, savesEnded } from './DraftKeeper.ts';
import { fingerprint } from './fingerprint.ts';
import { saveText } from './keptTexts.ts';

// Gives the next test real timers again, since newPage signs in and creates its page before it
// fakes them.
afterEach(() => vi.useRealTimers());

/** Creates a page on a server in memory, and returns a way to open it in several windows. */
async function newPage() {
  connectToTestServer({ sample: false });
  await signIn();
  const userId = userIdOf(getAccessToken()) ?? '';
  const url = `/api/v1/kb/spaces/${userId}/notes`;
  const { id } = await requestData<{ id: string }>({
    url,
    method: 'POST',
    data: { parent_id: null },
  });
  // Only these two are faked, and only after the requests above, so setting up never waits for a
  // clock that stands still.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // Spelled out instead of built with localDraftKey, so a changed key format, which would orphan
  // texts already stored, fails here.
  const key = `ostrel-note-draft:${userId}:${id}`;

  // A test can flip isDown at any moment. The onWrite hook runs after a write is recorded and
  // before it reaches the server, which lets a test type or cut the line in the middle of a save.
  const network = { isDown: false, writes: [] as string[], onWrite: () => {} };
  // Taken before the stub replaces it, or the stub would call itself.
  const serve = fetch;
  vi.stubGlobal('fetch', (address: string, request: RequestInit) => {
    // A TypeError is what fetch rejects with when the network fails. This comes first, so requests
    // that fail here are not listed in writes.
    if (network.isDown) return Promise.reject(new TypeError('Failed to fetch'));
    if (request.method !== 'GET') {
      // Keeps the last part of the address, such as "draft" or "checkpoint", and marks the writes
      // sent without keepalive.
      network.writes.push(`${address.split('/').at(-1)}${request.keepalive ? '' : ' (ordinary)'}`);
      network.onWrite();
    }
    return serve(address, request);
  });
  return {
    id,
    network,
    // Gives null when there is no copy, as the fallback string parses to null.
    local: () => JSON.parse(localStorage.getItem(key) ?? 'null'),
    writeLocal: (copy: object) => localStorage.setItem(key, JSON.stringify(copy)),
    // Moving the clock only starts a save. Its requests end later, so this also waits for them
    // before the test looks at the result.
    pass: (milliseconds: number) =>
      vi.advanceTimersByTimeAsync(milliseconds).then(() => savesEnded(id)),
    open: async () => {
      // Loads the server's text first, so a keeper starts from the version that is current when
      // its window opens.
      const keeper = new DraftKeeper(userId, id, await getNoteDraft(id));
      const nothing = () => {};
      keeper.open({ saveLater: nothing, onStored: nothing, onReplaced: () => false });
      return keeper;
    },
    saveLeft: (mark?: string) => saveText(userId, id, mark),
  };
}

// The second change comes 999 ms after the first and restarts the pause, so 1998 ms pass without a
// write and one more millisecond brings it.
test('saves after each pause, and requests one checkpoint after five minutes without typing', async () => {
  const { id, open, pass, network, local } = await newPage();
  const keeper = await open();
  keeper.change({ title: ' Fence ' });
  await pass(999);
  keeper.change({ body: 'Oak' });
  await pass(999);
  expect(network.writes).toEqual([]);
  // The local copy keeps the title exactly as typed; the server gets it trimmed, and "Untitled" in
  // place of a blank one.
  expect(local()).toMatchObject({ title: ' Fence ', body: 'Oak', version: 1 });
  await pass(1);
  expect(await getNoteDraft(id)).toMatchObject({ title: 'Fence', body: 'Oak' });
  expect([keeper.state.status, local()]).toEqual(['saved', null]);

  keeper.change({ title: ' ' });
  await pass(1000);
  expect((await getNoteDraft(id)).title).toBe('Untitled');
  // Fifteen minutes, three times the wait, to show that the checkpoint isn't repeated while
  // nothing changes.
  await pass(900_000);
  expect(network.writes).toEqual(['draft', 'draft', 'checkpoint']);
});

// Being unsaved depends on whether the text differs from the server's, not on whether a key was
// pressed.
test('a letter typed and deleted leaves nothing to save, even during a save', async () => {
  const { id, open, pass, network, local } = await newPage();
  const keeper = await open();
  keeper.change({ body: 'a' });
  keeper.change({ body: '' });
  expect([keeper.state.status, local()]).toEqual(['saved', null]);

  keeper.change({ body: 'a' });
  // Empties the text while "a" is on its way. The server then holds "a" as version 2, so the
  // keeper may not call itself saved and has to write the empty text as version 3.
  network.onWrite = () => keeper.change({ body: '' });
  await keeper.flush();
  expect([keeper.state.status, local()]).toMatchObject(['pending', { body: '', version: 2 }]);
  await pass(1000);
  expect(await getNoteDraft(id)).toMatchObject({ body: '', version: 3 });
});

test('a conflict is reported only if the content on the server differs', async () => {
  const { id, open, local } = await newPage();
  const keeper = await open();
  keeper.change({ body: 'Oak' });
  // Moves the server to version 2 with the very text the keeper holds, while the keeper still
  // builds on version 1. Its flush runs into a conflict that the equal content settles.
  await saveNoteDraft(id, keeper.state, 1);
  await keeper.flush();
  expect(keeper.state).toMatchObject({ status: 'saved', error: null });

  await saveNoteDraft(id, { title: 'Untitled', body: 'Larch' }, 2);
  keeper.change({ body: 'Oak posts' });
  await expect(keeper.flush(true)).rejects.toMatchObject({ status: 409 });
  // A new window picks up the local copy and meets the same conflict. Neither text gives way: the
  // server keeps "Larch" and the device "Oak posts".
  await expect((await open()).flush()).rejects.toMatchObject({ status: 409 });
  expect([(await getNoteDraft(id)).body, local().body]).toEqual(['Larch', 'Oak posts']);
});

test.each([
  ['in the same window', false],
  ['in a new window, after closing the first one too early', true],
])('typing on without answers causes no conflict with oneself: %s', async (_where, isClosed) => {
  const { id, open, network } = await newPage();
  const typedIn = await open();
  typedIn.change({ body: 'Oak' });
  // This one arrives, and only its answer is lost.
  await saveNoteDraft(id, typedIn.state, 1);
  network.isDown = true;
  // All of these fail, the first with the same text that did arrive. The server's "Oak" must still
  // be recognised as one's own after three newer texts, or the last flush would report a conflict.
  for (const body of ['Oak', 'Oak posts', 'Oak posts and', 'Oak posts and rails']) {
    typedIn.change({ body });
    await expect(typedIn.flush()).rejects.toThrow();
  }
  network.isDown = false;
  // The new keeper never sent anything itself, so it has to learn from what the first one left
  // behind that "Oak" came from here.
  const keeper = isClosed ? await open() : typedIn;
  await keeper.flush();
  expect([keeper.state.status, (await getNoteDraft(id)).body]).toEqual([
    'saved',
    'Oak posts and rails',
  ]);
});

test('what was deleted after a lost answer is deleted on the server too', async () => {
  const { id, open, network } = await newPage();
  const keeper = await open();
  keeper.change({ body: 'Secret' });
  await saveNoteDraft(id, keeper.state, 1);
  network.isDown = true;
  await expect(keeper.flush()).rejects.toThrow();
  network.isDown = false;
  // The text is back to what the keeper first loaded, which alone would mean nothing to save. As
  // "Secret" may have reached the server in spite of the failure, the empty text has to be sent.
  keeper.change({ body: '' });
  await keeper.flush();
  expect([keeper.state.status, (await getNoteDraft(id)).body]).toEqual(['saved', '']);
});

test('a page follows what another device saves, until something is typed here', async () => {
  const { id, open } = await newPage();
  const keeper = await open();
  const write = async (body: string) => {
    const { version } = await getNoteDraft(id);
    return saveNoteDraft(id, { title: 'Fence', body }, version);
  };
  // Nothing is typed yet, so the other device's text and title replace those shown here.
  keeper.follow(await write('Larch'));
  expect(keeper.state).toMatchObject({ title: 'Fence', body: 'Larch', status: 'saved' });
  await write('Larch posts');
  // Nobody told the keeper of this newer text; asking for a checkpoint makes it catch up.
  await keeper.flush(true);
  expect(keeper.state.body).toBe('Larch posts');
  // An emptied title stays empty on the screen but doesn't count as something to save, so the body
  // goes on following.
  keeper.change({ title: '' });
  keeper.follow(await write('Larch posts, glue'));
  expect(keeper.state).toMatchObject({ title: '', body: 'Larch posts, glue', status: 'saved' });

  // From here on the typed text wins over what follow brings. Saving it conflicts with "Pine", and
  // only an explicit reload gives it up.
  keeper.change({ body: 'Oak' });
  keeper.follow(await write('Pine'));
  expect(keeper.state.body).toBe('Oak');
  await expect(keeper.flush()).rejects.toMatchObject({ status: 409 });
  await keeper.reload();
  expect(keeper.state).toMatchObject({ body: 'Pine', status: 'saved', error: null });
});

// Both windows write to the same key, and the last one to type owns the copy. A window that saves
// may remove the copy only if it holds its own text.
test('a window leaves alone a local copy that another window has written', async () => {
  const { open, local } = await newPage();
  const [one, other] = [await open(), await open()];
  one.change({ body: 'one' });
  other.change({ body: 'other' });
  await one.flush();
  expect(local().body).toBe('other');

  // Now the first window overwrites the copy and rightly clears it after saving. The text of the
  // second exists only in its keeper, which has to write it back when its last save fails.
  one.change({ body: 'one more' });
  await one.flush();
  expect(local()).toBe(null);
  // It closes with its conflict.
  await expect(other.flush(true)).rejects.toMatchObject({ status: 409 });
  expect(local().body).toBe('other');
});

test('a text is discarded only once the one on the server has loaded, and is then never saved', async () => {
  const { open, pass, network, local } = await newPage();
  const keeper = await open();
  keeper.change({ body: 'Oak' });
  network.isDown = true;
  // The load fails, so the typed text stays both on the screen and in storage, as it may be the
  // only one left.
  await keeper.reload();
  expect([keeper.state.body, local().body]).toEqual(['Oak', 'Oak']);

  network.isDown = false;
  await keeper.reload();
  // Lets the pause that began with the typing run out: the discarded text must not be sent by a
  // timer that is still waiting.
  await pass(1000);
  expect([network.writes, local()]).toEqual([[], null]);
});

test('"Retry" repeats a checkpoint that failed', async () => {
  const { open, network } = await newPage();
  const keeper = await open();
  network.isDown = true;
  // Nothing was typed, so the failure concerns the checkpoint alone, and retry has to remember
  // that one was asked for.
  await expect(keeper.flush(true)).rejects.toThrow();
  network.isDown = false;
  await keeper.retry();
  expect(keeper.state).toMatchObject({ status: 'saved', error: null });
});

// Goes through the ways a local copy can be left behind, one after another on the same page. Each
// step relies on the version the previous one reached: 2 after "Oak", 3 after "Oak posts", 4 after
// the glue and 5 at the end.
test('a text that could not be saved is saved after its page was left', async () => {
  const { id, open, saveLeft, network, local, writeLocal } = await newPage();
  const keeper = await open();
  network.isDown = true;
  keeper.change({ body: 'Oak' });
  keeper.close();
  await expect(saveLeft()).rejects.toThrow();
  network.isDown = false;
  await saveLeft();
  expect([(await getNoteDraft(id)).body, local()]).toEqual(['Oak', null]);
  // Another window was closed with this.
  writeLocal({ title: 'Fence', body: 'Oak posts', version: 2 });
  await saveLeft();
  expect([(await getNoteDraft(id)).body, local()]).toEqual(['Oak posts', null]);
  // An earlier version was closed during a save.
  const sent = { title: 'Fence', body: 'Oak posts' };
  // The copy builds on version 2 while the server is at 3. That is no conflict, because the
  // server's text equals the one noted as sent.
  writeLocal({ title: 'Fence', body: 'Oak posts, glue', version: 2, sent });
  await saveLeft();
  expect([(await getNoteDraft(id)).body, local()]).toEqual(['Oak posts, glue', null]);
  // The page is open in this window.
  await open();
  writeLocal({ title: 'Fence', body: 'Oak rails', version: 4 });
  await saveLeft();
  expect([(await getNoteDraft(id)).body, local()]).toEqual(['Oak rails', null]);
});

test('a text that was left is saved, though the line breaks before its revision', async () => {
  const { id, open, saveLeft, network } = await newPage();
  const keeper = await open();
  keeper.change({ body: 'Oak' });
  keeper.close();
  // The flag goes up after the draft was let through, so the draft arrives and whatever follows it
  // fails. Leaving the page must still count as saved, since the text is on the server.
  network.onWrite = () => {
    network.isDown = true;
  };
  await saveLeft();
  network.isDown = false;
  expect([network.writes, (await getNoteDraft(id)).body]).toEqual([['draft'], 'Oak']);
});

// The mark is a fingerprint of the text the caller expects to save. The copy found instead is
// saved all the same, but the rejection tells that the expected text isn't among what was stored.
test('a text that was typed over in another window is not taken for saved', async () => {
  const { id, open, saveLeft } = await newPage();
  const [closed, other] = [await open(), await open()];
  closed.change({ body: 'Oak' });
  const mark = fingerprint(closed.state);
  other.change({ body: 'Larch' });
  await expect(saveLeft(mark)).rejects.toThrow('typed over');
  expect((await getNoteDraft(id)).body).toBe('Larch');
});

test.each(['saved', 'saved without an answer', 'taken over by an open page'])(
  'what was typed over is told also if the text over it was %s first',
  async (how) => {
    const { id, open, saveLeft } = await newPage();
    const [one, other] = [await open(), await open(), await open()];
    one.change({ body: 'Oak' });
    other.change({ body: 'Larch' });
    // Both windows are closed.
    if (how !== 'taken over by an open page') keepers.clear();
    // Goes straight to the server, so the local copy stays as if the answer had been lost.
    if (how === 'saved without an answer') await saveNoteDraft(id, other.state, 1);
    else await saveLeft(fingerprint(other.state));
    await expect(saveLeft(fingerprint(one.state))).rejects.toThrow('typed over');
  },
);

test('a text that another window has saved, and this one goes on from, was not typed over', async () => {
  const { id, open, saveLeft } = await newPage();
  const [closed, other] = [await open(), await open()];
  other.comeBack();
  await savesEnded(id);
  closed.change({ title: 'Fence' });
  const mark = fingerprint(closed.state);
  other.change({ body: 'Oak' });
  await closed.flush();
  // Resolves, although the other window typed after the mark was made: the title of one and the
  // body of the other both reach the server, so nothing was lost.
  await saveLeft(mark);
  expect(await getNoteDraft(id)).toMatchObject({ title: 'Fence', body: 'Oak' });
});

// The local copy reads "Larch" by the time of saving, so a save that trusted it would send the
// wrong text. Asking twice with the same mark must succeed both times.
test('a text that was left in this window is saved though another one types over its copy', async () => {
  const { id, open, saveLeft } = await newPage();
  const [other, left] = [await open(), await open()];
  left.change({ body: 'Oak' });
  left.close();
  other.change({ body: 'Larch' });
  // The second one was listed while the first was on its way.
  for (const _ of ['hidden', 'left']) await saveLeft(fingerprint(left.state));
  expect((await getNoteDraft(id)).body).toBe('Oak');
});

test('a text that was saved, and replaced on another device since, was not typed over', async () => {
  const { id, open, saveLeft } = await newPage();
  const left = await open();
  left.change({ body: 'Oak' });
  const mark = fingerprint(left.state);
  await left.flush();
  left.close();
  await savesEnded(id);
  // Builds on the version that the keeper reached, so it replaces "Oak" without a conflict.
  await saveNoteDraft(id, { title: 'Fence', body: 'Larch' }, left.version);
  // "Oak" did reach the server once, so this neither rejects nor writes it over the newer "Larch".
  await saveLeft(mark);
  expect((await getNoteDraft(id)).body).toBe('Larch');
});

test('who types on while an earlier visit is still being saved has no conflict with oneself', async () => {
  const { id, open, network } = await newPage();
  const earlier = await open();
  network.isDown = true;
  earlier.change({ body: 'Oak' });
  earlier.close();
  network.isDown = false;
  const keeper = await open();
  // Imitates the save of the earlier visit arriving only after the new keeper has loaded version
  // 1. The server is then at 2 with a text this keeper never sent, yet it has to be taken for
  // one's own.
  await saveNoteDraft(id, earlier.snapshot(), 1);
  keeper.change({ body: 'Oak posts' });
  await keeper.flush();
  expect([keeper.state.status, (await getNoteDraft(id)).body]).toEqual(['saved', 'Oak posts']);
});

test('who types on while the text of a closed window is still being read has no conflict with oneself', async () => {
  const { id, open, saveLeft, writeLocal } = await newPage();
  writeLocal({ title: 'Fence', body: 'Oak', version: 1 });
  const serve = fetch;
  let answer = () => {};
  // Holds back one request only: it puts the former fetch back at once, so later requests pass
  // while this one waits for answer().
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    vi.stubGlobal('fetch', serve);
    await new Promise<void>((resolve) => {
      answer = resolve;
    });
    return serve(...request);
  });
  // Not awaited, because it can't end before answer() is called. Meanwhile the page is opened and
  // typed in, which is the overlap under test.
  const saved = saveLeft();
  const keeper = await open();
  keeper.change({ body: 'Oak posts' });
  answer();
  await saved;
  keeper.change({ body: 'Oak posts and rails' });
  await keeper.flush();
  expect((await getNoteDraft(id)).body).toBe('Oak posts and rails');
});

// The size is that of the bytes sent, not of the characters: 16,667 euro signs take three bytes
// each, 50,001 in all, and 33,000 quotes double to 66,000 when JSON escapes them. Browsers reject
// keepalive requests with bodies over 64 KiB, so larger saves go out as ordinary ones.
test.each([
  ['a'.repeat(49_999), 'draft'],
  ['€'.repeat(16_667), 'draft (ordinary)'],
  ['"'.repeat(33_000), 'draft (ordinary)'],
])('`keepalive` is used only for saves small enough for the browser (%#)', async (body, write) => {
  const { id, network } = await newPage();
  await saveNoteDraft(id, { title: 'Long', body }, 1);
  expect(network.writes).toEqual([write]);
});
