import type { MouseEvent } from 'react';

/**
 * Props for a button that waits while the field before it is being saved. Its own press would end the
 * field, and so disable or move the button before the click: the click ends the field instead, and
 * `act` follows.
 */
export const endingField = (act: () => void) => ({
  onMouseDown: (event: MouseEvent) => {
    if (!event.currentTarget.hasAttribute('aria-disabled')) event.preventDefault();
  },
  onClick: (event: MouseEvent<HTMLElement>) => {
    event.currentTarget.focus();
    act();
  },
});
