import type { QueryClient } from '@tanstack/react-query';
import { activityRead } from '../client.ts';
import type { ChatActivity } from '../records.ts';

/** In milliseconds: how long to wait for a first sign that a message has arrived. */
const longestWay = 15_000;
/** How long a stream may lag behind the activity. */
const longestLag = 3000;

export type Connection = ReturnType<typeof openConnection>;

/**
 * Watches the connection of one message and its reply, which may be dead without being closed, for
 * example when a VPN has disconnected. If the chat's activity, which is polled meanwhile, progresses
 * and the stream doesn't, `signal` aborts the stream.
 */
export function openConnection(cache: QueryClient, user: string) {
  const controller = new AbortController();
  let pieces = 0;
  let piecesWhenAsked = 0;
  /** The first activity after the last chunk of the stream. */
  let known: ChatActivity | undefined;
  let patience = Infinity;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let unfollow = () => {};

  function waitAtMost(milliseconds: number) {
    if (milliseconds >= patience) return;
    patience = milliseconds;
    clearTimeout(timer);
    // Reported to the user like any other failed connection.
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
    /** Waits for `work`, but rejects as soon as the connection is given up. */
    during: (work: Promise<void>) =>
      new Promise<void>((resolve, reject) => {
        signal.addEventListener('abort', () => reject(signal.reason));
        work.then(resolve, reject);
      }),
    /** Call it with each chunk that arrives. */
    heard() {
      pieces += 1;
      known = undefined;
      patience = Infinity;
      clearTimeout(timer);
    },
    /** After "Stop", the stream either reports its end within moments or never. */
    endSoon: () => waitAtMost(longestLag),
    /** Call it when the message is being sent to this chat. */
    follow(chat: string) {
      patience = Infinity;
      waitAtMost(longestWay);
      const reads = cache.getQueryCache();
      const { queryHash } = reads.build(cache, activityRead(user, chat));
      unfollow = reads.subscribe((event) => {
        if (event.type !== 'updated' || event.query.queryHash !== queryHash) return;
        if (event.action.type === 'fetch') piecesWhenAsked = pieces;
        // The stream has since overtaken this answer, which therefore proves nothing.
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

/** Messages sent into the reply don't count: the stream only reports them once they are read. */
const hasGoneOn = (before: ChatActivity, now: ChatActivity) =>
  !now.running ||
  before.text !== now.text ||
  before.thinking !== now.thinking ||
  before.steps !== now.steps;
