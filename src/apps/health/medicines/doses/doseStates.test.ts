/*
 * Checks the moments at which a dose changes its state, and the wording of the note about the
 * previous dose. Both tables vary one morning dose of 2026-03-09, so a row differs from the next
 * in little more than the clock or the previous dose.
 */
import { expect, test } from 'vitest';
import { defaultSnoozeSteps, type MedicineDose } from '../records.ts';
import { doseStates, momentOf, previousDoseNote } from './doseStates.ts';

const today = '2026-03-09';
const morning: MedicineDose = {
  uuid: null,
  medicine: { uuid: 'zinc', name: 'Zinc', strength: null, unit: { one: 'drop', many: 'drops' } },
  day: today,
  time: '08:00',
  status: 'pending',
  until: null,
  taken_at: null,
  amount: 1,
  previous: null,
};

// The 08:00 dose has no `until`, so its deadline comes from the default steps, which put it at
// 09:10. At 14:00 it turns to missed because the second dose has begun. That one ends at its own
// `until` of 14:30, and midnight makes both missed.
test.each([
  ['2026-03-08', '23:00', 'later later'],
  [today, '08:00', 'due later'],
  [today, '09:09', 'due later'],
  [today, '09:10', 'overdue later'],
  [today, '14:00', 'missed due'],
  [today, '14:30', 'missed overdue'],
  ['2026-03-10', '00:00', 'missed missed'],
])('on %s at %s the doses of 08:00 and of 14:00 to 14:30 are %s', (day, time, states) => {
  const doses = [morning, { ...morning, time: '14:00', until: '14:30' }];
  const entries = doseStates(doses, momentOf(day, time), defaultSnoozeSteps);
  expect(entries.map(({ state }) => state).join(' ')).toBe(states);
});

test.each([
  [today, 'pending', 'Earlier dose still open (06:00)'],
  ['2026-03-08', 'pending', 'Earlier dose still open (yesterday 06:00)'],
  ['2026-03-06', 'skipped', 'Previous dose skipped (Fri 6 Mar 06:00)'],
  [today, 'taken', null],
] as const)('a previous dose of %s that is %s', (day, status, note) => {
  expect(previousDoseNote({ ...morning, previous: { day, time: '06:00', status } }, today)).toBe(
    note,
  );
});
