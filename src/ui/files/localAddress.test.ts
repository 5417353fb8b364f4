/*
 * Checks that only plain image and audio types survive, without their parameters, and that lists,
 * "+xml", pages and an empty type become generic bytes.
 */
import { expect, test } from 'vitest';
import { harmlessType } from './localAddress.ts';

test.each([
  ['image/png', 'image/png'],
  ['audio/webm;codecs=opus', 'audio/webm'],
  ['audio/webm;a=b,text/html', 'audio/webm'],
  ['image/png,text/html', 'application/octet-stream'],
  ['image/other+xml', 'application/octet-stream'],
  ['text/html', 'application/octet-stream'],
  ['', 'application/octet-stream'],
])('bytes of type "%s" get an address of type %s', (type, harmless) => {
  expect(harmlessType(type)).toBe(harmless);
});
