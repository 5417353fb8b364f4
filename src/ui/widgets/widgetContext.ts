import { createContext, useContext } from 'react';

/** What a placed widget provides to its content. */
export interface WidgetPlacement {
  /** The widget's title here; a widget for one item is named after the item. */
  name: string;
  /** The item chosen for the widget, if it needs one. */
  option?: string | undefined;
  /** Whether quick actions are shown. */
  actions: boolean;
  /** The height that the content is designed for, in pixels: reserved until it has been shown here. */
  usualHeight?: number | undefined;
  /** Widget rows beyond the height that the content is designed for. */
  extraRows: number;
}

export const WidgetContext = createContext<WidgetPlacement>({
  name: '',
  actions: true,
  extraRows: 0,
});

/** The height of one widget row, including its gap. */
export const widgetRowUnit = 64;

/** How many entries a list widget shows: its default, and one more for each extra row. */
export function useWidgetRows(rows: number): number {
  return rows + useContext(WidgetContext).extraRows;
}
