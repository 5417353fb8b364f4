import { startTransition, useEffect, useState } from 'react';

/**
 * Counts from 0 up to `count`, one a frame. For pieces that each begin reads of their own: a request
 * takes the page a millisecond or two, and dozens at once would hold up a frame.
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
