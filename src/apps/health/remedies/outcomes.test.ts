/*
 * Checks the verdict text of a remedy and the sort order, on remedies cast from only the fields
 * that these two read.
 */
import { expect, test } from 'vitest';
import { byHelpfulness, remedyOutcomeText } from './outcomes.ts';
import type { Remedy } from './records.ts';

const remedy = (counts: Partial<Remedy['outcomes']>, rest: Partial<Remedy> = {}) =>
  ({
    outcomes: { yes: 0, partly: 0, no: 0, unsure: 0, ...counts },
    use_count: 1,
    ...rest,
  }) as Remedy;

// Two yes of three answers exceed half, 2 > 1.5. One of two does not, 1 > 1, so the latest answer
// decides; a single yes is below the minimum of two.
test.each([
  [remedy({ yes: 2, unsure: 1 }, { latest_outcome: 'unsure' }), 'Works for you'],
  [remedy({ yes: 1, unsure: 1 }, { latest_outcome: 'unsure' }), 'Unsure last time'],
  [remedy({ yes: 1 }, { latest_outcome: 'yes' }), 'Helped last time'],
  [remedy({}), 'Not rated yet'],
])('the verdict (%#)', (rated, verdict) => {
  expect(remedyOutcomeText(rated)).toBe(verdict);
});

test('remedies are sorted by their answers, then by use, and those never rated come last', () => {
  const ranked = [
    remedy({ partly: 1 }, { use_count: 7 }),
    remedy({ yes: 1, no: 1 }, { use_count: 3 }),
    remedy({ no: 2 }),
    remedy({ unsure: 4 }, { use_count: 9 }),
  ];
  // The scores are 0.5, 0.5, 0 and -1, so 7 uses against 3 settle the tie. Sorting starts from the
  // reverse, so a comparator that changes nothing fails.
  expect(ranked.toReversed().sort(byHelpfulness)).toEqual(ranked);
});
