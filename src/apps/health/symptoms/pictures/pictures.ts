import { feet } from './feet.ts';
import { hands } from './hands.ts';
import { head } from './head.ts';
import { legs } from './legs.ts';
import { trunk } from './trunk.ts';

/**
 * One SVG text for each part and area. A body is seen as someone else sees it, so from the front its
 * left is on the right; hands and feet as their owner does.
 */
export const pictures: Readonly<Record<string, string>> = {
  ...head,
  ...trunk,
  ...hands,
  ...legs,
  ...feet,
};
