/*
 * Runs writes against a real query cache without rendering components, and checks what is
 * refetched, kept or stored afterwards. Observers stand in for screens: a query counts as active
 * while one is subscribed. Writes are built and executed directly in the mutation cache. The
 * signed-in user is state outside the cache, so the test that signs in also clears the tokens.
 */
import { QueryObserver } from '@tanstack/react-query';
import { expect, onTestFinished, test } from 'vitest';
import { type WriteOptions, writeOptions } from './appData.ts';
import { createQueryCache } from './queryCache.ts';
import { clearTokens, storeTokens } from './tokens.ts';
import { userQuery } from './userQuery.ts';

/** Sends writes at the same time, each accepted or rejected, and returns the active queries refetched. */
async function readsAfter(accepted: boolean[], options: WriteOptions<boolean>) {
  const cache = createQueryCache();
  const reads: string[] = [];
  for (const name of ['health', 'meals', 'wallet']) {
    // `push` returns the new length, so each read also yields a defined value, which a query
    // function must do.
    const read = { queryKey: [name, 'user'], queryFn: () => reads.push(name), initialData: 0 };
    new QueryObserver(cache, read).subscribe(() => {});
  }
  const request = async (accepts: boolean) => accepts || Promise.reject(new Error('Refused'));
  const write = writeOptions(cache, request, { scope: 'one', ...options });
  // Waits for every write, so that a rejected one doesn't end the helper before the others are
  // done.
  await Promise.allSettled(
    accepted.map((accepts) => cache.getMutationCache().build(cache, write).execute(accepts)),
  );
  return reads;
}

/**
 * A flat list is one key; several keys are given as a list of lists.
 */
const changes = ['health'];

// Two single writes cause two reads, but a burst of three causes one, even if its last write
// fails. No case expects "wallet", so a refetch of everything would fail.
test.each<[string, boolean[], WriteOptions<boolean>, string[]]>([
  ['each write', [true, true], { changes }, ['health', 'health']],
  ['several keys', [true], { changes: [['health'], ['meals']] }, ['health', 'meals']],
  ['no key', [true], { changes: [] }, []],
  ['a failure', [false], { changes }, []],
  ['a failure that may be a conflict', [false], { changes, rereadsAfterFailure: true }, ['health']],
  ['a burst', [true, true, true], { changes, rereadsOncePerBurst: true }, ['health']],
  ['a burst whose last fails', [true, false], { changes, rereadsOncePerBurst: true }, ['health']],
])('the queries refetched after %s', async (_, accepted, options, reads) => {
  expect(await readsAfter(accepted, options)).toEqual(reads);
});

test('a deleted record stays cached for the screen that still shows it, and is then removed', async () => {
  const cache = createQueryCache();
  const queryKey = ['health', 'record'];
  let reads = 0;
  const read = { queryKey, queryFn: () => ++reads, initialData: 0 };
  const leave = new QueryObserver(cache, read).subscribe(() => {});
  const write = writeOptions(cache, async () => {}, { changes, deletes: queryKey });
  await cache.getMutationCache().build(cache, write).execute(undefined);
  // No read has run, and the initial value is still cached while the observer is subscribed.
  expect([reads, cache.getQueryData(queryKey)]).toEqual([0, 0]);
  leave();
  expect(cache.getQueryData(queryKey)).toBeUndefined();
});

test('data saved by one user is never shown to the next', async () => {
  // Only the middle part of the token is filled; it carries the user's id as `sub`.
  const signIn = (sub: string) =>
    storeTokens({ access_token: `.${btoa(JSON.stringify({ sub }))}.`, refresh_token: '' });
  onTestFinished(clearTokens);
  // A function, because the key depends on who is signed in when it is called.
  const accounts = () =>
    userQuery(
      (user) => ['wallet', user],
      async () => ['none'],
    );
  expect(accounts().enabled).toBe(false);
  signIn('ann');
  const cache = createQueryCache();
  // Built once under Ann and used again under Bob.
  const write = writeOptions(cache, async (name: string) => name, {
    changes: [],
    store: (name) => cache.setQueryData(accounts().queryKey, [name]),
  });
  const save = (name: string) => cache.getMutationCache().build(cache, write).execute(name);
  await save('Savings');
  expect(cache.getQueryData(accounts().queryKey)).toEqual(['Savings']);
  signIn('bob');
  await save('Secret');
  // `store` would compute Bob's key by now, so running it would have put "Secret" into his data.
  expect(cache.getQueryData(accounts().queryKey)).toBeUndefined();
});
