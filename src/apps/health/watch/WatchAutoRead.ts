import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { healthQueryKeys } from '../client.ts';
import { useWatchReader } from './useWatchReader.ts';

/** Reads the watch whenever the app comes to the front, and then has the screens read again. */
export function WatchAutoRead(): null {
  const { store, state, enabled } = useWatchReader();
  const cache = useQueryClient();

  useEffect(() => {
    if (!enabled) return;
    const readWhenVisible = () => {
      if (document.visibilityState === 'visible') void store.read();
    };
    void store.read();
    document.addEventListener('visibilitychange', readWhenVisible);
    return () => {
      document.removeEventListener('visibilitychange', readWhenVisible);
      store.cancel();
    };
  }, [store, enabled]);

  useEffect(() => {
    if (state.lastRead) void cache.invalidateQueries({ queryKey: healthQueryKeys.all });
  }, [cache, state.lastRead]);

  return null;
}
