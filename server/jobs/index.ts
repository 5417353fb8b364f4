import type { Family } from '../family.ts';
import { companyRoutes, lookingForRoutes, roleRoutes } from './routes.ts';
import { writeSampleJobs } from './sample.ts';
import { writeSampleWeeklyCheck } from './sampleWeeklyCheck.ts';

/** Saved roles and companies, and what the user is looking for. Both are added by Chat's scripts. */
export const jobs: Family = {
  routes: { jobs: [roleRoutes, companyRoutes, lookingForRoutes] },
  samples: { jobs: writeSampleJobs, 'jobs/weekly-check': writeSampleWeeklyCheck },
};
