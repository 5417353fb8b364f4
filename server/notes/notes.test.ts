/*
 * Tests the notebook through its public methods on an in-memory store, so that version checks,
 * revisions, the trash, links and search run together as they do for a request. The last test
 * calls the Markdown reader directly.
 */
import { expect, test } from 'vitest';
import { Store } from '../store.ts';
import { Notes } from './notes.ts';
import { readingOf } from './reading.ts';

/**
 * Each call creates its own store, so that no test sees another's pages.
 */
function notebook() {
  const notes = new Notes({ store: new Store(':memory:'), now: () => new Date() }, 'me');
  const add = (title: string, parent_id: string | null = null, body = '') =>
    notes.addPage({ title, parent_id, body }).id;
  // Writes a page as "path>name": C below B below A is "A / B>C", and a top-level page starts with
  // ">".
  const places = (trash = false) => notes.list(trash).map(({ path, name }) => `${path}>${name}`);
  return { notes, add, places };
}

test('names new pages, and rejects writes based on an old version', () => {
  const { notes } = notebook();
  const { id, name } = notes.addPage({});
  expect([name, notes.addPage({}).name]).toEqual(['Untitled', 'Untitled 2']);
  expect(notes.saveDraft(id, { title: 'Fence', body: 'Oak' }, 1).version).toBe(2);
  expect(notes.list()[0]).toMatchObject({ name: 'Fence', snippet: 'Oak' });
  expect(() => notes.saveDraft(id, { title: 'Gate', body: '' }, 1)).toThrow('somewhere else');
  expect(() => notes.checkpoint(id, 1)).toThrow('somewhere else');
});

test('only creates a revision for a change, and restoring one loses no text', () => {
  const { notes, add } = notebook();
  const id = add('Fence', null, 'Oak');
  expect(notes.checkpoint(id, 1)).toBe(1);
  notes.saveDraft(id, { title: 'Fence', body: 'Larch' }, 1);
  const restored = notes.restore(id, notes.revisions(id)[0]?.id ?? '');
  // Larch had no revision yet, so restoring first keeps it as revision 2 and then Oak as revision
  // 3. The save in between raises the version from 2 to 3.
  expect(restored).toMatchObject({ body: 'Oak', version: 3, revision_number: 3 });
  expect(notes.restore(id, notes.revisions(id)[1]?.id ?? '').body).toBe('Larch');
});

test('a branch is moved, sent to the trash and restored as a whole', () => {
  const { notes, add, places } = notebook();
  const top = add('A');
  const middle = add('B', top);
  const low = add('C', middle);
  expect(() => notes.move(top, low)).toThrow('into itself');
  // Trashed on its own, so recovering the top page later must leave it in the trash.
  notes.trash(add('Gone before', top));
  notes.trash(top);
  expect(places()).toEqual([]);
  notes.recover(top);
  expect(places()).toEqual(['>A', 'A>B', 'A / B>C']);
  notes.trash(top);
  notes.recover(middle);
  // The parent is still in the trash, so B moves to the top level and keeps C.
  expect(places()).toEqual(['>B', 'B>C']);
  expect(places(true).sort()).toEqual(['>A', 'A>Gone before']);
});

test('links and search ignore the trash, code and URLs', () => {
  const { notes, add } = notebook();
  const [beds, shed] = [add('Beds'), add('Shed')];
  const body = `See [the \\[old\\] beds](kb://doc/${beds}), \`[no](kb://doc/${shed})\``;
  const garden = add('Garden', null, `${body}\n\n\`\`\`\n[no](kb://doc/${shed})\n\`\`\`\n`);
  expect(notes.backlinks(beds)).toMatchObject([{ source_entry_id: garden }]);
  expect(notes.search('BEDS', 9).map(({ name }) => name)).toEqual(['Beds', 'Garden']);
  // Addresses are not part of the searchable words, even where a link stands in code.
  expect(notes.search('kb://', 9)).toEqual([]);
  notes.trash(beds);
  expect(notes.links(garden)).toMatchObject([{ target_entry_id: null, anchor: 'the [old] beds' }]);
  expect(notes.search('beds', 9)).toMatchObject([{ name: 'Garden' }]);
});

test('a snippet contains the words without the Markdown syntax', () => {
  const body =
    '## To do\n\n- [ ] **Dig**&#x20;&#x32;\\*3\n\n| a | b |\n| - | - |\n\n```chart\n{}\n```\n';
  expect(readingOf({ body }).words).toBe('To do Dig 2*3 a b');
});
