import type { QueryClient } from '@tanstack/react-query';
import { activityRead } from '../client.ts';
import type { ChatActivity } from '../records.ts';

/** In milliseconds: how long a message may travel before anything is heard of it. */
const longestWay = 15_000;
/** How long a stream may stay behind what the server says elsewhere. */
const longestLag = 3000;

export type Connection = ReturnType<typeof openConnection>;

/**
 * Watches over the connection of one message and its reply, which may stay open and bring nothing
 * more: a router sleeps, a VPN is gone. The chat's activity, polled meanwhile, decides: when it has
 * gone on and the stream has not, `signal` gives the stream up.
 */
export function openConnection(cache: QueryClient, user: string) {
  const controller = new AbortController();
  let pieces = 0;
  let piecesWhenAsked = 0;
  /** What the activity first said of the reply after the last piece. */
  let known: ChatActivity | undefined;
  let patience = Infinity;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let unfollow = () => {};

  function waitAtMost(milliseconds: number) {
    if (milliseconds >= patience) return;
    patience = milliseconds;
    clearTimeout(timer);
    // Said to the user as any connection that failed.
    timer = setTimeout(() => controller.abort(new TypeError('Nothing comes any more.')), patience);
  }

  function compare(activity: ChatActivity) {
    if (known ? hasGoneOn(known, activity) : pieces > 0 && !activity.running) {
      waitAtMost(longestLag);
    }
    if (activity.running) known ??= activity;
  }

  const { signal } = controller;
  waitAtMost(longestWay);
  return {
    signal,
    /** Does this work, for as long as the connection is not given up. */
    during: (work: Promise<void>) =>
      new Promise<void>((resolve, reject) => {
        signal.addEventListener('abort', () => reject(signal.reason));
        work.then(resolve, reject);
      }),
    /** To be called with each piece that comes. */
    heard() {
      pieces += 1;
      known = undefined;
      patience = Infinity;
      clearTimeout(timer);
    },
    /** After "Stop": the stream tells of its end within moments, or never. */
    endSoon: () => waitAtMost(longestLag),
    /** The message goes out to this chat now. */
    follow(chat: string) {
      patience = Infinity;
      waitAtMost(longestWay);
      const reads = cache.getQueryCache();
      const { queryHash } = reads.build(cache, activityRead(user, chat));
      unfollow = reads.subscribe((event) => {
        if (event.type !== 'updated' || event.query.queryHash !== queryHash) return;
        if (event.action.type === 'fetch') piecesWhenAsked = pieces;
        // An answer that the stream has overtaken says nothing about it.
        if (event.action.type === 'success' && piecesWhenAsked === pieces) {
          compare(event.query.state.data as ChatActivity);
        }
      });
    },
    close() {
      unfollow();
      clearTimeout(timer);
      patience = 0;
    },
  };
}

/** Messages sent into the reply do not count: the stream tells of one only once it is read. */
const hasGoneOn = (before: ChatActivity, now: ChatActivity) =>
  !now.running ||
  before.text !== now.text ||
  before.thinking !== now.thinking ||
  before.steps !== now.steps;
