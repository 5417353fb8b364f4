import { lazyScreen } from '#/ui/page/lazyScreen.tsx';
import type { HealthArea } from '../area.ts';

export const body: HealthArea = {
  routes: [
    {
      path: 'health/body',
      Component: lazyScreen(async () => (await import('./BodyPage.tsx')).BodyPage),
    },
  ],
};
