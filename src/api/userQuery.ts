import { type QueryFunctionContext, type QueryKey, queryOptions } from '@tanstack/react-query';
import { getAccessToken, userIdOf } from './tokens.ts';

/**
 * A query of data that belongs to the signed-in user: `keyOf` puts their id into its key, and it waits
 * until the user is known. This is no hook, so it also serves `useQueries` and writes. A component need
 * not follow who is signed in: the session gate mounts all of them anew for another user.
 */
export function userQuery<Data>(
  keyOf: (userId: string) => QueryKey,
  queryFn: (context: QueryFunctionContext, userId: string) => Promise<Data>,
  enabled = true,
) {
  const userId = userIdOf(getAccessToken()) ?? '';
  return queryOptions({
    queryKey: keyOf(userId),
    // The context is passed on whole: a query that looks at its `signal` is cancelled on leaving.
    queryFn: (context) => queryFn(context, userId),
    enabled: enabled && userId !== '',
  });
}
