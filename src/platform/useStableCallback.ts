import { useCallback, useLayoutEffect, useRef } from 'react';

/**
 * A function that stays the same for the component's lifetime and calls `act` as last rendered. Passed
 * to the rows of a long list, it lets a change re-render only its own row. Don't call it while
 * rendering. If only effects call the function, React's `useEffectEvent` does the same.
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
