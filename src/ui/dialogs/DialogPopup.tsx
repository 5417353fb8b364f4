import { Dialog as Base } from '@base-ui/react/dialog';
import { useState } from 'react';
import { removeLostCursor } from '#/ui/kit/whenDrawn.ts';

export interface DialogPopupProps extends Base.Popup.Props {
  className?: string | undefined;
}

/**
 * A dialog's frame. On closing, the focus returns to the element that had it before the dialog
 * rendered.
 */
export function DialogPopup(props: DialogPopupProps) {
  // Read while rendering: a field with `autoFocus` takes the focus before the library looks.
  const [opener] = useState(() => document.activeElement);
  const returnFocus = () => {
    const canReturn = opener !== document.body && opener?.isConnected;
    if (!(opener instanceof HTMLElement && canReturn)) return null;
    // Later than the library would: a dialog that replaces this one renders only now.
    queueMicrotask(() => {
      const dialog = document.activeElement?.closest('[role$=dialog][data-open]');
      if (!dialog || dialog.contains(opener)) opener.focus({ preventScroll: true });
    });
    return false;
  };
  return <Base.Popup ref={removeLostCursor} finalFocus={returnFocus} {...props} />;
}
