import { DndContext, DragOverlay } from '@dnd-kit/core';
import {
  memo,
  type ReactNode,
  useCallback,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { createPortal } from 'react-dom';
import type { DeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { placedWidgetKey } from '../dashboards.ts';
import { usePlacedWidgetName } from '../PlacedWidgetView.tsx';
import { EditableWidget } from './EditableWidget.tsx';
import styles from './EditLayer.module.css';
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
  const { copy, dragAndDrop } = useMovingWidgets({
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
    const clearOutside = ({ target }: PointerEvent) => {
      if (target instanceof Element && !target.closest('[data-widget]')) setSelected(null);
    };
    document.addEventListener('pointerdown', clearOutside);
    return () => document.removeEventListener('pointerdown', clearOutside);
  }, []);

  return (
    <DndContext {...dragAndDrop}>
      {(copy || isResizing) && device !== 'mobile' && (
        <div className={styles.guides} aria-hidden="true" />
      )}
      {widgets.map((placed) => {
        const key = placedWidgetKey(placed);
        return (
          <OverWidget key={key} grid={grid} widget={key}>
            <EditableWidget
              placed={placed}
              name={nameOf(placed)}
              phone={device === 'mobile'}
              selected={selected === key && !copy && !isResizing}
              onSelect={toggle}
              onChange={onChange}
              onRemove={onRemove}
              onPreview={onPreview}
              onResizing={setResizing}
            />
          </OverWidget>
        );
      })}
      <DragOverlay dropAnimation={null}>{copy && <DrawnCopy of={copy} />}</DragOverlay>
    </DndContext>
  );
});

/** Draws into the place of one widget. */
function OverWidget({
  grid,
  widget,
  children,
}: {
  grid: HTMLElement;
  widget: string;
  children: ReactNode;
}) {
  const [place, setPlace] = useState<Element | null>(null);
  useLayoutEffect(() => {
    setPlace(grid.querySelector(`[data-widget="${CSS.escape(widget)}"]`) ?? null);
  }, [grid, widget]);
  return place && createPortal(children, place);
}

/** The moved widget as it was drawn, so that its content isn't drawn and read a second time. */
function DrawnCopy({ of: drawn }: { of: Node }) {
  const frame = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => frame.current?.replaceChildren(drawn), [drawn]);
  return <div ref={frame} className={styles.copy} aria-hidden="true" inert />;
}
