/*
 * Pins down which paths count as in-app and which addresses may open outside.
 */
import { expect, test } from 'vitest';
import { isInAppPath, isOutsideLink } from './addresses.ts';

test('recognises addresses that lead out of the app', () => {
  // Browsers read a backslash as a slash and drop tabs and line breaks, so such paths could reach
  // another host.
  const paths = ['/', '/notes?x#y', '//host', '/\\host', '/a\tb', '/a\nb', 'notes', 'https://x'];
  expect(paths.filter(isInAppPath)).toEqual(['/', '/notes?x#y']);
  const links = [
    'https://x.y',
    'HTTP://x.y',
    'mailto:a@b.c',
    'javascript:alert(1)',
    'file:///x',
    'x.y',
    '/notes',
  ];
  expect(links.filter(isOutsideLink)).toEqual(['https://x.y', 'HTTP://x.y', 'mailto:a@b.c']);
});
