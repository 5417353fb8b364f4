import {
  partialMatchKey,
  type Query,
  type QueryClient,
  type QueryFilters,
  type QueryKey,
} from '@tanstack/react-query';
import { screensHaveHeard } from './appData.ts';

/** What is read again after a save. */
export interface ReadsOfSave<Sent> {
  /** A query key, or a list of them: every query whose key starts with one is refetched. */
  changes?: QueryKey | readonly QueryKey[];
  /** Those of them that would fail if refetched: the queries of the record that this deletes. */
  deletes?: QueryKey | undefined;
  /** Those of them that this save does not affect: marked as stale, but not refetched while in use. */
  spares?: ((read: QueryKey, sent: Sent) => boolean) | undefined;
  /** If false, it is done as soon as the server answers, and does not wait for the refetches. */
  waitsForReads?: boolean | undefined;
}

/**
 * Refetches the queries in use, and marks the others as stale. A first read that is under way starts anew:
 * it may have left before the save, and the library would keep its answer.
 */
export function readAgain(cache: QueryClient, queries: QueryFilters): Promise<void> {
  void cache.cancelQueries({ ...queries, type: 'active' }, { silent: true, revert: false });
  return cache.invalidateQueries(queries);
}

export const listOfKeys = (changes: QueryKey | readonly QueryKey[] = []): readonly QueryKey[] =>
  changes.every(Array.isArray) ? (changes as readonly QueryKey[]) : [changes];

/** Resolves when the screens show the change. Saves with the same `scope` wait for each other. */
export async function showSaved<Sent>(
  cache: QueryClient,
  { changes, spares, deletes, waitsForReads = true }: ReadsOfSave<Sent>,
  sent: Sent,
  scope: string | undefined,
): Promise<void> {
  const isChanged = ({ queryKey }: { queryKey: QueryKey }) =>
    listOfKeys(changes).some((key) => partialMatchKey(queryKey, key)) &&
    !(deletes && partialMatchKey(queryKey, deletes));
  // Of several saves in a row, the last one refetches, unless each has to show its own change. What is being read would
  // still be without this one.
  const isFollowed =
    !waitsForReads &&
    cache.isMutating({ predicate: ({ options }) => options.scope?.id === scope }) > 1;
  if (spares || isFollowed) {
    void cache.invalidateQueries({ predicate: isChanged, refetchType: 'none' });
  }
  const isRead = (read: Query) => isChanged(read) && !spares?.(read.queryKey, sent);
  const isKnown = (read: Query) => isRead(read) && read.state.data !== undefined;
  if (isFollowed) void cache.cancelQueries({ predicate: isKnown }, { silent: true, revert: false });
  const reads = !isFollowed && readAgain(cache, { predicate: isRead });
  if (waitsForReads) await reads;
  await screensHaveHeard();
}

/** Not earlier: a page that still shows the record would request it again. */
export function forgetOnceLeft(cache: QueryClient, queryKey: QueryKey): void {
  const reads = cache.getQueryCache();
  const outdated = reads.findAll({ queryKey });
  const forget = () => {
    for (const read of outdated) if (!read.isActive()) reads.remove(read);
    if (!outdated.some((read) => read.isActive())) stop();
  };
  const stop = reads.subscribe(({ type }) => {
    if (type === 'observerRemoved') forget();
  });
  forget();
}
