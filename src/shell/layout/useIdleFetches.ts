import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { isReadingFirst } from '#/api/queryCache.ts';
import { fetchWhenIdle, startIdleFetches } from '#/ui/kit/idleFetches.ts';

// Else the first screen with a large heading looks for another font, and is then laid out again.
fetchWhenIdle(() => document.fonts.load('1em "Fraunces Variable"'));

/** After a key, a press or a move of a drag, in milliseconds. */
const restOfHands = 1000;

/**
 * Fetches the other screens once the one on view has all that it reads for the first time. Running
 * an app's code takes longer than a frame, so it also waits while the user types, presses or drags.
 */
export function useIdleFetches(): void {
  const cache = useQueryClient();
  useEffect(() => {
    let handsRestAt = 0;
    const noteHands = () => {
      handsRestAt = performance.now() + restOfHands;
    };
    const ending = new AbortController();
    const listening = { capture: true, passive: true, signal: ending.signal };
    window.addEventListener('keydown', noteHands, listening);
    window.addEventListener('pointerdown', noteHands, listening);
    window.addEventListener('pointermove', ({ buttons }) => buttons && noteHands(), listening);

    const stop = startIdleFetches(() => isReadingFirst(cache) || performance.now() < handsRestAt);
    return () => {
      stop();
      ending.abort();
    };
  }, [cache]);
}
