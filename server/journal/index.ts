import type { Family } from '../family.ts';
import { entryRoutes, reflectionRoutes } from './routes.ts';
import { writeSampleJournal } from './sample.ts';

/** Written and spoken entries, and reflections led by a script. */
export const journal: Family = {
  routes: { journal: [entryRoutes, reflectionRoutes] },
  samples: { journal: writeSampleJournal },
};
