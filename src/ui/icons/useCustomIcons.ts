/*
 * Fetches the uploaded icons for a known user and offers them as a list and by id.
 */
import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { customIconsQueryKey, listCustomIcons } from '#/api/iam.ts';
import { useCurrentUser } from '#/api/tokens.ts';

/** The images uploaded by the user. All components share one request. */
export function useCustomIcons(enabled = true) {
  const isKnownUser = useCurrentUser() !== null;
  const { data, isLoading, isError } = useQuery({
    queryKey: customIconsQueryKey,
    queryFn: ({ signal }) => listCustomIcons(signal),
    enabled: enabled && isKnownUser,
    staleTime: 60_000,
  });
  const items = data?.data ?? noIcons;
  const byId = useMemo(() => new Map(items.map((icon) => [icon.id, icon])), [items]);
  return { items, byId, isLoading, isError };
}

/**
 * One shared array keeps `items` the same between renders without data, so the map is not rebuilt
 * each time.
 */
const noIcons: never[] = [];
