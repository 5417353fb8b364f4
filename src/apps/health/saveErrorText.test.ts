/*
 * Checks which message a failed save gets, from the status and detail of a server's answer or from
 * an error that never was one.
 */
import { expect, test } from 'vitest';
import { apiErrorFrom } from '#/api/ApiError.ts';
import { saveErrorText } from './saveErrorText.ts';

const open = 'open_episode_exists';

// "constructor" is a property that every plain object inherits, so it must not pass for a known
// code. The 500 row has a known code but still gets the general text.
test.each([
  [409, { code: open, place: { name: 'Left wrist' } }, 'Left wrist is still going.'],
  [409, { code: open, place: null }, 'This symptom already has an open episode.'],
  [409, 'Stale', 'This changed somewhere else'],
  [404, 'Event not found', 'This was deleted somewhere else.'],
  [422, 'ended_before_started', 'It cannot end before it started.'],
  [422, 'constructor', 'Could not save. Try again.'],
  [500, 'ended_before_started', 'Could not save. Try again.'],
])('%i with %j', (status, detail, text) => {
  const failure = apiErrorFrom(new Response(null, { status }), { detail });
  // Some rows give only the start of a longer message.
  expect(saveErrorText(failure)).toContain(text);
});

test('a broken connection isn’t reported in the browser’s words', () => {
  expect(saveErrorText(new TypeError('Failed to fetch'))).toBe('Could not save. Try again.');
});
