/** How the kitchen reads and writes. The paths stand in the `client.ts` of each folder. */

import { queryOptions, useQuery } from '@tanstack/react-query';
import { type ApiRequestConfig, apiRequest } from '#/api/apiRequest.ts';
import { readData, useWrite, type WriteOptions } from '#/api/appData.ts';
import { useCurrentUser } from '#/api/tokens.ts';

export const grocery = '/api/v1/grocery';

/** The key of a path's reads, and of those below it. All of them begin with "grocery". */
export const keyOf = (url: string): string[] => url.split('/').slice(3);

/** One read, which waits until it is known who is signed in. */
export function kitchenRead<Data>(userId: string | undefined, url: string, params?: object) {
  return queryOptions({
    queryKey: [...keyOf(url), { userId, ...params }],
    queryFn: ({ signal }) => readData<Data>(url, signal, params),
    enabled: userId !== undefined,
  });
}

export function useKitchenRead<Data>(url: string, params?: object, enabled = true) {
  const read = kitchenRead<Data>(useCurrentUser()?.id, url, params);
  return useQuery(enabled ? read : { ...read, enabled });
}

/**
 * Nearly every write shows in several places: unless told otherwise, all of the kitchen is read again.
 * After a refusal too, since what is on view may have been used up or changed elsewhere.
 */
export function useKitchenWrite<Sent = void, Answered = unknown>(
  request: (sent: Sent) => Promise<Answered>,
  options: Partial<WriteOptions<Sent, Answered>>,
) {
  return useWrite(request, {
    changes: keyOf(grocery),
    single: true,
    rereadsAfterFailure: true,
    ...options,
  });
}

/** A write that sends what it is given to one path. */
export function useKitchenAction<Sent = void>(
  method: ApiRequestConfig['method'],
  url: string,
  onSaved?: (sent: Sent) => void,
) {
  return useKitchenWrite<Sent>((data) => apiRequest({ url, method, data }), { onSaved });
}

/** The record is not asked for again, so its page can leave without saying "not found" first. */
export function useKitchenDeletion(url: string, onDeleted: () => void) {
  return useKitchenWrite(() => apiRequest({ url, method: 'DELETE' }), {
    deletes: keyOf(url),
    onSaved: onDeleted,
  });
}
