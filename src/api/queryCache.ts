import {
  focusManager,
  notifyManager,
  type Query,
  QueryCache,
  QueryClient,
  type QueryKey,
} from '@tanstack/react-query';
import { tryAgain } from '#/platform/tryAgain.ts';
import { whenBack } from '#/platform/whenBack.ts';
import { gotNoAnswer, inReach } from './senders.ts';

// By default a timer does it: on a slow device, that comes after the next press.
notifyManager.setScheduler(queueMicrotask);

/** The only store of server data. Queries are fresh for 5 minutes and retried once. */
export function createQueryCache(): QueryClient {
  return new QueryClient({
    queryCache: new QueryCache({
      onError: (failure, read) => {
        if (gotNoAnswer(failure) && read.isActive()) void readUntilAnswered(read);
      },
    }),
    defaultOptions: {
      // Without a network, a request fails at once and its screen shows that, instead of waiting
      // silently.
      queries: {
        staleTime: 300_000,
        retry: 1,
        networkMode: 'always',
      },
      mutations: { networkMode: 'always' },
    },
  });
}

/** The user's other windows in this browser. */
let otherWindows: BroadcastChannel | undefined;

/** What was saved here is no longer fresh there. */
export const tellOtherWindows = (changes: readonly QueryKey[]) =>
  otherWindows?.postMessage(changes);

/**
 * Whenever the user or the network is back, what is on view is read again if it is no longer fresh. After half a
 * minute nothing is, since the user may have been busy on another device.
 */
export function readWhenBack(cache: QueryClient): void {
  otherWindows = new BroadcastChannel('ostrel-saved');
  otherWindows.onmessage = ({ data }: MessageEvent<QueryKey[]>) => {
    // What is in view is read at once: the user may go on in it with the next press.
    const refetchType = document.visibilityState === 'visible' ? 'active' : 'none';
    for (const queryKey of data) void cache.invalidateQueries({ queryKey, refetchType });
  };
  focusManager.setEventListener((readStale) =>
    whenBack((away) => {
      if (away >= 30_000) void cache.invalidateQueries({ refetchType: 'none' });
      readStale();
    }),
  );
}

/** Whether anything is still being loaded for the first time. */
export function isReadingFirst(cache: QueryClient): boolean {
  return cache.isFetching({ predicate: ({ state }) => state.status === 'pending' }) > 0;
}

/** Repeats a read that got no answer until it gets one. */
async function readUntilAnswered(read: Query<unknown, unknown>): Promise<void> {
  if (repeated.has(read)) return;
  repeated.add(read);
  const isMissing = () => read.isActive() && gotNoAnswer(read.state.error);
  await tryAgain(async () => {
    if (isMissing()) await inReach();
    // Something else may have read it by now.
    if (!isMissing()) return;
    const { error, fetchMeta } = read.state;
    // With the direction in which a list was to be continued.
    const reading = read.fetch(undefined, fetchMeta ? { meta: fetchMeta } : {});
    // Until there is an answer, its screen goes on saying so.
    read.setState({ status: 'error', error });
    await reading;
  });
  repeated.delete(read);
}

const repeated = new WeakSet<object>();
