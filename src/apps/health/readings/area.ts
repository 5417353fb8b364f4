/*
 * Declares what the readings add to the health app: a menu entry for sleep, three pages and two
 * widgets. It is plain data that refers to pages and widgets by name.
 */
import { Moon } from 'lucide-react';
import { lazyScreens } from '#/ui/page/lazyScreen.tsx';
import { type HealthArea, healthEntry } from '../area.ts';

/**
 * The import sits in a function, so the screens load when lazyScreens calls it, not when this list
 * is evaluated.
 */
const screen = lazyScreens(() => import('./screens.ts'));
const widget = lazyScreens(() => import('./widgets.ts'));

export const readings: HealthArea = {
  entries: [healthEntry({ id: 'sleep', label: 'Sleep', path: '/sleep', icon: Moon })],
  routes: [
    { path: 'health/heart', Component: screen('HeartPage') },
    { path: 'sleep', Component: screen('SleepPage') },
    { path: 'exercise/steps', Component: screen('StepsPage') },
  ],
  widgets: [
    {
      id: 'sleep/last-night',
      app: 'sleep',
      name: 'Last night',
      w: 4,
      h: 4,
      height: false,
      actions: ['Connect your watch'],
      Content: widget('LastNightWidget'),
    },
    {
      id: 'health/heart-rate',
      app: 'health',
      name: 'Heart rate',
      w: 12,
      h: 6,
      usualHeight: 324,
      height: 'chart',
      actions: ['Log measurement'],
      Content: widget('HeartRateWidget'),
    },
  ],
};
