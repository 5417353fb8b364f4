import type { HealthArea } from '../area.ts';
import { feelingsTrends } from './days.ts';
import { removeReadingsOf } from './moments.ts';
import { feelingsRoutes, setupRoutes } from './routes.ts';
import { writeSampleFeelings } from './sample.ts';

/** Moments and level readings are events; definitions, stretches and answers are records. */
export const feelings: HealthArea = {
  // The setup routes come last: their "/feelings/:item" would match "/feelings/reminders".
  routes: [feelingsRoutes, setupRoutes],
  events: { moment: { onRemoved: removeReadingsOf } },
  trends: feelingsTrends,
  samples: { 'health-feelings': writeSampleFeelings },
};
