import { createContext, useContext } from 'react';

/** What one placed widget tells its content. */
export interface WidgetPlacement {
  /** The widget's title here; a per-option widget is named after its option. */
  name: string;
  /** The chosen thing of a per-option widget. */
  option?: string | undefined;
  /** Whether quick actions are shown. */
  actions: boolean;
  /** What the content is designed for, in pixels: its room until it has been seen here. */
  usualHeight?: number | undefined;
  /** Widget rows beyond the height that the content is designed for. */
  extraRows: number;
}

export const WidgetContext = createContext<WidgetPlacement>({
  name: '',
  actions: true,
  extraRows: 0,
});

/** The height of one widget row with its gap. */
export const widgetRowUnit = 64;

/** How many entries a list widget shows: its own number, and one more for each extra row. */
export function useWidgetRows(rows: number): number {
  return rows + useContext(WidgetContext).extraRows;
}
