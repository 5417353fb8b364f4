import { Dialog as Base } from '@base-ui/react/dialog';
import { useState } from 'react';

export interface DialogPopupProps extends Base.Popup.Props {
  className?: string | undefined;
}

/** A dialog's frame. On closing, the focus returns to what had it before the dialog was drawn. */
export function DialogPopup(props: DialogPopupProps) {
  // Read while drawing: a field with `autoFocus` takes the focus before the library looks.
  const [opener] = useState(() => document.activeElement);
  const returnFocus = () => {
    const canReturn = opener !== document.body && opener?.isConnected;
    return opener instanceof HTMLElement && canReturn ? opener : null;
  };
  return <Base.Popup finalFocus={returnFocus} {...props} />;
}
