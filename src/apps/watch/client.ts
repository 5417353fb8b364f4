import {
  keepPreviousData,
  useInfiniteQuery,
  useQuery,
  useQueryClient,
} from '@tanstack/react-query';
import { ApiError } from '#/api/ApiError.ts';
import {
  readData,
  requestData,
  requestDeletion,
  screensHaveHeard,
  useWrite,
  type WriteOptions,
} from '#/api/appData.ts';
import { madeIn, saysAll } from '#/api/lostAnswers.ts';
import { type Step, useQuickChanges } from '#/api/quickChanges.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { userQuery } from '#/api/userQuery.ts';
import {
  type CalendarItem,
  type EpisodeChange,
  type MetadataSource,
  mergeEpisodeChanges,
  type ProviderSearch,
  type Viewing,
  type WatchEntry,
  type WatchEntryEdits,
  type WatchEntryList,
  type WatchFilters,
  type WatchKind,
  type WatchProviders,
  type WatchTitle,
  watchEntryEdits,
} from './records.ts';

const watch = '/api/v1/watch';
const watchKey = ['watch'];
const entryPath = (id: string) => serverPath`/entries/${id}`;

const watchQuery = <Data>(path: string, params?: object, enabled?: boolean) =>
  userQuery(
    (user) => [...watchKey, user, path, params],
    ({ signal }) => readData<Data>(watch + path, signal, params),
    enabled,
  );

const useWatchQuery = <Data>(path: string, params?: object, enabled?: boolean) =>
  useQuery(watchQuery<Data>(path, params, enabled));

export const useRail = (filters: WatchFilters) =>
  useWatchQuery<WatchEntryList>('/entries', { ...filters, page_size: 12 });

const namedLike = (query: string) => ({ query, page: 0, page_size: 4 });
export const useTitlesNamed = (query: string) =>
  useWatchQuery<WatchEntryList>('/entries', namedLike(query), query !== '');

export function useLibraryPages(filters: WatchFilters) {
  const user = useCurrentUser();
  return useInfiniteQuery({
    queryKey: [...watchKey, user?.id, '/entries', 'search', filters],
    queryFn: ({ signal, pageParam: page }) =>
      readData<WatchEntryList>(`${watch}/entries`, signal, { ...filters, page, page_size: 25 }),
    initialPageParam: 0,
    getNextPageParam: ({ page, page_size, total }) =>
      (page + 1) * page_size < total ? page + 1 : undefined,
    placeholderData: keepPreviousData,
    enabled: user !== null,
  });
}

export const useEntry = (id: string) => useWatchQuery<WatchEntry>(entryPath(id));

export const useProviders = () => useWatchQuery<WatchProviders>('/providers');

export const useProviderSearch = (search: ProviderSearch | undefined) =>
  useWatchQuery<WatchTitle[]>('/search', search, search !== undefined);

interface Days {
  start: string;
  end: string;
}

export const useCalendar = (days: Days, enabled = true) =>
  useWatchQuery<CalendarItem[]>('/calendar', days, enabled);

export const useDiscovery = (days: Days, page: number, enabled: boolean) =>
  useWatchQuery<CalendarItem[]>('/discover', { ...days, page }, enabled);

type Added = (entry: WatchEntry) => void;

export const useImportTitle = (onDone: Added) =>
  useWatchMutation<{ source: MetadataSource; kind: WatchKind }>('/import', onDone);

type TypedTitle = Pick<WatchTitle, 'name' | 'kind' | 'releases'>;

export const useAddTitle = (name: string, onDone: Added) =>
  useWatchMutation<{ title: TypedTitle }>('/entries', onDone, {
    madeIn: madeIn(
      watchQuery<WatchEntryList>('/entries', namedLike(name)),
      ({ items }, { title }) =>
        items.filter((one) => saysAll(one.title, { name: title.name, kind: title.kind })),
    ),
  });

