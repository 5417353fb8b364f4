import { expect, test } from 'vitest';
import { readRecentIcons } from './recentIcons.ts';

test('recent icons are read in their canonical form, once each; anything else is no list', () => {
  const stored = ['folder', 'icon:folder', 'home-2', 7, 'not an icon', 'emoji:1F525'];
  expect(readRecentIcons({ get: () => JSON.stringify(stored) })).toEqual([
    'icon:folder',
    'icon:house',
    'emoji:1f525',
  ]);
  for (const broken of [null, '{', '"icon:folder"']) {
    expect(readRecentIcons({ get: () => broken })).toEqual([]);
  }
});
