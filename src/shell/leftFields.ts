import { pressedElement } from './strayPresses.ts';

const boxes = '[type=checkbox], [type=radio]';
/** Not those that drag themselves or their row: the browser drags nothing whose press was held back. */
const buttons = `:is(button, ${boxes}):not([draggable=true], [draggable=true] *)`;

/**
 * A field saves when it is left, and that may move or disable the very button that was pressed: the click would hit
 * nothing. So a press on a button leaves the field only with its click.
 */
export function leaveFieldsWithTheClick(): void {
  let field: Element | null = null;
  addEventListener('mousedown', (event) => {
    const { activeElement } = document;
    const isOnButton = pressedElement(event)?.matches(buttons);
    const isLeaving = isOnButton && activeElement?.matches('input, textarea');
    // Some buttons leave it the focus for good.
    field = isLeaving && !event.defaultPrevented ? activeElement : null;
    if (field) event.preventDefault();
  });
  const leave = (event: MouseEvent) => {
    const button = pressedElement(event) as HTMLElement | null;
    // A menu may have taken the focus at the press.
    if (field && field === document.activeElement)
      button?.focus({ preventScroll: true, focusVisible: false });
    field = null;
  };
  const leaveForBox = (event: MouseEvent) => {
    if (pressedElement(event)?.matches(boxes)) leave(event);
  };
  addEventListener('click', leave, true);
  // A box has changed before its click is heard: drawn anew by then, it would change back.
  addEventListener('mouseup', leaveForBox, true);
}
