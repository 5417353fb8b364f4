import { Dialog as Base } from '@base-ui/react/dialog';
import { useState } from 'react';
import { ReadFailuresInDialog } from '#/ui/frame/failurePlaces.tsx';
import { useFirstFocus } from './useFirstFocus.ts';

export interface DialogPopupProps extends Base.Popup.Props {
  className?: string | undefined;
}

/**
 * A dialog's frame. On closing, the focus returns to the element that had it before the dialog
 * rendered.
 */
export function DialogPopup({ children, ...rest }: DialogPopupProps) {
  // Read while rendering: a field with `autoFocus` takes the focus before the library looks.
  const [opener] = useState(() => document.activeElement);
  const returnFocus = () => {
    const canReturn = opener !== document.body && opener?.isConnected;
    if (!(opener instanceof HTMLElement && canReturn)) return null;
    // Later than the library would: a dialog that replaces this one renders only now.
    queueMicrotask(() => {
      const focused = document.activeElement;
      const dialog = focused?.closest('[role$=dialog]');
      // What the dialog has led to may be typed in by now.
      const isTaken = dialog
        ? dialog.matches('[data-open]') && !dialog.contains(opener)
        : focused?.matches('input, textarea, [contenteditable]');
      if (!isTaken) opener.focus({ preventScroll: true });
    });
    return false;
  };
  return (
    <Base.Popup {...useFirstFocus()} finalFocus={returnFocus} {...rest}>
      <ReadFailuresInDialog>{children}</ReadFailuresInDialog>
    </Base.Popup>
  );
}
