import { isRecord } from '#/api/recognition.ts';
import type { WidgetDefinition } from '#/ui/app/app.ts';
import { normalizeIconReference } from '#/ui/icons/iconReference.ts';

/** Home and the user's own dashboards, stored as a single record. */
export interface DashboardsDocument {
  version: 2;
  /** Missing until the user changes Home. */
  home?: PlacedWidget[];
  dashboards: Dashboard[];
}

export interface Dashboard {
  id: string;
  name: string;
  /** An icon reference. */
  icon: string;
  widgets: PlacedWidget[];
}

export interface PlacedWidget {
  /** The id of its definition, which may be unknown to this version. */
  widget: string;
  /** For a per-option widget: the chosen option. */
  option?: string;
  w: WidgetWidth;
  /** The minimum height in widget rows; by default, a widget is as high as its content. */
  h?: number;
  /** False hides the quick actions. */
  actions?: boolean;
}

/** In columns of a 12-column grid. */
export type WidgetWidth = (typeof widgetWidths)[number];
export const widgetWidths = [4, 6, 8, 12] as const;
export const minWidgetRows = 2;
export const maxWidgetRows = 24;

export const defaultDashboardIcon = 'icon:star';
export const maxDashboards = 12;
export const maxDashboardName = 40;
export const maxPlacedWidgets = 64;
const maxOption = 64;

export const emptyDashboards: DashboardsDocument = { version: 2, dashboards: [] };

/** Identifies a widget within its list, where each key is unique. */
export function placedWidgetKey({ widget, option }: PlacedWidget): string {
  return option === undefined ? widget : `${widget}#${option}`;
}

export function isWidgetWidth(value: unknown): value is WidgetWidth {
  return widgetWidths.some((width) => width === value);
}

type FindWidget = (id: string) => WidgetDefinition | undefined;

/** Parses a stored document. Invalid parts are dropped or replaced; this never throws. */
export function parseDashboards(value: unknown, findWidget: FindWidget): DashboardsDocument {
  if (!isRecord(value) || value.version !== 2) return emptyDashboards;
  return {
    version: 2,
    ...(Array.isArray(value.home) && { home: parseWidgetList(value.home, findWidget) }),
    dashboards: takeUnique(value.dashboards, maxDashboards, ({ id }) => id, readDashboard),
  };

  function readDashboard({ id, name, icon, widgets }: Record<string, unknown>): Dashboard | null {
    if (typeof id !== 'string' || !/^[\w-]{1,64}$/.test(id)) return null;
    if (typeof name !== 'string' || !name.trim()) return null;
    return {
      id,
      name: name.trim().slice(0, maxDashboardName),
      icon: (typeof icon === 'string' && normalizeIconReference(icon)) || defaultDashboardIcon,
      widgets: parseWidgetList(widgets, findWidget),
    };
  }
}

export function parseWidgetList(value: unknown, findWidget: FindWidget): PlacedWidget[] {
  return takeUnique(
    value,
    maxPlacedWidgets,
    placedWidgetKey,
    ({ widget, option, w, h, actions }) => {
      if (typeof widget !== 'string') return null;
      // Keep unknown widgets: another device may have a newer version of Ostrel that can show them.
      const definition = findWidget(widget);
      if (definition?.perOption && !isOption(option)) return null;
      const canHaveOption = !definition || definition.perOption;
      return {
        widget,
        ...(canHaveOption && isOption(option) && { option }),
        w: isWidgetWidth(w) ? w : (definition?.w ?? 12),
        ...(isWidgetRows(h) && { h }),
        ...(typeof actions === 'boolean' && { actions }),
      };
    },
  );
}

/** The first `limit` valid entries of a list, without duplicate keys. */
function takeUnique<Item>(
  list: unknown,
  limit: number,
  keyOf: (item: Item) => string,
  read: (entry: Record<string, unknown>) => Item | null,
): Item[] {
  const taken = new Map<string, Item>();
  for (const entry of Array.isArray(list) ? list : []) {
    const item = isRecord(entry) ? read(entry) : null;
    if (item && !taken.has(keyOf(item))) taken.set(keyOf(item), item);
    if (taken.size === limit) break;
  }
  return [...taken.values()];
}

function isOption(value: unknown): value is string {
  return typeof value === 'string' && value.length >= 1 && value.length <= maxOption;
}

function isWidgetRows(value: unknown): value is number {
  return (
    Number.isInteger(value) && Number(value) >= minWidgetRows && Number(value) <= maxWidgetRows
  );
}
