import { useEffectEvent, useLayoutEffect } from 'react';
import { rememberUser } from '#/api/tokens.ts';

/**
 * Calls `save` when the screen goes away, by Back as well, and when the page is hidden, as a phone
 * does before it ends a program. `save` looks itself whether there is anything left to save. A screen
 * that goes because its user does saves nothing.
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
