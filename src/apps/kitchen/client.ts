/** Shared queries and saves of the kitchen. The paths are in the `client.ts` of each folder. */

import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useCallback, useMemo, useState } from 'react';
import { isHopeless } from '#/api/ApiError.ts';
import { readData, readIfAny } from '#/api/appData.ts';
import { appSave } from '#/api/appSave.ts';
import { create, fieldsAt, recordSender, remove } from '#/api/calls.ts';
import { type Edit, pick } from '#/api/merging.ts';
import { gotNoAnswer, listedIn } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { newLast, type OnTheirWay, useAsLeft } from '#/api/useOnTheirWay.ts';
import { userQuery } from '#/api/userQuery.ts';
import type { SaveOptions } from '#/api/useSave.ts';

export const grocery = '/api/v1/grocery';

/** The query key for a path, and the prefix for all paths below it. All of them start with "grocery". */
export const keyOf = (url: string): string[] => url.split('/').slice(3);

export const kitchenQuery = <Data>(url: string, params?: object, enabled?: boolean) =>
  userQuery(
    (userId) => [...keyOf(url), { userId, ...params }],
    ({ signal }) => readData<Data>(url, signal, params),
    enabled,
  );

export const useKitchenQuery = <Data>(url: string, params?: object) =>
  useQuery(kitchenQuery<Data>(url, params));

export const kitchenList = <One>(url: string, params?: object, enabled?: boolean) => ({
  ...kitchenQuery<One[]>(url, params, enabled),
  // In a shop without a network, the user comes back to them whenever they are through with one list.
  gcTime: Number.POSITIVE_INFINITY,
  queryFn: async ({ signal }: { signal: AbortSignal }) =>
    (await readIfAny<One[]>(url, signal, params)) ?? [],
});

/** For `useAsLeft`: the records of a path as the user has left them, and then the new ones, as `made` draws them. */
export const rowsAsLeft =
  <One extends { id: string }, Values>(
    url: string,
    made: (values: Values, id: string, pressedAt: number) => One,
  ) =>
  (rows: One[], { list }: OnTheirWay): One[] =>
    list<One, Values>(rows, {
      at: url,
      pathOf: ({ id }) => pathIn(url, id),
      made: ({ id, values, pressedAt }) => made(values, id, pressedAt),
      inOrder: newLast,
    });

/** For the screen that lists the records of a path. */
export function useKitchenList<One extends { id: string }, Values>(
  url: string,
  made: (values: Values, id: string) => One,
) {
  const draw = useMemo(() => rowsAsLeft(url, made), [url, made]);
  return useAsLeft(kitchenList<One>(url), draw, url);
}

interface ReadOfRecord<One> {
  params?: object;
  queryFn?: (context: { signal: AbortSignal }) => Promise<One>;
  /** What its changes are about, if it isn't its path. */
  about?: string;
  /** For an editor, which shows cached data at once, but always refetches it. */
  staleTime?: 0;
  /** For a record that may not exist yet. */
  retry?: false;
}

/** A single record as the user has left it. */
export function useKitchenRecord<One extends object | null>(
  url: string,
  { params, about = url, ...options }: ReadOfRecord<One> = {},
) {
  const draw = useCallback(
    (one: One, { changed }: OnTheirWay) => changed(one, about) ?? one,
    [about],
  );
  return useAsLeft({ ...kitchenQuery<One>(url, params), ...options }, draw, about);
}

/**
 * A record that its list has whole: it opens as it stands there, also in a shop without a network, and is read anew.
 * As it was read then, it stands in the list too.
 */
