import { useEffect, useEffectEvent } from 'react';
import { addEntryOverPage } from '#/ui/frame/pageHistory.ts';
import { currentDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { isDialogEntry } from './dialogEntries.ts';

/** On a phone a dialog fills the screen, so Back closes the dialog rather than leaving the page below. */
export function useBackClosesDialog(open: boolean, onClose: () => void): void {
  const close = useEffectEvent(onClose);
  useEffect(() => {
    if (!open || currentDeviceClass() !== 'mobile' || isDialogEntry()) return;
    return addEntryOverPage(() => close());
  }, [open]);
}
