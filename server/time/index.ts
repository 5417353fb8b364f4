import type { Family } from '../family.ts';
import { timeRoutes } from './routes.ts';
import { writeSampleTime } from './sample.ts';

/** Categories, entries, sorting rules and recorders, and the reports computed from them. */
export const time: Family = {
  routes: { time: [timeRoutes] },
  samples: { time: writeSampleTime },
};
