import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { isReadingFirst } from '#/api/queryCache.ts';
import { fetchWhenIdle, startIdleFetches } from '#/ui/kit/idleFetches.ts';

// Without this, the first screen with a large heading shows a fallback font, and is then laid out again.
fetchWhenIdle(() => document.fonts.load('1em "Fraunces Variable"'));

/** In ms: how long to wait after a key press, a pointer press or a drag movement. */
const restOfHands = 1000;

/**
 * Fetches the code of the other screens once the current one has loaded its data. Running an app's code
 * takes longer than a frame, so this also waits while the user is typing, pressing or dragging.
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
