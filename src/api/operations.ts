import {
  type QueryClient,
  type QueryKey,
  type UseMutationOptions,
  type UseMutationResult,
  type UseQueryOptions,
  type UseQueryResult,
  useMutation,
  useQuery,
} from '@tanstack/react-query';

type QueryOptions<T> = Partial<UseQueryOptions<T, Error, T, QueryKey>>;

/** Creates the hook for one query; the caller's options override its key and request. */
export function queryHook<T>(queryKey: QueryKey, request: (signal?: AbortSignal) => Promise<T>) {
  return (
    options: { query?: QueryOptions<T> } = {},
    client?: QueryClient,
  ): UseQueryResult<T, Error> & { queryKey: QueryKey } => {
    const queryOptions = {
      queryKey,
      queryFn: ({ signal }: { signal: AbortSignal }) => request(signal),
      ...options.query,
    };
    const query = useQuery(queryOptions, client);
    return Object.assign(query, { queryKey: queryOptions.queryKey });
  };
}

/** Creates the hook for one write, keyed by the server's operation id; the caller's options override both. */
export function mutationHook<T, V = void>(
  operationId: string,
  request: (variables: V) => Promise<T>,
) {
  return (
    options: { mutation?: UseMutationOptions<T, Error, V> } = {},
    client?: QueryClient,
  ): UseMutationResult<T, Error, V> =>
    useMutation({ mutationKey: [operationId], mutationFn: request, ...options.mutation }, client);
}
