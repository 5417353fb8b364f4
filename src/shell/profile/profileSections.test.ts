/*
 * Checks which sections are offered for a shell and its apps, and that looking up an unknown id
 * throws.
 */
import { expect, test } from 'vitest';
import { getProfileSection, listProfileSections } from './profileSections.ts';

test('lists the sections that the shell and the apps have, in a fixed order', () => {
  const labels = (options: Parameters<typeof listProfileSections>[0]) =>
    listProfileSections(options).map(({ label }) => label);
  const own = ['Profile', 'Account', 'Appearance', 'Notifications'];
  expect(labels({ shown: false, phone: false, fromApps: [] })).toEqual([...own, 'Devices']);
  // The apps come as shopping, then health, but are listed in the fixed order, and before Devices.
  expect(labels({ shown: true, phone: true, fromApps: ['shopping', 'health'] })).toEqual([
    ...own,
    'This phone',
    'Health',
    'Shopping',
    'Devices',
  ]);
  expect(() => getProfileSection('x')).toThrow('Unknown profile section x');
});
