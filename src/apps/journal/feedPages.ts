import type { InfiniteData, QueryClient } from '@tanstack/react-query';
import { journalKeys } from './keys.ts';
import type { JournalEntry } from './records.ts';

/**
 * The feed as the cache holds it. Reading it again takes one request a page, so a write shows in it
 * at once and does not wait for them.
 */
export type Feed = InfiniteData<FeedPage>;

export interface FeedPage {
  entries: JournalEntry[];
  /** It came full, so there may be another. */
  wasFull: boolean;
}

/** Each once: paging by offset brings an entry twice when another was written meanwhile. */
export const eachOnce = (entries: readonly JournalEntry[]): JournalEntry[] => [
  ...new Map(entries.map((entry) => [entry.id, entry])).values(),
];

export const feedEntries = (feed: Feed | undefined): JournalEntry[] =>
  eachOnce(feed?.pages.flatMap((page) => page.entries) ?? []);

/** An unchanged entry stays the same object wherever it has moved: it is not parsed or drawn anew. */
export function keepingKnownEntries(before: Feed | undefined, feed: Feed): Feed {
  const known = new Map(feedEntries(before).map((entry) => [entry.id, entry]));
  return withEntries(feed, (entries) =>
    entries.map((entry) => {
      const earlier = known.get(entry.id);
      return earlier?.revision === entry.revision ? earlier : entry;
    }),
  );
}

export function addToFeed(cache: QueryClient, journal: string, added: JournalEntry): void {
  const isOlder = (entry: JournalEntry) =>
    Date.parse(entry.occurred_at) <= Date.parse(added.occurred_at);
  cache.setQueryData<Feed>(journalKeys.feed(journal), (feed) => {
    if (!feed) return feed;
    // None when it is older than all that is loaded: a later page brings it.
    const home = feed.pages.find((page) => !page.wasFull || page.entries.some(isOlder));
    return withEntries(feed, (entries) =>
      entries === home?.entries
        ? [...entries.filter((entry) => !isOlder(entry)), added, ...entries.filter(isOlder)]
        : entries,
    );
  });
}

/** With null it is taken out. */
export function replaceInFeed(
  cache: QueryClient,
  journal: string,
  id: string,
  changed: JournalEntry | null,
): void {
  const replace = (entries: JournalEntry[]) =>
    entries.flatMap((entry) => (entry.id === id ? (changed ?? []) : entry));
  cache.setQueryData<Feed>(journalKeys.feed(journal), (feed) => feed && withEntries(feed, replace));
}

/** Forgets all pages but the first, and leaves that stale: one request then brings the newest. */
export function shortenFeed(cache: QueryClient, journal: string): void {
  cache.setQueryData<Feed>(
    journalKeys.feed(journal),
    (feed) => feed && { pages: feed.pages.slice(0, 1), pageParams: feed.pageParams.slice(0, 1) },
    { updatedAt: 0 },
  );
}

const withEntries = (feed: Feed, change: (entries: JournalEntry[]) => JournalEntry[]): Feed => ({
  ...feed,
  pages: feed.pages.map((page) => ({ ...page, entries: change(page.entries) })),
});
