/*
 * Checks the small rules behind the jobs screens: how pay is written and typed, how entries are
 * reordered, and when a shelving card counts as done. The functions are called directly with plain
 * values, without rendering anything.
 */
import { expect, test } from 'vitest';
import type { CompaniesBlock, CompanyShelf } from '#/ui/app/reply.ts';
import { droppedOn } from './lookingFor/order.ts';
import { parsePay, payProblem } from './lookingFor/pay.ts';
import { shelvingSummary } from './sorting/summaries.ts';
import { offeredPayText } from './texts.ts';

// Whole ranges in thousands share one k and one currency sign, while smaller amounts are written
// in full on both sides.
test.each([
  [50_000, 65_000, 'GBP', '£50–65k'],
  [52_500, 52_500, 'EUR', '€52.5k'],
  [null, 60_000, 'GBP', 'up to £60k'],
  [60_000, null, null, 'from 60k'],
  [500, 900, 'GBP', '£500–£900'],
  [1000, 1000, 'EURO', 'EURO1k'],
])('pay from %s to %s in %s is shown as %s', (pay_min, pay_max, pay_currency, text) => {
  const pay = offeredPayText({ pay_min, pay_max, pay_currency });
  expect(`${pay?.lead}${pay?.text}`).toBe(text);
});

// Empty input means no pay and is not a problem, and neither is a lone space.
test('typed pay may contain only digits, and separators between thousands', () => {
  expect(['52000', '52,000', '52 000', ''].map(parsePay)).toEqual([52_000, 52_000, 52_000, null]);
  expect(['52,000', ' ', '52,5', '52k', '-1'].filter(payProblem)).toEqual(['52,5', '52k', '-1']);
});

// Dragged down, an entry lands after its target; dragged up, it lands before it. A target of
// another kind gives undefined.
test('an entry can only be moved within its kind, and other kinds stay in place', () => {
  const entries = [...'AXBC'].map((uuid) => ({ uuid, kind: uuid === 'X' ? 'issue' : 'good' }));
  const drop = (uuid: string, target: string) =>
    droppedOn(entries, uuid, target)
      ?.map((entry) => entry.uuid)
      .join('');
  expect([drop('A', 'B'), drop('C', 'A'), drop('A', 'X')]).toEqual(['XBAC', 'CAXB', undefined]);
});

// Only company a is ticked. A later message with another title doesn't settle the card, but
// without messages a's own shelf does.
test('a shelving card is done according to later messages or the shelves', () => {
  const block: CompaniesBlock = {
    kind: 'jobs_companies',
    title: 'Ports',
    companies: [
      { company_uuid: 'a', ticked: true },
      { company_uuid: 'b', ticked: false },
    ],
    offered_shelves: ['watch'],
  };
  const summary = (shelf: CompanyShelf, ...later: string[]) =>
    shelvingSummary(
      block,
      [
        { uuid: 'a', name: 'A', shelf },
        { uuid: 'b', name: 'B', shelf: 'undecided' },
      ],
      later,
    );
  expect(summary('undecided', 'Watching: 1 · Other')).toBeUndefined();
  expect(summary('undecided', 'Watching: 2 · Ports')).toBe('Watching: 2 · Ports');
  expect(summary('watch', 'Watching: 1 · kept B')).toBe('Watching: 1 · kept B');
  expect(summary('watch')).toBe('Watching: 1');
});
