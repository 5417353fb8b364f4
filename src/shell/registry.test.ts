import { House } from 'lucide-react';
import { expect, test } from 'vitest';
import { pageTitleFor } from '#/ui/frame/pageTitle.tsx';
import { createRegistry, routeTitles } from './registry.ts';

test('the apps stand in their fixed order, one without a place in it last, and each path belongs to one or none', () => {
  const entry = (id: string) => ({ id, label: id, path: `/${id}`, icon: House });
  const { appRegistry, appForPath } = createRegistry([
    { entries: [entry('wallet'), entry('health')], routes: [] },
    { entries: [entry('garden'), entry('grocery')], routes: [] },
  ]);
  expect(appRegistry.map((app) => app.id)).toEqual(['grocery', 'health', 'wallet', 'garden']);
  expect(appForPath('/health/feelings')?.id).toBe('health');
  expect(appForPath('/healthy')).toBe(undefined);
  expect(appForPath('/')).toBe(undefined);
});

test.each([
  ['/health/feelings/why/x', '', 'Health'],
  ['/chat/skills', '', 'Chat'],
  ['/', '', 'Home'],
  ['/dashboards/1', '', ''],
  ['/grocery/inventory', 'Stock', 'Stock'],
])('the title of %s with "%s" stated is "%s"', (path, stated, title) => {
  expect(pageTitleFor(path, stated, routeTitles)).toBe(title);
});
