/*
 * Pins down the exact text that the usage formatters return, edge cases included.
 */
import { expect, test } from 'vitest';
import {
  formatAverageDuration,
  formatBytes,
  formatCount,
  formatFullDay,
  formatUsageDay,
} from './figures.ts';

test('chooses the largest unit that fits before rounding a size', () => {
  // 999,950 is below 1000 ** 2, so it stays in KB, and 999.95 then rounds up to 1,000.
  const sizes = [0, 999, 1000, 1_500_000, 999_950, 1e18];
  expect(sizes.map(formatBytes)).toEqual([
    '0 B',
    '999 B',
    '1 KB',
    '1.5 MB',
    '1,000 KB',
    '1,000 PB',
  ]);
});

test('formats counts, durations and days', () => {
  expect(formatCount(12345)).toBe('12,345');
  expect([formatAverageDuration(4500, 3), formatAverageDuration(0, 0)]).toEqual(['1.50 s', '—']);
  expect([formatUsageDay('2026-03-09'), formatUsageDay('unknown')]).toEqual(['Mar 9', 'unknown']);
  // Late evening in UTC must stay on Mar 9 in whatever time zone the tests run.
  expect(formatFullDay('2026-03-09T23:30:00Z')).toBe('Mar 9, 2026');
});
