/** The fraction of the window's height, at its top and bottom, where dragging scrolls the page. */
const edge = 0.2;
/** In px per ms: the speed at the very edge. */
const topSpeed = 2;

/**
 * Scrolls the page while the pointer is near the top or bottom of the window, faster the closer it is.
 * This starts only once the pointer has moved in that direction, as it may have been pressed there.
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

/** From -1 at the top of the window, through 0 between the edges, to 1 at the bottom. */
function edgeDepth(height: number): number {
  if (height < edge) return Math.max(-1, height / edge - 1);
  return Math.min(1, Math.max(0, 1 - (1 - height) / edge));
}
