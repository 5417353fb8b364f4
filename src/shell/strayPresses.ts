/** Two taps of a finger or pen are one double tap within this time, in milliseconds, and distance. */
const doubleTap = { time: 600, distance: 24 };

const pointerEvents = ['pointerdown', 'touchstart', 'pointerup', 'touchend'];
const mouseEvents = ['mousedown', 'mouseup', 'click', 'dblclick'];

/**
 * A press changes the page, and the second half of a double click or tap lands on what took the
 * place: the answer to the question that it opened, the next row's "Remove". It counts only on what
 * was pressed first, so that five quick presses of "+" are five. A key held down presses once.
 */
export function ignoreStrayPresses(): void {
  let lastTap = { x: 0, y: 0, time: Number.NEGATIVE_INFINITY };
  let pressed: Pressed | undefined;
  /** What was pressed before that. It stays the same while presses are ignored. */
  let first: Pressed | undefined;
  let isSecondHalf = false;
  /** The events of this press that nobody hears of. */
  let ignored: readonly string[] = [];

  const isStray = ({ target }: Event) => isSecondHalf && !isSame(first, pressedBy(target));

  const begin = (event: PointerEvent) => {
    if (!event.isPrimary) return;
    const { clientX: x, clientY: y, timeStamp: time } = event;
    // The browser itself counts the clicks of a mouse.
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
    // What was pressed may also have changed since the pointer went down.
    if (event.detail > 0 && !ignored.length && isStray(event)) ignored = mouseEvents;
  };
  const ignore = (event: Event) => {
    // A click made by a key or by assistive technology counts none.
    const isPointers = event.type !== 'click' || (event as MouseEvent).detail > 0;
    if (!isPointers || !ignored.includes(event.type)) return;
    event.stopImmediatePropagation();
    if (mouseEvents.includes(event.type)) event.preventDefault();
  };

  addEventListener('pointerdown', begin, true);
  // The finger has scrolled the page, and pressed nothing.
  addEventListener('pointercancel', () => {
    lastTap.time = Number.NEGATIVE_INFINITY;
  });
  addEventListener('mousedown', count, true);
  addEventListener('click', count, true);
  for (const type of [...pointerEvents, ...mouseEvents]) addEventListener(type, ignore, true);
  addEventListener('keydown', ignoreHeldEnter, true);
}

/** Held down, Enter would press this button again and again, and then whatever has the focus. */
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
  /** The control, or where there is none the part of the page. */
  part: Element | null;
  /** What a button or link does when it is pressed now. */
  meaning: string | null;
}

const parts = 'a, button, input, select, textarea, summary, label, [tabindex], [contenteditable]';

function pressedBy(target: EventTarget | null): Pressed {
  const closest = target instanceof Element ? target.closest(parts) : null;
  const part = closest instanceof HTMLLabelElement ? (closest.control ?? closest) : closest;
  if (!part?.matches('a, button')) return { part, meaning: null };
  const { ariaLabel, textContent, ariaExpanded, ariaPressed, ariaChecked } = part;
  const words = [ariaLabel ?? textContent, ariaExpanded, ariaPressed, ariaChecked].join();
  // What it is about counts more than its words, where it says so: the episode of "Mark watched".
  return { part, meaning: part.getAttribute('value') ?? words };
}

const isSame = (one: Pressed | undefined, other: Pressed) =>
  one?.part === other.part && one.meaning === other.meaning;
