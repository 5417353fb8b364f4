import { type Query, QueryCache, QueryClient } from '@tanstack/react-query';
import { tryAgain } from '#/platform/tryAgain.ts';
import { apiRequest } from './apiRequest.ts';
import { gotNoAnswer } from './senders.ts';

/** The only store of server data. Queries are fresh for 5 minutes and retried once. */
export function createQueryCache(): QueryClient {
  return new QueryClient({
    queryCache: new QueryCache({
      onError: (failure, read) => {
        if (gotNoAnswer(failure) && read.isActive()) void readOnceBack(read);
      },
    }),
    defaultOptions: {
      // Without a network, a request fails at once and its screen shows that, instead of waiting
      // silently.
      queries: {
        staleTime: 300_000,
        retry: 1,
        networkMode: 'always',
        // Also once the network is back (`whenBack`). Meanwhile the user may have been busy on another device.
        refetchOnWindowFocus: unlessReadOnce,
      },
      mutations: { networkMode: 'always' },
    },
  });
}

/** Everything on view is refetched, except what is read only once, such as a photo. */
const unlessReadOnce = ({ observers }: Query) =>
  observers.every(({ options }) => options.staleTime !== Number.POSITIVE_INFINITY) && 'always';

/** Whether anything is still being loaded for the first time. */
export function isReadingFirst(cache: QueryClient): boolean {
  return cache.isFetching({ predicate: ({ state }) => state.status === 'pending' }) > 0;
}

/** Repeats a read that got no answer once the server, which was out of reach, answers again. */
async function readOnceBack(read: Query<unknown, unknown>): Promise<void> {
  outage ??= waitForEnd().finally(() => {
    outage = undefined;
  });
  const wasOut = await outage;
  if (wasOut && read.isActive() && read.state.status === 'error') read.fetch().catch(() => {});
}

/** Resolves to whether the server had been out of reach. */
let outage: Promise<boolean> | undefined;

const waitForEnd = () =>
  reach().then(
    () => false,
    () => tryAgain(reach).then(() => true),
  );

const reach = () =>
  apiRequest({
    url: '/api/v1/iam/health',
    method: 'GET',
    signal: AbortSignal.timeout(10_000),
  });
