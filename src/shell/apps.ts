import { chat } from '#/apps/chat/index.ts';
import { exercise } from '#/apps/exercise/index.ts';
import { health } from '#/apps/health/index.ts';
import { issues } from '#/apps/issues/index.ts';
import { jobs } from '#/apps/jobs/index.ts';
import { journal } from '#/apps/journal/index.ts';
import { kitchen } from '#/apps/kitchen/index.ts';
import { notes } from '#/apps/notes/index.ts';
import { shopping } from '#/apps/shopping/index.ts';
import { time } from '#/apps/time/index.ts';
import { wallet } from '#/apps/wallet/index.ts';
import { watch } from '#/apps/watch/index.ts';
import type { App } from '#/ui/app/app.ts';

/** All apps. Only the rows of "This phone" use this order; everything else has its own. */
export const builtInApps: readonly App[] = [
  chat,
  notes,
  journal,
  issues,
  health,
  exercise,
  kitchen,
  shopping,
  wallet,
  jobs,
  time,
  watch,
];
