import { type QueryFunctionContext, type QueryKey, queryOptions } from '@tanstack/react-query';
import { getAccessToken, userIdOf } from './tokens.ts';

/**
 * A query for data of the signed-in user: `keyOf` puts their id into its key, and it is disabled until
 * the user is known. This is not a hook, so it also works for `useQueries` and saves. Components need
 * not watch for a change of user: the session gate then remounts all of them.
 */
export function userQuery<Data>(
  keyOf: (userId: string) => QueryKey,
  queryFn: (context: QueryFunctionContext, userId: string) => Promise<Data>,
  enabled = true,
) {
  const userId = userIdOf(getAccessToken()) ?? '';
  return queryOptions({
    queryKey: keyOf(userId),
    // Don't destructure the context: reading its `signal` makes the query cancel when its screen is left.
    queryFn: (context) => queryFn(context, userId),
    enabled: enabled && userId !== '',
  });
}
