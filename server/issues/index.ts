import type { Family } from '../family.ts';
import { deviceRoutes } from './devices.ts';
import { issueRoutes, sectionRoutes, setupRoutes } from './routes.ts';
import { writeSampleIssues } from './sample.ts';

/** Projects, their issues and appointments, and everything attached to an issue. */
export const issues: Family = {
  routes: { 'issues/api': [setupRoutes, issueRoutes, sectionRoutes, deviceRoutes] },
  samples: { issues: writeSampleIssues },
};
