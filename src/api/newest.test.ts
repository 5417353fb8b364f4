/*
 * Checks the merge of a user's edit into a newer record, first directly and then through onNewest,
 * which reads, merges and puts. In the later tests the variable `stored` plays the server's
 * record. The module remembers conflicts already shown and changes whose answer was lost, so the
 * order of the saves within a test matters.
 */
import { expect, test } from 'vitest';
import { ApiError } from './ApiError.ts';
import { merged, onNewest } from './newest.ts';

/**
 * Without an id, an item is known by its contents plus a number for equal ones. Changing glass to
 * mug therefore counts as removing one and adding the other, and of two equal glasses, removing
 * one drops the second.
 */
const glass = { name: 'Glass', size_ml: 250 };
const bottle = { name: 'Bottle', size_ml: 500 };
const mug = { name: 'Mug', size_ml: 300 };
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
])('a change is applied to the latest record: %s', (_what, from, to, now, result) => {
  expect(merged(from as object, to as object, now)).toEqual(result);
});

test('a long text that was changed on both sides is only overwritten by saving again', async () => {
  let stored = { note: 'Offer A', done: false };
  const save = onNewest({
    read: async () => stored,
    put: async (record: typeof stored) => {
      stored = record;
    },
    texts: ['note'],
  });
  const edit = { from: { note: 'Offer A' }, to: { note: 'Offer A and B' } };
  stored = { note: 'Deposit paid', done: true };
  await expect(save(edit)).rejects.toThrow('It now reads: “Deposit paid”');
  expect(stored.note).toBe('Deposit paid');
  // The first refusal remembered this pair of texts, so the same save now passes, once. If the
  // stored text had changed again in between, the pair would differ and the save would be refused
  // again.
  await save(edit);
  expect(stored).toEqual({ note: 'Offer A and B', done: true });
});

test('a stored change whose answer was lost does not count as a conflict', async () => {
  let stored = { note: '', times: ['08:00'] };
  let isCutOff = true;
  const save = onNewest({
    read: async () => stored,
    put: async (record: typeof stored) => {
      stored = { ...record, note: record.note.trim() };
      if (isCutOff) throw new TypeError('Failed to fetch');
    },
    texts: ['note'],
  });
  const from = stored;
  await expect(save({ from, to: { note: 'Call ', times: ['09:00'] } })).rejects.toThrow(TypeError);
  isCutOff = false;
  // The form still starts from 08:00 although 09:00 was stored. Because the stored values match
  // what was sent, apart from trimming, the merge starts from them instead. Otherwise 09:00 would
  // look like an addition from elsewhere and stay beside 10:00, and the note "Call" would be
  // refused as a conflict.
  await save({ from, to: { note: 'Call Ada', times: ['10:00'] } });
  expect(stored).toEqual({ note: 'Call Ada', times: ['10:00'] });
});

test('a rejected change does not count as one whose answer was lost', async () => {
  let stored = { tags: ['Aura'] };
  let isRejected = true;
  const save = onNewest({
    read: async () => stored,
    put: async (record: typeof stored) => {
      if (isRejected) throw new ApiError('Rejected', 422, null);
      stored = record;
    },
  });
  const from = stored;
  const change = { from, to: { tags: ['Aura', 'Noise'] } };
  await expect(save(change)).rejects.toThrow('Rejected');
  isRejected = false;
  await save(change);
  // Another page, which has not refetched the record yet.
  await save({ from, to: { tags: ['Aura', 'Light'] } });
  // If the rejected attempt had been remembered as lost, the stored Aura and Noise would match it
  // and become the starting point. An edit to Aura and Light would then seem to remove Noise. The
  // order of the tags doesn't matter here.
  expect(stored.tags).toEqual(expect.arrayContaining(['Aura', 'Noise', 'Light']));
});
