import { type ReactNode, useEffect, useEffectEvent } from 'react';
import { UndoNotice } from '#/ui/page/UndoNotice.tsx';

/** Closes itself after six seconds. It floats, so that nothing moves when it comes and goes. */
export function SavedNotice({ onClose, children }: { onClose: () => void; children?: ReactNode }) {
  const close = useEffectEvent(onClose);
  useEffect(() => {
    const timer = setTimeout(() => close(), 6000);
    return () => clearTimeout(timer);
  }, []);
  return (
    <UndoNotice floating dismissLabel="Dismiss saved message" onDismiss={onClose}>
      Saved to your journal{children}
    </UndoNotice>
  );
}
