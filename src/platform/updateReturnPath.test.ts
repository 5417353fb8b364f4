import { expect, test } from 'vitest';
import { saveUpdateReturnPath, takeUpdateReturnPath } from './updateReturnPath.ts';

test('returns to the page the user was on, once and within 15 minutes', () => {
  const values = new Map<string, string>();
  const store = {
    get: (key: string) => values.get(key) ?? null,
    set: (key: string, value: string) => void values.set(key, value),
    remove: (key: string) => void values.delete(key),
  };
  const take = (path: string, at: number, now: number) => {
    saveUpdateReturnPath(store, path, at);
    return takeUpdateReturnPath(store, now);
  };
  expect(take('/notes?a=1#b', 0, 899_999)).toBe('/notes?a=1#b');
  expect(takeUpdateReturnPath(store, 1)).toBe(null);
  expect(take('/notes', 0, 900_000)).toBe(null);
  expect(take('/notes', 5, 4)).toBe(null);
  store.set('ostrel-update-return', '{"path":"//evil.host","at":0}');
  expect(takeUpdateReturnPath(store, 1)).toBe(null);
  store.set('ostrel-update-return', 'no json');
  expect(takeUpdateReturnPath(store, 1)).toBe(null);
});
