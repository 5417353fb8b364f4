/*
 * Describes the Watch app as one App object: its menu entry, routes, widgets, search and reply
 * card. Screens, widgets, search and card are named here but loaded through dynamic imports, which
 * keeps their code out of the first load. React Router ranks fixed segments above parameters, so
 * /watch/find opens FindTitlePage and not the ':entryId' route.
 */
import { Clapperboard } from 'lucide-react';
import type { App } from '#/ui/app/app.ts';
import { lazyScreen, lazyScreens } from '#/ui/page/lazyScreen.tsx';
import { FindTitlePage, screen } from './lazyScreens.ts';

/**
 * Both widgets come from this one module, so their names below must match its exports.
 */
const widget = lazyScreens(() => import('./widgets.ts'));

export const watch: App = {
  entries: [
    {
      id: 'watch',
      label: 'Watch',
      path: '/watch',
      icon: Clapperboard,
      sections: [
        { id: 'library', label: 'Library', path: '/watch', exact: true, also: ['/watch/search'] },
        { id: 'find', label: 'Find a title', path: '/watch/find' },
        { id: 'calendar', label: 'Release calendar', path: '/watch/calendar' },
      ],
    },
  ],
  // A function and not a promise: the import starts when it is called.
  senders: () => import('./screens.ts'),
  routes: [
    {
      path: 'watch',
      Component: screen('WatchLayout'),
      children: [
        { index: true, Component: screen('WatchLibraryPage') },
        { path: 'search', Component: screen('WatchSearchPage') },
        { path: 'find', Component: FindTitlePage },
        { path: 'calendar', Component: screen('ReleaseCalendarPage') },
        { path: ':entryId', Component: screen('WatchTitlePage') },
      ],
    },
  ],
  widgets: [
    {
      id: 'watch/watching-now',
      app: 'watch',
      name: 'Watching now',
      w: 12,
      h: 5,
      usualHeight: 242,
      height: false,
      actions: ['Find something to watch', 'Add a title'],
      Content: widget('WatchingNowWidget'),
    },
    {
      id: 'watch/upcoming',
      app: 'watch',
      name: 'Upcoming',
      w: 6,
      h: 5,
      height: 'list',
      actions: [],
      Content: widget('UpcomingReleasesWidget'),
    },
  ],
  // Resolves to the search function itself, without running it.
  search: async () => (await import('./search.ts')).watchSearch,
  reply: {
    WatchRecommendationCard: lazyScreen(
      async () => (await import('./WatchRecommendationCard.tsx')).WatchRecommendationCard,
    ),
  },
};
