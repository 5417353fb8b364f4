/*
 * Covers a known and an unknown currency; only the € sign is matched, as the layout depends on the
 * device's language.
 */
import { expect, test } from 'vitest';
import { formatMoney } from './money.ts';

test('amounts are shown in their currency, and an unknown currency as its code', () => {
  expect(formatMoney('12.50', 'EUR')).toMatch(/€/);
  expect(formatMoney('12.50', 'SHELLS')).toBe('12.50 SHELLS');
});
