/*
 * Tests how stored dashboards are parsed and how edits of Home are merged, as plain functions
 * without a server. The parser gets unusable, oversized and duplicate input and must return a
 * document that can be shown. The registry supplies the known widgets and the default Home, and
 * the last tests apply changes to lists that another device has altered.
 */
import { House } from 'lucide-react';
import { expect, test } from 'vitest';
import type { WidgetDefinition } from '#/ui/app/app.ts';
import { removeWidget, reorderWidgets, withEdit } from './dashboardChanges.ts';
import { emptyDashboards, parseDashboards, parseWidgetList } from './dashboards.ts';
import { WidgetRegistry } from './widgetRegistry.ts';

/**
 * A widget of 6 columns and 4 rows; its app is the part of the id before the slash.
 */
const widget = (id: string, more?: Partial<WidgetDefinition>): WidgetDefinition => ({
  id,
  app: id.split('/')[0] ?? '',
  name: id,
  w: 6,
  h: 4,
  height: 'list',
  actions: [],
  Content: () => null,
  ...more,
});
const perOption = { prompt: '', question: '', useNames: () => [], useChoices: () => [] };
const entry = (id: string) => ({ id, label: id, path: `/${id}`, icon: House });
/**
 * The apps are listed in another order than in `appRegistry`, so the test of the default Home can
 * tell which order counts. Chat has no entry there.
 */
const registry = new WidgetRegistry({
  appRegistry: [entry('grocery'), entry('notes'), entry('wallet')],
  apps: [
    { entries: [], routes: [], widgets: [widget('wallet/balance'), widget('notes/recent')] },
    { entries: [], routes: [], widgets: [widget('grocery/soon'), widget('grocery/trips')] },
    { entries: [], routes: [], widgets: [widget('chat/project', { perOption })] },
  ],
});

const dashboard = (id: string, more?: object) => ({
  id,
  name: id,
  icon: 'icon:star',
  widgets: [],
  ...more,
});

// Each row holds a label, the stored value and the expected document. An empty Home is kept,
// unlike a missing one, which means the default. In the last row the name is trimmed before it is
// cut: a space and 50 letters give 40 letters, not 39. The second dashboard with the id "x" is
// dropped.
test.each([
  ['an older version', { version: 1, home: [], dashboards: [] }, emptyDashboards],
  ['no document', 'x', emptyDashboards],
  ['no Home', { version: 2, home: null }, emptyDashboards],
  ['an empty Home', { version: 2, home: [] }, { ...emptyDashboards, home: [] }],
  [
    'dashboards that cannot be used',
    {
      version: 2,
      dashboards: [
        null,
        dashboard('a b'),
        dashboard('b', { name: '  ' }),
        dashboard('c'.repeat(65)),
      ],
    },
    emptyDashboards,
  ],
  [
    'a dashboard to mend',
    { version: 2, dashboards: [{ id: 'x', name: ` ${'n'.repeat(50)}` }, dashboard('x')] },
    { version: 2, dashboards: [dashboard('x', { name: 'n'.repeat(40) })] },
  ],
])('parses %s', (_, stored, document) => {
  expect(parseDashboards(stored, registry.find)).toEqual(document);
});

test('parses at most 12 dashboards', () => {
  const dashboards = Array.from({ length: 13 }, (_, index) => dashboard(`d${index}`));
  const document = parseDashboards({ version: 2, dashboards }, registry.find);
  expect(document.dashboards).toEqual(dashboards.slice(0, 12));
});

test('parses the placed widgets without duplicates, and corrects their sizes', () => {
  const notes = { widget: 'notes/recent', w: 4 };
  const project = { widget: 'chat/project', w: 12 };
  // Notes has no options, so "a" is removed and the second entry becomes a duplicate. For the
  // project widget, a width of 5 becomes 6, and the heights 3.5 and 25 are dropped, as is an
  // `actions` that is not a boolean. Without an option, or with one of 65 characters, the entry
  // goes.
  const stored = [
    { ...notes, option: 'a', h: 2, actions: false },
    notes,
    { widget: 'newer/widget', option: 'a', w: 8, h: 3 },
    { widget: 7 },
    { ...project, option: 'a', w: 5, h: 3.5 },
    { ...project, option: 'b', h: 25, actions: 1 },
    { ...project, option: 'o'.repeat(65) },
    project,
  ];
  expect(parseWidgetList(stored, registry.find)).toEqual([
    { ...notes, h: 2, actions: false },
    // Other devices may know widgets that this one doesn't.
    { widget: 'newer/widget', option: 'a', w: 8, h: 3 },
    { ...project, option: 'a', w: 6 },
    { ...project, option: 'b' },
  ]);
  const many = Array.from({ length: 70 }, (_, index) => ({ ...project, option: `${index}` }));
  expect(parseWidgetList(many, registry.find)).toEqual(many.slice(0, 64));
});

test('the default Home has all widgets except Chat’s, most recently opened app first', () => {
  const home = (visits: Record<string, number>) =>
    registry.defaultHome(visits).map((placed) => placed.widget);
  // Without visits, the apps follow `appRegistry`, and the widgets of one app keep their own
  // order.
  expect(home({})).toEqual(['grocery/soon', 'grocery/trips', 'notes/recent', 'wallet/balance']);
  expect(home({ notes: 5, grocery: 3 })[0]).toBe('notes/recent');
});

test('a new order does not move the widgets that it doesn’t include', () => {
  const [soon, trips, notes] = ['grocery/soon', 'grocery/trips', 'notes/recent'].map((id) =>
    registry.place(id),
  );
  // `place` may return undefined, which `flatMap` leaves out.
  const stored = [soon, notes, trips].flatMap((placed) => placed ?? []);
  // Trips and soon swap the first and third positions, and notes stays second. The key "gone"
  // matches no widget and has no effect.
  expect(reorderWidgets(['grocery/trips', 'gone', 'grocery/soon'])(stored)).toEqual([
    trips,
    notes,
    soon,
  ]);
});

test('a change of Home leaves alone what another device has changed', () => {
  const place = (...ids: string[]) => ids.map((id) => ({ widget: id, w: 6 as const }));
  const firstHome = place('a', 'b', 'c');
  const home = removeWidget('b')(firstHome);
  const edit = { from: { home: firstHome }, to: { home }, firstHome };
  const stored = { version: 2 as const, dashboards: [dashboard('garden')] };
  // The stored document has no Home yet, so the edit starts from `firstHome` and stores "a" and
  // "c".
  expect(withEdit(stored, edit)).toEqual({ ...stored, home });
  // Only the removal of "b" is applied: the other device's order and its added "d" remain.
  const now = withEdit({ ...stored, home: place('c', 'a', 'b', 'd') }, edit);
  expect(now.home).toEqual(place('c', 'a', 'd'));
  // Drawing it again changes nothing.
  expect(withEdit(now, edit)).toEqual(now);
  // An edit whose `to` lacks `home` removes it, even though Home has changed since `from` was
  // taken. This is how Home is reset.
  expect(withEdit(now, { from: { home }, to: {} })).toEqual(stored);
});
