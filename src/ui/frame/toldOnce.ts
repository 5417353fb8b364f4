import { useEffect, useEffectEvent, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';

/**
 * What the page before told this one under a name in its navigation's state ("Cooked."), for as long
 * as the piece is drawn, and the function that drops it. Neither Back nor a reload tells it again.
 */
export function useToldOnce(name: string): [told: unknown, forget: () => void] {
  const { state } = useLocation();
  const [told, setTold] = useState<unknown>(state?.[name]);
  useActOnce(name, setTold);
  return [told, () => setTold(undefined)];
}

/** Acts on it instead. It stays in the history until `isReady`, and is taken out as it is read. */
export function useActOnce(name: string, act: (told: unknown) => void, isReady = true): void {
  const { key, pathname, search, hash } = useLocation();
  const navigate = useNavigate();
  const hear = useEffectEvent(act);
  useEffect(() => {
    // The browser's own entry: another piece may have read it, or the user gone on.
    const entry = window.history.state;
    const isOnView = (entry?.key ?? 'default') === key;
    if (!isReady || !isOnView || entry?.usr?.[name] === undefined) return;
    const { [name]: told, ...rest } = entry.usr;
    navigate({ pathname, search, hash }, { replace: true, state: rest });
    hear(told);
  }, [isReady, key, name, pathname, search, hash, navigate]);
}
