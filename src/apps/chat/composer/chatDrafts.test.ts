/*
 * Checks how drafts are read, written and merged, against a store kept in a map. Each test starts
 * from a raw stored string and then reads the draft back through the same object. The later tests
 * make several calls in a row, because the result depends on what was added or restored before.
 */
import { expect, test } from 'vitest';
import { chatDraftsOf } from './chatDrafts.ts';

/**
 * Must equal the key built for the user "ann" and a null chat, or the stored strings would never
 * be found.
 */
const key = 'ostrel-chat-draft:ann:new:page';

/**
 * Returns the map too, so that a test can look at the raw JSON, and the store, so that a second
 * user can share it.
 */
function draftsHolding(stored: string) {
  const kept = new Map([[key, stored]]);
  const store = {
    get: (name: string) => kept.get(name) ?? null,
    set: (name: string, value: string) => void kept.set(name, value),
    remove: (name: string) => void kept.delete(name),
  };
  return { kept, store, drafts: chatDraftsOf(store, 'ann') };
}

// Not JSON, a value that is no string, and JSON without a value: each reads as an empty draft
// instead of throwing.
test.each(['Milk', '{"value":3}', '[]'])('%s is no draft', (stored) => {
  expect(draftsHolding(stored).drafts.read(null)).toBe('');
});

test('a draft belongs to one user and one chat, and keeps other fields stored with it', () => {
  const { kept, store, drafts } = draftsHolding('{"value":"Milk","at":1}');
  expect([drafts.read(null), drafts.read('7'), chatDraftsOf(store, 'bo').read(null)]).toEqual([
    'Milk',
    '',
    '',
  ]);
  drafts.write(null, 'Eggs');
  expect(JSON.parse(kept.get(key) ?? '')).toEqual({ value: 'Eggs', at: 1 });
});

test.each([
  ['restore', '', 'Milk', 'Milk'],
  ['restore', 'Eggs', 'Milk', 'Milk\n\nEggs'],
  ['restore', 'Eggs', '', 'Eggs'],
  ['add', ' ', 'I felt ', 'I felt '],
  ['add', 'Eggs', 'Milk', 'Eggs\n\nMilk'],
  ['add', 'Eggs\n\nI felt tired', 'I felt ', 'Eggs\n\nI felt tired'],
  ['add', 'Buttermilk', 'milk', 'Buttermilk\n\nmilk'],
  ['add', 'tides in May', 'tide', 'tides in May\n\ntide'],
  ['add', 'Eggs\nMilk', 'Milk', 'Eggs\nMilk'],
  ['takeBack', 'Milk\n\nEggs', 'Milk', 'Eggs'],
  ['takeBack', 'Milk and eggs', 'Milk', 'Milk and eggs'],
  ['takeBack', 'Milk\n\nEggs', 'Eggs', 'Milk'],
  ['takeBack', 'Milk', 'Milk', ''],
] as const)('%s onto %j: %j gives %j', (how, value, text, result) => {
  const { drafts } = draftsHolding(JSON.stringify({ value }));
  drafts[how](text, null);
  expect(drafts.read(null)).toBe(result);
});

// The third argument names the texts that were sent before this one. Without it, "Jam" would land
// on top; with it, "Jam" goes below "Milk" and "Eggs" but above the typed "Tea".
test('unsent texts return in the order in which they were sent, above what was typed since', () => {
  const { drafts } = draftsHolding('{"value":"Tea"}');
  drafts.restore('Eggs', null);
  drafts.restore('Milk', null);
  drafts.restore('Jam', null, ['Milk', 'Eggs']);
  expect(drafts.read(null)).toBe('Milk\n\nEggs\n\nJam\n\nTea');
});

test('what another screen prepared is replaced by the next such text, unless somebody touched it', () => {
  const { drafts } = draftsHolding('{"value":"Milk"}');
  const add = (text: string) => {
    drafts.add(text, null);
    return drafts.read(null);
  };
  expect([add('tides'), add('I felt '), add('tides')]).toEqual([
    'Milk\n\ntides',
    'Milk\n\nI felt ',
    'Milk\n\ntides',
  ]);
  drafts.write(null, 'Milk\n\ntides in May');
  expect(add('films')).toBe('Milk\n\ntides in May\n\nfilms');
  // Emptying the box also forgets the last added text. The "films" written next is the user's own,
  // though it equals that text, so "tides" goes below it instead of replacing it.
  drafts.write(null, '');
  drafts.write(null, 'films');
  expect(add('tides')).toBe('films\n\ntides');
});