export function useListedRecord<One extends { id: string }>(
  list: string,
  id: string,
  draw: (one: One, onTheirWay: OnTheirWay) => One,
) {
  const cache = useQueryClient();
  const url = pathIn(list, id);
  const { queryKey } = kitchenList<One>(list);
  const inList = () => cache.getQueryData<One[]>(queryKey)?.find((one) => one.id === id);
  const own = kitchenQuery<One>(url);
  // What an earlier visit has kept of it gives way to a list that was read since, and is read anew.
  useState(() => {
    const listedAt = (inList() && cache.getQueryState(queryKey)?.dataUpdatedAt) || 0;
    const kept = cache.getQueryCache().find({ queryKey: own.queryKey, type: 'inactive' });
    if (kept && kept.state.dataUpdatedAt < listedAt) cache.getQueryCache().remove(kept);
    else kept?.invalidate();
  });
  const query = {
    ...own,
    queryFn: async ({ signal }: { signal: AbortSignal }) => {
      const read = await readData<One>(url, signal);
      const listed = cache.getQueryCache().find<One[]>({ queryKey });
      const data = listed?.state.data?.map((one) => (one.id === id ? read : one));
      // Unlike `setQueryData`, this leaves the others stale.
      if (data) listed?.setState({ data });
      return read;
    },
    initialData: inList,
    initialDataUpdatedAt: 0,
  };
  const read = useAsLeft<One>(query, draw, url);
  // It was deleted since the list was read.
  const isGone = isHopeless(read.error) && read.dataUpdatedAt === 0;
  return isGone ? { ...read, data: undefined, isLoadingError: true } : read;
}

/**
 * Why a record could not be read. Only an answer can mean that it was deleted. While it loads the text is the same
 * as afterwards, since `Loaded` knows its room by it.
 */
export function unreadText(missing: string, { data, error }: { data: unknown; error: unknown }) {
  if (!gotNoAnswer(error)) return `${missing} It may have been deleted.`;
  return data === undefined ? missing : missing.replace(/^This/, 'The latest of this');
}

/** The path of a record in a list. */
const pathIn = (url: string, id: string) =>
  (url.endsWith('/') ? url : `${url}/`) + serverPath`${id}`;

/** Nearly every save affects several screens, so by default all of the kitchen is refetched. */
export const useKitchenSave = appSave({
  changes: keyOf(grocery),
  ifFailed: (sent) => {
    const { name, to } = Object(sent) as { name?: string; to?: { name?: string } };
    const named = name ?? to?.name;
    return named && `Could not save “${named}”.`;
  },
});

/** Adds to the list at a path. */
export const useKitchenCreation = <Sent extends object>(url: string, options: SaveOptions<Sent>) =>
  useKitchenSave<Sent>((data) => listedIn(kitchenQuery(url), create({ url, data })), options);

interface ShownRecord<Body> {
  /** Where the record is read by itself; by default it is looked up in the list. */
  read?: string | undefined;
  /** The sent values as the list shows them, if it differs. */
  shown?: (sent: Body) => object;
}

/** Adds to the list at a path or, with an id, changes a record of it. */
export const useKitchenEdit = <Body extends object, Answered = unknown>(
  url: string,
  id: string | undefined,
  options: SaveOptions<Edit<Body>, Answered>,
  { read, shown }: ShownRecord<Body> = {},
) => {
  const changedBy = `PATCH ${url.endsWith('/') ? url : `${url}/`}{id}`;
  const place = read ? { read } : { read: url, id };
  return useKitchenSave<Edit<Body>, Answered>(
    ({ from, to }) =>
      id
        ? changeWhole({ url: pathIn(url, id), ...place, from, to })
        : listedIn(kitchenQuery(url), create({ url, data: to, shown: shown?.(to), changedBy })),
    options,
  );
};

/** Fields with an amount and its unit. */
export const wholes = ['quantity', 'default_quantity'];

/** The server takes all fields at once. */
const changeWhole = recordSender(
  'grocery/change',
  ({
    url,
    read,
    id,
    to,
  }: Edit<object> & { url: string; read: string; id?: string | undefined }) => ({
    read: () => fieldsAt({ read, id }, (newest: object) => pick(newest, Object.keys(to))),
    put: (data) => ({ url, method: 'PATCH', data }),
  }),
  { wholes },
);

/** The deleted record isn't refetched, so its page never shows "not found" before it closes. */
export const useKitchenDeletion = (url: string) =>
  useKitchenSave(() => remove(url), { deletes: keyOf(url), source: `deletion of ${url}` });
