/*
 * Runs keysOf on strings whose letters are the rows, and compares the resulting keys as one
 * string.
 */
import { expect, test } from 'vitest';
import { keysOf } from './keyedRows.ts';

const known = (rows: string) => [...rows].map((part, index) => ({ part, key: String(index) }));

// "+" is a new key.
test.each([
  ['removed', 'abc', 'bc', '12'],
  ['added', 'abc', 'adbc', '0+12'],
  ['edited', 'abc', 'axc', '012'],
  ['moved', 'abc', 'cab', '201'],
  ['edited to equal another', 'abc', 'aac', '012'],
  ['removed from equal ones', 'aaa', 'aa', '12'],
])('the other rows keep their keys when one is %s', (_what, before, now, keys) => {
  // The old keys are single digits, so a longer one must come from randomId.
  const shown = keysOf([...now], known(before)).map(({ key }) => (key.length > 1 ? '+' : key));
  expect(shown.join('')).toBe(keys);
});
