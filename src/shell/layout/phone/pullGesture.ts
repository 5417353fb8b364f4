/** In px: how far the page must be pulled for a refresh, and how far it moves at most. */
export const pullTrigger = 64;
const pullLimit = 96;
/** The page moves half as far as the finger. */
const pullFactor = 0.5;
/** In ms: a pull must start within this time after the touch. */
const pullStartTime = 500;

interface PullHandlers {
  onPull: (distance: number) => void;
  onRelease: (distance: number) => void;
  onCancel: () => void;
}

interface Gesture {
  finger: number;
  x: number;
  y: number;
  startedAt: number;
  pulling: boolean;
  distance: number;
}

/** Detects a single finger pulling the page down from its top. Returns a function that stops this. */
export function attachPullGesture(element: HTMLElement, handlers: PullHandlers): () => void {
  let gesture: Gesture | null = null;

  const cancel = () => {
    const wasPulling = gesture?.pulling;
    gesture = null;
    if (wasPulling) handlers.onCancel();
  };

  const start = ({ touches, target, timeStamp }: TouchEvent) => {
    cancel();
    const [touch] = touches;
    if (!touch || touches.length > 1 || !canStartPull(target)) return;
    const { identifier: finger, clientX: x, clientY: y } = touch;
    gesture = { finger, x, y, startedAt: timeStamp, pulling: false, distance: 0 };
  };

  const move = (event: TouchEvent) => {
    if (!gesture) return;
    const [touch] = event.touches;
    const sameFinger = event.touches.length === 1 && touch?.identifier === gesture.finger;
    if (!sameFinger || !event.cancelable) return cancel();

    const down = touch.clientY - gesture.y;
    const aside = Math.abs(touch.clientX - gesture.x);
    if (!gesture.pulling) {
      if (down === 0 && aside === 0) return;
      if (down <= aside || event.timeStamp - gesture.startedAt > pullStartTime) return cancel();
      gesture.pulling = true;
    }
    event.preventDefault();
    gesture.distance = Math.min(Math.max(down * pullFactor, 0), pullLimit);
    handlers.onPull(gesture.distance);
  };

  const end = () => {
    const ended = gesture;
    gesture = null;
    if (ended?.pulling) handlers.onRelease(ended.distance);
  };

  element.addEventListener('touchstart', start, { passive: true });
  element.addEventListener('touchmove', move, { passive: false });
  element.addEventListener('touchend', end);
  element.addEventListener('touchcancel', cancel);
  return () => {
    element.removeEventListener('touchstart', start);
    element.removeEventListener('touchmove', move);
    element.removeEventListener('touchend', end);
    element.removeEventListener('touchcancel', cancel);
    cancel();
  };
}

/** False if the page or a list under the finger is scrolled, or if touch has another meaning there. */
function canStartPull(target: EventTarget | null): boolean {
  if (window.scrollY > 0) return false;
  let element = target instanceof Element ? target : null;
  while (element) {
    if (element.scrollTop > 0 || getComputedStyle(element).touchAction === 'none') return false;
    // A long touch starts dragging it.
    if (element.getAttribute('aria-roledescription') === 'draggable') return false;
    element = element.parentElement;
  }
  return true;
}
