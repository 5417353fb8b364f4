import { QueryClient } from '@tanstack/react-query';

/** The one store of server data. A read is fresh for 5 minutes and retried once. */
export function createQueryCache(): QueryClient {
  return new QueryClient({
    defaultOptions: { queries: { staleTime: 300_000, retry: 1 } },
  });
}
