import { MessageSquare } from 'lucide-react';
import type { AppEntry, WidgetDefinition } from '#/ui/app/app.ts';
import { inFixedOrder } from '../fixedOrder.ts';
import { type Registry, useRegistry } from '../registry.ts';
import { type AppVisits, sortAppsByVisits } from './appVisits.ts';
import type { PlacedWidget } from './dashboards.ts';

/** All available widgets, and the apps they belong to. */
export class WidgetRegistry {
  /** The apps that can have widgets: Chat, which is not in the app registry, and all others. */
  readonly homeApps: readonly AppEntry[];
  readonly definitions: readonly WidgetDefinition[];

  constructor({ apps, appRegistry }: Pick<Registry, 'apps' | 'appRegistry'>) {
    this.homeApps = [chatApp, ...appRegistry];
    const widgets = apps.flatMap((app) => app.widgets ?? []);
    this.definitions = inFixedOrder(widgets, widgetOrder, ({ app }) => app);
  }

  find = (id: string): WidgetDefinition | undefined =>
    this.definitions.find((definition) => definition.id === id);

  appOf = (definition: WidgetDefinition): AppEntry | undefined =>
    this.homeApps.find((app) => app.id === definition.app);

  /** A widget at its default size. */
  place = (id: string, option?: string): PlacedWidget => {
    const definition = this.find(id);
    if (!definition) throw new Error(`Unknown widget: ${id}`);
    return { widget: id, ...(option !== undefined && { option }), w: definition.w };
  };

  /** Home until the user changes it: all widgets except Chat's, most recently opened app first. */
  defaultHome = (visits: AppVisits): PlacedWidget[] =>
    sortAppsByVisits(this.homeApps.slice(1), visits).flatMap((app) =>
      this.definitions
        .filter((definition) => definition.app === app.id)
        .map((definition) => this.place(definition.id)),
    );
}

const registries = new WeakMap<Registry, WidgetRegistry>();

export function useWidgetRegistry(): WidgetRegistry {
  const apps = useRegistry();
  const known = registries.get(apps) ?? new WidgetRegistry(apps);
  registries.set(apps, known);
  return known;
}

const chatApp: AppEntry = { id: 'chat', label: 'Chat', path: '/chat', icon: MessageSquare };

/** The order in which the apps' widgets are listed. */
const widgetOrder = [
  'chat',
  'grocery',
  'meals',
  'notes',
  'journal',
  'watch',
  'jobs',
  'exercise',
  'sleep',
  'water',
  'health',
  'symptoms',
  'medicine',
  'time',
  'wallet',
  'shopping',
  'issues',
];
