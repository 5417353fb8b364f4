/*
 * Checks the English wording for instants before and after a fixed `now`, so it relies on an
 * English default locale.
 */
import { expect, test } from 'vitest';
import { relativeTimeText } from './relativeTimeText.ts';

const now = Date.parse('2026-03-09T10:00:00Z');
test.each([
  ['2026-03-11T09:00:00Z', 'in 2 days'],
  ['2026-03-08T09:00:00Z', 'yesterday'],
  ['2026-03-09T10:00:30Z', 'just now'],
  ['2026-03-09T08:59:00Z', '1 hour ago'],
  ['2024-03-09T10:00:00Z', '2 years ago'],
])('%s is %s', (instant, text) => {
  expect(relativeTimeText(instant, now)).toBe(text);
});
