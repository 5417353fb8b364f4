/*
 * Checks which message each kind of server refusal leads to.
 */
import { expect, test } from 'vitest';
import { ApiError } from '#/api/ApiError.ts';
import { medicineErrorText } from './medicineErrorText.ts';

// The 404 row carries a known code to show that the status wins over the detail; the 500 row shows
// that a readable detail is ignored outside 422.
test.each([
  [404, 'invalid_amount', 'This was deleted somewhere else.'],
  [500, 'It broke.', 'The fallback'],
  [422, null, 'The fallback'],
  [422, 'invalid_amount', 'A pack must hold at least a quarter.'],
  [422, 'too_many_2', 'The server did not accept this (too many 2).'],
  [422, 'Say it again.', 'Say it again.'],
])('%i with %s', (status, detail, text) => {
  expect(medicineErrorText(new ApiError('Failed', status, detail), 'The fallback')).toBe(text);
});