const useWatchMutation = <Sent>(
  path: string,
  onDone: Added,
  options?: Partial<WriteOptions<Sent, WatchEntry>>,
) =>
  useWrite<Sent, WatchEntry>((data) => requestData({ url: watch + path, method: 'POST', data }), {
    changes: watchKey,
    waitsForReads: false,
    onSaved: (_sent, entry) => onDone(entry),
    ...options,
  });

export const useDeleteWatchEntry = (id: string, onDone: () => void) =>
  useWrite<{ expected_revision: number }>((data) => requestDeletion(watch + entryPath(id), data), {
    changes: watchKey,
    deletes: watchQuery(entryPath(id)).queryKey,
    waitsForReads: false,
    rereadsAfterFailure: true,
    onSaved: onDone,
  });

/** The queue of a title's changes, shared by its page and its cards. It takes the steps below. */
export const useEntryChanges = (entry: WatchEntry) =>
  useQuickChanges(entry, {
    key: watchQuery(entryPath(entry.id)).queryKey,
    changes: watchKey,
    failedAfterLeaving: `Could not save your change to “${entry.title.name}”.`,
  });

/** Returns a function that waits for the refetches after a write. */
export function useReadsAfterWrite(): () => Promise<void> {
  const cache = useQueryClient();
  return async () => {
    await cache.refetchQueries(
      { queryKey: watchKey, type: 'active', stale: true },
      { cancelRefetch: false },
    );
    await screensHaveHeard();
  };
}

/**
 * Sends a request based on `base`. If it is refused because another device has changed the title, it is
 * sent once more, based on the latest version. `isDone` recognises a success whose response was lost.
 */
async function writeEntry(
  base: WatchEntry,
  method: 'PUT' | 'POST' | 'PATCH',
  below: string,
  dataFrom: (entry: WatchEntry) => object,
  isDone: (entry: WatchEntry, sent: object) => boolean = () => false,
): Promise<WatchEntry> {
  const url = watch + entryPath(base.id);
  const send = (data: object) => requestData<WatchEntry>({ url: url + below, method, data });
  const sent = dataFrom(base);
  try {
    return await send(sent);
  } catch (failure) {
    const isRefused = failure instanceof ApiError && failure.status < 500;
    if (isRefused && failure.status !== 409) throw failure;
    const now = await readData<WatchEntry>(url).catch(() => base);
    if (isDone(now, sent)) return now;
    if (!isRefused || now.revision === base.revision) throw failure;
    return send(dataFrom(now));
  }
}

export type Edit = (edits: WatchEntryEdits) => Partial<WatchEntryEdits>;

/** Pass `sent` for an edit that shows at once but may still be refused. */
export const editStep = (edit: Edit, sent = edit): Step<WatchEntry> => ({
  draw: (entry) => ({ ...entry, ...edit(entry) }),
  send: (base) =>
    writeEntry(
      base,
      'PUT',
      '',
      (entry) => ({
        ...watchEntryEdits(entry),
        ...sent(entry),
        expected_revision: entry.revision,
      }),
      (now, edits) => saysAll({ ...now, expected_revision: base.revision }, edits),
    ),
});

export const episodesStep = (changes: readonly EpisodeChange[]): Step<WatchEntry> => ({
  draw: (entry) => mergeEpisodeChanges(entry, changes),
  send: (base) =>
    writeEntry(
      base,
      'PATCH',
      '/episodes',
      () => ({ changes }),
      (now) => saysAll(now, { episodes: mergeEpisodeChanges(now, changes).episodes }),
    ),
});

export const refreshStep: Step<WatchEntry> = {
  send: (base) =>
    writeEntry(base, 'POST', '/refresh', ({ revision }) => ({ expected_revision: revision })),
};

export const viewingStep = (viewing: Viewing): Step<WatchEntry> => ({
  send: (base) =>
    writeEntry(
      base,
      'POST',
      '/viewings',
      ({ revision }) => ({ expected_revision: revision, viewing }),
      ({ history }) => history.some(({ id }) => id === viewing.id),
    ),
});
