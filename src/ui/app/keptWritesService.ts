import { type QueryClient, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { isOneStored } from '#/api/keptWriteStore.ts';
import { useCurrentUser } from '#/api/tokens.ts';

/**
 * Sends what an app's `keptWrite`s left on this device when their window was closed. `load` fetches
 * them, only where there is something to send, and gives the function that does.
 */
export function keptWritesService(load: () => Promise<(cache: QueryClient) => unknown>) {
  // biome-ignore lint/correctness/noComponentHookFactories: called once for each app, as lazyService is.
  return function KeptWritesService(): null {
    const cache = useQueryClient();
    const userId = useCurrentUser()?.id;
    useEffect(() => {
      if (!userId) return;
      const send = async () => {
        if (await isOneStored()) (await load())(cache);
      };
      // Where the browser keeps nothing there is nothing to send; a failed fetch waits for the next time.
      const trySending = () => void send().catch(() => {});
      trySending();
      window.addEventListener('online', trySending);
      return () => window.removeEventListener('online', trySending);
    }, [cache, userId]);
    return null;
  };
}
