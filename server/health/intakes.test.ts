/*
 * Tests how doses and uses stay linked, directly on a store in memory and without a server. Each
 * test makes its own `Health`, so no records carry over.
 */
import { expect, test } from 'vitest';
import { Store } from '../store.ts';
import type { Health } from './area.ts';
import { allDoses, allUses, forgetDosesOf, removeIntake, saveIntake } from './intakes.ts';

const now = '2026-03-09T09:30:00.000Z';
const newHealth = (): Health => ({
  store: new Store(':memory:'),
  userId: 'user',
  now,
  zone: 'Europe/Berlin',
  areas: [],
});

const takeTablets = (health: Health) =>
  saveIntake(health, {
    use: { symptom_uuid: 's', remedy_uuid: 'r', episode_uuid: null, used_at: now, helped: null },
    takes: { medicine_uuid: 'm', amount: 2 },
  });

test('a dose with a time replaces the previous one; one without is always new', () => {
  const health = newHealth();
  const dose = { medicine_uuid: 'm', day: '2026-03-09', status: 'taken', taken_at: now } as const;
  // The position serves as the amount. The third dose, again at 08:00, replaces the first and
  // keeps its place in the list, hence 2, 1, 3, 4.
  for (const [amount, time] of ['08:00', '20:00', '08:00', null, null].entries()) {
    saveIntake(health, { dose: { ...dose, time, amount } });
  }
  expect(allDoses(health).map(({ amount }) => amount)).toEqual([2, 1, 3, 4]);
});

test('the dose of a use moves with it, to its local day', () => {
  const health = newHealth();
  const use = takeTablets(health);
  // In Berlin this is 00:30 on 8 March, so the dose gets the day after the UTC date.
  const used_at = '2026-03-07T23:30:00.000Z';
  // The use is passed with its uuid and without `takes`: it becomes revision 2, and its dose keeps
  // the amount.
  expect(saveIntake(health, { use: { ...use, used_at } }).revision).toBe(2);
  expect(allDoses(health)).toMatchObject([
    { uuid: use.dose_uuid, day: '2026-03-08', taken_at: used_at, amount: 2 },
  ]);
});

test('removing either removes both, but deleting a medicine keeps its uses', () => {
  const health = newHealth();
  removeIntake(health, { use: takeTablets(health) });
  expect(allDoses(health)).toEqual([]);

  takeTablets(health);
  // The same removal, now starting from the dose.
  for (const dose of allDoses(health)) removeIntake(health, { dose });
  expect(allUses(health)).toEqual([]);

  takeTablets(health);
  forgetDosesOf(health, 'm');
  expect(allDoses(health)).toEqual([]);
  expect(allUses(health)).toMatchObject([{ dose_uuid: null }]);
});
