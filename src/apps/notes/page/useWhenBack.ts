import { useEffect, useEffectEvent } from 'react';
import { whenBack } from '#/platform/whenBack.ts';

const signsOfUser = ['pointermove', 'pointerdown', 'keydown'];
/** Long enough to have written something on another device. */
const absence = 10_000;

/**
 * Calls `act` when the user comes back: from another tab, window or app, from another device beside this
 * one, or with the network.
 */
export function useWhenBack(act: () => void): void {
  const cameBack = useEffectEvent(act);
  useEffect(() => {
    let seenAt = Date.now();
    const see = () => {
      const wasAway = Date.now() - seenAt > absence;
      seenAt = Date.now();
      if (wasAway) cameBack();
    };
    const stop = whenBack(() => cameBack());
    for (const sign of signsOfUser) window.addEventListener(sign, see, { passive: true });
    return () => {
      stop();
      for (const sign of signsOfUser) window.removeEventListener(sign, see);
    };
  }, []);
}
