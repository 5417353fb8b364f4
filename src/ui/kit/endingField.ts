import type { MouseEvent } from 'react';

/**
 * Props for a button that waits while the field before it is being saved. Pressing it would blur the
 * field, which could disable or move the button before the click arrives. So the press leaves the focus
 * alone, and the click blurs the field before it calls `act`.
 */
export const endingField = (act: (button: HTMLButtonElement) => void) => ({
  onMouseDown: (event: MouseEvent) => {
    if (!event.currentTarget.hasAttribute('aria-disabled')) event.preventDefault();
  },
  onClick: (event: MouseEvent<HTMLButtonElement>) => {
    event.currentTarget.focus();
    act(event.currentTarget);
  },
});
