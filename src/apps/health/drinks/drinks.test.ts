/*
 * Checks that `withEvents` adjusts the totals that were read and does not sum the events again.
 */
import { expect, test } from 'vitest';
import type { HealthDay } from '../records.ts';
import { unsavedDrink, withEvents } from './drinks.ts';

const glass = (uuid: string) =>
  unsavedDrink(uuid, {
    type: 'water',
    started_at: '2026-03-09T09:00:00Z',
    details: { amount_ml: 250 },
  });

test('the total of a day is the one that was read, with what is on its way', () => {
  const [first, second] = [glass('a'), glass('b')];
  const totals = { water_ml: 2000, coffee_count: 3, sleep: null };
  const day = { events: [first], totals } as unknown as HealthDay;
  expect(withEvents(day, [first])).toEqual(day);
  // The one glass makes way for two: 2000 - 250 + 500 = 2250. Summing the events would give 500,
  // and no coffees at all.
  expect(withEvents(day, [second, second])).toMatchObject({
    events: [second, second],
    totals: { water_ml: 2250, coffee_count: 3 },
  });
});
