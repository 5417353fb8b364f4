import type { Family } from '../family.ts';
import { coverRoutes } from './covers.ts';
import { watchRoutes } from './routes.ts';
import { writeSampleLibrary } from './sample.ts';

/** Films, series and anime. It calls no provider: a catalogue of invented titles replaces them all. */
export const watch: Family = {
  routes: { watch: [watchRoutes] },
  publicRoutes: { watch: [coverRoutes] },
  samples: { watch: writeSampleLibrary },
};
