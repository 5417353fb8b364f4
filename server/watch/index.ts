import type { Family } from '../family.ts';
import { coverRoutes } from './covers.ts';
import { watchRoutes } from './routes.ts';
import { writeSampleLibrary } from './sample.ts';

/** Films, series and anime. It asks no provider: a catalogue of invented titles answers for all. */
export const watch: Family = {
  routes: { watch: [watchRoutes] },
  publicRoutes: { watch: [coverRoutes] },
  samples: { watch: writeSampleLibrary },
};
