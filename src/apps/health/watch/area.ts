/*
 * Adds two background services to the app's shell, each imported only when its loader runs: the
 * automatic watch read and the nudges.
 */
import { lazyService } from '#/ui/app/lazyService.tsx';
import type { HealthArea } from '../area.ts';

export const watch: HealthArea = {
  shell: {
    services: [
      lazyService('healthData', async () => (await import('./WatchAutoRead.ts')).WatchAutoRead),
      lazyService(
        'healthNudges',
        async () => (await import('../phone/HealthNudgesSync.ts')).HealthNudgesSync,
      ),
    ],
  },
};
