/*
 * Tests how a path selects an app's current section, and when a section's link carries the query
 * string along.
 */
import { House } from 'lucide-react';
import { expect, test } from 'vitest';
import { type AppEntry, currentSection, keepQueryWithin, sectionHref } from './app.ts';

const app = (...sections: NonNullable<AppEntry['sections']>): AppEntry => ({
  id: 'jobs',
  label: 'Jobs',
  path: '/jobs',
  icon: House,
  sections,
});

test('a section is current on its own path, its further paths and those below them', () => {
  const jobs = app(
    { id: 'jobs', label: 'Jobs', path: '/jobs', exact: true, also: ['/jobs/roles', '/jobs/new'] },
    { id: 'companies', label: 'Companies', path: '/jobs/companies' },
  );
  const sectionOf = (path: string) => currentSection(jobs, path)?.id;
  expect(sectionOf('/jobs')).toBe('jobs');
  // An exact section ignores a trailing slash.
  expect(sectionOf('/jobs/')).toBe('jobs');
  expect(sectionOf('/jobs/roles/x/apply')).toBe('jobs');
  expect(sectionOf('/jobs/companies/x')).toBe('companies');
  // A prefix matches only whole path segments, so `/jobs/companies` doesn't cover this path, and
  // the exact `/jobs` section doesn't take it either.
  expect(sectionOf('/jobs/companies-of-note')).toBe(undefined);
});

test('a link keeps the query string only within its own app', () => {
  // The first argument is the app's root, which decides whether the query is kept; the second is
  // the link's target.
  const href = keepQueryWithin('/issues', '/issues/calendar');
  const calendar = { id: 'calendar', label: 'Calendar', path: '/issues/calendar', href };
  const hrefFrom = (pathname: string) =>
    sectionHref(calendar, { pathname, search: '?status=open' });
  expect(hrefFrom('/issues')).toBe('/issues/calendar?status=open');
  expect(hrefFrom('/jobs')).toBe('/issues/calendar');
});
