import { pressedElement } from './strayPresses.ts';

/** Not those that drag themselves or their row: the browser drags nothing whose press was held back. */
const buttons =
  ':is(button, [type=checkbox], [type=radio]):not([draggable=true], [draggable=true] *)';

/**
 * A field saves when it is left, and that may move the very button that is being pressed: the click would hit
 * nothing. So a press on a button leaves the field only when it is let go.
 */
export function leaveFieldsAfterThePress(): void {
  let leave: (() => void) | undefined;
  addEventListener('mousedown', (event) => {
    leave = undefined;
    const field = document.activeElement;
    const button = pressedElement(event) as HTMLElement | null;
    // Some buttons leave it the focus for good.
    if (event.defaultPrevented || !field?.matches('input, textarea') || !button?.matches(buttons))
      return;
    event.preventDefault();
    leave = () => {
      // A menu may have taken the focus at the press.
      if (field === document.activeElement)
        button.focus({ preventScroll: true, focusVisible: false });
    };
  });
  addEventListener('mouseup', () => leave?.(), true);
}
