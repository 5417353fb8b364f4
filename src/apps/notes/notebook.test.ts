/*
 * Tests the pure functions that turn the flat list into a tree, and those that word a page's age
 * and preview. One small notebook with awkward entries serves all the tree tests.
 */
import { expect, test } from 'vitest';
import { listNoteAncestors } from './ancestors.ts';
import { filterNoteTree, listChildNotes, listMoveTargets } from './notebook.ts';
import type { Notebook, NotebookEntry } from './records.ts';
import { editedLine, formatDaysAgo, markdownPreviewText } from './texts.ts';

/**
 * The name doubles as the id, so a parent can be given by name. The cast allows the other fields
 * to be missing.
 */
const page = (name: string, parent_id: string | null = null, entry_type = 'document') =>
  ({ id: name, name, parent_id, entry_type }) as NotebookEntry;
const names = (entries: Notebook) => entries.map(({ name }) => name).join(' ');

/**
 * A and B are each other's parent, the parent of Orphan isn't in the list, and Folder is no
 * document. The lower-case garden shows that sorting ignores code units, which would put Shed
 * first.
 */
const entries = [
  page('Projects'),
  page('Shed', 'Projects'),
  page('garden', 'Projects'),
  page('Planting', 'garden'),
  page('Folder', null, 'folder'),
  page('A', 'B'),
  page('B', 'A'),
  page('Orphan', 'gone'),
];

test('the tree copes with loops, orphans and entries that are not pages', () => {
  expect(names(listNoteAncestors(entries, 'Planting'))).toBe('Projects garden');
  expect(names(listNoteAncestors(entries, 'A'))).toBe('B');
  expect(names(listNoteAncestors(entries, 'Orphan'))).toBe('');
  // A and B have a parent, and Orphan stays filed under its missing one, so none of them surfaces
  // at the top level.
  expect(names(listChildNotes(entries, null))).toBe('Projects');
  expect(names(listChildNotes(entries, 'Projects'))).toBe('garden Shed');
  expect(names(listMoveTargets(entries, 'garden'))).toBe('Projects Shed A B Orphan');
  // The branch of A gains B, whose child A is already in the set, so the walk ends.
  expect(names(listMoveTargets(entries, 'A'))).toBe('Projects Shed garden Planting Orphan');
});

test('a filter keeps the matches and their ancestors', () => {
  expect(names(filterNoteTree(entries, ' PLAN '))).toBe('Projects garden Planting');
  // No name contains "oak", so only the server's hits count. Folder is dropped, and A brings in B,
  // where the climb stops as A is already kept.
  expect(names(filterNoteTree(entries, 'oak', ['Shed', 'A', 'Folder']))).toBe('Projects Shed A B');
});

test('the texts that describe a page', () => {
  const markdown = '# Head\n| a |\n---\nA **bold** [link](kb://doc/1)\n![and a picture](x.png)';
  expect(markdownPreviewText(markdown)).toBe('A bold link and a picture');
  const then = '2026-03-09T12:00:00Z';
  const after = (hours: number) => Date.parse(then) + hours * 3_600_000;
  // A time 30 hours ahead, as from a device whose clock is behind, still reads "Today".
  expect([-30, 23, 47, 48].map((hours) => formatDaysAgo(then, after(hours)))).toEqual([
    'Today',
    'Today',
    'Yesterday',
    '2 days ago',
  ]);
  expect(editedLine(then, after(-1), ' \n')).toBe('Edited just now · 0 words');
  expect(editedLine(then, after(0.5), 'a b\nc')).toBe('Edited 30 min ago · 3 words');
  expect(editedLine(then, after(26), 'a b')).toBe('Edited 26 hr ago · 2 words');
});
