/*
 * Pins the rounding at unit borders (1535 bytes round down, 1536 up) and that null or 0 pages are
 * left out.
 */
import { expect, test } from 'vitest';
import { fileSizeLine } from './records.ts';

test.each([
  [null, 0, '1 KB'],
  [0, 1535, '1 KB'],
  [1, 1536, '1 page · 2 KB'],
  [3, 1024 * 1024 * 1.5, '3 pages · 1.5 MB'],
  [null, 1024 * 1024 - 1, '1024 KB'],
  [null, 1024 * 1024 * 20, '20 MB'],
])('%s pages and %i bytes are %s', (pages, size_bytes, line) => {
  expect(fileSizeLine({ pages, size_bytes })).toBe(line);
});
