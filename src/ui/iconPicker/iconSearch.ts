/*
 * Searches three sources in a fixed order and returns references with their labels, without
 * ranking the matches.
 */
import { allIconNames } from 'virtual:icon-names';
import type { CustomIcon } from '#/api/iamRecords.ts';
import { iconLabel } from '#/ui/icons/iconReference.ts';
import { iconCatalogue } from './iconCatalogue.ts';

export interface IconSearchResult {
  ref: string;
  label: string;
}

const mostResults = 84;

/**
 * Finds icons that match every word of the query: first the user's own, then the curated ones, then the
 * rest of the set by name.
 */
export function searchIcons(query: string, customIcons: readonly CustomIcon[]): IconSearchResult[] {
  const words = query.toLowerCase().split(/\s+/).filter(Boolean);
  // `every` is true for an empty list, so a blank query would otherwise match all icons.
  if (!words.length) return [];
  // Words match anywhere in the text, so "art" finds "heart". The text must be in lower case, as
  // the words are.
  const matches = (text: string) => words.every((word) => text.includes(word));

  const results = [
    ...customIcons
      .filter(({ name }) => matches(`${name.toLowerCase()} custom`))
      .map(({ id, name }) => ({ ref: `custom:${id}`, label: name })),
    ...iconCatalogue
      .filter(({ label, keywords }) => matches(`${label.toLowerCase()} ${keywords}`))
      .map(({ ref, label }) => ({ ref, label })),
  ];
  for (const name of allIconNames) {
    if (results.length >= mostResults) break;
    const ref = `icon:${name}`;
    if (catalogueRefs.has(ref) || !matches(`${name} ${name.replaceAll('-', ' ')}`)) continue;
    results.push({ ref, label: iconLabel(ref) });
  }
  // The loop stops only its own additions; uploaded and curated matches alone can exceed the
  // limit.
  return results.slice(0, mostResults);
}

const catalogueRefs = new Set(iconCatalogue.map(({ ref }) => ref));
