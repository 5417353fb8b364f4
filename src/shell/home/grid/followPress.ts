import { scrollAtEdges } from './scrollAtEdges.ts';

export interface Offset {
  x: number;
  y: number;
}

interface HoldEvents {
  onHold: () => void;
  /** Called with the offset from the start: within the window, and on the page, which may have scrolled. */
  onMove: (inWindow: Offset, onPage: Offset) => void;
  onLetGo: (dropped: boolean) => void;
}

/** In px: how far a mouse or pen must move to start a drag, and how far a resting finger may move. */
const slack = 8;
/** In ms: how long a finger must rest to start a drag. */
const restingTime = 250;

/**
 * Follows a pressed pointer until it is released. A mouse or pen starts dragging by moving, a finger by
 * resting, since one that moves at once scrolls the page. Returns a function that cancels the drag.
 */
export function followPress(
  press: PointerEvent,
  surface: Element,
  { onHold, onMove, onLetGo }: HoldEvents,
): () => void {
  const over = new AbortController();
  const { signal } = over;
  let isHeld = false;
  let offset: Offset = { x: 0, y: 0 };
  /** How far the page has scrolled since. Reading this at every move would force a layout. */
  let scrolled = 0;

  // Other elements under the pointer must not react.
  surface.setPointerCapture(press.pointerId);

  const move = () => onMove(offset, { x: offset.x, y: offset.y + scrolled });
  const hold = () => {
    isHeld = true;
    const start = window.scrollY;
    const scroll = () => {
      scrolled = window.scrollY - start;
      move();
    };
    onHold();
    window.addEventListener('scroll', scroll, { signal });
    scrollAtEdges(press.clientY, () => press.clientY + offset.y, signal);
  };
  const end = (dropped: boolean) => {
    clearTimeout(resting);
    over.abort();
    if (!isHeld) return;
    isHeld = false;
    ignoreClick();
    onLetGo(dropped);
  };
  const cancel = () => end(false);
  const resting = press.pointerType === 'touch' ? setTimeout(hold, restingTime) : undefined;

  const listen = (
    type: 'pointermove' | 'pointerup' | 'pointercancel',
    act: (event: PointerEvent) => void,
  ) => {
    const ofThisPointer = (event: PointerEvent) =>
      event.pointerId === press.pointerId && act(event);
    window.addEventListener(type, ofThisPointer, { signal });
  };
  listen('pointermove', ({ clientX, clientY }) => {
    offset = { x: clientX - press.clientX, y: clientY - press.clientY };
    if (isHeld) move();
    else if (Math.hypot(offset.x, offset.y) > slack) {
      if (resting === undefined) hold();
      else cancel();
    }
  });
  listen('pointerup', () => end(true));
  listen('pointercancel', cancel);
  window.addEventListener('keydown', ({ key }) => key === 'Escape' && cancel(), { signal });
  window.addEventListener('resize', cancel, { signal });
  // The release of the pointer may go to another window.
  window.addEventListener('blur', cancel, { signal });
  // A long touch would open the context menu.
  window.addEventListener('contextmenu', (event) => event.preventDefault(), { signal });
  return cancel;
}

/** Suppresses the click that follows when the pointer is released, which after Escape may be much later. */
function ignoreClick(): void {
  const over = new AbortController();
  const options = { capture: true, signal: over.signal };
  // Clicks from the keyboard have a `detail` of 0.
  const ignore = (event: MouseEvent) => event.detail > 0 && event.stopPropagation();
  window.addEventListener('click', ignore, options);
  window.addEventListener('pointerdown', () => over.abort(), options);
}
