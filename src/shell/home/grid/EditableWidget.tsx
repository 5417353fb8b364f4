import { useDraggable } from '@dnd-kit/core';
import { type KeyboardEvent, memo, useState } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import { isWidgetWidth, type PlacedWidget, placedWidgetKey } from '../dashboards.ts';
import { useWidgetRegistry } from '../widgetRegistry.ts';
import styles from './EditableWidget.module.css';
import { widthLabel } from './gridRules.ts';
import { ResizeHandle, type ResizeHandleProps } from './ResizeHandle.tsx';
import { WidgetConfigBar } from './WidgetConfigBar.tsx';
import type { GridPreview, WidgetGridProps } from './WidgetGrid.tsx';

export interface EditableWidgetProps extends Pick<WidgetGridProps, 'onChange' | 'onRemove'> {
  placed: PlacedWidget;
  name: string;
  phone: boolean;
  selected: boolean;
  /** Selects the widget with this key; the selected one is let go. */
  onSelect: (key: string) => void;
  onPreview: (preview: GridPreview) => void;
  onResizing: (resizing: boolean) => void;
}

/** What lies over one widget in edit mode: its surface to hold, its handles and its settings. */
export const EditableWidget = memo(function EditableWidget({
  placed,
  name,
  phone,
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

  return (
    <>
      <MoveSurface widget={key} name={name} selected={selected} onSelect={onSelect} />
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
    </>
  );
});

/** Covers the widget: hold it to move the widget, press it to configure it. */
function MoveSurface({
  widget,
  name,
  selected,
  onSelect,
}: Pick<EditableWidgetProps, 'name' | 'selected' | 'onSelect'> & { widget: string }) {
  const { attributes, listeners, setNodeRef, isDragging } = useDraggable({ id: widget });

  const pressKey = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || isDragging) return listeners?.onKeyDown?.(event);
    event.preventDefault();
    onSelect(widget);
  };

  return (
    <button
      type="button"
      ref={setNodeRef}
      {...attributes}
      {...listeners}
      aria-label={`Move ${name}`}
      aria-expanded={selected}
      className={classes(
        styles.surface,
        selected && styles.selected,
        isDragging && styles.dragging,
      )}
      onClick={() => onSelect(widget)}
      onKeyDown={pressKey}
    />
  );
}

function resizedWidget(
  placed: PlacedWidget,
  edge: ResizeHandleProps['edge'],
  size: number,
): PlacedWidget {
  if (edge === 'bottom') return { ...placed, h: size };
  return isWidgetWidth(size) ? { ...placed, w: size } : placed;
}
