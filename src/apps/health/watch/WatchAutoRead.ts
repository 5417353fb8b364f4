/*
 * Renders nothing: it starts reads of the watch on mount and on return to the app, and turns each
 * new `lastRead` into a refetch.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { useWhenVisible } from '#/ui/page/useWhenVisible.ts';
import { healthQueryKeys } from '../client.ts';
import { useWatchReader } from './useWatchReader.ts';

/** Reads the watch whenever the app comes to the foreground, then refetches Health's queries. */
export function WatchAutoRead(): null {
  const { store, state, enabled } = useWatchReader();
  const cache = useQueryClient();

  // Unmounting or another reader cancels the read, so that it doesn't go on for an account no
  // longer shown.
  useEffect(() => {
    if (!enabled) return;
    void store.read();
    return () => store.cancel();
  }, [store, enabled]);
  useWhenVisible(() => {
    if (enabled) void store.read();
  });

  // A `lastRead` restored from storage counts too, so this may also run once on mount.
  useEffect(() => {
    if (state.lastRead) void cache.invalidateQueries({ queryKey: healthQueryKeys.all });
  }, [cache, state.lastRead]);

  return null;
}
