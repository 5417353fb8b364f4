import { QueryClient } from '@tanstack/react-query';

/** The only store of server data. Queries are fresh for 5 minutes and retried once. */
export function createQueryCache(): QueryClient {
  return new QueryClient({
    defaultOptions: {
      // Without a network, a request fails at once and its screen shows that, instead of waiting
      // silently. Active queries are refetched when the device is back online.
      queries: { staleTime: 300_000, retry: 1, networkMode: 'always', refetchOnReconnect: true },
      mutations: { networkMode: 'always' },
    },
  });
}

/** Whether anything is still being loaded for the first time. */
export function isReadingFirst(cache: QueryClient): boolean {
  return cache.isFetching({ predicate: ({ state }) => state.status === 'pending' }) > 0;
}
