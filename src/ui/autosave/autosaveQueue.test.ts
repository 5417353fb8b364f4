/*
 * Tests the settings queue through its public methods, with requests that the test settles by
 * hand. `openQueue` records the payloads, the pending requests and the reported states; `succeed`
 * and `fail` settle the oldest request and then let the queue move on to its next entry. Fake
 * timers control how long "Saved" stays. The last tests cover what happens once the screen has
 * closed or another user has signed in.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ApiError } from '#/api/ApiError.ts';
import { failedSaves, retryFailedSave } from '#/api/failedSaves.ts';
import { storeTokens } from '#/api/tokens.ts';
import { memoryStorage } from '#server/testBed.ts';
import { type AutosaveState, createAutosaveQueue } from './autosaveQueue.ts';

type Payload = Record<string, unknown>;

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** A queue whose requests stay pending until the test answers them, in order. */
function openQueue(fieldOf?: (field: string) => string) {
  const sent: Payload[] = [];
  const requests: { answer: (payload: Payload) => void; refuse: (failure: unknown) => void }[] = [];
  const states: AutosaveState[] = [];
  const onSaved = vi.fn();
  const queue = createAutosaveQueue<Payload, Payload>(
    () => ({
      submit: (payload) => {
        sent.push(payload);
        return new Promise((answer, refuse) => {
          requests.push({ answer, refuse });
        });
      },
      onSaved,
      ...(fieldOf && { fieldOf }),
      fallbackError: 'Couldn’t save.',
    }),
    (state) => states.push(state),
  );
  const settle = () => vi.advanceTimersByTimeAsync(0);
  return {
    ...queue,
    sent,
    onSaved,
    // The last state that was reported; it stays as it was once the queue stops reporting.
    state: () => states.at(-1),
    succeed: () => {
      requests.shift()?.answer({});
      return settle();
    },
    // The default is a plain error without a server text, so the fallback message is shown for it.
    fail: (failure: unknown = new TypeError('Failed to fetch')) => {
      requests.shift()?.refuse(failure);
      return settle();
    },
  };
}

test('payloads are sent one at a time, in order, and never twice in a row', async () => {
  const { save, pending, sent, succeed, state } = openQueue();
  save({ a: 1 });
  save({ a: 1 });
  save({ b: 1 });
  save({ b: 1 });
  // Equal to the first payload but not to the one queued just before it, so it is sent: `b` lies
  // between them.
  save({ a: 1 });
  // The first payload is submitted within `save` itself, so no wait is needed here.
  expect(sent).toEqual([{ a: 1 }]);
  expect([pending('a'), pending('b'), pending('c')]).toEqual([true, true, false]);
  await succeed();
  await succeed();
  expect(sent).toEqual([{ a: 1 }, { b: 1 }, { a: 1 }]);
  expect(state()?.status).toBe('saving');
  await succeed();
  expect([pending('a'), state()?.status]).toEqual([false, 'saved']);

  // Nothing is queued or being sent any more, so there is no previous payload to compare with, and
  // an equal one goes out again.
  save({ a: 1 });
  expect(sent).toHaveLength(4);
});

test('"Saved" disappears after two seconds, unless there is a new save', async () => {
  const { save, succeed, state } = openQueue();
  save({ a: 1 });
  await succeed();
  vi.advanceTimersByTime(1500);
  save({ a: 2 });
  // 3000 ms after the first "Saved": its 2000 ms timer would have fired by now if the new save
  // hadn't cancelled it.
  vi.advanceTimersByTime(1500);
  expect(state()?.status).toBe('saving');
  await succeed();
  vi.advanceTimersByTime(2000);
  expect(state()?.status).toBe('idle');
});

test('a failure is shown when the queue is empty, in the server’s words or the screen’s', async () => {
  const { save, fail, succeed, state } = openQueue();
  save({ a: 1 });
  save({ b: 1 });
  await fail(new ApiError('API Error', 422, 'The name is taken.'));
  // The failure is kept but not shown yet, as `b` is still being sent.
  expect(state()?.status).toBe('saving');
  await succeed();
  expect(state()).toEqual({ status: 'error', error: 'The name is taken.' });
  save({ a: 2 });
  await fail(new ApiError('API Error', 500, null));
  expect(state()).toEqual({ status: 'error', error: 'Couldn’t save.' });
});

