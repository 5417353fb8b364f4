import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { type ApiRequestConfig, apiRequest } from '#/api/apiRequest.ts';
import { readData, requestDeletion, useWrite, type WriteOptions } from '#/api/appData.ts';
import { userQuery } from '#/api/userQuery.ts';

/** Body and Exercise share a part of the server's interface, and a query key. Both build on this file. */

export const fitnessRoot = '/api/v1/fitness';

export interface PagedResult<Item> {
  page: number;
  page_size: number;
  total: number;
  page_items: Item[];
}

export const fitnessKeys = {
  all: ['fitness'] as const,
  read: (userId: string, path: string, params: object | string = {}) =>
    ['fitness', userId, path, params] as const,
};

export const fitnessGet = <T>(path: string, params?: object, signal?: AbortSignal) =>
  readData<T>(fitnessRoot + path, signal, params);

export const fitnessRequest = (path: string, method: ApiRequestConfig['method'], data = {}) =>
  apiRequest({ url: fitnessRoot + path, method, data });

export const fitnessDelete = (path: string) => requestDeletion(fitnessRoot + path);

/** Disabled while there is no path. */
export const fitnessQuery = <T>(path: string | null, params: object = {}) =>
  userQuery(
    (user) => fitnessKeys.read(user, path ?? '', params),
    ({ signal }) => fitnessGet<T>(path ?? '', params, signal),
    path !== null,
  );

/** With `keepPrevious`, the last answer stays visible while one for other parameters loads. */
export const useFitnessQuery = <T>(path: string | null, params = {}, keepPrevious = false) =>
  useQuery({
    ...fitnessQuery<T>(path, params),
    placeholderData: keepPrevious ? keepPreviousData : undefined,
  });

/** A write after which all fitness queries are refetched; it is pending until they are done. */
export function useFitnessMutation<Sent = void, Answered = unknown>(
  work: (sent: Sent) => Promise<Answered>,
  options: Partial<WriteOptions<Sent, Answered>> = {},
) {
  return useWrite(work, { changes: fitnessKeys.all, single: true, ...options });
}
