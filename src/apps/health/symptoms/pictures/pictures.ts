import { feet } from './feet.ts';
import { hands } from './hands.ts';
import { head } from './head.ts';
import { legs } from './legs.ts';
import { trunk } from './trunk.ts';

/**
 * One SVG string for each part and area. A body is seen as by someone facing it, so from the front its
 * left side is on the right; hands and feet are seen as by their owner.
 */
export const pictures: Readonly<Record<string, string>> = {
  ...head,
  ...trunk,
  ...hands,
  ...legs,
  ...feet,
};
