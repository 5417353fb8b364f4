import { useEffect, useEffectEvent } from 'react';

/** Calls `act` each time the user comes back to the page, from another tab or another app. */
export function useWhenVisible(act: () => void): void {
  const cameBack = useEffectEvent(act);
  useEffect(() => {
    const followVisibility = () => {
      if (document.visibilityState === 'visible') cameBack();
    };
    document.addEventListener('visibilitychange', followVisibility);
    return () => document.removeEventListener('visibilitychange', followVisibility);
  }, []);
}
