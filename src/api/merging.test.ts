/*
 * Checks how a user's edit, given as the record before and after it, is replayed on a version that
 * has changed meanwhile. One table runs through the default rules of merged, and three tests
 * replace its callbacks to change who wins. The last table checks namesOf, which tells what an
 * edit sets without looking at a third version.
 */
import { expect, test } from 'vitest';
import { type Edit, merged, namesOf } from './merging.ts';

/**
 * These three have no id, so a row is matched by equal contents, then by its place. With glass,
 * bottle → mug, bottle, the mug takes place 0 and counts as a changed glass. A second glass added
 * elsewhere finds no place left and stays a row of its own.
 */
const glass = { name: 'Glass', size_ml: 250 };
const bottle = { name: 'Bottle', size_ml: 500 };
const mug = { name: 'Mug', size_ml: 300 };
/**
 * These two are matched by uuid, so their fields can be merged one by one even if both sides
 * changed the row.
 */
const sore = { uuid: 'a', label: 'Sore', icon: 'x' };
const stiff = { uuid: 'b', label: 'Stiff', icon: 'x' };

test.each<[what: string, from: unknown, to: unknown, now: unknown, result: unknown]>([
  [
    'fields changed on both sides',
    { goal: 2000, shows: true },
    { goal: 2000, shows: false },
    { goal: 3000, shows: true },
    { goal: 3000, shows: false },
  ],
  ['the same field on both sides', { goal: 1 }, { goal: 2 }, { goal: 3 }, { goal: 2 }],
  ['texts that begin like a day', 'Tax', '2026-Q1', '2026-Q2', '2026-Q1'],
  [
    'fields that the form does not hold',
    { name: 'A' },
    { name: 'B' },
    { name: 'A', key: 'NEW' },
    { name: 'B', key: 'NEW' },
  ],
  ['a field taken away', { a: 1, b: 2 }, { b: 2 }, { a: 1, b: 3 }, { b: 3 }],
  [
    'a record inside',
    { at: { x: 1, y: 1 } },
    { at: { x: 2, y: 1 } },
    { at: { x: 1, y: 9 } },
    { at: { x: 2, y: 9 } },
  ],
  ['items added on both sides', [glass], [glass, bottle], [glass, mug], [glass, bottle, mug]],
  [
    'an item removed here, one added there',
    [glass, bottle],
    [bottle],
    [glass, bottle, mug],
    [bottle, mug],
  ],
  ['an item removed there', [glass, bottle], [glass, bottle, mug], [bottle], [bottle, mug]],
  [
    'an item without an id that was changed',
    [glass, bottle],
    [mug, bottle],
    [glass, bottle, glass],
    [mug, bottle, glass],
  ],
  ['one of two equal items removed', [glass, glass], [glass], [glass, glass], [glass]],
  [
    'an item with an id, changed on both sides',
    [sore, stiff],
    [{ ...sore, label: 'Raw' }, stiff],
    [{ ...sore, icon: 'y' }, stiff],
    [{ uuid: 'a', label: 'Raw', icon: 'y' }, stiff],
  ],
  [
    'an item changed here and deleted there',
    [sore],
    [{ ...sore, label: 'Raw' }],
    [],
    [{ ...sore, label: 'Raw' }],
  ],
  [
    'a new order, and an item added there',
    ['a', 'b', 'c'],
    ['c', 'a', 'b'],
    ['a', 'b', 'x', 'c'],
    ['c', 'a', 'b', 'x'],
  ],
  ['an order changed there', ['a', 'b'], ['a', 'b', 'c'], ['b', 'a'], ['b', 'c', 'a']],
  [
    'an amount in one unit here, in another there',
    { pack: { amount: 1, unit: 'kg' } },
    { pack: { amount: 5, unit: 'kg' } },
    { pack: { amount: 500, unit: 'g' } },
    { pack: { amount: 5, unit: 'kg' } },
  ],
  [
    'a dose moved on both sides',
    { times: [{ time: '08:00', amount: 1 }] },
    { times: [{ time: '09:00', amount: 1 }] },
    { times: [{ time: '08:30', amount: 1 }] },
    { times: [{ time: '09:00', amount: 1 }] },
  ],
  [
    'a row removed here, another one added there after it',
    { rows: [glass, bottle] },
    { rows: [bottle] },
    { rows: [bottle, mug] },
    { rows: [bottle, mug] },
  ],
  [
    'the last row removed here, and a new one in its place there',
    { rows: [glass] },
    { rows: [] },
    { rows: [mug] },
    { rows: [mug] },
  ],
  ['a value that is there already', { goal: 1 }, { goal: 2 }, { goal: 2 }, { goal: 2 }],
])('a change is applied to the latest record: %s', (_what, from, to, now, result) => {
  // merged spreads its arguments as records, so lists and plain texts have to sit in a field.
  // "pack" still counts as a whole inside "value", because only the last step of a name is
  // compared. Merged by parts, 1 kg → 5 kg on top of 500 g would give 5 g.
  const as = (value: unknown) => ({ value });
  expect(merged(as(from), as(to), as(now), { wholes: ['pack'] })).toEqual(as(result));
});

