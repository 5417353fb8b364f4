/*
 * Tests the wording of history events, the order of batches and the limits for portions, all as
 * plain functions without a server.
 */
import { expect, test } from 'vitest';
import {
  parsePortions,
  type StockBatch,
  type StockEvent,
  sortBatches,
  stockEventText,
} from './records.ts';

test.each<[Partial<StockEvent>, string]>([
  [{ activity_type: 'acquired', trip_id: 'a' }, 'Bought 250 g of Flour'],
  [{ activity_type: 'cooked' }, 'Cooked with 250 g of Flour'],
  [{ activity_type: 'consumed', quantity_change: null }, 'Used Flour'],
  [{ activity_type: 'moved', to_location: 'freezer' }, 'Moved Flour'],
  [
    { activity_type: 'adjusted', quantity_change: { amount: 0, unit: 'g' } },
    'Corrected Flour to 0 g',
  ],
  [{ activity_type: 'adjusted', quantity_change: null }, 'Corrected Flour'],
  [{ activity_type: 'expired' }, 'Flour expired'],
  [{ activity_type: 'gifted' }, 'Gave away 250 g of Flour'],
])('the history shows %o as "%s"', (given, told) => {
  // The row is spread last, so that it can replace the default amount and trip, also with null.
  const event = { quantity_change: { amount: 250, unit: 'g' }, trip_id: null, ...given };
  expect(stockEventText(event as StockEvent, 'Flour')).toBe(told);
});

test('batches are sorted by name, then by date with undated ones last', () => {
  const batch = (ingredient_name: string, expires_at: string | null, estimated: string | null) =>
    ({ ingredient_name, expires_at, estimated_expiry_at: estimated }) as StockBatch;
  // In the expected order. "apples" comes first only if case is ignored, and the Milk of 11 March
  // comes second only if its recorded date beats its earlier estimate.
  const sorted = [
    batch('apples', null, null),
    batch('Milk', null, '2026-03-10T12:00:00.000Z'),
    batch('Milk', '2026-03-11T12:00:00.000Z', '2026-03-01T12:00:00.000Z'),
    batch('Milk', null, null),
  ];
  // Reversed first, so that returning the input unchanged would fail.
  expect(sortBatches(sorted.toReversed())).toEqual(sorted);
});

test('portions must be a whole number, and no more than are left', () => {
  // With 3 left, "3" is the highest that passes.
  expect(['3', '4', '0', '1.5', ''].map((typed) => parsePortions(typed, 3))).toEqual([
    3,
    null,
    null,
    null,
    null,
  ]);
});
