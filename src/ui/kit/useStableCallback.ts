import { useCallback, useLayoutEffect, useRef } from 'react';

/**
 * The same function for as long as the component lives; it runs `act` as last rendered. Handed to the
 * rows of a long list, it lets a change re-render only its own row. Don't call it while rendering. In
 * what only effects call, React's `useEffectEvent` does the same.
 */
export function useStableCallback<Given extends unknown[], Result>(
  act: (...given: Given) => Result,
): (...given: Given) => Result {
  const latest = useRef(act);
  useLayoutEffect(() => {
    latest.current = act;
  });
  return useCallback((...given) => latest.current(...given), []);
}
