import type { AppEntry, WidgetChoice, WidgetDefinition } from '#/ui/app/app.ts';
import { type PlacedWidget, placedWidgetKey } from '../dashboards.ts';
import type { WidgetRegistry } from '../widgetRegistry.ts';

/** A widget that can be added. */
export interface GalleryItem {
  definition: WidgetDefinition;
  /** At its default size. */
  placed: PlacedWidget;
  /** The words by which the search finds it, besides its app's label. */
  words: string;
  /** For a per-option widget: the options that are not on the dashboard yet. */
  free?: readonly WidgetChoice[];
}

export interface GalleryGroup {
  app: AppEntry;
  items: readonly GalleryItem[];
}

/** The options of each per-option widget, by its id. */
export type WidgetOptionChoices = Readonly<Record<string, readonly WidgetChoice[]>>;

export function galleryItems(
  { definitions, place }: WidgetRegistry,
  placed: readonly PlacedWidget[],
  choices: WidgetOptionChoices,
): GalleryItem[] {
  const taken = new Set(placed.map(placedWidgetKey));
  return definitions.flatMap((definition): GalleryItem[] => {
    const { id, name, perOption } = definition;
    const item = { definition, placed: place(id), words: name };
    if (!perOption) return taken.has(id) ? [] : [item];
    const free = (choices[id] ?? []).filter(
      (choice) => !taken.has(placedWidgetKey(place(id, choice.id))),
    );
    if (!free.length) return [];
    return [{ ...item, free, words: [name, ...free.map(({ label }) => label)].join(' ') }];
  });
}

/** The items that match the search, grouped by app. */
export function galleryGroups(
  apps: readonly AppEntry[],
  items: readonly GalleryItem[],
  search: string,
): GalleryGroup[] {
  const query = search.trim().toLowerCase();
  return apps.flatMap((app) => {
    const matching = items.filter(
      ({ definition, words }) =>
        definition.app === app.id && `${app.label} ${words}`.toLowerCase().includes(query),
    );
    return matching.length ? [{ app, items: matching }] : [];
  });
}

const galleryColumnWidth = 256;
const galleryGap = 16;

/** The number of columns of tiles that fit into a width in px. */
export function galleryColumns(width: number): number {
  const fitting = Math.floor((width + galleryGap) / (galleryColumnWidth + galleryGap));
  return Math.max(1, Math.min(6, fitting));
}

export function galleryTileSpan({ placed }: GalleryItem): number {
  return placed.w >= 8 ? 2 : 1;
}
