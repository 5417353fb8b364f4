import type { MouseEvent } from 'react';

/**
 * For a button that waits while a set is being saved. Its own press would end the field and so
 * switch it off before the click: the field is ended by the click instead, and `act` follows.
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
