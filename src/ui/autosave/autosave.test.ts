/*
 * Exercises the autosave state machine on fake timers, with a server that answers when the test
 * says so. `editing` wraps one autosave whose saves stay pending: `type` changes the draft and
 * moves the clock, and `answer` settles the oldest open save. The tests on restored drafts use a
 * save that succeeds at once, since there only the starting state matters.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ChangedElsewhere } from '#/api/newest.ts';
import { createAutosave } from './autosave.ts';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

function editing() {
  const sent: string[] = [];
  const froms: string[] = [];
  const open: { resolve: () => void; reject: (error: Error) => void }[] = [];
  const autosave = createAutosave<string>('old', (text: string, from: string) => {
    sent.push(text);
    froms.push(from);
    return new Promise<void>((resolve, reject) => open.push({ resolve, reject }));
  });
  const type = async (text: string, thenWait = 0) => {
    autosave.update(text, 800);
    await vi.advanceTimersByTimeAsync(thenWait);
  };
  const answer = async (failure?: Error) => {
    // A save starts in a promise callback, so its request may not be open yet; the second wait
    // lets the outcome reach the state.
    await vi.advanceTimersByTimeAsync(0);
    if (failure) open.shift()?.reject(failure);
    else open.shift()?.resolve();
    await vi.advanceTimersByTimeAsync(0);
  };
  return { ...autosave, sent, froms, type, answer };
}

test('a pause saves the latest text, but never while another save is in progress', async () => {
  const { type, answer, sent, state } = editing();
  // One millisecond short of the 800 ms pause, so the next change restarts it and `a` is never
  // sent.
  await type('a', 799);
  await type('ab', 800);
  await type('abc', 800);
  await type('abcd', 800);
  expect(sent).toEqual(['ab']);
  await answer(new Error('overtaken'));
  // `abc` was queued behind `ab` but skipped at its turn, because `abcd` had replaced it by then.
  // The failure of `ab` isn't shown either, as newer changes exist.
  expect([sent, state().status]).toEqual([['ab', 'abcd'], 'saving']);
  await type('abcde');
  await answer();
  expect([sent.length, state().status]).toEqual([2, 'waiting']);
});

test('flush resolves once everything is saved, including what was typed meanwhile', async () => {
  const { type, answer, sent, flush } = editing();
  await type('a');
  const flushed = flush();
  await vi.advanceTimersByTimeAsync(0);
  await type('ab');
  await answer();
  await answer();
  expect([await flushed, await flush(), sent]).toEqual([true, true, ['a', 'ab']]);
});

test('a failed save keeps the text, and only the next flush sends it again', async () => {
  const { type, answer, sent, state, flush } = editing();
  const error = new Error('refused');
  await type('a', 800);
  const flushed = flush();
  await answer(error);
  // No timer resends a failed draft, however long the wait.
  await vi.advanceTimersByTimeAsync(60_000);
  expect([await flushed, sent]).toEqual([false, ['a']]);
  expect(state()).toEqual({ draft: 'a', status: 'failed', error });

  const retried = flush();
  await answer();
  expect([await retried, sent]).toEqual([true, ['a', 'a']]);
});

test('a text that was also changed elsewhere is overwritten only if the user asks for it', async () => {
  const { type, answer, sent, froms, receive, flush, retry } = editing();
  await type('mine');
  // The draft is unsaved, so the server's value is not taken and `from` stays `old`, which both
  // saves then pass on.
  receive('theirs', true);
  const flushed = flush();
  await answer(new ChangedElsewhere('', ''));
  // The second flush sends nothing: a `ChangedElsewhere` error blocks it until `retry` clears the
  // error.
  expect([await flushed, await flush()]).toEqual([false, false]);
  retry();
  await answer();
  expect([await flush(), sent, froms]).toEqual([true, ['mine', 'mine'], ['old', 'old']]);
});

test('what an earlier page left unsaved is sent at once, but a conflict waits for the user', async () => {
  const save = vi.fn(async () => {});
  const left = { draft: 'mine', from: 'old' };
  // A restored draft starts as "waiting", so flush sends it without any `update` or pause.
  expect(await createAutosave('old', save, left).flush()).toBe(true);
  expect(save).toHaveBeenCalledWith('mine', 'old');
  const conflicting = createAutosave('theirs', save, {
    ...left,
    conflict: { message: 'It now reads: theirs', texts: '' },
  });
  expect(await conflicting.flush()).toBe(false);
  conflicting.retry();
  expect(await conflicting.flush()).toBe(true);
  expect(save).toHaveBeenCalledTimes(2);
});

test('after a reload, only a text from another device is a conflict', async () => {
  const save = vi.fn(async () => {});
  // `sent` may have arrived before the reload. If the server now has `mine`, that is this device's
  // own text, and the save starts from it instead of from `old`.
  const left = { draft: 'mine, longer', from: 'old', sent: 'mine' };
  expect(await createAutosave('mine', save, left).flush()).toBe(true);
  expect(save).toHaveBeenCalledWith('mine, longer', 'mine');
  const autosave = createAutosave('theirs', save, left);
  expect(await autosave.flush()).toBe(false);
  expect(autosave.state().error).toBeInstanceOf(ChangedElsewhere);
  autosave.retry();
  expect(await autosave.flush()).toBe(true);
});

test('the old text is sent again only if the server may have another', async () => {
  const { type, answer, sent } = editing();
  await type('a');
  await type('old', 800);
  // The draft is back to what the server is known to have, so it counts as saved without a
  // request.
  expect(sent).toEqual([]);
  await type('a', 800);
  await type('old', 800);
  // After a failure the server may have `a` or `old`, so `old` must be sent even though it was the
  // last confirmed text.
  await answer(new Error('the answer got lost'));
  expect(sent).toEqual(['a', 'old']);
});

test("the server's text replaces only a draft that is saved and not being edited", async () => {
  const { type, answer, receive, state } = editing();
  await type('mine', 800);
  // Arrives during a save, so the draft stays; the next one is refused because the draft is
  // `held`.
  receive('theirs', false);
  await answer();
  receive('theirs', true);
  expect(state().draft).toBe('mine');
  receive('newer', false);
  expect(state().draft).toBe('newer');
});
