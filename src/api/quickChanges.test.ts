/*
 * Checks what a record shows while quick changes to it are sent, accepted, refused or overtaken by
 * other events. `setUp` puts the record in a real query cache and holds each `put` until the test
 * calls `answer`, so the state between two answers can be examined. What is shown comes from the
 * queue while changes are pending, and from the cache afterwards.
 */
import { QueryObserver } from '@tanstack/react-query';
import { beforeEach, expect, test, vi } from 'vitest';
import { connectToTestServer, signIn } from '#server/testBed.ts';
import { createQueryCache } from './queryCache.ts';
import { type Change, queueChange, queueOf } from './quickChanges.ts';
import { clearTokens } from './tokens.ts';

interface Count {
  count: number;
  revision: number;
}

const key = ['counts', 'one'];
const add = (more: number) => (record: Count) => ({ ...record, count: record.count + more });

beforeEach(async () => {
  connectToTestServer();
  await signIn();
});

/** A visible record, on a server that answers on demand and rejects old revisions. */
function setUp() {
  const cache = createQueryCache();
  const first = { count: 0, revision: 1 };
  let stored = first;
  const answers: ((accepts: boolean) => void)[] = [];
  const read = vi.fn(async () => stored);
  const put = async ({ count }: Count, { revision }: Count) => {
    // The revision is compared after the wait, so a `put` based on a record that was replaced
    // meanwhile is refused.
    const accepts = await new Promise((answer) => answers.push(answer));
    if (!accepts || revision !== stored.revision) throw new Error('Refused');
    stored = { count, revision: revision + 1 };
    return stored;
  };
  // The subscription makes the query active, so that invalidating it leads to a refetch; the
  // initial data is still fresh and causes none.
  new QueryObserver(cache, { queryKey: key, queryFn: read, initialData: first }).subscribe(
    () => {},
  );
  return {
    cache,
    read,
    shown: () => (queueOf<Count>(key)?.shown ?? cache.getQueryData<Count>(key))?.count,
    change: (change: Change<Count>) =>
      queueChange(cache, first, change, {
        key,
        whole: { read: async () => stored, put },
        changes: ['counts'],
      }).then(
        () => true,
        () => false,
      ),
    async answer(accepts: boolean) {
      // Exactly one `put` may be waiting: the next is sent after the one before has its answer.
      await vi.waitFor(() => expect(answers).toHaveLength(1));
      answers.pop()?.(accepts);
    },
  };
}

test('changes show at once and build on the last answer, and only a failed one is undone', async () => {
  const { change, answer, shown, read } = setUp();
  const [one, ten, hundred] = [1, 10, 100].map((more) => change(add(more)));
  // Nothing is awaited before this, since a change joins the queue synchronously: 0 + 1 + 10 +
  // 100.
  expect(shown()).toBe(111);
  await answer(true);
  expect([await one, shown()]).toEqual([true, 111]);
  await answer(false);
  // The base is now 1, and without the refused 10 the remaining step gives 1 + 100.
  expect([await ten, shown()]).toEqual([false, 101]);
  expect(read).not.toHaveBeenCalled();
  await answer(true);
  expect([await hundred, shown()]).toEqual([true, 101]);
  expect(read).toHaveBeenCalledOnce();
});

test('a query that started before a change does not restore the old record', async () => {
  const { cache, change, answer, shown, read } = setUp();
  let answerRead = (_old: Count) => {};
  read.mockReturnValueOnce(
    new Promise((resolve) => {
      answerRead = resolve;
    }),
  );
  cache.invalidateQueries();
  const [first, second, third] = [1, 1, 1].map((more) => change(add(more)));
  await answer(true);
  await first;
  // This read left before the first save, so it brings count 0 when the server already holds 1.
  answerRead({ count: 0, revision: 1 });
  await answer(true);
  await answer(true);
  expect([await second, await third, shown()]).toEqual([true, true, 3]);
});

test('the next user sees nothing of a pending change', async () => {
  const { cache, change, answer, shown } = setUp();
  const saving = change(add(1));
  await answer(true);
  // The server has accepted the change, but its answer has not reached the cache yet; it must not
  // refill what is cleared here.
  clearTokens();
  cache.clear();
  await saving;
  expect(shown()).toBe(undefined);
});
