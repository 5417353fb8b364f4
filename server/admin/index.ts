import type { Family } from '../family.ts';
import { providerRoutes } from './providerRoutes.ts';
import { writeSampleKeys, writeSampleUsage } from './sample.ts';
import { usageRoutes } from './usageRoutes.ts';

/** Settings and figures of the whole instance, for its administrators. */
export const admin: Family = {
  routes: { 'ai/admin/settings': [providerRoutes], 'ai/admin': [usageRoutes] },
  samples: { 'ai/admin/settings': writeSampleKeys, 'ai/admin': writeSampleUsage },
};
