import { DndContext, DragOverlay } from '@dnd-kit/core';
import { memo, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { classes } from '#/ui/kit/classes.ts';
import type { DeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { placedWidgetKey } from '../dashboards.ts';
import { usePlacedWidgetName } from '../PlacedWidgetView.tsx';
import { EditableWidget } from './EditableWidget.tsx';
import styles from './EditLayer.module.css';
import { Holdable } from './Holdable.tsx';
import { useMovingWidgets } from './useMovingWidgets.ts';
import type { GridPreview, WidgetGridProps } from './WidgetGrid.tsx';

export interface EditLayerProps extends Omit<WidgetGridProps, 'editing'> {
  grid: HTMLElement;
  device: DeviceClass;
  onPreview: (preview: GridPreview) => void;
}

/** What edit mode lays over the widgets. The widgets themselves stay as they are underneath. */
export const EditLayer = memo(function EditLayer({
  grid,
  widgets,
  device,
  onPreview,
  onChange,
  onRemove,
  onReorder,
}: EditLayerProps) {
  const nameOf = usePlacedWidgetName();
  const [selected, setSelected] = useState<string | null>(null);
  const [isResizing, setResizing] = useState(false);
  const toggle = useCallback(
    (key: string) => setSelected((current) => (current === key ? null : key)),
    [],
  );
  const { held, dragAndDrop } = useMovingWidgets({
    grid,
    widgets,
    device,
    nameOf,
    onStart: () => setSelected(null),
    onPreview,
    onReorder,
  });
  useEffect(() => () => onPreview({}), [onPreview]);
  useEffect(() => {
    const clearOutside = ({ target }: Event) => {
      if (target instanceof Element && !target.closest('[data-widget]')) setSelected(null);
    };
    document.addEventListener('pointerdown', clearOutside);
    // The settings would cover what the keyboard has gone on to.
    document.addEventListener('focusin', clearOutside);
    return () => {
      document.removeEventListener('pointerdown', clearOutside);
      document.removeEventListener('focusin', clearOutside);
    };
  }, []);

  return (
    <DndContext {...dragAndDrop}>
      {widgets.length > 0 && device !== 'mobile' && (
        <div
          className={classes(styles.guides, (held || isResizing) && styles.shown)}
          aria-hidden="true"
        />
      )}
      <Holdable>
        {widgets.map((placed) => {
          const key = placedWidgetKey(placed);
          return (
            <EditableWidget
              key={key}
              grid={grid}
              placed={placed}
              name={nameOf(placed)}
              phone={device === 'mobile'}
              held={held?.key === key}
              selected={selected === key && !held && !isResizing}
              onSelect={toggle}
              onChange={onChange}
              onRemove={onRemove}
              onPreview={onPreview}
              onResizing={setResizing}
            />
          );
        })}
      </Holdable>
      {createPortal(
        <DragOverlay dropAnimation={null}>
          {held?.copy && <DrawnCopy of={held.copy} />}
        </DragOverlay>,
        document.body,
      )}
    </DndContext>
  );
});

/** The moved widget as it was drawn, so that its content isn't drawn and read a second time. */
function DrawnCopy({ of: drawn }: { of: Node }) {
  const frame = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => frame.current?.replaceChildren(drawn), [drawn]);
  return <div ref={frame} className={styles.copy} aria-hidden="true" inert />;
}
