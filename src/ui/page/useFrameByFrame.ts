import { startTransition, useEffect, useState } from 'react';

/**
 * Counts from 0 up to `count`, one per frame. For components that each send requests when they render:
 * a request takes a millisecond or two, and dozens at once would delay a frame.
 */
export function useFrameByFrame(count: number): number {
  const [reached, setReached] = useState(0);
  useEffect(() => {
    if (reached >= count) return;
    const frame = requestAnimationFrame(() => startTransition(() => setReached(reached + 1)));
    return () => cancelAnimationFrame(frame);
  }, [reached, count]);
  return Math.min(reached, count);
}
