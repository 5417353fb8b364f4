import { expect, test } from 'vitest';
import type { HealthDay } from '../records.ts';
import { unsavedDrink, withDrinks, withoutDrinks } from './drinks.ts';

const glass = (uuid: string) =>
  unsavedDrink(uuid, {
    type: 'water',
    started_at: '2026-03-09T09:00:00Z',
    details: { amount_ml: 250 },
  });

test('the totals of a day are those of the drinks that it shows', () => {
  // The first glass was just deleted, and the day not read since.
  const day = { events: [glass('b')], totals: { water_ml: 500, coffee_count: 0, sleep: null } };
  const shown = withDrinks(day as unknown as HealthDay, [glass('b'), glass('c')]);
  expect(shown.totals).toMatchObject({ water_ml: 500, coffee_count: 0 });
  expect(withoutDrinks(shown, ({ uuid }) => uuid === 'b').totals.water_ml).toBe(250);
});
