import { type CSSProperties, type PointerEvent, useRef, useState } from 'react';

const mostDrift = 24;
const takenOverAt = -24;
const completeAt = -80;

/**
 * Lets a finger or pen push the element with `handlers` and `style` to the left, by up to `farthest`
 * px. The click that may follow should do nothing if `wasSwipe()`. Keyboard and mouse need another way
 * to do the same.
 */
export function useSwipeLeft(
  onSwipe: () => void,
  enabled = true,
  farthest = Number.POSITIVE_INFINITY,
) {
  const [offset, setOffset] = useState(0);
  const start = useRef<{ pointerId: number; x: number; y: number }>(undefined);
  const swiped = useRef(false);

  const startOf = ({ pointerId }: PointerEvent) =>
    start.current?.pointerId === pointerId ? start.current : undefined;
  const end = () => {
    start.current = undefined;
    setOffset(0);
  };
  const wasSwipe = () => {
    const answer = swiped.current;
    swiped.current = false;
    return answer;
  };

  const handlers = {
    onPointerDown: ({ pointerId, pointerType, clientX: x, clientY: y }: PointerEvent) => {
      swiped.current = false;
      if (enabled && pointerType !== 'mouse') start.current = { pointerId, x, y };
    },
    onPointerMove: (event: PointerEvent) => {
      const from = startOf(event);
      if (!from) return;
      if (Math.abs(event.clientY - from.y) > mostDrift) return end();
      const distance = event.clientX - from.x;
      setOffset(Math.max(-farthest, Math.min(0, distance)));
      try {
        if (distance < takenOverAt) event.currentTarget.setPointerCapture(event.pointerId);
      } catch {
        end();
      }
    },
    onPointerUp: (event: PointerEvent) => {
      const from = startOf(event);
      end();
      if (!enabled || !from || event.clientX - from.x > completeAt) return;
      swiped.current = true;
      onSwipe();
    },
    onPointerCancel: end,
    // Not every browser sends a click after a swipe; the next Enter must not be taken for it.
    onKeyDownCapture: () => {
      swiped.current = false;
    },
  };
  const style: CSSProperties = {
    // Otherwise the browser treats the sideways move as scrolling and cancels the pointer.
    ...(enabled && { touchAction: 'pan-y pinch-zoom' }),
    ...(offset < 0 && { transform: `translateX(${offset}px)` }),
  };
  return { offset, handlers, style, wasSwipe };
}
