import type { PointerEvent } from 'react';

/** The index of the slot at `x`, of `count` slots with equal widths; undefined in a box without width. */
export function slotAt(x: number, box: { left: number; width: number }, count: number) {
  if (box.width <= 0 || count < 1) return undefined;
  return Math.min(count - 1, Math.max(0, Math.floor(((x - box.left) / box.width) * count)));
}

export const slotUnder = (event: PointerEvent, count: number) =>
  slotAt(event.clientX, event.currentTarget.getBoundingClientRect(), count);

/**
 * Spread onto a chart whose slots only show their values: a mouse selects by hovering, a finger or pen
 * while it is down. The chart's style needs `touch-action: pan-y`.
 */
export function slotReading(count: number, onSelect: (index: number | null) => void) {
  const choose = (event: PointerEvent) => {
    const index = slotUnder(event, count);
    if (index !== undefined) onSelect(index);
  };
  return {
    onPointerMove: choose,
    onPointerDown: (event: PointerEvent) => {
      if (event.pointerType === 'mouse') return;
      event.currentTarget.setPointerCapture(event.pointerId);
      choose(event);
    },
    onPointerUp: (event: PointerEvent) => {
      if (event.pointerType !== 'mouse') onSelect(null);
    },
    onPointerCancel: () => onSelect(null),
  };
}
