import type { DashboardsChange } from './dashboardSaveQueue.ts';
import {
  type Dashboard,
  maxDashboards,
  maxPlacedWidgets,
  type PlacedWidget,
  placedWidgetKey,
} from './dashboards.ts';

export type WidgetsChange = (widgets: PlacedWidget[]) => PlacedWidget[];

/** Changes Home's list; the first change of the default Home stores it whole. */
export function changeHome(defaultHome: PlacedWidget[], change: WidgetsChange): DashboardsChange {
  return (document) => ({ ...document, home: change(document.home ?? defaultHome) });
}

/** Back to the default Home. */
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

/** Leaves the document as it is when it is full, or has this one already. */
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

/** Adds it at the end, unless it is there already or the list is full. */
export function addWidget(added: PlacedWidget): WidgetsChange {
  return (widgets) => {
    const key = placedWidgetKey(added);
    const isThere = widgets.some((placed) => placedWidgetKey(placed) === key);
    return isThere || widgets.length >= maxPlacedWidgets ? widgets : [...widgets, added];
  };
}

/**
 * Puts the widgets with these keys into their order. Any other keeps its place: another device has
 * added it, or this one can't draw it.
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
