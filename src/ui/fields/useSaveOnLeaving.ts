import { useEffectEvent, useLayoutEffect } from 'react';

/**
 * Calls `save` when the screen closes, including by Back or because the user is signed out, and when the
 * page is hidden, as on a phone before it ends an app. `save` itself has to check whether there is
 * anything to save.
 */
export function useSaveOnLeaving(save: () => void): void {
  const saveLatest = useEffectEvent(save);
  useLayoutEffect(() => {
    const whenHidden = () => {
      if (document.visibilityState === 'hidden') saveLatest();
    };
    document.addEventListener('visibilitychange', whenHidden);
    return () => {
      document.removeEventListener('visibilitychange', whenHidden);
      saveLatest();
    };
  }, []);
}
