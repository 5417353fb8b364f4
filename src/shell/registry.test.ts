/*
 * Checks the registry built from small made-up apps: the order of the entries, the app found for a
 * path, and the titles that `pageTitleFor` picks from it.
 */
import { House } from 'lucide-react';
import { expect, test } from 'vitest';
import { pageTitleFor } from '#/ui/frame/pageTitle.tsx';
import { createRegistry } from './registry.ts';

const entry = (id: string) => ({ id, label: id, path: `/${id}`, icon: House });

test('sorts the apps in their fixed order, unknown ones last, and finds the app of a path', () => {
  const { appRegistry, appForPath } = createRegistry([
    { entries: [entry('wallet'), entry('health')], routes: [] },
    { entries: [entry('garden'), entry('grocery')], routes: [] },
  ]);
  // 'garden' has no place in the fixed order, so it goes last although it was passed before
  // 'grocery'.
  expect(appRegistry.map((app) => app.id)).toEqual(['grocery', 'health', 'wallet', 'garden']);
  expect(appForPath('/health/feelings')?.id).toBe('health');
  // Paths match by whole segments: '/healthy' merely starts with the same letters as '/health'.
  expect(appForPath('/healthy')).toBe(undefined);
  expect(appForPath('/')).toBe(undefined);
});

// '/dashboards/1' gets an empty title: the 'Home' of '/' counts for that path alone, though it is
// a prefix of every path.
test.each([
  ['/health/feelings/why/x', '', 'health'],
  ['/chat/skills', '', 'Chat'],
  ['/', '', 'Home'],
  ['/dashboards/1', '', ''],
  ['/health/sleep', 'Last night', 'Last night'],
])('the title of %s, whose screen sets "%s", is "%s"', (path, stated, title) => {
  const place = { label: 'Chat', icon: House };
  // The two labels differ to show which one becomes the title: '/chat/skills' is 'Chat', from the
  // bottom bar, not 'New chat'.
  const chat = { path: '/chat', sidebar: { ...place, label: 'New chat' }, bottomBar: place };
  const { titles } = createRegistry([
    { entries: [entry('health')], routes: [], shell: { mainPlace: chat } },
  ]);
  expect(pageTitleFor(path, stated, titles)).toBe(title);
});
