import { useEffectEvent, useLayoutEffect } from 'react';
import { rememberUser } from '#/api/tokens.ts';

/**
 * Calls `save` when the screen closes, including by Back, and when the page is hidden, as on a phone
 * before it ends an app. `save` itself has to check whether there is anything to save. It is not called
 * when the screen closes because the user signed out.
 */
export function useSaveOnLeaving(save: () => void): void {
  const saveLatest = useEffectEvent(save);
  useLayoutEffect(() => {
    const isSameUser = rememberUser();
    const saveNow = () => {
      if (isSameUser()) saveLatest();
    };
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
