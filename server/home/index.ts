import type { Family } from '../family.ts';
import { dashboardRoutes } from './routes.ts';
import { writeSampleDashboards } from './sample.ts';

/** Each user's layout of Home, and their own dashboards. */
export const home: Family = {
  routes: { iam: [dashboardRoutes] },
  samples: { home: writeSampleDashboards },
};
