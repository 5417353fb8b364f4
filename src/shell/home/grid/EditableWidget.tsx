import { useDraggable } from '@dnd-kit/core';
import { type KeyboardEvent, useState } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import type { DeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { isWidgetWidth, type PlacedWidget, placedWidgetKey } from '../dashboards.ts';
import { useWidgetRegistry } from '../widgetRegistry.ts';
import styles from './EditableWidget.module.css';
import { widthLabel } from './gridRules.ts';
import { ResizeHandle } from './ResizeHandle.tsx';
import { WidgetConfigBar } from './WidgetConfigBar.tsx';

export interface EditableWidgetProps {
  placed: PlacedWidget;
  name: string;
  device: DeviceClass;
  selected: boolean;
  /** The widget was pressed. */
  onSelect: () => void;
  onChange: (change: (placed: PlacedWidget) => PlacedWidget) => void;
  onRemove: () => void;
  /** Given the widget at the size it would have; null when it stays as it was. */
  onPreview: (resized: PlacedWidget | null) => void;
  onResizing: (resizing: boolean) => void;
}

/** What lies over one widget in edit mode: its surface to hold, its handles and its settings. */
export function EditableWidget({
  placed,
  name,
  device,
  selected,
  onSelect,
  onChange,
  onRemove,
  onPreview,
  onResizing,
}: EditableWidgetProps) {
  const { attributes, listeners, setNodeRef, isDragging } = useDraggable({
    id: placedWidgetKey(placed),
  });
  const definition = useWidgetRegistry().find(placed.widget);
  const [resized, setResized] = useState<PlacedWidget | null>(null);
  const phone = device === 'mobile';

  const pressKey = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || isDragging) return listeners?.onKeyDown?.(event);
    event.preventDefault();
    onSelect();
  };

  const handle = (edge: 'left' | 'right' | 'bottom') => {
    const resize = (value: number) => (widget: PlacedWidget) => resizedWidget(widget, edge, value);
    return (
      <ResizeHandle
        name={name}
        edge={edge}
        value={edge === 'bottom' ? rowsOf(placed) : placed.w}
        onChange={(value) => onChange(resize(value))}
        onPreview={(value) => {
          const next = value === null ? null : resize(value)(placed);
          setResized(next);
          onPreview(next);
        }}
        onResizing={onResizing}
      />
    );
  };
  const rowsOf = ({ h }: PlacedWidget) => h ?? definition?.h ?? 0;

  return (
    <>
      <button
        type="button"
        ref={setNodeRef}
        {...attributes}
        {...listeners}
        aria-label={`Move ${name}`}
        aria-expanded={selected}
        className={classes(styles.surface, selected && styles.selected)}
        onClick={onSelect}
        onKeyDown={pressKey}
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
          onChange={onChange}
          onRemove={onRemove}
        />
      )}
    </>
  );
}

function resizedWidget(
  placed: PlacedWidget,
  edge: 'left' | 'right' | 'bottom',
  value: number,
): PlacedWidget {
  if (edge === 'bottom') return { ...placed, h: value };
  return isWidgetWidth(value) ? { ...placed, w: value } : placed;
}
