import type { Family } from '../family.ts';
import { entryRoutes, reflectionRoutes } from './routes.ts';
import { writeSampleJournal } from './sample.ts';

/** Written and spoken entries, and reflections that a script leads. */
export const journal: Family = {
  routes: { journal: [entryRoutes, reflectionRoutes] },
  samples: { journal: writeSampleJournal },
};
