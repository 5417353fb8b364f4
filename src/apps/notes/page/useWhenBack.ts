import { focusManager, onlineManager } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';

/** Calls `act` when the user comes back to the page, or the network does. */
export function useWhenBack(act: () => void): void {
  const cameBack = useEffectEvent((isBack: boolean) => isBack && act());
  useEffect(() => {
    const stops = [focusManager, onlineManager].map((one) => one.subscribe(cameBack));
    return () => {
      for (const stop of stops) stop();
    };
  }, []);
}
