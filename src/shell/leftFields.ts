import { pressedElement } from './strayPresses.ts';

/** Not those that drag themselves or their row: the browser drags nothing whose press was held back. */
const buttons =
  ':is(button, [type=checkbox], [type=radio]):not([draggable=true], [draggable=true] *)';

/**
 * A field saves when it is left, and that may move the very button that is being pressed: the click would hit
 * nothing. So a press on a button leaves the field only with its click.
 */
export function leaveFieldsWithTheClick(): void {
  let leave: ((event: Event) => void) | undefined;
  addEventListener('mousedown', (event) => {
    leave = undefined;
    const field = document.activeElement;
    const button = pressedElement(event) as HTMLElement | null;
    // Some buttons leave it the focus for good.
    if (event.defaultPrevented || !field?.matches('input, textarea') || !button?.matches(buttons))
      return;
    event.preventDefault();
    // A box has changed before its click is heard: drawn anew by then, it would change back.
    const end = button.matches('input') ? 'mouseup' : 'click';
    leave = ({ type }) => {
      if (type !== end) return;
      // The next click may come from Enter in a field.
      leave = undefined;
      // A menu may have taken the focus at the press.
      if (field === document.activeElement)
        button.focus({ preventScroll: true, focusVisible: false });
    };
  });
  for (const type of ['mouseup', 'click']) addEventListener(type, (event) => leave?.(event), true);
}
