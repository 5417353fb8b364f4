import type { Family } from '../family.ts';
import { providerRoutes } from './providerRoutes.ts';
import { writeSampleKeys, writeSampleUsage } from './sample.ts';
import { usageRoutes } from './usageRoutes.ts';

/** What an administrator sets and sees for the whole instance. */
export const admin: Family = {
  routes: { 'ai/admin/settings': [providerRoutes], 'ai/admin': [usageRoutes] },
  samples: { 'ai/admin/settings': writeSampleKeys, 'ai/admin': writeSampleUsage },
};
