import { expect, test } from 'vitest';
import { parseStoredTokens, userIdOf } from './tokens.ts';

test('a stored pair is read only in its own form', () => {
  const pair = { access_token: 'a', refresh_token: 'r' };
  expect(parseStoredTokens(JSON.stringify({ ...pair, more: 1 }))).toEqual(pair);
  for (const text of [null, '', '{', 'null', '"a"', '{"access_token":"a","refresh_token":1}']) {
    expect(parseStoredTokens(text)).toBe(null);
  }
});

test('an unreadable token names no user', () => {
  const token = (payload: unknown) => `h.${btoa(JSON.stringify(payload))}.s`;
  expect(userIdOf(token({ sub: 'u1' }))).toBe('u1');
  for (const bad of [null, 'a.b', 'a.b.c.d', 'a.%.c', token({ sub: 1 }), token('x'), token(null)]) {
    expect(userIdOf(bad)).toBe(null);
  }
});
