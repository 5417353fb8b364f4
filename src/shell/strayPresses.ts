/** Two presses within this time (in ms) and distance (in px) can be one double press. */
const doublePress = { time: 300, distance: 10 };

/**
 * When a press changes the page, the accidental second half of a double press hits whatever has appeared
 * there: a button of the dialog that it opened, the next row's "Remove". So a press does nothing if it
 * follows the last one that counted within a moment, at the same spot, on another element. A held Enter
 * presses once.
 */
export function ignoreStrayPresses(): void {
  let press = pressOf(new PointerEvent(''));
  let lastCounted = press;

  const judge = (event: PointerEvent | MouseEvent) => {
    const { type, detail: clicks } = event;
    // Keys and assistive technology click without a press.
    if (type === 'click' && clicks === 0) return;
    if (type === 'pointerdown') press = pressOf(event as PointerEvent);
    // The browser knows a double click, also a slow one, and that a program clicks faster than a hand.
    const isSeparate = press.isMouse && clicks > 0;
    const isQuick = press.time - lastCounted.time < doublePress.time;
    const isDouble = clicks === 2 || (isQuick && !isSeparate);
    const isSecond =
      isDouble &&
      Math.hypot(press.x - lastCounted.x, press.y - lastCounted.y) < doublePress.distance;
    // For each event anew, since the page may change while a finger is down.
    const element = pressedElement(event);
    if (isSecond && element !== lastCounted.element) {
      event.stopImmediatePropagation();
      if (clicks > 0) event.preventDefault();
    } else if (type === 'click' && element === press.element) {
      // Swipes end without a click, and a press that closes a menu clicks what was behind it.
      lastCounted = press;
    }
  };
  for (const type of ['pointerdown', 'pointerup', 'mousedown', 'mouseup', 'click'] as const) {
    addEventListener(type, judge, true);
  }
  addEventListener('keydown', ignoreHeldEnter, true);
}

const pressOf = (event: PointerEvent) => ({
  element: pressedElement(event),
  x: event.clientX,
  y: event.clientY,
  time: event.timeStamp,
  isMouse: event.pointerType === 'mouse',
});

const controls = 'a, button, input, select, textarea, summary, [tabindex], [contenteditable]';

/** The control that was pressed, also by its label or its icon. */
function pressedElement({ target }: Event): Element | null {
  if (!(target instanceof Element)) return null;
  return target.closest('label')?.control ?? target.closest(controls) ?? target;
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
