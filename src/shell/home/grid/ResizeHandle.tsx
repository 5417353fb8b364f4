/*
 * Turns drags and key presses on a widget's edge into a new width or minimum height. A `Side`
 * holds what differs between the two, so the handlers are the same for every edge. A drag runs
 * from `start` through `move` to `end`: it measures the widget once, previews each new step and
 * reports a change only on release. Keys skip the preview and call `onChange` directly.
 */
import { type KeyboardEvent, type PointerEvent, useRef, useState } from 'react';
import { fingerSurface } from '#/ui/gestures/fingerSurface.ts';
import { widgetRowUnit } from '#/ui/widgets/widgetContext.ts';
import { maxWidgetRows, minWidgetRows } from '../dashboards.ts';
import {
  gridColumns,
  gridGap,
  nearestRows,
  nearestWidth,
  stepWidth,
  widgetRowsForHeight,
  widthLabel,
} from './gridRules.ts';
import styles from './ResizeHandle.module.css';

export interface ResizeHandleProps {
  /** The widget's name. */
  name: string;
  edge: 'left' | 'right' | 'bottom';
  /** The width in columns, or for the bottom edge the minimum height in widget rows. */
  value: number;
  onChange: (value: number) => void;
  /** Called with the value that a drop would set; null if it would not change. */
  onPreview: (value: number | null) => void;
  onResizing: (resizing: boolean) => void;
}

/** One edge of a widget as a slider, for pointer, touch and keyboard. */
export function ResizeHandle({
  name,
  edge,
  value,
  onChange,
  onPreview,
  onResizing,
}: ResizeHandleProps) {
  const side = edge === 'bottom' ? height : width;
  // Null when no drag is under way. A ref rather than state, so that each event sees what the
  // previous one wrote without waiting for a render.
  const pull = useRef<Pull | null>(null);
  const [preview, setPreview] = useState<number | null>(null);
  const shown = preview ?? value;

  const start = (event: PointerEvent<HTMLDivElement>) => {
    const widget = event.currentTarget.closest<HTMLElement>('[data-widget]');
    if (event.button !== 0 || !widget) return;
    event.preventDefault();
    event.currentTarget.focus();
    // Keeps the move and release events coming to the handle when the pointer leaves it.
    event.currentTarget.setPointerCapture(event.pointerId);
    // `last` stays null until the first move, so a press without a move changes nothing.
    pull.current = { x: event.clientX, y: event.clientY, last: null, ...side.measure(widget) };
    onResizing(true);
  };

  const move = (event: PointerEvent) => {
    if (!pull.current) return;
    const { x, y, size, unit, last } = pull.current;
    // Positive when the widget grows, so the left edge counts movement to the left.
    const distance = {
      left: x - event.clientX,
      right: event.clientX - x,
      bottom: event.clientY - y,
    }[edge];
    // With a unit of 100 px, a start at 6 columns and a pull of 190 px outwards, `nearest` gets
    // 7.9.
    const next = side.nearest(size + distance / unit);
    if (next === last) return;
    pull.current.last = next;
    setPreview(next);
    onPreview(next);
  };

  // A release is followed by the loss of the pointer capture, which calls this again. Clearing
  // `pull` first makes that second call do nothing, so it cannot cancel the change.
  const end = (keep: boolean) => {
    if (!pull.current) return;
    const { last } = pull.current;
    pull.current = null;
    setPreview(null);
    onResizing(false);
    if (keep && last !== null && last !== value) onChange(last);
    else onPreview(null);
  };

  const pressKey = (event: KeyboardEvent) => {
    // Keys that the side does not list give undefined and keep their normal effect, such as Tab.
    const next = side.keys(value)[event.key];
    if (next === undefined) return;
    // Stops the arrow keys, Home and End from scrolling the page, even at a limit where the value
    // stays the same.
    event.preventDefault();
    if (next !== value) onChange(next);
  };

  return (
    <div
      ref={fingerSurface}
      role="slider"
      tabIndex={0}
      className={styles[edge]}
      aria-label={`${edge === 'bottom' ? 'Height' : `Width (${edge} edge)`} of ${name}`}
      aria-orientation={edge === 'bottom' ? 'vertical' : 'horizontal'}
      aria-valuemin={side.min}
      aria-valuemax={side.max}
      aria-valuenow={shown}
      aria-valuetext={side.text(shown)}
      onPointerDown={start}
      onPointerMove={move}
      onPointerUp={() => end(true)}
      onPointerCancel={() => end(false)}
      onLostPointerCapture={() => end(false)}
      onKeyDown={pressKey}
    />
  );
}

/** A drag of a handle: its start position, the size at the start, and the number of pixels per step. */
interface Pull {
  x: number;
  y: number;
  size: number;
  unit: number;
  /** The latest value, as the user may release the handle before it has been rendered. */
  last: number | null;
}

interface Side {
  min: number;
  max: number;
  text: (size: number) => string;
  nearest: (size: number) => number;
  measure: (widget: HTMLElement) => Pick<Pull, 'size' | 'unit'>;
  keys: (size: number) => Readonly<Record<string, number>>;
}

const width: Side = {
  min: 4,
  max: 12,
  text: (columns) => `${widthLabel(columns)} width`,
  nearest: nearestWidth,
  measure: (widget) => {
    // Each column is counted with one gap, and the added gap makes up for the missing one after
    // the last column. With 12 columns, a gap of 16 and a parent of 1184 px, the unit is 100, and
    // a widget of 584 px measures 600 / 100 = 6 columns.
    const unit = ((widget.parentElement?.clientWidth ?? 0) + gridGap) / gridColumns;
    return { unit, size: Math.round((widget.offsetWidth + gridGap) / unit) };
  },
  // The keys follow the value and not the edge: ArrowRight steps up on the left handle too.
  keys: (columns) => ({
    ArrowLeft: stepWidth(columns, -1),
    ArrowRight: stepWidth(columns, 1),
    Home: 4,
    End: 12,
  }),
};

const height: Side = {
  min: minWidgetRows,
  max: maxWidgetRows,
  text: (rows) => `${rows} rows minimum`,
  nearest: nearestRows,
  // Starts from the height on screen instead of `value`, which is only a minimum that the content
  // may exceed.
  measure: (widget) => ({ unit: widgetRowUnit, size: widgetRowsForHeight(widget.offsetHeight) }),
  keys: (rows) => ({
    ArrowUp: nearestRows(rows - 1),
    ArrowDown: nearestRows(rows + 1),
    Home: minWidgetRows,
    End: maxWidgetRows,
  }),
};
