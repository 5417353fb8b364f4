import { QueryClient } from '@tanstack/react-query';

/** The one store of server data. A read is fresh for 5 minutes and retried once. */
export function createQueryCache(): QueryClient {
  return new QueryClient({
    defaultOptions: {
      // Without a network a request fails at once and its screen says so, in place of waiting
      // unseen; the reads on view are repeated when the device is back online.
      queries: { staleTime: 300_000, retry: 1, networkMode: 'always', refetchOnReconnect: true },
      mutations: { networkMode: 'always' },
    },
  });
}

/** Whether something on view has no answer yet. */
export function isReadingFirst(cache: QueryClient): boolean {
  return cache.isFetching({ predicate: ({ state }) => state.status === 'pending' }) > 0;
}
