/*
 * Checks which points survive the simplification, for both ways of measuring. Lines are written as
 * `t,v` pairs in one string and compared as text, so the order of the kept points counts too.
 */
import { expect, test } from 'vitest';
import { simplifyPolyline } from './simplifyPolyline.ts';

test.each([
  ['small wobbles are removed', 'line', 100, '0,0 50,0.8 100,0', '0,0 100,0'],
  ['corners stay', 'line', 100, '0,0 10,10 20,20 60,20 100,0', '0,0 20,20 60,20 100,0'],
  ['time is scaled by the span', 'line', 1000, '0,0 5,0 5,100', '0,0 5,100'],
  ['a curve may overshoot its line', 'line', 100, '0,0 80,0 20,0', '0,0 20,0'],
  [
    'back and forth keeps its full width',
    'segment',
    100,
    '30,0 80,0 0,0 40,0',
    '30,0 80,0 0,0 40,0',
  ],
  ['a closed ring stays a ring', 'segment', 100, '0,0 9,0 9,9 0,9 0,0', '0,0 9,0 9,9 0,9 0,0'],
  ['a dot stays a dot', 'segment', 100, '5,5', '5,5'],
] as const)('%s', (_name, measureTo, span, line, simplified) => {
  const points = line.split(' ').map((pair) => {
    const [t = 0, v = 0] = pair.split(',').map(Number);
    return { t, v };
  });
  // With a span of 1000, a `t` of 5 becomes 0.5, so the corner at 5,0 lies about 0.5 from its
  // line, under the tolerance of 0.8.
  const kept = simplifyPolyline(points, span, measureTo);
  expect(kept.map(({ t, v }) => `${t},${v}`).join(' ')).toBe(simplified);
});
