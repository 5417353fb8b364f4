/*
 * Checks the redirect table by example: each place pairs an old path with its expected result, and
 * null means no redirect.
 */
import { expect, test } from 'vitest';
import { redirectLegacyPath } from './legacyPaths.ts';

test('an old path redirects to its new one, matching whole segments only', () => {
  const places: [string, string | null][] = [
    ['/health/feeling', '/health/feelings'],
    ['/health/feeling/why/x', '/health/feelings/why/x'],
    ['/health/feelings', null],
    ['/health/coffee', '/water/coffee'],
    ['/fitness/body/x', '/health/body/x'],
    ['/fitness/nutrition', '/meals/nutrition'],
    ['/fitness', '/exercise'],
    ['/fitness/bodyweight', '/exercise/bodyweight'],
    ['/notes', null],
  ];
  // The second argument names the failing path in the report.
  for (const [old, place] of places) expect(redirectLegacyPath(old), old).toBe(place);
});
