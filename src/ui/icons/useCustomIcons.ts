import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { create, remove } from '#/api/calls.ts';
import { customIconsQueryKey, listCustomIcons, type NewCustomIcon } from '#/api/iam.ts';
import type { CustomIcon } from '#/api/iamRecords.ts';
import { listedIn } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { newLast, useOnTheirWay } from '#/api/useOnTheirWay.ts';
import { useSave } from '#/api/useSave.ts';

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

const noIcons: never[] = [];

const [url] = customIconsQueryKey;
const icons = { queryKey: customIconsQueryKey };

/** For the list of them: also those that are on their way, with their `file`. They can be chosen once they have an id. */
export const useListedIcons = (items: CustomIcon[]) =>
  useOnTheirWay(url).list<ListedIcon, NewCustomIcon>(items, {
    at: url,
    made: ({ id, values }) => ({ storage_key: '', tintable: false, ...values, id }),
    inOrder: newLast,
  });

type ListedIcon = CustomIcon & { file?: Blob };

export const useCustomIconUpload = () =>
  useSave((data: NewCustomIcon) => listedIn(icons, create<CustomIcon>({ url, data })), {
    changes: customIconsQueryKey,
    waitsForReads: false,
    ifFailed: ({ name }) => `Could not upload the icon “${name}”.`,
  });

export const useCustomIconDelete = () =>
  useSave(({ id }: Pick<CustomIcon, 'id' | 'name'>) => remove(url + serverPath`/${id}`), {
    changes: customIconsQueryKey,
    waitsForReads: false,
    ifFailed: ({ name }) => `Could not delete the icon “${name}”.`,
  });
