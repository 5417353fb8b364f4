import { expect, test } from 'vitest';
import { safeStorage } from './safeStorage.ts';

test('blocked storage looks empty and ignores writes', () => {
  const blocked = safeStorage(() => {
    throw new Error('blocked');
  });
  blocked.set('a', 'b');
  blocked.remove('a');
  expect(blocked.get('a')).toBe(null);
});
