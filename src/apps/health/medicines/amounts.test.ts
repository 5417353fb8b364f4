import { expect, test } from 'vitest';
import { amountText } from './amounts.ts';

test('a half is written as a fraction, all else with two decimals at most', () => {
  const texts = [0, 0.25, 0.5, 1.5, 1.75, 3, 10.5, 2 / 3].map(amountText);
  expect(texts.join(' ')).toBe('0 0.25 ½ 1½ 1.75 3 10½ 0.67');
});
