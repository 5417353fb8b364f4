import { notifyManager } from '@tanstack/react-query';
import { type RefObject, useEffect, useRef } from 'react';
import { unlessGone } from './ApiError.ts';
import { type ApiRequestConfig, apiRequest } from './apiRequest.ts';

/** Loads the data at a path of the server, unwrapped from its `data` member. */
export function readData<T>(url: string, signal?: AbortSignal, params?: object): Promise<T> {
  return requestData({ url, method: 'GET', params: { ...params }, signal });
}

/** For what a server may leave out where there is none, such as an empty list. */
export async function readIfAny<T>(url: string, signal?: AbortSignal, params?: object) {
  const request = { url, method: 'GET', params: { ...params }, signal } as const;
  return (await apiRequest<{ data?: T } | undefined>(request))?.data ?? null;
}

/** Any request whose answer is needed, such as a save that returns the new record. */
export async function requestData<T>(request: ApiRequestConfig): Promise<T> {
  const answer = await apiRequest<{ data?: T } | undefined>(request);
  if (answer?.data === undefined) throw new TypeError('The answer holds no data.');
  return answer.data;
}

/** Deletes the record at a path. Succeeds too if it is already gone: deleted elsewhere, or a lost answer. */
export async function requestDeletion(url: string): Promise<void> {
  await apiRequest({ url, method: 'DELETE' }).catch(unlessGone);
}

/** Whether the calling component is still mounted, and so can show a failure. */
export function useIsShown(): RefObject<boolean> {
  const isShown = useRef(true);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);
  return isShown;
}

/** Resolves once the components have been notified of a cache change, which happens in its next batch. */
export function screensHaveHeard(): Promise<void> {
  return new Promise((resolve) => notifyManager.schedule(resolve));
}
