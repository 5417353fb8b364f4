/*
 * Checks what `restOf` leaves of an earlier call once a later one has set some of the same: each
 * row gives both calls and the expected rest, null for none.
 */
import { expect, test } from 'vitest';
import { change, setValues } from './calls.ts';
import { restOf } from './senders.ts';

const url = '/api/v1/things/1';
const edit = (from: object, to: object) => change({ url, method: 'PUT', from, to });
const [cup, jug, mug] = ['cup', 'jug', 'mug'];

// In the rest, `from` already holds the later values: with name "c" on both sides, only size still
// goes from 1 to 2.
test.each([
  ['the same value', edit({ name: 'a' }, { name: 'b' }), edit({ name: 'a' }, { name: 'c' }), null],
  [
    'the same value, but for its case',
    edit({ name: 'a' }, { name: 'milk' }),
    edit({ name: 'milk' }, { name: 'Milk' }),
    null,
  ],
  [
    'a value taken away',
    setValues('PATCH', url, { of: 1 }),
    setValues('PATCH', url, { of: null }),
    null,
  ],
  [
    'one of two values',
    edit({ name: 'a', size: 1 }, { name: 'b', size: 2 }),
    edit({ name: 'a' }, { name: 'c' }),
    { from: { name: 'c', size: 1 }, to: { name: 'c', size: 2 } },
  ],
  [
    'another row of the same list',
    edit({ rows: [cup, jug] }, { rows: [cup, jug, mug] }),
    edit({ rows: [cup, jug] }, { rows: [jug] }),
    { from: { rows: [jug] }, to: { rows: [jug, mug] } },
  ],
])('what is left of a change after a later one of %s', (_, earlier, later, left) => {
  const rest = restOf(earlier, later);
  // Matches only the listed fields, so others in `sent` don't matter.
  if (left) expect(rest?.sent).toMatchObject(left);
  else expect(rest).toBeUndefined();
});
