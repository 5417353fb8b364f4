/*
 * Describes the journal as an app: its navigation entry, routes, widget and search. The screens,
 * widgets and search sit behind dynamic imports, so this description can be loaded without their
 * code.
 */
import { NotebookPen } from 'lucide-react';
import { type App, isUnderPath } from '#/ui/app/app.ts';
import { lazyScreens } from '#/ui/page/lazyScreen.tsx';
import { JournalPage, screen } from './lazyScreens.ts';

const widget = lazyScreens(() => import('./widgets.ts'));

export const journal: App = {
  senders: () => import('./screens.ts'),
  entries: [
    {
      id: 'journal',
      label: 'Journal',
      path: '/journal',
      icon: NotebookPen,
      // Only reflections fill the window, not the overview, day or entry pages under the same
      // `/journal` prefix.
      fillsWindow: (path) => isUnderPath(path, '/journal/reflections'),
    },
  ],
  routes: [
    {
      path: 'journal',
      Component: screen('JournalLayout'),
      children: [
        { index: true, Component: JournalPage },
        { path: 'days/:date', Component: screen('JournalDayPage') },
        { path: 'reflections/:sessionId', Component: screen('ReflectionPage') },
        { path: 'entries/:entryId', Component: screen('JournalEntryPage') },
      ],
    },
  ],
  widgets: [
    {
      id: 'journal/recent-entries',
      app: 'journal',
      name: 'Recent entries',
      w: 6,
      h: 4,
      height: 'list',
      actions: ['Write', 'Reflect'],
      Content: widget('RecentEntriesWidget'),
    },
  ],
  // The module is fetched on the first call, and later calls reuse it.
  search: async () => (await import('./search.ts')).journalSearch,
};
