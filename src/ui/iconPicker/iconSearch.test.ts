/*
 * Checks the order, the matching rule and the limit of the icon search, with two uploaded icons
 * beside the real catalogue.
 */
import { expect, test } from 'vitest';
import { searchIcons } from './iconSearch.ts';

const uploaded = [
  { id: '1', name: 'Red heart', storage_key: 'a', tintable: false },
  { id: '2', name: 'Logo', storage_key: 'b', tintable: true },
];
const labels = (query: string) => searchIcons(query, uploaded).map(({ label }) => label);

test("the user's own icons come first, then curated ones, then the rest of the set", () => {
  const found = labels(' Heart ');
  expect(found.slice(0, 6)).toEqual([
    'Red heart',
    'Heart',
    'Love it',
    'Health',
    'Heart (emoji)',
    'Book Heart',
  ]);
  expect(new Set(found).size).toBe(found.length);
  // Neither name contains the query: the search adds the word "custom" to the text of uploaded
  // icons.
  expect(labels('custom').slice(0, 2)).toEqual(['Red heart', 'Logo']);
});

test('every word must match, in any order, and at most 84 icons are shown', () => {
  // The single letter must match too, but as part of the text, not as a word.
  expect(labels('down arrow a')).toContain('A Arrow Down');
  expect(labels('heart nothing-like-it')).toEqual([]);
  expect(labels('  ')).toEqual([]);
  expect(labels('a')).toHaveLength(84);
});
