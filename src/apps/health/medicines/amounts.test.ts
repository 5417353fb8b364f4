/*
 * Pins the exact texts that amounts of medicine are shown with, and which typed counts are
 * accepted or refused, mostly at edge values such as 0, a half and the largest count.
 */
import { expect, test } from 'vitest';
import { amountText, doseAmountText, parseCount } from './amounts.ts';

test('a half is shown as a fraction, anything else with at most two decimals', () => {
  const texts = [0, 0.25, 0.5, 1.5, 1.75, 3, 10.5, 2 / 3].map(amountText);
  expect(texts.join(' ')).toBe('0 0.25 ½ 1½ 1.75 3 10½ 0.67');
});

// '100000.25' is a valid quarter and fails only at the upper limit, while '0.3' fails only the
// quarter step, since 0.3 * 4 is 1.2.
test.each<readonly [string, number | null]>([
  ['1,5', 1.5],
  [' 2 ', 2],
  ['100000', 100_000],
  ...['100000.25', '0.3', '-1', '1.', '.5', '1e2', '1,000', ''].map(
    (text) => [text, null] as const,
  ),
])('the typed count "%s" is %s', (text, count) => expect(parseCount(text)).toBe(count));

// A strength such as '500 mg/5 ml' is not a plain number with a unit, so it is left out rather
// than multiplied.
test.each([
  [3, '0.5mg', '3 tablets · 1.5 mg'],
  [0.5, ' 25 µg', '½ tablet · 12.5 µg'],
  [2.5, '500 mg/5 ml', '2½ tablets'],
  [0.25, null, '0.25 tablet'],
])('%s of %s reads "%s"', (amount, strength, text) => {
  const unit = { one: 'tablet', many: 'tablets' };
  expect(doseAmountText(amount, { strength, unit })).toBe(text);
});
