/*
 * Checks that the accepted spellings of icons and colours lead to one canonical value, and that
 * invalid ones give null.
 */
import { expect, test } from 'vitest';
import { iconLabel, normalizeIconReference } from './iconReference.ts';
import { paletteIndex } from './palette.ts';

/**
 * The letters in it make the upper-case variant below a real test of case folding.
 */
const id = '0b9f8a52-3c1d-4e5f-8a7b-1234567890ab';

test.each([
  ['icon:folder', 'icon:folder', 'Folder'],
  [' Folder ', 'icon:folder', 'Folder'],
  ['icon:check-square', 'icon:square-check', 'Square Check'],
  ['CHECK-SQUARE', 'icon:square-check', 'Square Check'],
  ['emoji:1F525', 'emoji:1f525', 'Emoji 1f525'],
  ['emoji:a9', 'emoji:a9', 'Emoji a9'],
  [`custom:${id.toUpperCase()}`, `custom:${id}`, 'Custom icon'],
])('the icon text %j is stored as %j and called %j', (text, canonical, label) => {
  expect(normalizeIconReference(text)).toBe(canonical);
  expect(iconLabel(text)).toBe(label);
});

// Trimming affects only the ends, so the space in "icon: folder" stays and fails. An emoji part
// needs two to six hex digits; these have one and seven.
test.each([
  ...[null, '', 'icon:', 'icon: folder', 'two words', 'two--hyphens', 'image:folder'],
  ...['emoji:a', 'emoji:1234567', 'custom:0b9f8a52', `custom:${id}0`],
])('%j is not an icon', (text) => {
  expect(normalizeIconReference(text)).toBeNull();
  expect(iconLabel(text)).toBe('Icon');
});

// "amber" is at position 3 of the names, while index 7 has no name.
test.each([
  [3, [3, '3', '03', 'amber', ' AMBER ']],
  [7, [7, '7']],
  [null, [null, undefined, '', 'slate', 'neutral', 'default', 'pink', '8', '-1', 8, 2.5, -1]],
] as const)('the colour %j is recognised in all its forms', (index, values) => {
  for (const value of values) expect(paletteIndex(value)).toBe(index);
});
