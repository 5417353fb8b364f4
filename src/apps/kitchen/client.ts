/** How the kitchen reads and writes. The paths stand in the `client.ts` of each folder. */

import { hashKey, useQuery } from '@tanstack/react-query';
import { type ApiRequestConfig, apiRequest } from '#/api/apiRequest.ts';
import { readData, requestDeletion, useWrite, type WriteOptions } from '#/api/appData.ts';
import { type MadeIn, madeIn } from '#/api/lostAnswers.ts';
import { type Edit, onNewest } from '#/api/newest.ts';
import { userQuery } from '#/api/userQuery.ts';

export const grocery = '/api/v1/grocery';

/** The key of a path's reads, and of those below it. All of them begin with "grocery". */
export const keyOf = (url: string): string[] => url.split('/').slice(3);

export const kitchenQuery = <Data>(url: string, params?: object, enabled?: boolean) =>
  userQuery(
    (userId) => [...keyOf(url), { userId, ...params }],
    ({ signal }) => readData<Data>(url, signal, params),
    enabled,
  );

export const useKitchenQuery = <Data>(url: string, params?: object, enabled?: boolean) =>
  useQuery(kitchenQuery<Data>(url, params, enabled));

/** For an editor: what is known is shown at once, and fetched again however new it is. */
export const useNewestKitchenQuery = <Data>(url: string) =>
  useQuery({ ...kitchenQuery<Data>(url), staleTime: 0 });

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
  madeIn?: MadeIn<Sent, unknown>,
) {
  return useKitchenWrite<Sent>((data) => apiRequest({ url, method, data }), { onSaved, madeIn });
}

/**
 * Where a new record is found should the answer to it be lost, so that it is not made twice: `alike`
 * picks what could be the one sent from what `url` holds.
 */
export function useMadeIn<Listed, Sent, Made extends object>(
  url: string,
  alike: (listed: Listed, sent: Sent) => readonly Made[],
): MadeIn<Sent, Made> {
  return madeIn(kitchenQuery<Listed>(url), alike);
}

/** The same for what leaves no record, such as taking food out: it was done if `part` has changed. */
export function useChangeIn<Read, Sent = void>(
  url: string,
  part: (read: Read, sent: Sent) => unknown,
): MadeIn<Sent, unknown> {
  const change = useMadeIn<Read, Sent, object>(url, (read, sent) => [
    { id: hashKey([part(read, sent)]) },
  ]);
  // What another device did since the last read would pass for it, so that is read just before.
  const known: typeof change.known = (cache, sent) =>
    change.read(cache, sent).catch(() => change.known(cache, sent));
  return { ...change, known };
}

/** The request that changes a record by a form which holds all that is sent of it. */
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

/** The record is not asked for again, so its page can leave without saying "not found" first. */
export function useKitchenDeletion(url: string, onDeleted: () => void) {
  return useKitchenWrite(() => requestDeletion(url), {
    deletes: keyOf(url),
    onSaved: onDeleted,
  });
}
