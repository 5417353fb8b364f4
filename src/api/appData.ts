import {
  notifyManager,
  partialMatchKey,
  type QueryKey,
  useMutation,
  useQueryClient,
} from '@tanstack/react-query';
import { useLayoutEffect, useRef } from 'react';
import { type Answer, apiRequest } from './apiRequest.ts';

/** Reads what a path of the server holds, out of the `data` that it comes in. */
export async function readData<T>(url: string, signal?: AbortSignal, params?: object): Promise<T> {
  return (await apiRequest<Answer<T>>({ url, method: 'GET', params: { ...params }, signal })).data;
}

export interface WriteOptions<Sent> {
  /** Every read whose key begins so is made again. */
  changes: QueryKey;
  /** Those of them that the server can't answer again: the reads of a record that this deletes. */
  deletes?: QueryKey;
  /**
   * Writes with the same scope, such as the record's path, go out one at a time in the order made.
   * `request` runs when its turn has come: a revision that it sends along is read from the cache then.
   */
  scope?: string;
  /** Called when the reads on view are back, also when the piece that sent this has gone by then. */
  onSaved?: ((sent: Sent) => void) | undefined;
}

/**
 * One write of an app. It is pending until the screens on view show what it changed, so that a dialog
 * closes onto fresh numbers. A failed one changes nothing.
 */
export function useWrite<Sent = void>(
  request: (sent: Sent) => Promise<unknown>,
  { changes, deletes, scope, onSaved }: WriteOptions<Sent>,
) {
  const cache = useQueryClient();
  // The user may have gone on while the reads were made: only the latest step knows what is on view.
  const latest = useRef(onSaved);
  useLayoutEffect(() => {
    latest.current = onSaved;
  });
  return useMutation({
    mutationFn: request,
    ...(scope !== undefined && { scope: { id: scope } }),
    onSuccess: async (_answer, sent) => {
      await cache.invalidateQueries({
        queryKey: changes,
        predicate: ({ queryKey }) => !deletes || !partialMatchKey(queryKey, deletes),
      });
      // The reads are back, but the screens hear of them only in the cache's next round.
      await new Promise<void>((resolve) => notifyManager.schedule(resolve));
      latest.current?.(sent);
      // Only now: a page that still showed the record would ask for it again.
      if (deletes) cache.removeQueries({ queryKey: deletes });
    },
  });
}
