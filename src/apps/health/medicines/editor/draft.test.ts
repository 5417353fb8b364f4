/*
 * Checks the validation messages of a medicine draft and the way from draft to body and back. One
 * valid draft is the base, and each row of the table changes a part of it and names the message
 * expected first.
 */
import { expect, test } from 'vitest';
import {
  draftFromMedicine,
  firstDraftProblem,
  type MedicineDraft,
  medicineBody,
  newDoseTimeDraft,
  newMedicineDraft,
  validateMedicineDraft,
} from './draft.ts';

const zinc = { ...newMedicineDraft('2026-03-09'), name: 'Zinc' };
/**
 * Replaces the list with a single time, so that a row of the table can spoil one field of an
 * otherwise valid 08:00 dose.
 */
const time = (part: object) => ({ times: [{ ...newDoseTimeDraft(), ...part }] });

// The first row has two problems and expects the one about the name, which fixes the order. Limits
// are tried from both sides where equality matters: a critical call at the “Take by” time passes,
// and one a minute later fails. The as-needed row with bad scheduled fields expects no problem,
// since those fields are hidden.
test.each<[Partial<MedicineDraft>, string | undefined]>([
  [{ name: ' ', stock: 'x' }, 'Enter a name.'],
  [{ times: Array.from({ length: 13 }, () => newDoseTimeDraft('')) }, 'at most 12 times'],
  [{ times: [newDoseTimeDraft(), newDoseTimeDraft()] }, '08:00 is there twice.'],
  [time({ time: '' }), 'Enter each time.'],
  [time({ amount: '0' }), 'The amount at 08:00'],
  [time({ until: '08:00' }), '“Take by” at 08:00 must be later'],
  [time({ criticalAt: '07:00' }), 'The critical call at 08:00 must be later'],
  [time({ until: '09:00', criticalAt: '09:01' }), 'cannot be later than “Take by”'],
  [time({ until: '09:00', criticalAt: '09:00' }), undefined],
  [{ daysMode: 'weekdays', weekdays: [] }, 'Choose at least one weekday.'],
  [{ daysMode: 'interval', every: '61' }, 'from 2 to 60'],
  [{ endsOn: '2026-03-08' }, 'cannot be before the start'],
  [{ endsOn: '2026-03-09' }, undefined],
  [{ lowDays: '0' }, 'Warn between 1 and 60'],
  [{ kind: 'as_needed', lowDays: '0', times: [], endsOn: '2026-01-01' }, undefined],
  [{ kind: 'as_needed', lowCount: '0.3' }, 'The warning count'],
  [{ stock: '0.3' }, 'The stock must'],
])('a draft with %j: %s', (part, words) => {
  const problem = firstDraftProblem(validateMedicineDraft({ ...zinc, ...part }, true));
  // An undefined `words` is passed through as it is, so those rows demand that there is no problem
  // at all.
  expect(problem).toEqual(words && expect.stringContaining(words));
});

test('fields that the editor hides are not sent, and those it never shows are kept', () => {
  const typed = { ...zinc, daysMode: 'interval', endsOn: '2026-04-01', lowDays: '3' } as const;
  // Three scheduled fields were filled in before the kind changed. The typed 3 for `low_days` is
  // dropped and the fallback of 7 is expected.
  const asNeeded = medicineBody({ ...typed, kind: 'as_needed', lowCount: '2,5' });
  expect(asNeeded).toMatchObject({
    times: [],
    days: { mode: 'daily' },
    ends_on: null,
    low_days: 7,
  });

  // The draft has no place for these three values, so they can survive just through the second
  // argument of `medicineBody`.
  const stored = { ...asNeeded, weekly_limit: 4, pack_size: 20, paused: true };
  expect(medicineBody(draftFromMedicine(stored), stored)).toEqual(stored);
  // Turning the same medicine into a scheduled one clears the limit of 4 and the low count, which
  // belong to as-needed medicines.
  expect(medicineBody(typed, stored)).toMatchObject({ weekly_limit: null, low_count: null });
  // The interval, end date and warning days must come through a round trip unchanged.
  expect(medicineBody(draftFromMedicine(medicineBody(typed)))).toEqual(medicineBody(typed));
});
