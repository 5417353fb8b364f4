import { memo, useLayoutEffect, useState } from 'react';
import { createPortal } from 'react-dom';
import { classes } from '#/ui/kit/classes.ts';
import { isWidgetWidth, type PlacedWidget, placedWidgetKey } from '../dashboards.ts';
import { useWidgetRegistry } from '../widgetRegistry.ts';
import styles from './EditableWidget.module.css';
import { widthLabel } from './gridRules.ts';
import { ResizeHandle, type ResizeHandleProps } from './ResizeHandle.tsx';
import { WidgetConfigBar } from './WidgetConfigBar.tsx';
import type { GridPreview, WidgetGridProps } from './WidgetGrid.tsx';

interface EditableWidgetProps extends Pick<WidgetGridProps, 'onChange' | 'onRemove'> {
  grid: HTMLElement;
  placed: PlacedWidget;
  name: string;
  /** The id of the text that explains how to move a widget with the keyboard. */
  instructions: string;
  phone: boolean;
  /** Whether it is being moved. */
  held: boolean;
  selected: boolean;
  /** Selects the widget with this key, or deselects it if it is selected. */
  onSelect: (key: string) => void;
  onPreview: (preview: GridPreview) => void;
  onResizing: (resizing: boolean) => void;
}

/** The controls over a widget in edit mode: the surface to drag it by, its handles and its settings. */
export const EditableWidget = memo(function EditableWidget({
  grid,
  placed,
  name,
  instructions,
  phone,
  held,
  selected,
  onSelect,
  onChange,
  onRemove,
  onPreview,
  onResizing,
}: EditableWidgetProps) {
  const definition = useWidgetRegistry().find(placed.widget);
  const [resized, setResized] = useState<PlacedWidget | null>(null);
  const key = placedWidgetKey(placed);
  const place = usePlaceOf(key, grid);
  const rowsOf = ({ h }: PlacedWidget) => h ?? definition?.h ?? 0;

  const handle = (edge: ResizeHandleProps['edge']) => (
    <ResizeHandle
      name={name}
      edge={edge}
      value={edge === 'bottom' ? rowsOf(placed) : placed.w}
      onChange={(size) => onChange(key, (widget) => resizedWidget(widget, edge, size))}
      onPreview={(size) => {
        const next = size === null ? undefined : resizedWidget(placed, edge, size);
        setResized(next ?? null);
        onPreview(next ? { resized: next } : {});
      }}
      onResizing={(resizing) => {
        if (!resizing) setResized(null);
        onResizing(resizing);
      }}
    />
  );

  if (!place) return null;
  return createPortal(
    <>
      {/* Covers the widget: drag it to move the widget, press it to configure the widget. */}
      <button
        type="button"
        aria-label={`Move ${name}`}
        aria-roledescription="draggable"
        aria-describedby={instructions}
        aria-pressed={held || undefined}
        aria-expanded={selected}
        className={classes(styles.surface, selected && styles.selected, held && styles.held)}
        onClick={() => onSelect(key)}
      />
      {!phone && (
        <>
          {handle('left')}
          {handle('right')}
          {definition?.height && handle('bottom')}
        </>
      )}
      {resized && (
        <p role="status" className={styles.size}>
          {widthLabel(resized.w)} wide · {rowsOf(resized)} rows minimum
        </p>
      )}
      {selected && (
        <WidgetConfigBar
          placed={placed}
          name={name}
          phone={phone}
          onChange={(change) => onChange(key, change)}
          onRemove={() => {
            onSelect(key);
            onRemove(key);
          }}
        />
      )}
    </>,
    place,
  );
});

/** The element of a widget on the grid; null until the grid has rendered it. */
function usePlaceOf(widget: string, grid: HTMLElement): Element | null {
  const [place, setPlace] = useState<Element | null>(null);
  useLayoutEffect(() => {
    setPlace(grid.querySelector(`[data-widget="${CSS.escape(widget)}"]`));
  }, [grid, widget]);
  return place;
}

function resizedWidget(
  placed: PlacedWidget,
  edge: ResizeHandleProps['edge'],
  size: number,
): PlacedWidget {
  if (edge === 'bottom') return { ...placed, h: size };
  return isWidgetWidth(size) ? { ...placed, w: size } : placed;
}
