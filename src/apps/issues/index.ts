/*
 * Registers the issues app: its menu entry with sections, its routes, a widget and the pieces for
 * the phone. Screens, widgets and phone pieces are named here but imported through functions, so
 * their code isn't loaded with this module. Section addresses are derived from labels and have to
 * agree with the route paths written out further down.
 */
import { SquareKanban } from 'lucide-react';
import { type App, keepQueryWithin } from '#/ui/app/app.ts';
import { lazyService } from '#/ui/app/lazyService.tsx';
import { lazyScreens } from '#/ui/page/lazyScreen.tsx';
import { useIssueSectionCounts } from './collections.ts';

const screen = lazyScreens(() => import('./screens.ts'));
const widget = lazyScreens(() => import('./widgets.ts'));
/**
 * Both pieces come from one module, which is evaluated once however often it is imported.
 */
const onPhone = (name: 'AppointmentRemindersSync' | 'AppointmentRemindersSwitch') =>
  lazyService('appointmentReminders', async () => (await import('./phone/pieces.ts'))[name]);

const sections = ['Board', 'Backlog', 'Calendar', 'Overview', 'Graph', 'History', 'Settings'].map(
  (label) => {
    // The label decides the address: `Backlog` becomes `/issues/backlog`, so renaming a section
    // also needs a new route path. Board is the exception, as it is the index route at `/issues`.
    const id = label.toLowerCase();
    const path = id === 'board' ? '/issues' : `/issues/${id}`;
    return { id, label, path, exact: true, href: keepQueryWithin('/issues', path) };
  },
);

export const issues: App = {
  entries: [
    {
      id: 'issues',
      label: 'Issues',
      path: '/issues',
      icon: SquareKanban,
      sections,
      headerTrail: { phoneBack: 'root' },
      // Matches an issue's own page, such as `/issues/AB-12` with or without a final slash, but
      // not `/issues/backlog`, which has no capitals and no number.
      hideSectionStrip: (path) => /^\/issues\/[A-Z0-9]{2,8}-\d+\/?$/.test(path),
      useSectionCounts: useIssueSectionCounts,
    },
  ],
  routes: [
    {
      path: 'issues',
      Component: screen('IssuesLayout'),
      children: [
        { index: true, Component: screen('IssueBoardPage') },
        { path: 'backlog', Component: screen('IssueBacklogPage') },
        { path: 'calendar', Component: screen('IssueCalendarPage') },
        { path: 'overview', Component: screen('IssueOverviewPage') },
        { path: 'graph', Component: screen('IssueGraphPage') },
        { path: 'history', Component: screen('IssueHistoryPage') },
        { path: 'settings', Component: screen('IssueSettingsPage') },
        { path: ':identifier', Component: screen('IssueRoute') },
      ],
    },
  ],
  widgets: [
    {
      id: 'issues/coming-up',
      app: 'issues',
      name: 'Coming up',
      w: 6,
      h: 4,
      usualHeight: 257,
      height: 'list',
      actions: ['Calendar'],
      Content: widget('ComingUpWidget'),
    },
  ],
  senders: () => import('./screens.ts'),
  shell: {
    services: [onPhone('AppointmentRemindersSync')],
    phoneSettings: [onPhone('AppointmentRemindersSwitch')],
  },
};
