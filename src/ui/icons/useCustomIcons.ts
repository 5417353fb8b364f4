import { QueryClient, QueryClientContext, useQueryClient } from '@tanstack/react-query';
import { use, useMemo } from 'react';
import {
  customIconsQueryKey,
  useCustomIconsQuery,
  useDeleteCustomIcon,
  useUploadCustomIcon,
} from '#/api/iam.ts';
import { useCurrentUser } from '#/api/tokens.ts';

/** The pictures the user has uploaded. All that ask share one read. */
export function useCustomIcons(enabled = true) {
  const queryCache = use(QueryClientContext);
  const isKnownUser = useCurrentUser() !== null;
  const { data, isLoading, isError } = useCustomIconsQuery(
    { query: { enabled: enabled && queryCache !== undefined && isKnownUser, staleTime: 60_000 } },
    queryCache ?? inertQueryCache,
  );
  const items = data?.data ?? noIcons;
  const byId = useMemo(() => new Map(items.map((icon) => [icon.id, icon])), [items]);
  return { items, byId, isLoading, isError };
}

const noIcons: never[] = [];

/** For icons drawn outside the application, where nothing is read. */
const inertQueryCache = new QueryClient();

export function useCustomIconUpload() {
  return useUploadCustomIcon({ mutation: { onSuccess: useListAgain() } });
}

export function useCustomIconDelete() {
  return useDeleteCustomIcon({ mutation: { onSuccess: useListAgain() } });
}

function useListAgain() {
  const queryCache = useQueryClient();
  return () => {
    void queryCache.invalidateQueries({ queryKey: customIconsQueryKey });
  };
}
