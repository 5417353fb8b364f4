import type { HealthArea } from './area.ts';
import { drinks } from './drinks/index.ts';
import { feelings } from './feelings/index.ts';
import { medicines } from './medicines/index.ts';
import { symptoms } from './symptoms/index.ts';
import { watch } from './watch/index.ts';

// biome-ignore format: one area per line, so that two branches can each add one.
export const healthAreas: readonly HealthArea[] = [
  drinks,
  medicines,
  feelings,
  symptoms,
  watch,
];
