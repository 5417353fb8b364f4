import { useEffect, useEffectEvent, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';

/**
 * A message from the previous page ("Cooked."), passed by name in the navigation state, and the
 * function that dismisses it. It lasts while the component is mounted: neither Back nor a reload shows
 * it again.
 */
export function useToldOnce(name: string): [told: unknown, forget: () => void] {
  const { state } = useLocation();
  const [told, setTold] = useState<unknown>(state?.[name]);
  useActOnce(name, setTold);
  return [told, () => setTold(undefined)];
}

/** Calls `act` with it instead. It stays in the history until `isReady`, and is removed when read. */
export function useActOnce(name: string, act: (told: unknown) => void, isReady = true): void {
  const { key, pathname, search, hash } = useLocation();
  const navigate = useNavigate();
  const hear = useEffectEvent(act);
  useEffect(() => {
    // The browser's own entry: another component may have read it, or the user may have moved on.
    const entry = window.history.state;
    const isOnView = (entry?.key ?? 'default') === key;
    if (!isReady || !isOnView || entry?.usr?.[name] === undefined) return;
    const { [name]: told, ...rest } = entry.usr;
    navigate({ pathname, search, hash }, { replace: true, state: rest });
    hear(told);
  }, [isReady, key, name, pathname, search, hash, navigate]);
}
