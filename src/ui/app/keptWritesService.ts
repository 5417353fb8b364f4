import { type QueryClient, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { adoptLastWrites, isOneStored } from '#/api/keptWriteStore.ts';
import { useCurrentUser } from '#/api/tokens.ts';

/**
 * Sends an app's `keptWrite`s that were still waiting on this device when their window was closed.
 * `load` fetches the function that sends them, and is only called if there are any.
 */
export function keptWritesService(load: () => Promise<(cache: QueryClient) => unknown>) {
  // biome-ignore lint/correctness/noComponentHookFactories: called once for each app, as lazyService is.
  return function KeptWritesService(): null {
    const cache = useQueryClient();
    const userId = useCurrentUser()?.id;
    useEffect(() => {
      if (!userId) return;
      const send = async () => {
        await adoptLastWrites();
        if (await isOneStored()) (await load())(cache);
      };
      // If the browser stores nothing, there is nothing to send; a failed fetch is retried the next
      // time.
      const trySending = () => void send().catch(() => {});
      trySending();
      window.addEventListener('online', trySending);
      return () => window.removeEventListener('online', trySending);
    }, [cache, userId]);
    return null;
  };
}
