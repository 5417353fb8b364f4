import type { DeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { widgetRowUnit } from '#/ui/widgets/widgetContext.ts';
import { maxWidgetRows, minWidgetRows, type WidgetWidth, widgetWidths } from '../dashboards.ts';

export const gridColumns = 12;
/** In px: the height of one grid row. */
const gridRowUnit = 8;
/** In px: the gap between columns, and below each widget. */
export const gridGap = 16;
const gridUnitsPerWidgetRow = widgetRowUnit / gridRowUnit;

const widthLabels: Readonly<Record<number, string>> = { 4: '⅓', 6: '½', 8: '⅔', 12: 'Full' };

export function widthLabel(width: number): string {
  return widthLabels[width] ?? '';
}

/** The number of grid columns that a widget spans on this device. */
export function columnSpan(width: WidgetWidth, device: DeviceClass): number {
  if (device === 'mobile') return gridColumns;
  if (device === 'tablet') return width <= 6 ? 6 : gridColumns;
  return width;
}

export function gridRowsForHeight(height: number): number {
  return Math.max(1, Math.ceil((height + gridGap) / gridRowUnit));
}

export function widgetRowsForHeight(height: number): number {
  return Math.max(1, Math.ceil((height + gridGap) / widgetRowUnit));
}

/** A widget is as high as its content, but at least as high as the number of widget rows set by the user. */
export function gridRowSpan(contentRows: number, minRows = 0): number {
  return Math.max(contentRows, minRows * gridUnitsPerWidgetRow);
}

export function nearestWidth(columns: number): WidgetWidth {
  if (columns <= 5) return 4;
  if (columns <= 7) return 6;
  return columns < 10 ? 8 : 12;
}

/** The next smaller or larger width, if there is one. */
export function stepWidth(width: number, step: -1 | 1): number {
  const widths: readonly number[] = widgetWidths;
  return widths[widths.indexOf(width) + step] ?? width;
}

export function nearestRows(rows: number): number {
  return Math.min(maxWidgetRows, Math.max(minWidgetRows, Math.round(rows)));
}
