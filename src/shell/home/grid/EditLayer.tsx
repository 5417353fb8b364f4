/*
 * Coordinates edit mode for the whole grid: which widget is selected, held or being resized. Each
 * `EditableWidget` gets these as flags and reports back through callbacks, while
 * `useMovingWidgets` handles the moves. Unfinished moves and resizes go to the grid through
 * `onPreview`; lasting changes go through `onChange`, `onRemove` and `onReorder`.
 */
import { memo, useCallback, useEffect, useId, useState } from 'react';
import { createPortal } from 'react-dom';
import { classes } from '#/ui/kit/classes.ts';
import type { DeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { placedWidgetKey } from '../dashboards.ts';
import { usePlacedWidgetName } from '../PlacedWidgetView.tsx';
import { EditableWidget } from './EditableWidget.tsx';
import styles from './EditLayer.module.css';
import { useMovingWidgets } from './useMovingWidgets.ts';
import type { GridPreview, WidgetGridProps } from './WidgetGrid.tsx';

interface EditLayerProps extends Omit<WidgetGridProps, 'editing'> {
  grid: HTMLElement;
  device: DeviceClass;
  onPreview: (preview: GridPreview) => void;
}

/** The controls that edit mode puts over the widgets, which remain unchanged underneath. */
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
  // The key of the widget whose settings are open, so at most one is open at a time.
  const [selected, setSelected] = useState<string | null>(null);
  const [isResizing, setResizing] = useState(false);
  // The functional update needs no dependencies, so the callback stays the same and does not
  // defeat the `memo` of `EditableWidget`.
  const toggle = useCallback(
    (key: string) => setSelected((current) => (current === key ? null : key)),
    [],
  );
  const instructions = useId();
  const { heldKey, said } = useMovingWidgets({
    grid,
    widgets,
    device,
    nameOf,
    // Closes the settings for good when a move starts. A resize only hides them, and they return
    // when it ends.
    onStart: () => setSelected(null),
    onPreview,
    onReorder,
  });
  // Withdraws any preview when edit mode ends, even in the middle of a drag, so the grid does not
  // keep showing it.
  useEffect(() => () => onPreview({}), [onPreview]);
  useEffect(() => {
    // The controls are rendered into the `data-widget` elements, so using them does not count as
    // outside. Neither does pressing another widget, whose own click then takes over the
    // selection.
    const clearOutside = ({ target }: Event) => {
      if (target instanceof Element && !target.closest('[data-widget]')) setSelected(null);
    };
    document.addEventListener('pointerdown', clearOutside);
    // The settings could cover the newly focused element.
    document.addEventListener('focusin', clearOutside);
    return () => {
      document.removeEventListener('pointerdown', clearOutside);
      document.removeEventListener('focusin', clearOutside);
    };
  }, []);

  return (
    <>
      {widgets.length > 0 && device !== 'mobile' && (
        <div
          className={classes(styles.guides, (heldKey || isResizing) && styles.shown)}
          aria-hidden="true"
        />
      )}
      {widgets.map((placed) => {
        // Also the value of the `data-widget` attribute by which `EditableWidget` finds its
        // element, and the key that every callback reports.
        const key = placedWidgetKey(placed);
        return (
          <EditableWidget
            key={key}
            grid={grid}
            placed={placed}
            name={nameOf(placed)}
            instructions={instructions}
            phone={device === 'mobile'}
            held={heldKey === key}
            selected={selected === key && !heldKey && !isResizing}
            onSelect={toggle}
            onChange={onChange}
            onRemove={onRemove}
            onPreview={onPreview}
            onResizing={setResizing}
          />
        );
      })}
      {/* Rendered outside the page, so that a dialog can make the whole page inert. */}
      {createPortal(
        <>
          <p id={instructions} hidden>
            Press Space to pick up a widget, arrow keys to move, Space to drop, and Escape to
            cancel. Press Enter to configure.
          </p>
          <p ref={said} role="status" aria-live="assertive" className="visuallyHidden" />
        </>,
        document.body,
      )}
    </>
  );
});
