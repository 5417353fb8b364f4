import { type CSSProperties, memo, useState } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import { type DeviceClass, useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { useFramesToWait } from '#/ui/page/AFrameLater.tsx';
import { lazyScreen } from '#/ui/page/lazyScreen.tsx';
import { OverPage } from '#/ui/page/OverPage.tsx';
import { widgetRowUnit } from '#/ui/widgets/widgetContext.ts';
import { useDashboardEditing } from '../dashboardEditing.ts';
import { type PlacedWidget, placedWidgetKey } from '../dashboards.ts';
import { PlacedWidgetView } from '../PlacedWidgetView.tsx';
import { columnSpan, gridGap } from './gridRules.ts';
import { useWidgetRowSpan } from './useWidgetRowSpan.ts';
import styles from './WidgetGrid.module.css';

// What moves and resizes widgets is fetched apart: Home shows without it.
const EditLayer = lazyScreen(async () => (await import('./EditLayer.tsx')).EditLayer);

export interface WidgetGridProps {
  /** In the order in which the grid places them. */
  widgets: readonly PlacedWidget[];
  editing: boolean;
  onChange: (key: string, change: (placed: PlacedWidget) => PlacedWidget) => void;
  onRemove: (key: string) => void;
  /** Given the keys in their new order. */
  onReorder: (keys: string[]) => void;
}

/** How the grid looks while the user holds a widget, before anything has changed. */
export interface GridPreview {
  /** The keys in the order they would have. */
  order?: readonly string[];
  /** A widget at the size it would have. */
  resized?: PlacedWidget;
}

/** The placed widgets on their grid. In edit mode a layer over them moves, resizes and removes. */
export function WidgetGrid({ widgets, editing, onChange, onRemove, onReorder }: WidgetGridProps) {
  const device = useDeviceClass();
  const { setEditing } = useDashboardEditing();
  const [grid, setGrid] = useState<HTMLDivElement | null>(null);
  const [preview, setPreview] = useState<GridPreview>({});
  const [previewed, setPreviewed] = useState(widgets);
  if (previewed !== widgets) {
    // The list has changed: the preview has done its work.
    setPreviewed(widgets);
    setPreview({});
  }
  const { order, resized } = preview;
  const arrived = useArrivingWidgets(widgets);

  return (
    <div
      ref={setGrid}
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
            order={order ? order.indexOf(key) : index}
            editing={editing}
          />
        );
      })}
    </div>
  );
}

const widgetsAFrame = 6;

/** A dashboard that is opened shows its top at once, and the rest over the next frames. */
function useArrivingWidgets(widgets: readonly PlacedWidget[]): readonly PlacedWidget[] {
  const frames = Math.floor(widgets.length / widgetsAFrame);
  const toWait = useFramesToWait(frames);
  return toWait > 0 ? widgets.slice(0, Math.max(1, frames - toWait + 1) * widgetsAFrame) : widgets;
}

interface StaticWidgetProps {
  placed: PlacedWidget;
  device: DeviceClass;
  order: number;
  /** In edit mode the widget itself takes no input. */
  editing: boolean;
}

const StaticWidget = memo(function StaticWidget({
  placed,
  device,
  order,
  editing,
}: StaticWidgetProps) {
  const phone = device === 'mobile';
  const minRows = phone ? undefined : placed.h;
  const [content, rowSpan] = useWidgetRowSpan(minRows, phone);
  const style: CSSProperties & { '--widget-min-height'?: string } = {
    order,
    gridColumn: `span ${columnSpan(placed.w, device)}`,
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
