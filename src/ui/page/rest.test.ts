/*
 * Expects inOrderOf to keep the old order of the rows while taking their newer versions.
 */
import { expect, test } from 'vitest';
import { inOrderOf } from './rest.ts';

const rows = (names: string) => names.split(' ').filter(Boolean);
/**
 * `all` also has the rows that a filter or the list's end hides.
 */
const list = (shown: string, all = shown) => ({ rows: rows(shown), all: rows(all) });

// Rows are named by their key and their version.
test.each([
  ['sorted anew', list('a1 b1 c1'), list('b1 c1 a2'), 'a2 b1 c1'],
  ['filtered out', list('a1 b1'), list('b1', 'a2 b1'), 'a2 b1'],
  ['moved up from below the end', list('a1 b1', 'a1 b1 c1'), list('b1 c1', 'a2 b1 c1'), 'a2 b1'],
  ['deleted', list('a1 b1 c1'), list('c1 b1'), 'b1 c1'],
  ['added', list('a1 b1'), list('d1 b1 a2'), 'a2 b1 d1'],
])('while the user presses in a list, a row that is %s', (_what, before, now, shown) => {
  // The key is the first character, so a1 and a2 are one row.
  expect(inOrderOf(before, now, ([key = '']) => key)).toEqual(rows(shown));
});
