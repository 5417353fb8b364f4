/*
 * Describes the jobs app to its host: navigation, routes, a widget, search and reply cards. Pages,
 * widgets, cards and search come in through dynamic imports, while the icon and the hook for the
 * section counts are imported directly.
 */
import { Briefcase } from 'lucide-react';
import { createElement } from 'react';
import { Navigate } from 'react-router';
import type { App } from '#/ui/app/app.ts';
import { lazyScreens } from '#/ui/page/lazyScreen.tsx';
import { useJobsSectionCounts } from './reads.ts';

/**
 * These three take the name of an export as a string, so renaming a component in one of the
 * modules means changing it below as well.
 */
const screen = lazyScreens(() => import('./screens.ts'));
const widget = lazyScreens(() => import('./widgets.ts'));
const card = lazyScreens(() => import('./cards.ts'));

/**
 * Replaces the history entry, since going back to the old address would only redirect again.
 */
const redirect = (to: string) => createElement(Navigate, { to, replace: true });

export const jobs: App = {
  entries: [
    {
      id: 'jobs',
      label: 'Jobs',
      path: '/jobs',
      icon: Briefcase,
      sections: [
        {
          id: 'jobs',
          label: 'Jobs',
          path: '/jobs',
          exact: true,
          also: ['/jobs/roles', '/jobs/new'],
        },
        { id: 'companies', label: 'Companies', path: '/jobs/companies' },
        { id: 'looking-for', label: 'Looking for', path: '/jobs/looking-for' },
      ],
      headerTrail: {
        phoneBack: 'parent',
        // True for a single role and its apply page, with or without a final slash:
        // '/jobs/roles/abc' and '/jobs/roles/abc/apply/' match. '/jobs/roles' does not, as an id
        // must follow.
        phoneParentLabel: (path) => /^\/jobs\/roles\/[^/]+(?:\/apply)?\/?$/.test(path),
      },
      hideSectionStrip: () => true,
      useSectionCounts: useJobsSectionCounts,
    },
  ],
  // The same module as the pages, so whichever asks first loads it for both.
  senders: () => import('./screens.ts'),
  routes: [
    {
      path: 'jobs',
      Component: screen('JobsLayout'),
      children: [
        { index: true, Component: screen('JobsOverviewPage') },
        { path: 'roles', Component: screen('RolesPage') },
        { path: 'roles/:uuid', Component: screen('RolePage') },
        { path: 'roles/:uuid/apply', Component: screen('ApplyPage') },
        { path: 'companies', Component: screen('CompaniesPage') },
        { path: 'companies/:uuid', Component: screen('CompanyPage') },
        { path: 'looking-for', Component: screen('LookingForPage') },
        { path: 'new', element: redirect('/jobs') },
        { path: 'profile', element: redirect('/jobs/looking-for') },
      ],
    },
  ],
  widgets: [
    {
      id: 'jobs/recent-postings',
      app: 'jobs',
      name: 'Recent postings',
      w: 6,
      h: 4,
      height: 'list',
      actions: ['Add a role'],
      Content: widget('RecentPostingsWidget'),
    },
  ],
  // The search code is fetched on the first call; later calls reuse the loaded module.
  search: async () => (await import('./search.tsx')).jobsSearch,
  reply: {
    CompanyTrackingCard: card('CompanyTrackingCard'),
    CompanyIcon: card('SavedCompanyIcon'),
  },
};
