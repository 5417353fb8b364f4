/*
 * Links the icon picker to the user's uploaded icons. The list hook merges the saved icons with
 * uploads still in progress, and two save hooks create and delete icons. The list, the upload and
 * the delete use the same `url`, the first element of the query key, and both saves name that key
 * as what they change.
 */
import { create, remove } from '#/api/calls.ts';
import { customIconsQueryKey, type NewCustomIcon } from '#/api/iam.ts';
import type { CustomIcon } from '#/api/iamRecords.ts';
import { listedIn } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { newLast, useOnTheirWay } from '#/api/useOnTheirWay.ts';
import { useSave } from '#/api/useSave.ts';

const [url] = customIconsQueryKey;
const icons = { queryKey: customIconsQueryKey };

/** For the list of them: also those that are on their way, with their `file`. They can be chosen once they have an id. */
export const useListedIcons = (items: CustomIcon[]) =>
  useOnTheirWay(url).list<ListedIcon, NewCustomIcon>(items, {
    at: url,
    // `values` replaces the two defaults where it has its own, and `id` comes last so that nothing
    // in `values` can override it.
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
