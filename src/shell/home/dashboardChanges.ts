import { type Edit, merged } from '#/api/merging.ts';
import {
  type DashboardsDocument,
  maxPlacedWidgets,
  type PlacedWidget,
  placedWidgetKey,
} from './dashboards.ts';

export interface DashboardsEdit extends Edit<Partial<DashboardsDocument>> {
  /** The default Home, for a change of its widgets: the first one stores all of them. */
  firstHome?: PlacedWidget[] | undefined;
}

/** What another device has changed stays in the document. */
export const withEdit = (document: DashboardsDocument, edit: DashboardsEdit) =>
  merged(edit.from, edit.to, withFirstHome(document, edit));

export const withFirstHome = (document: DashboardsDocument, { firstHome }: DashboardsEdit) =>
  firstHome ? { home: firstHome, ...document } : document;

export type WidgetsChange = (widgets: PlacedWidget[]) => PlacedWidget[];

export function changeWidget(
  key: string,
  change: (placed: PlacedWidget) => PlacedWidget,
): WidgetsChange {
  return (widgets) =>
    widgets.map((placed) => (placedWidgetKey(placed) === key ? change(placed) : placed));
}

export function removeWidget(key: string): WidgetsChange {
  return (widgets) => widgets.filter((placed) => placedWidgetKey(placed) !== key);
}

/** Adds the widget at the end, unless it is already there or the list is full. */
export function addWidget(added: PlacedWidget): WidgetsChange {
  return (widgets) => {
    const key = placedWidgetKey(added);
    const isThere = widgets.some((placed) => placedWidgetKey(placed) === key);
    return isThere || widgets.length >= maxPlacedWidgets ? widgets : [...widgets, added];
  };
}

/**
 * Sorts the widgets with these keys into the given order. All others keep their position: they were
 * added on another device, or are unknown to this version.
 */
export function reorderWidgets(keys: readonly string[]): WidgetsChange {
  const position = (placed: PlacedWidget) => keys.indexOf(placedWidgetKey(placed));
  return (widgets) => {
    const ordered = widgets
      .filter((placed) => position(placed) >= 0)
      .sort((one, other) => position(one) - position(other));
    return widgets.map((placed) => (position(placed) >= 0 && ordered.shift()) || placed);
  };
}
