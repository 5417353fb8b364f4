/*
 * Turns a retired app path into its current one by swapping the prefix, or gives null when no row
 * applies.
 */
import { isUnderPath } from './app.ts';

/** Old path prefixes and their replacements. The first matching row wins. */
export const legacyRedirects: readonly (readonly [string, string])[] = [
  ['/health/feeling', '/health/feelings'],
  ['/health/symptoms', '/symptoms'],
  ['/health/medicines', '/medicine'],
  ['/health/sleep', '/sleep'],
  ['/health/water', '/water'],
  ['/health/coffee', '/water/coffee'],
  ['/health/steps', '/exercise/steps'],
  ['/fitness/body', '/health/body'],
  ['/fitness/nutrition', '/meals/nutrition'],
  ['/fitness', '/exercise'],
  ['/grocery/meals', '/meals'],
];

export function redirectLegacyPath(path: string): string | null {
  const row = legacyRedirects.find(([old]) => isUnderPath(path, old));
  // For `/fitness/body/x` the `/fitness/body` row matches before `/fitness`; `slice(13)` keeps
  // `/x`, giving `/health/body/x`.
  return row ? row[1] + path.slice(row[0].length) : null;
}
