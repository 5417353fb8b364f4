import { useEffect, useEffectEvent } from 'react';
import { whenBack } from '#/platform/whenBack.ts';

const signsOfUser = ['pointermove', 'pointerdown', 'keydown'];
/** Long enough to have written something on another device. */
const absence = 10_000;

/**
 * Calls `act` when the user comes back: from another tab, window or app, from another device beside this
 * one, or with the network. `wasAway` if that took long enough to have written something elsewhere.
 */
export function useWhenBack(act: (wasAway: boolean) => void): void {
  const cameBack = useEffectEvent(act);
  useEffect(() => {
    let seenAt = Date.now();
    const see = () => {
      const wasAway = Date.now() - seenAt > absence;
      seenAt = Date.now();
      return wasAway;
    };
    const seeBeside = () => see() && cameBack(true);
    const stop = whenBack(() => cameBack(see()));
    // Before the key is typed.
    const options = { passive: true, capture: true };
    for (const sign of signsOfUser) window.addEventListener(sign, seeBeside, options);
    return () => {
      stop();
      for (const sign of signsOfUser) window.removeEventListener(sign, seeBeside, options);
    };
  }, []);
}
