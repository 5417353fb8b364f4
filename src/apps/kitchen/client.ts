/** Shared queries and writes of the kitchen. The paths are in the `client.ts` of each folder. */

import { hashKey, useQuery } from '@tanstack/react-query';
import { type ApiRequestConfig, apiRequest } from '#/api/apiRequest.ts';
import { readData, requestDeletion, useWrite, type WriteOptions } from '#/api/appData.ts';
import { type MadeIn, madeIn } from '#/api/lostAnswers.ts';
import { type Edit, onNewest } from '#/api/newest.ts';
import { userQuery } from '#/api/userQuery.ts';

export const grocery = '/api/v1/grocery';

/** The query key for a path, and the prefix for all paths below it. All of them start with "grocery". */
export const keyOf = (url: string): string[] => url.split('/').slice(3);

export const kitchenQuery = <Data>(url: string, params?: object, enabled?: boolean) =>
  userQuery(
    (userId) => [...keyOf(url), { userId, ...params }],
    ({ signal }) => readData<Data>(url, signal, params),
    enabled,
  );

export const useKitchenQuery = <Data>(url: string, params?: object, enabled?: boolean) =>
  useQuery(kitchenQuery<Data>(url, params, enabled));

/** For editors: shows cached data at once, but always refetches it. */
export const useNewestKitchenQuery = <Data>(url: string) =>
  useQuery({ ...kitchenQuery<Data>(url), staleTime: 0 });

/**
 * Nearly every write affects several screens, so by default all of the kitchen is refetched. This includes
 * refused writes, since the visible data may have been changed elsewhere.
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

/** A write that sends its argument to a fixed path. */
export function useKitchenAction<Sent = void>(
  method: ApiRequestConfig['method'],
  url: string,
  onSaved?: (sent: Sent) => void,
  madeIn?: MadeIn<Sent, unknown>,
) {
  return useKitchenWrite<Sent>((data) => apiRequest({ url, method, data }), { onSaved, madeIn });
}

/**
 * Prevents a duplicate if the response to a new record is lost: `alike` finds records in the data of `url`
 * that match the sent one.
 */
export function useMadeIn<Listed, Sent, Made extends object>(
  url: string,
  alike: (listed: Listed, sent: Sent) => readonly Made[],
): MadeIn<Sent, Made> {
  return madeIn(kitchenQuery<Listed>(url), alike);
}

/** For writes that create no record, such as using up food. They succeeded if `part` has changed. */
export function useChangeIn<Read, Sent = void>(
  url: string,
  part: (read: Read, sent: Sent) => unknown,
): MadeIn<Sent, unknown> {
  const change = useMadeIn<Read, Sent, object>(url, (read, sent) => [
    { id: hashKey([part(read, sent)]) },
  ]);
  // Fetched just before the write, so that an earlier change on another device isn't mistaken for it.
  const known: typeof change.known = (cache, sent) =>
    change.read(cache, sent).catch(() => change.known(cache, sent));
  return { ...change, known };
}

/** Changes a record through a form that contains all the fields to send. */
export const patchNewest =
  <Body extends object>(url: string, read: () => Promise<Body>) =>
  (edit: Edit<Body>): Promise<unknown> => {
    const fields = Object.keys(edit.to) as (keyof Body)[];
    const partOf = (record: Body) =>
      Object.fromEntries(fields.map((field) => [field, record[field]])) as Body;
    return onNewest({
      read: async () => partOf(await read()),
      put: (data: Body) => apiRequest({ url, method: 'PATCH', data }),
    })(edit);
  };

/** The deleted record isn't refetched, so its page never shows "not found" before it closes. */
export function useKitchenDeletion(url: string, onDeleted: () => void) {
  return useKitchenWrite(() => requestDeletion(url), {
    deletes: keyOf(url),
    onSaved: onDeleted,
  });
}
