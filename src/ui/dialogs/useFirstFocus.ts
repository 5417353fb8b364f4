import { useState } from 'react';
import { focusFirstText } from '#/ui/kit/firstText.ts';
import { removeLostCursor } from '#/ui/kit/whenDrawn.ts';

/**
 * For the frame of what opens above the page. Its first text field has the focus at once: the library gives
 * it a frame later, and what is typed by then would be lost.
 */
export function useFirstFocus() {
  const [props] = useState(() => {
    let popup: HTMLElement | null = null;
    return {
      ref: (element: HTMLElement | null) => {
        popup = element;
        return removeLostCursor();
      },
      initialFocus: (openedBy: string) => {
        // Without the keyboard, which would cover half of it.
        if (openedBy === 'touch') return popup;
        return !(popup && focusFirstText([popup]));
      },
    };
  });
  return props;
}
