import { type QueryKey, useQuery } from '@tanstack/react-query';
import { apiRequest } from '#/api/apiRequest.ts';
import { useLocalAddress } from './localAddress.ts';

/** Loads bytes that require a sign-in, once, and provides a local URL for them (`url`). */
export function useServerBytes(
  queryKey: QueryKey,
  read: (signal: AbortSignal) => Promise<Blob>,
  enabled = true,
) {
  const bytes = useQuery({
    queryKey,
    queryFn: ({ signal }) => read(signal),
    enabled,
    staleTime: 'static',
  });
  return { ...bytes, url: useLocalAddress(bytes.data) };
}

export const readBytes = (url: string, signal?: AbortSignal) =>
  apiRequest({ url, method: 'GET', responseType: 'blob', signal });
