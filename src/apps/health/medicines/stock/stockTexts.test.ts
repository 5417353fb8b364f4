/*
 * Checks the stock texts against one sample medicine, with each case overriding only the fields it
 * is about.
 */
import { expect, test } from 'vitest';
import { dotted } from '#/ui/kit/texts.ts';
import { medicineBody, newMedicineDraft } from '../editor/draft.ts';
import type { Medicine } from '../records.ts';
import { afterSavingText, stockSummary } from './stockTexts.ts';

/**
 * The derived fields agree with each other: 12.5 tablets at 2 a day last 6 full days.
 */
const zinc: Medicine = {
  ...medicineBody(newMedicineDraft('2026-03-01')),
  uuid: 'zinc',
  times: [{ time: '08:00', amount: 2, until: null, critical_at: null }],
  unit: { one: 'tablet', many: 'tablets' },
  stock: 12.5,
  days_left: 6,
  runs_out_on: '2026-03-13',
  low: false,
  weekly_taken: 0,
};

test.each<[Partial<Medicine>, string]>([
  [{ stock: null }, 'Not counted'],
  [{ stock: -1 }, 'None left'],
  [{ kind: 'as_needed', stock: 0.5 }, '½ · tablet'],
  [{ ends_on: '2026-03-13' }, '12½ · enough'],
  [{ days_left: 1 }, '12½ · 1 day'],
  [{ low: true }, '12½ · 6 days · Fri'],
])('the row of a medicine with %j shows "%s"', (part, text) => {
  // Count and note are joined for the comparison, so one expected string covers both, and a
  // missing note leaves the count alone.
  const { count, note } = stockSummary({ ...zinc, ...part });
  expect(dotted(count, note)).toBe(text);
});

test('a pack shows how long it will last, unless the medicine is paused', () => {
  const after = (part: object) => afterSavingText({ ...zinc, ...part }, 30, '2026-03-09');
  // 10 and 30 make 40, which at 2 a day last 20 days from 9 March.
  expect(after({ stock: 10 })).toBe('After saving: 40 tablets, enough until Sun 29 Mar.');
  expect(after({ stock: null, paused: true })).toBe('After saving: 30 tablets.');
});
