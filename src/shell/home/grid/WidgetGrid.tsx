import { type CSSProperties, memo, useCallback, useEffect, useMemo, useState } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import { type DeviceClass, useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { useFramesToWait } from '#/ui/page/AFrameLater.tsx';
import { lazyScreen } from '#/ui/page/lazyScreen.tsx';
import { OverPage } from '#/ui/page/OverPage.tsx';
import { useAtRest } from '#/ui/page/rest.ts';
import { useFirstHeights } from '#/ui/page/rooms.ts';
import { widgetRowUnit } from '#/ui/widgets/widgetContext.ts';
import { useDashboardEditing } from '../dashboardEditing.ts';
import { type PlacedWidget, placedWidgetKey } from '../dashboards.ts';
import { PlacedWidgetView } from '../PlacedWidgetView.tsx';
import { columnSpan, gridColumns, gridGap } from './gridRules.ts';
import { useWidgetRowSpan } from './useWidgetRowSpan.ts';
import styles from './WidgetGrid.module.css';

// The code for moving and resizing is fetched separately, as Home can be shown without it.
const EditLayer = lazyScreen(async () => (await import('./EditLayer.tsx')).EditLayer);

export interface WidgetGridProps {
  /** In the order in which they are placed on the grid. */
  widgets: readonly PlacedWidget[];
  editing: boolean;
  onChange: (key: string, change: (placed: PlacedWidget) => PlacedWidget) => void;
  onRemove: (key: string) => void;
  /** Called with the keys in their new order. */
  onReorder: (keys: string[]) => void;
}

/** The state of the grid while the user drags a widget or a handle, before anything is changed. */
export interface GridPreview {
  /** The keys in the order that a drop would give them. */
  order?: readonly string[];
  /** The widget at the size that a drop would give it. */
  resized?: PlacedWidget;
}

/** The grid of placed widgets. In edit mode, a layer over them lets the user move, resize and remove them. */
export function WidgetGrid({ widgets, editing, onChange, onRemove, onReorder }: WidgetGridProps) {
  const device = useDeviceClass();
  const { setEditing } = useDashboardEditing();
  const [grid, setGrid] = useState<HTMLDivElement | null>(null);
  const [preview, setPreview] = useState<GridPreview>({});
  const [previewed, setPreviewed] = useState(widgets);
  if (previewed !== widgets) {
    // The list has changed, so the preview is no longer needed.
    setPreviewed(widgets);
    setPreview({});
  }
  const { order, resized } = preview;
  const arrived = useArrivingWidgets(widgets);
  // They change once, on the first visit: not while the user presses something.
  const { atRest: heights, area } = useAtRest(useFirstHeights());
  const places = useKeptPlaces(grid, editing ? undefined : arrived, device, heights);
  const ref = useCallback(
    (element: HTMLDivElement | null) => {
      setGrid(element);
      return area(element);
    },
    [area],
  );

  return (
    <div
      ref={ref}
      className={classes(
        styles.grid,
        device === 'mobile' && styles.phone,
        editing && styles.editing,
      )}
    >
      {editing && grid && (
        <OverPage onClose={() => setEditing(false)}>
          <EditLayer
            grid={grid}
            widgets={widgets}
            device={device}
            onPreview={setPreview}
            onChange={onChange}
            onRemove={onRemove}
            onReorder={onReorder}
          />
        </OverPage>
      )}
      {(editing ? widgets : arrived).map((placed, index) => {
        const key = placedWidgetKey(placed);
        return (
          <StaticWidget
            key={key}
            placed={resized && placedWidgetKey(resized) === key ? resized : placed}
            device={device}
            order={order ? order.indexOf(key) : (places?.[index]?.order ?? index)}
            column={places?.[index]?.column}
            editing={editing}
          />
        );
      })}
    </div>
  );
}

const widgetsAFrame = 6;

/** When a dashboard opens, its top is rendered at once, and the rest over the next frames. */
function useArrivingWidgets(widgets: readonly PlacedWidget[]): readonly PlacedWidget[] {
  const frames = Math.floor(widgets.length / widgetsAFrame);
  const toWait = useFramesToWait(frames);
  const count = toWait > 0 ? Math.max(1, frames - toWait + 1) * widgetsAFrame : widgets.length;
  // Memoised, as a new array at every render would cause an endless loop in `useKeptPlaces`.
  return useMemo(() => widgets.slice(0, count), [widgets, count]);
}

interface KeptPlace {
  /** Starts at 1. */
  column: number;
  /** The order in which the widgets are placed, from top to bottom. */
  order: number;
}

/**
 * The initial place of each widget. If a widget's height then changes, only those below it move: none
 * changes its column or jumps over another. After an edit, and when guessed heights have become real, all
 * are placed again.
 */
function useKeptPlaces(
  grid: HTMLElement | null,
  widgets: readonly PlacedWidget[] | undefined,
  device: DeviceClass,
  heights: unknown,
): readonly KeptPlace[] | undefined {
  const layout = useMemo(() => ({ widgets, device, heights }), [widgets, device, heights]);
  const [kept, setKept] = useState<{ layout: object; places: KeptPlace[] }>();
  useEffect(() => {
    if (!grid || !widgets || device === 'mobile') return;
    // Only now are the widgets measured, if the window was as narrow as a phone.
    const frame = requestAnimationFrame(() => {
      const step = (grid.clientWidth + gridGap) / gridColumns;
      const corners = [...grid.querySelectorAll<HTMLElement>('[data-widget]')].map((widget) => ({
        column: Math.round(widget.offsetLeft / step) + 1,
        top: widget.offsetTop,
      }));
      const byTop = corners.toSorted(
        (one, other) => one.top - other.top || one.column - other.column,
      );
      const places = corners.map((corner) => ({ ...corner, order: byTop.indexOf(corner) }));
      setKept({ layout, places });
    });
    return () => cancelAnimationFrame(frame);
  }, [grid, widgets, device, layout]);
  return kept?.layout === layout ? kept.places : undefined;
}

interface StaticWidgetProps {
  placed: PlacedWidget;
  device: DeviceClass;
  order: number;
  column: number | undefined;
  /** In edit mode, the widget itself is inert. */
  editing: boolean;
}

const StaticWidget = memo(function StaticWidget({
  placed,
  device,
  order,
  column,
  editing,
}: StaticWidgetProps) {
  const phone = device === 'mobile';
  const minRows = phone ? undefined : placed.h;
  const [content, rowSpan] = useWidgetRowSpan(minRows, phone);
  const style: CSSProperties & { '--widget-min-height'?: string } = {
    order,
    gridColumn: `${column ?? 'auto'} / span ${columnSpan(placed.w, device)}`,
    ...(rowSpan && { gridRow: `span ${rowSpan}` }),
    ...(minRows && { '--widget-min-height': `${minRows * widgetRowUnit - gridGap}px` }),
  };
  return (
    <div data-widget={placedWidgetKey(placed)} className={styles.widget} style={style}>
      <div ref={content} className={styles.content} inert={editing}>
        <PlacedWidgetView placed={placed} phone={phone} />
      </div>
    </div>
  );
});
