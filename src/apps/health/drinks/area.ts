/*
 * Registers the water and coffee screens and widgets with the Health app: its entry, routes and
 * widgets. Screens and widgets are loaded through dynamic imports, by export name.
 */
import { Droplet } from 'lucide-react';
import { lazyScreens } from '#/ui/page/lazyScreen.tsx';
import { type HealthArea, healthEntry } from '../area.ts';

const screen = lazyScreens(() => import('./screens.ts'));
const widget = lazyScreens(() => import('./widgets.ts'));

/**
 * The name of a widget gives both its id and its component: "Coffee" becomes `water/coffee` and
 * `CoffeeWidget`, so it must match the export.
 */
export const drinks: HealthArea = {
  entries: [
    healthEntry({
      id: 'water',
      label: 'Water',
      path: '/water',
      icon: Droplet,
      jumps: [
        { id: 'history', label: 'Water history', path: '/water/history' },
        { id: 'coffee', label: 'Coffee', path: '/water/coffee' },
      ],
    }),
  ],
  routes: [
    { path: 'water', Component: screen('WaterPage') },
    { path: 'water/history', Component: screen('WaterHistoryPage') },
    { path: 'water/coffee', Component: screen('CoffeePage') },
  ],
  widgets: (['Water', 'Coffee'] as const).map((name) => ({
    id: `water/${name.toLowerCase()}`,
    app: 'water',
    name,
    w: 4,
    h: 3,
    height: false,
    actions: ['Choose trackers'],
    Content: widget(`${name}Widget`),
  })),
};
