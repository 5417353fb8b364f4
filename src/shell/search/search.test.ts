/*
 * Checks how the palette's groups and flags follow from the apps' reports, and how opened items
 * are stored and read back. Small builders make items and reports with only the parts that a case
 * is about. Nothing is rendered: the tests call the plain functions behind the hooks, with a map
 * in place of the platform's storage.
 */
import { expect, test } from 'vitest';
import type { AppSearch, PaletteItem, SearchSource } from '#/ui/app/search.ts';
import { type AppReport, paletteResults } from './paletteResults.ts';
import { loadSearchRecents, readSearchRecents, rememberSearchItem } from './searchRecents.ts';

const action = (id: string, label: string): PaletteItem => ({ id, kind: 'action', label });
const place = (label: string): PaletteItem => ({
  id: `jump:${label}`,
  kind: 'jump',
  label,
  to: '/',
});

/**
 * A finished report, unless `source` says otherwise. A null source stays null, which stands for an
 * app that has only actions.
 */
function report(
  source: Partial<SearchSource> | null,
  actions: PaletteItem[] = [],
  search: AppSearch = {},
): AppReport {
  // The report's own query can stay fixed, because `paletteResults` does not read it: a late
  // answer is passed in as `waiting`.
  const answered = { id: 'jobs', label: 'Jobs', items: [], loading: false, failed: false } as const;
  return { search, actions, source: source && { ...answered, ...source }, query: '' };
}

/**
 * The only report here with `ask`, so the Assistant group appears only in cases that include it.
 */
const chat = report(null, [action('do:new-chat', 'New chat')], {
  ask: (text) => ({ to: '/chat', handoff: text }),
});

/**
 * Reduces each group to its label followed by its items' labels, and keeps the flags as they are.
 */
const search = (query: string, reports: AppReport[], waiting = false) => {
  const jumps = ['Home', 'News', 'Notes', 'Nutrition', 'Nine', 'Trends'].map(place);
  const results = paletteResults({ query, waiting, recents: [place('Home')], jumps, reports });
  const groups = results.groups.map(({ label, items }) => [label, ...items.map((i) => i.label)]);
  return { ...results, groups };
};

test('lists places, actions, records and the assistant in a fixed order, at most four of each', () => {
  // Five items, one more than a group may hold, so the last must be cut.
  const soups = ['1', '2', '3', '4', '5'].map(place);
  // Deliberately not in the expected order: the routine comes before the chat, and the recipes
  // before the pages.
  const apps = [
    report(null, [action('do:new-routine', 'New routine')]),
    report({ id: 'recipes', label: 'Recipes', items: soups }),
    chat,
    report({ id: 'pages', label: 'Pages', items: [place('Plan')] }),
  ];
  // Five places contain an "n" in either case, so Trends is cut as the fifth; Home has none.
  expect(search('N', apps).groups).toEqual([
    ['Jump to', 'News', 'Notes', 'Nutrition', 'Nine'],
    ['Do', 'New chat', 'New routine'],
    ['Pages', 'Plan'],
    ['Recipes', '1', '2', '3', '4'],
    ['Assistant', 'Ask Ostrel “N”'],
  ]);
  // Without a query, the records and the assistant are left out, even though the reports contain
  // them.
  expect(search('', apps).groups).toEqual([
    ['Recent', 'Home'],
    ['Do', 'New chat', 'New routine'],
  ]);
});

test('reports that nothing matches only after all searches are done', () => {
  const asked = (source: Partial<SearchSource>) => search('zz', [chat, report(source)]);
  // The Assistant group is still listed here, as it does not count as a match.
  expect(asked({})).toMatchObject({ nothing: true, partial: false });
  expect(asked({ failed: true })).toMatchObject({ nothing: true, partial: true });
  expect(asked({ loading: true })).toMatchObject({ nothing: false });
  // Records are not compared with the query again, so any item from a source counts as found.
  expect(asked({ items: [place('Zzz')] })).toMatchObject({ nothing: false });
  expect(search('zz', [chat], true)).toMatchObject({ nothing: false });
  // Undefined is an app that has not reported yet, while "failed" below counts as done.
  expect(search('zz', [chat, undefined])).toMatchObject({ nothing: false });
  expect(search('zz', [chat, 'failed'])).toMatchObject({ nothing: true, partial: true });
});

test('keeps the last five opened items, and ignores invalid stored ones', () => {
  const stored = new Map<string, string>();
  const store = {
    get: (key: string) => stored.get(key) ?? null,
    set: (key: string, value: string) => stored.set(key, value),
    remove: (key: string) => stored.delete(key),
  };
  const labels = () => readSearchRecents(store, 'mine').map(({ label }) => label);

  // After "6" the list is 6, 5, 4, 3, 2. Opening "4" again moves it to the front instead of adding
  // it twice, which gives 4, 6, 5, 3, 2.
  for (const label of ['1', '2', '3', '4', '5', '6', '4']) {
    rememberSearchItem(store, 'mine', place(label));
  }
  // A question to the assistant is not remembered, so the list stays the same.
  rememberSearchItem(store, 'mine', { ...place('Ask'), kind: 'ask' });
  expect(labels()).toEqual(['4', '6', '5', '3', '2']);

  const page = { id: 'page:1', kind: 'page', label: 'Plan', to: '/notes/documents/1' };
  const unsound = [
    null,
    'x',
    { ...page, kind: 'ask' },
    { ...page, label: 1 },
    { ...page, hint: 1 },
  ];
  // Well-formed items whose address is not a path in the app are dropped too.
  const outside = [
    { ...page, to: '//elsewhere.example' },
    { ...page, to: 'javascript:alert(1)' },
  ];
  // Seven invalid records precede the valid one, so it is found only if the limit is applied after
  // the checks.
  store.set('mine', JSON.stringify([...unsound, ...outside, page]));
  expect(readSearchRecents(store, 'mine')).toEqual([page]);
  // Broken JSON, an object and null must all read as an empty list.
  for (const text of ['{', '{}', 'null']) {
    store.set('mine', text);
    expect(labels()).toEqual([]);
  }
});

test('lists a recent action in its current form, or not at all if it no longer exists', () => {
  // The first is found again by its id and takes the new label; the second matches no action; the
  // third has no address to open.
  const recents = [
    { id: 'do:scan', kind: 'action', label: 'Scan' },
    { id: 'do:gone', kind: 'action', label: 'Gone' },
    { id: 'jump:nowhere', kind: 'jump', label: 'Nowhere' },
  ] as const;
  const today = action('do:scan', 'Scan a barcode');
  expect(loadSearchRecents(recents, [today])).toEqual([today]);
});
