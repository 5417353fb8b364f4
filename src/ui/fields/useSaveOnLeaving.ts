import { useEffectEvent, useLayoutEffect } from 'react';

/**
 * Calls `save` when the screen goes away, by Back as well, and when the page is hidden, as a phone
 * does before it ends a program. `save` looks itself whether there is anything left to save.
 */
export function useSaveOnLeaving(save: () => void): void {
  const saveNow = useEffectEvent(save);
  useLayoutEffect(() => {
    const whenHidden = () => {
      if (document.visibilityState === 'hidden') saveNow();
    };
    document.addEventListener('visibilitychange', whenHidden);
    return () => {
      document.removeEventListener('visibilitychange', whenHidden);
      saveNow();
    };
  }, []);
}