test('a row without an id is removed although its last change failed, if nobody else has changed the list', () => {
  const [from, to, now] = [{ rows: [mug, bottle] }, { rows: [bottle] }, { rows: [glass, bottle] }];
  // The glass has the place of the removed mug. By default it would be kept, since it could be a
  // new row from another device; without other devices it can only be the mug under an earlier
  // value, so it goes.
  const isChangedElsewhere = () => false;
  expect(merged<{ rows: object[] }>(from, to, now, { isChangedElsewhere })).toEqual(to);
});

test('a changed item that was deleted there is among what the caller decides about', () => {
  const [from, to, now] = [{ tags: [sore] }, { tags: [{ ...sore, label: 'Raw' }] }, { tags: [] }];
  // For a deleted row, clash gets undefined as the other side's value, and returning undefined
  // leaves the row out. The default returns the user's row, which brings it back.
  expect(merged<{ tags: object[] }>(from, to, now, { clash: (_mine, theirs) => theirs })).toEqual({
    tags: [],
  });
});

test('so is an order that both sides have changed', () => {
  // For the order, clash gets both whole lists. The user's order holds only if the very list
  // passed as the first argument comes back.
  const clash = (_mine: unknown, theirs: unknown) => theirs;
  const now = { rows: ['a', 'c', 'b'] };
  expect(merged({ rows: ['a', 'b', 'c'] }, { rows: ['b', 'a', 'c'] }, now, { clash })).toEqual(now);
});

// Rows with an id are named by it, and "order" is added if the rows present on both sides changed
// places. Only fields of the new values are looked at, so in the last case the absent b doesn't
// count as removed.
test.each<[what: string, from: unknown, to: unknown, names: string[]]>([
  [
    'a value in a record inside',
    { trackers: { a: 1, b: 2 } },
    { trackers: { a: 1, b: 3 } },
    ['trackers/b'],
  ],
  [
    'an amount with its unit',
    { pack: { amount: 1, unit: 'kg' } },
    { pack: { amount: 2, unit: 'kg' } },
    ['pack'],
  ],
  [
    'a field of a row',
    { tags: [sore, stiff] },
    { tags: [{ ...sore, icon: 'y' }, stiff] },
    ['tags/a/icon'],
  ],
  ['a row that was added', { tags: [sore] }, { tags: [sore, stiff] }, ['tags/b']],
  ['the order of rows', { tags: [sore, stiff] }, { tags: [stiff, sore] }, ['tags/order']],
  ['one value of a record that is given whole', { a: 1, b: 2 }, { a: 2 }, ['a']],
])('the names of what a change sets: %s', (_what, from, to, names) => {
  expect(namesOf({ from, to } as Edit<object>, ['pack'])).toEqual(names);
});
