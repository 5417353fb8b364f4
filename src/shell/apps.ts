import type { App } from '#/ui/app/app.ts';
import { chat } from '#/apps/chat/index.ts';
import { exercise } from '#/apps/exercise/index.ts';
import { jobs } from '#/apps/jobs/index.ts';
import { journal } from '#/apps/journal/index.ts';
import { kitchen } from '#/apps/kitchen/index.ts';
import { notes } from '#/apps/notes/index.ts';
import { health } from '#/apps/health/index.ts';
import { issues } from '#/apps/issues/index.ts';
import { time } from '#/apps/time/index.ts';
import { shopping } from '#/apps/shopping/index.ts';
import { wallet } from '#/apps/wallet/index.ts';
import { watch } from '#/apps/watch/index.ts';

/** The apps under the shell, in any order: the registry gives each its place. */
// biome-ignore format: one app a line, so that two branches can each add one.
export const builtInApps: readonly App[] = [
  chat,
  jobs,
  exercise,
  kitchen,
  health,
  shopping,
  wallet,
  time,
  watch,
  notes,
  journal,
  issues,
];
