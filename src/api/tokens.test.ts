/*
 * Checks how tokens are parsed, kept and read for a user id. Bad input has to give null instead of
 * an exception, and the store has to go on from memory when storage fails.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { LocalTokenStore, parseStoredTokens, userIdOf } from './tokens.ts';

test('stored tokens are only accepted in the expected form', () => {
  const pair = { access_token: 'a', refresh_token: 'r' };
  expect(parseStoredTokens(JSON.stringify({ ...pair, more: 1 }))).toEqual(pair);
  for (const text of [null, '', '{', 'null', '"a"', '{"access_token":"a","refresh_token":1}']) {
    expect(parseStoredTokens(text)).toBe(null);
  }
});

test.each(['setItem', 'getItem'])('a sign-in lasts as long as the page if %s throws', (broken) => {
  const kept = new Map([['ostrel-auth-token', 'of the last user']]);
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => kept.set(key, value),
    removeItem: (key: string) => kept.delete(key),
    // Being last, this computed key replaces the working method of the same name.
    [broken]: () => {
      throw new Error('Full or blocked');
    },
  });
  onTestFinished(() => void vi.unstubAllGlobals());
  const store = new LocalTokenStore();
  store.setTokens({ access_token: 'a', refresh_token: 'r' });
  // What was written can't be read back, so both keys are removed, 'of the last user' included,
  // and the pair is kept in memory.
  expect([store.getToken(), store.getRefreshToken(), kept.size]).toEqual(['a', 'r', 0]);
  store.clearToken();
  expect(store.getToken()).toBe(null);
});

test('an unreadable token has no user', () => {
  const token = (payload: unknown) => `h.${btoa(JSON.stringify(payload))}.s`;
  expect(userIdOf(token({ sub: 'u1' }))).toBe('u1');
  // 'a.%.c' has three parts, but `atob` throws on the middle one.
  for (const bad of [null, 'a.b', 'a.b.c.d', 'a.%.c', token({ sub: 1 }), token('x'), token(null)]) {
    expect(userIdOf(bad)).toBe(null);
  }
});
