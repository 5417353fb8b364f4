/*
 * Checks the status line of a treatment with parts present and absent; day names follow from the
 * dates, with 2026-03-09 as the Monday.
 */
import { expect, test } from 'vitest';
import type { TreatmentPlanItem } from './records.ts';
import { treatmentStatusText } from './treatmentTexts.ts';

const every = (days: number) => ({ mode: 'every', every: days });

test.each([
  [every(1), null, null, 'Every day'],
  [every(2), '2026-03-08', '2026-03-10', 'Every 2 days · done yesterday · Tue 09:00'],
  [{ mode: 'weekdays', weekdays: [2, 4] }, '2026-03-06', null, 'Wed, Fri · done Fri'],
  [null, null, '2026-03-15', 'Sun 09:00'],
])('on a Monday, %j last done %s and next due %s', (schedule, last_done, next_due, text) => {
  // The item's own day is the reference for "yesterday", so the result doesn't depend on the date
  // of the run.
  const item = { remedy: { schedule }, day: '2026-03-09', time: '09:00', last_done, next_due };
  expect(treatmentStatusText(item as TreatmentPlanItem)).toBe(text);
});
