import { type MouseEvent, type PointerEvent, useEffect, useRef } from 'react';
import { useStableCallback } from '#/platform/useStableCallback.ts';

const holdTime = 450;
const mostDrift = 8;

/**
 * Detects a finger or pen resting on the element with the `handlers`. The click that follows should do
 * nothing if `wasLongPress()`. Keyboard and mouse need another way to do the same.
 */
export function useLongPress(onLongPress: () => void, enabled = true) {
  const press = useRef<{ x: number; y: number; timer: number }>(undefined);
  const fired = useRef(false);
  const act = useStableCallback(onLongPress);
  useEffect(() => {
    if (enabled) return () => clearTimeout(press.current?.timer);
  }, [enabled]);

  const giveUp = () => clearTimeout(press.current?.timer);
  const wasLongPress = () => {
    const answer = fired.current;
    fired.current = false;
    return answer;
  };

  const handlers = {
    onPointerDown: ({ pointerType, clientX: x, clientY: y }: PointerEvent) => {
      giveUp();
      fired.current = false;
      if (!enabled || pointerType === 'mouse') return;
      const timer = window.setTimeout(() => {
        fired.current = true;
        act();
      }, holdTime);
      press.current = { x, y, timer };
    },
    onPointerMove: ({ clientX, clientY }: PointerEvent) => {
      const start = press.current;
      if (start && Math.hypot(clientX - start.x, clientY - start.y) > mostDrift) giveUp();
    },
    onPointerUp: giveUp,
    onPointerCancel: giveUp,
    onContextMenu: (event: MouseEvent) => {
      if (enabled) event.preventDefault();
    },
    // Not every browser sends a click after a long press; the next Enter must not be taken for it.
    onKeyDownCapture: () => {
      fired.current = false;
    },
  };
  return { handlers, wasLongPress };
}
