/*
 * Describes Shopping to the app around it: its entry, routes, month widget, reply blocks and
 * profile section. Screens and widgets are named by their export and come from two modules that
 * are imported on demand, so this description doesn't pull in their code.
 */
import { ShoppingBag } from 'lucide-react';
import type { App } from '#/ui/app/app.ts';
import { lazyScreens } from '#/ui/page/lazyScreen.tsx';

const screen = lazyScreens(() => import('./screens.ts'));
const widget = lazyScreens(() => import('./widgets.ts'));

export const shopping: App = {
  senders: () => import('./screens.ts'),
  entries: [
    {
      id: 'shopping',
      label: 'Shopping',
      path: '/shopping',
      icon: ShoppingBag,
      headerTrail: {
        phoneBack: 'parent',
        // True for exactly one segment below /shopping, with or without a slash at the end:
        // /shopping/abc and /shopping/month match, but /shopping and /shopping/abc/def don't.
        phoneParentLabel: (path) => /^\/shopping\/[^/]+\/?$/.test(path),
      },
    },
  ],
  routes: [
    { path: 'shopping', Component: screen('ShoppingPage') },
    { path: 'shopping/month', Component: screen('ShoppingMonthPage') },
    { path: 'shopping/:thingId', Component: screen('ShoppingThingPage') },
  ],
  widgets: [
    {
      id: 'shopping/month',
      app: 'shopping',
      name: 'Shopping',
      w: 6,
      h: 4,
      height: false,
      actions: [],
      Content: widget('ShoppingMonthWidget'),
    },
  ],
  reply: {
    ShoppingThingBlock: screen('ShoppingThingBlock'),
    ShoppingMonthCard: screen('ShoppingMonthCard'),
  },
  shell: { profileSection: { section: 'shopping', Content: screen('ShoppingProfileSection') } },
};
