import { lazyScreens } from '#/ui/page/lazyScreen.tsx';
import type { HealthArea } from '../area.ts';

const widget = lazyScreens(() => import('./widgets.ts'));

export const readings: HealthArea = {
  widgets: [
    {
      id: 'health/heart-rate',
      app: 'health',
      name: 'Heart rate',
      w: 12,
      h: 6,
      height: 'chart',
      actions: ['Log measurement'],
      Content: widget('HeartRateWidget'),
    },
  ],
};
