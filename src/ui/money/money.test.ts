import { expect, test } from 'vitest';
import { formatMoney } from './money.ts';

test('money is shown in its currency, also in one that nobody knows', () => {
  expect(formatMoney('12.50', 'EUR')).toMatch(/€/);
  expect(formatMoney('12.50', 'SHELLS')).toBe('12.50 SHELLS');
});
