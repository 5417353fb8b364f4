import { scrollAtEdges } from './scrollAtEdges.ts';

export interface Offset {
  x: number;
  y: number;
}

interface HoldEvents {
  onHold: () => void;
  /** Given how far it is from where it was pressed: in the window, and on the page, which scrolls. */
  onMove: (inWindow: Offset, onPage: Offset) => void;
  onLetGo: (dropped: boolean) => void;
}

/** How far a mouse or pen moves before it holds, and a finger at most while it rests, in pixels. */
const slack = 8;
/** How long a finger rests before it holds, in milliseconds. */
const restingTime = 250;

/**
 * Follows a pressed pointer until it is let go. A mouse or pen takes hold by moving, a finger by
 * resting: one that moves at once scrolls the page. Gives the function that ends it early.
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
  /** How far the page has scrolled meanwhile; asking at each move would lay it out once more. */
  let scrolled = 0;

  // Whatever else is under the pointer on its way takes no notice.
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
  // Another window might be the one to hear that the pointer is let go.
  window.addEventListener('blur', cancel, { signal });
  // A long touch would open the browser's menu.
  window.addEventListener('contextmenu', (event) => event.preventDefault(), { signal });
  return cancel;
}

/** Letting go makes a click, after Escape even much later. It is no press; the next one is. */
function ignoreClick(): void {
  const over = new AbortController();
  const options = { capture: true, signal: over.signal };
  // Keys make clicks without a count.
  const ignore = (event: MouseEvent) => event.detail > 0 && event.stopPropagation();
  window.addEventListener('click', ignore, options);
  window.addEventListener('pointerdown', () => over.abort(), options);
}
