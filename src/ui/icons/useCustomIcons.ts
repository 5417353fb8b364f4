import { QueryClient, QueryClientContext } from '@tanstack/react-query';
import { use, useMemo } from 'react';
import { useWrite } from '#/api/appData.ts';
import {
  customIconsQueryKey,
  deleteCustomIcon,
  listCustomIcons,
  type NewCustomIcon,
  uploadCustomIcon,
  useCustomIconsQuery,
} from '#/api/iam.ts';
import { madeIn } from '#/api/lostAnswers.ts';
import { useCurrentUser } from '#/api/tokens.ts';

/** The images uploaded by the user. All components share one request. */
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

/** For icons rendered outside the app, where nothing is requested. */
const inertQueryCache = new QueryClient();

export const useCustomIconUpload = () =>
  useWrite(async (icon: NewCustomIcon) => (await uploadCustomIcon(icon)).data, {
    changes: customIconsQueryKey,
    waitsForReads: false,
    madeIn: madeIn(
      { queryKey: customIconsQueryKey, queryFn: ({ signal }) => listCustomIcons(signal) },
      ({ data }, { name }) => data.filter((icon) => icon.name === name),
    ),
  });

export const useCustomIconDelete = () =>
  useWrite(deleteCustomIcon, {
    changes: customIconsQueryKey,
    waitsForReads: false,
    failedAfterLeaving: () => ({ message: 'Could not delete this icon.' }),
  });
