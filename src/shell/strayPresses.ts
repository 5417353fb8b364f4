/** In px: two presses this near to each other can be one double press. */
const doublePress = 10;
/** In milliseconds: whoever taps so soon after a change can't have seen it yet. */
const aMoment = 300;

/**
 * When a press changes the page, the accidental second half of a double press hits whatever has appeared
 * there: a button of the dialog that it opened, the next row's "Remove". So a press does nothing if it
 * follows the last one that counted within a moment, at the same spot, on another element. A held Enter
 * presses once. Any other press counts, also if its element moves meanwhile.
 */
export function ignoreStrayPresses(): void {
  let press = { ...startOf(new PointerEvent('')), isSecond: false, held: placeOf(null) };
  let lastCounted = { ...press, shown: 0 };

  const judge = (event: PointerEvent | MouseEvent) => {
    const { type, detail: clicks, isTrusted } = event;
    // Keys and assistive technology click without a press.
    if (!isTrusted || (type === 'click' && clicks === 0)) return;
    if (type === 'pointerdown') {
      const start = startOf(event as PointerEvent);
      const isNear = Math.hypot(start.x - lastCounted.x, start.y - lastCounted.y) < doublePress;
      const isQuick = event.timeStamp - lastCounted.shown < aMoment;
      press = { ...start, isSecond: isNear && (start.isMouse || isQuick), held: placeOf(null) };
    }
    // With a mouse, the browser knows a double click, also a slow one, and that a program clicks faster than a
    // hand. It tells only now, so the start of the press was held back.
    if (type === 'mousedown' && press.isMouse && press.isSecond && clicks !== 2) {
      press.isSecond = false;
      const { event: start, element } = press;
      if (element !== lastCounted.element)
        start.target?.dispatchEvent(new PointerEvent(start.type, start));
    }
    // For each event anew, since the page may change while a finger is down.
    const element = pressedElement(event);
    if (press.isSecond && element !== lastCounted.element) {
      event.stopImmediatePropagation();
      if (clicks > 0) event.preventDefault();
    } else if (type === 'mousedown') {
      press.held = placeOf(event.button === 0 ? element : null);
    } else if (type === 'mouseup' && element !== press.held.element && hasMoved(event)) {
      // This press has left a field, whose save has moved what is pressed: no click will hit it.
      press.held.element?.click();
      count(event);
    } else if (type === 'click' && element === press.element) {
      // Swipes end without a click, and a press that closes a menu clicks what was behind it.
      count(event);
    }
  };
  /** Whether what is pressed has gone from under the pointer, and not the other way round. */
  const hasMoved = ({ clientX, clientY }: MouseEvent) => {
    const { element, x, y } = press.held;
    const now = placeOf(element);
    const isStill = Math.hypot(clientX - press.x, clientY - press.y) < doublePress;
    return isStill && element?.isConnected && (now.x !== x || now.y !== y);
  };
  const count = ({ timeStamp }: Event) => {
    const counted = { ...press, shown: timeStamp };
    lastCounted = counted;
    requestAnimationFrame(() => {
      counted.shown = new Event('').timeStamp;
    });
  };
  for (const type of ['pointerdown', 'pointerup', 'mousedown', 'mouseup', 'click'] as const) {
    addEventListener(type, judge, true);
  }
  addEventListener('keydown', ignoreHeldEnter, true);
}

const startOf = (event: PointerEvent) => ({
  event,
  element: pressedElement(event),
  x: event.clientX,
  y: event.clientY,
  isMouse: event.pointerType === 'mouse',
});

function placeOf(pressed: Element | null) {
  const element = pressed instanceof HTMLElement && pressed.matches(controls) ? pressed : null;
  const { x = 0, y = 0 } = element?.getBoundingClientRect() ?? {};
  return { element, x, y };
}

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
