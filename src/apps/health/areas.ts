import type { HealthArea } from './area.ts';
import { body } from './body/area.ts';
import { drinks } from './drinks/area.ts';
import { feelings } from './feelings/area.ts';
import { home } from './home/area.ts';
import { medicines } from './medicines/area.ts';
import { readings } from './readings/area.ts';
import { symptoms } from './symptoms/area.ts';
import { watch } from './watch/area.ts';

// biome-ignore format: one area per line, so that two branches can each add one.
export const healthAreas: readonly HealthArea[] = [
  body,
  drinks,
  feelings,
  home,
  medicines,
  readings,
  symptoms,
  watch,
];
