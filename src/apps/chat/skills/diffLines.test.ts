/*
 * Checks the diff and the folding together. Each result is written as one string: a sign and the
 * text for a line, a bare number for the lines in a fold.
 */
import { expect, test } from 'vitest';
import { collapseSameRuns, type DiffEntry, diffLines } from './diffLines.ts';

const signs = { same: '=', active: '+', compared: '-' };
const written = (entries: DiffEntry[]) =>
  entries
    .map((entry) => (entry.kind === 'fold' ? entry.lines.length : signs[entry.kind] + entry.text))
    .join(' ');

test.each([
  ['a\nb\nc\nd', 'a\nx\nc\nd', '=a -x +b =c =d'],
  ['x\ny', 'y\nx', '+x =y -x'],
  ['', 'a\nb', '-a -b'],
  ['a\r\nb', 'a\nb', '=a =b'],
  ['a\na', 'a', '=a +a'],
  ['p\na\nb\nq\nc', 'a\nr\nb\nc\ns', '+p =a -r =b +q =c -s'],
  ['1\n2\n3\n4\n5\nx\n6\n7', '1\n2\n3\n4\n5\n6\n7', '=1 3 =5 +x =6 =7'],
])('%j against %j', (active, compared, entries) => {
  expect(written(collapseSameRuns(diffLines(active, compared)))).toBe(entries);
});
