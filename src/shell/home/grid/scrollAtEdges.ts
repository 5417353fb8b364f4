/** The part of the window's height at its top and bottom where a held widget scrolls the page. */
const edge = 0.2;
/** At the very edge, in pixels a millisecond. */
const topSpeed = 2;

/**
 * Scrolls the page while the pointer is held near the window's top or bottom, faster the nearer.
 * Not before it has moved that way: it may have been pressed there.
 */
export function scrollAtEdges(pressedY: number, pointerY: () => number, signal: AbortSignal): void {
  let last = performance.now();
  const scroll = (now: number) => {
    if (signal.aborted) return;
    const depth = edgeDepth(pointerY() / window.innerHeight);
    if (depth * (pointerY() - pressedY) > 0) {
      window.scrollBy({ top: depth * topSpeed * (now - last), behavior: 'instant' });
    }
    last = now;
    requestAnimationFrame(scroll);
  };
  requestAnimationFrame(scroll);
}

/** From -1 at the window's top over 0 between the edges to 1 at its bottom. */
function edgeDepth(height: number): number {
  if (height < edge) return Math.max(-1, height / edge - 1);
  return Math.min(1, Math.max(0, 1 - (1 - height) / edge));
}
