import type { DashboardsChange } from './dashboardSaveQueue.ts';
import {
  type Dashboard,
  maxDashboards,
  maxPlacedWidgets,
  type PlacedWidget,
  placedWidgetKey,
} from './dashboards.ts';

export type WidgetsChange = (widgets: PlacedWidget[]) => PlacedWidget[];

/** Changes the widgets of Home; the first change stores the entire default Home. */
export function changeHome(defaultHome: PlacedWidget[], change: WidgetsChange): DashboardsChange {
  return (document) => ({ ...document, home: change(document.home ?? defaultHome) });
}

/** Restores the default Home. */
export const resetHome: DashboardsChange = ({ version, dashboards }) => ({ version, dashboards });

export function changeDashboard(
  id: string,
  change: (dashboard: Dashboard) => Dashboard,
): DashboardsChange {
  return (document) => ({
    ...document,
    dashboards: document.dashboards.map((one) => (one.id === id ? change(one) : one)),
  });
}

/** Does nothing if the document is full or already has this dashboard. */
export function addDashboard(dashboard: Dashboard): DashboardsChange {
  return (document) =>
    document.dashboards.length >= maxDashboards ||
    document.dashboards.some(({ id }) => id === dashboard.id)
      ? document
      : { ...document, dashboards: [...document.dashboards, dashboard] };
}

export function removeDashboard(id: string): DashboardsChange {
  return (document) => ({
    ...document,
    dashboards: document.dashboards.filter((dashboard) => dashboard.id !== id),
  });
}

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
