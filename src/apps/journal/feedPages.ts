import { type InfiniteData, type QueryClient, replaceEqualDeep } from '@tanstack/react-query';
import { journalKeys } from './keys.ts';
import type { JournalEntry } from './records.ts';

/**
 * The feed as it is cached. Refetching it takes one request per page, so saves update it directly and
 * don't wait for that.
 */
export type Feed = InfiniteData<FeedPage>;

export interface FeedPage {
  entries: JournalEntry[];
  /** The page was full, so there may be another one. */
  wasFull: boolean;
}

/** Each once: if an entry is added between two requests, paging by offset returns one twice. */
export function feedEntries(feed: Feed | undefined): JournalEntry[] {
  const entries = feed?.pages.flatMap((page) => page.entries) ?? [];
  return [...new Map(entries.map((entry) => [entry.id, entry])).values()];
}

/** Unchanged entries stay the same objects even if they move, so they aren't parsed or rendered again. */
export function keepingKnownEntries(before: Feed | undefined, feed: Feed): Feed {
  const known = new Map(feedEntries(before).map((entry) => [entry.id, entry]));
  const pages = feed.pages.map((page) => ({
    ...page,
    entries: page.entries.map((entry) => replaceEqualDeep(known.get(entry.id), entry)),
  }));
  return { ...feed, pages };
}

/** Only the server knows its place among the others: until it is read again, it stands first. */
export function addToFeed(cache: QueryClient, journal: string, added: JournalEntry): void {
  cache.setQueryData<Feed>(journalKeys.feed(journal), (feed) => {
    const [first, ...others] = feed?.pages ?? [];
    if (!feed || !first) return feed;
    return { ...feed, pages: [{ ...first, entries: [added, ...first.entries] }, ...others] };
  });
}

/** Drops all pages but the first, and leaves that stale, so that a single request fetches the newest. */
export function shortenFeed(cache: QueryClient, journal: string): void {
  cache.setQueryData<Feed>(
    journalKeys.feed(journal),
    (feed) => feed && { pages: feed.pages.slice(0, 1), pageParams: feed.pageParams.slice(0, 1) },
    { updatedAt: 0 },
  );
}
