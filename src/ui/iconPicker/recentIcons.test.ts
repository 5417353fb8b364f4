/*
 * Checks how stored recent icons are read back, with plain objects in place of the device's
 * storage.
 */
import { expect, test } from 'vitest';
import { readRecentIcons } from './recentIcons.ts';

test('recent icons are normalised and unique; anything but a list is ignored', () => {
  const stored = ['folder', 'icon:folder', 'home-2', 7, 'not an icon', 'emoji:1F525'];
  expect(readRecentIcons({ get: () => JSON.stringify(stored) })).toEqual([
    'icon:folder',
    'icon:house',
    'emoji:1f525',
  ]);
  // Nothing stored, broken JSON, and valid JSON of another type.
  for (const broken of [null, '{', '"icon:folder"']) {
    expect(readRecentIcons({ get: () => broken })).toEqual([]);
  }
});
