import { useState } from 'react';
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
        const first = [...(popup?.querySelectorAll<HTMLInputElement>(stops) ?? [])].find((stop) =>
          stop.checkVisibility({ visibilityProperty: true }),
        );
        if (!first?.matches(textFields)) return true;
        first.focus({ preventScroll: true });
        // It is typed anew, as after Tab: its cursor would stand behind the present number.
        if (first.matches(numbers)) first.select();
        return false;
      },
    };
  });
  return props;
}

const textFields = 'textarea, input:not([type=radio], [type=checkbox])';
const numbers = '[inputmode=numeric], [inputmode=decimal]';
const stops =
  'a[href], button:enabled, input:enabled, select:enabled, textarea:enabled, summary, [tabindex="0"]';
