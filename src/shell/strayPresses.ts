/** Two taps of a finger or pen within this time (in ms) and distance (in px) are a double tap. */
const doubleTap = { time: 600, distance: 24 };

const pointerEvents = ['pointerdown', 'touchstart', 'pointerup', 'touchend'];
const mouseEvents = ['mousedown', 'mouseup', 'click', 'dblclick'];

/**
 * When a press changes the page, the second half of a double click or tap can hit whatever has appeared
 * there: a button of the dialog that it opened, the next row's "Remove". So it only counts on the element
 * that was pressed first; five quick presses of "+" still count as five. A held key presses once.
 */
export function ignoreStrayPresses(): void {
  let lastTap = { x: 0, y: 0, time: Number.NEGATIVE_INFINITY };
  let pressed: Pressed | undefined;
  /** The element pressed before that. It does not change while presses are ignored. */
  let first: Pressed | undefined;
  let isSecondHalf = false;
  /** The types of events suppressed for this press. */
  let ignored: readonly string[] = [];

  const isStray = ({ target }: Event) => isSecondHalf && !isSame(first, pressedBy(target));

  const begin = (event: PointerEvent) => {
    if (!event.isPrimary) return;
    const { clientX: x, clientY: y, timeStamp: time } = event;
    // For a mouse, the browser counts the clicks.
    isSecondHalf =
      event.pointerType !== 'mouse' &&
      time - lastTap.time < doubleTap.time &&
      Math.hypot(x - lastTap.x, y - lastTap.y) < doubleTap.distance;
    lastTap = { x, y, time };
    if (!ignored.length) first = pressed;
    pressed = pressedBy(event.target);
    ignored = isStray(event) ? [...pointerEvents, ...mouseEvents] : [];
  };
  const count = (event: MouseEvent) => {
    if (event.detail > 1) isSecondHalf = true;
    // The pressed element may also have changed since `pointerdown`.
    if (event.detail > 0 && !ignored.length && isStray(event)) ignored = mouseEvents;
  };
  const ignore = (event: Event) => {
    // A click from the keyboard or from assistive technology has a `detail` of 0.
    const isPointers = event.type !== 'click' || (event as MouseEvent).detail > 0;
    if (!isPointers || !ignored.includes(event.type)) return;
    event.stopImmediatePropagation();
    if (mouseEvents.includes(event.type)) event.preventDefault();
  };

  addEventListener('pointerdown', begin, true);
  // The finger scrolled the page instead of tapping.
  addEventListener('pointercancel', () => {
    lastTap.time = Number.NEGATIVE_INFINITY;
  });
  addEventListener('mousedown', count, true);
  addEventListener('click', count, true);
  for (const type of [...pointerEvents, ...mouseEvents]) addEventListener(type, ignore, true);
  addEventListener('keydown', ignoreHeldEnter, true);
}

/** A held Enter would press the button repeatedly, and then whatever gets the focus next. */
function ignoreHeldEnter(event: KeyboardEvent): void {
  const { key, repeat, target } = event;
  const writes =
    target instanceof HTMLTextAreaElement ||
    (target instanceof HTMLElement && target.isContentEditable);
  if (key !== 'Enter' || !repeat || writes) return;
  event.preventDefault();
  event.stopImmediatePropagation();
}

interface Pressed {
  /** The pressed control, if any. */
  part: Element | null;
  /** Identifies what pressing the button or link currently does. */
  meaning: string | null;
}

const parts = 'a, button, input, select, textarea, summary, label, [tabindex], [contenteditable]';

function pressedBy(target: EventTarget | null): Pressed {
  const closest = target instanceof Element ? target.closest(parts) : null;
  const part = closest instanceof HTMLLabelElement ? (closest.control ?? closest) : closest;
  if (!part?.matches('a, button')) return { part, meaning: null };
  const { ariaLabel, textContent, ariaExpanded, ariaPressed, ariaChecked } = part;
  const words = [ariaLabel ?? textContent, ariaExpanded, ariaPressed, ariaChecked].join();
  // Its `value`, such as the episode that "Mark watched" applies to, is more reliable than its label.
  return { part, meaning: part.getAttribute('value') ?? words };
}

const isSame = (one: Pressed | undefined, other: Pressed) =>
  one?.part === other.part && one.meaning === other.meaning;