test('a response that the screen can’t process is a failure, and the queue continues', async () => {
  const { save, onSaved, sent, succeed, state } = openQueue();
  // `onSaved` runs inside the same `try` as the request, so its error is recorded and `b` is still
  // sent.
  onSaved.mockImplementationOnce(() => {
    throw new TypeError('data is undefined');
  });
  save({ a: 1 });
  save({ b: 1 });
  await succeed();
  expect(sent).toHaveLength(2);
  await succeed();
  expect(state()).toEqual({ status: 'error', error: 'Couldn’t save.' });
});

test('failures are combined, and a retry sends only what no later save has replaced', async () => {
  const { save, retry, sent, fail, succeed, state } = openQueue();
  const [first, second] = [vi.fn(), vi.fn()];
  save({ name: 'A', about: 'old' }, first);
  await fail();
  save({ about: 'new', headline: 'H' }, second);
  await fail();
  // The two failures are now one payload: `name`, the newer `about`, and `headline`. This success
  // removes `headline`, so the retry can't overwrite it with `H`.
  save({ headline: 'saved' });
  await succeed();
  expect(state()?.status).toBe('error');

  retry();
  // Does nothing: the first retry has already taken the failed payload and is sending it.
  retry();
  expect(sent.slice(3)).toEqual([{ name: 'A', about: 'new' }]);
  await fail();
  retry();
  expect(sent.slice(4)).toEqual([{ name: 'A', about: 'new' }]);
  await succeed();
  expect(state()).toEqual({ status: 'saved', error: '' });
  // Merging keeps the callbacks of both failed saves, and each runs once when the combined payload
  // succeeds.
  expect([first, second].map((step) => step.mock.calls.length)).toEqual([1, 1]);
});

test('a later save of the same setting under another name clears the failure', async () => {
  // Both names map to `api_key`, so the successful removal empties the failed payload and its
  // error goes away.
  const { save, fail, succeed, state } = openQueue((field) => field.replace(/^remove_/, ''));
  save({ api_key: 'x' });
  await fail();
  save({ remove_api_key: true });
  await succeed();
  expect(state()).toEqual({ status: 'saved', error: '' });
});

test('after the screen has closed, the queue is still sent and only the cache is updated', async () => {
  const { save, setShown, sent, succeed, onSaved, state } = openQueue();
  const step = vi.fn();
  save({ a: 1 }, step);
  save({ b: 1 }, step);
  setShown(false);
  await succeed();
  await succeed();
  expect(sent).toHaveLength(2);
  expect(onSaved).toHaveBeenCalledTimes(2);
  expect(step).not.toHaveBeenCalled();
  // A closed screen is told nothing more, so the last report is still the one from before it
  // closed.
  expect(state()?.status).toBe('saving');
});

test('a failure after the screen has closed is shown by the shell, which can retry', async () => {
  const { save, setShown, sent, succeed, fail, onSaved } = openQueue();
  save({ a: 1 });
  setShown(false);
  await fail();
  expect(failedSaves()).toMatchObject([{ message: 'Couldn’t save.' }]);
  // This retry submits the payload directly, outside the queue, and passes the response to
  // `onSaved`.
  failedSaves().forEach(retryFailedSave);
  await succeed();
  expect([sent, failedSaves()]).toEqual([[{ a: 1 }, { a: 1 }], []]);
  expect(onSaved).toHaveBeenCalledOnce();
});

test('what one user typed is not sent as the next one', async () => {
  // The user is read from the `sub` claim in the token's middle part, so the other parts can stay
  // empty.
  const signInAs = (sub: string) =>
    storeTokens({ access_token: `.${btoa(JSON.stringify({ sub }))}.`, refresh_token: '' });
  vi.stubGlobal('localStorage', memoryStorage());
  signInAs('Ada');
  // Must come after Ada's sign-in, because the queue remembers its user when it is created.
  const { save, retry, sent, fail } = openQueue();
  save({ about: 'Ada' });
  save({ headline: 'Ada' });
  signInAs('Ben');
  // The queue moves on to `headline` but drops it, as the user has changed; the retry below is
  // dropped in the same way.
  await fail();
  retry();
  expect(sent).toEqual([{ about: 'Ada' }]);
  vi.unstubAllGlobals();
});
