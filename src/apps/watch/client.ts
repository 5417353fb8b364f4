import {
  keepPreviousData,
  useInfiniteQuery,
  useQuery,
  useQueryClient,
} from '@tanstack/react-query';
import { apiRequest } from '#/api/apiRequest.ts';
import { readData, requestData, screensHaveHeard, useWrite } from '#/api/appData.ts';
import { type Step, useQuickChanges } from '#/api/quickChanges.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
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

const useWatchKey = (...rest: unknown[]) => [...watchKey, useCurrentUser()?.id, ...rest];

function useWatchQuery<Data>(path: string, params?: object, enabled = true) {
  const user = useCurrentUser();
  return useQuery({
    queryKey: useWatchKey(path, params),
    queryFn: ({ signal }) => readData<Data>(watch + path, signal, params),
    enabled: enabled && user !== null,
  });
}

export const useRail = (filters: WatchFilters) =>
  useWatchQuery<WatchEntryList>('/entries', { ...filters, page_size: 12 });

export const useTitlesNamed = (query: string) =>
  useWatchQuery<WatchEntryList>('/entries', { query, page: 0, page_size: 4 }, query !== '');

export function useLibraryPages(filters: WatchFilters) {
  const user = useCurrentUser();
  return useInfiniteQuery({
    queryKey: useWatchKey('/entries', 'search', filters),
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

export const useAddTitle = (onDone: Added) =>
  useWatchMutation<{ title: Pick<WatchTitle, 'name' | 'kind' | 'releases'> }>('/entries', onDone);

const useWatchMutation = <Sent>(path: string, onDone: Added) =>
  useWrite<Sent, WatchEntry>((data) => requestData({ url: watch + path, method: 'POST', data }), {
    changes: watchKey,
    waitsForReads: false,
    onSaved: (_sent, entry) => onDone(entry),
  });

export const useDeleteWatchEntry = (id: string, onDone: () => void) =>
  useWrite<{ expected_revision: number }>(
    (data) => apiRequest({ url: watch + entryPath(id), method: 'DELETE', data }),
    {
      changes: watchKey,
      deletes: useWatchKey(entryPath(id)),
      waitsForReads: false,
      rereadsAfterFailure: true,
      onSaved: onDone,
    },
  );

/** The one queue of a title, for its page and its cards. It takes the steps below. */
export const useEntryChanges = (entry: WatchEntry) =>
  useQuickChanges(entry, {
    key: useWatchKey(entryPath(entry.id), undefined),
    changes: watchKey,
    failedAfterLeaving: `Could not save your change to “${entry.title.name}”.`,
  });

/** Gives a way to wait for the reads that a write has set off. */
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

const writeEntry = (
  { id }: WatchEntry,
  method: 'PUT' | 'POST' | 'PATCH',
  below: string,
  data: object,
) => requestData<WatchEntry>({ url: watch + entryPath(id) + below, method, data });

export type Edit = (edits: WatchEntryEdits) => Partial<WatchEntryEdits>;

export const editStep = (
  edit: Edit,
  revisionOf = (base: WatchEntry) => base.revision,
): Step<WatchEntry> => ({
  draw: (entry) => ({ ...entry, ...edit(entry) }),
  send: (base) =>
    writeEntry(base, 'PUT', '', {
      ...watchEntryEdits(base),
      ...edit(base),
      expected_revision: revisionOf(base),
    }),
});

export const episodesStep = (changes: readonly EpisodeChange[]): Step<WatchEntry> => ({
  draw: (entry) => mergeEpisodeChanges(entry, changes),
  send: (base) => writeEntry(base, 'PATCH', '/episodes', { changes }),
});

export const refreshStep: Step<WatchEntry> = {
  send: (base) => writeEntry(base, 'POST', '/refresh', { expected_revision: base.revision }),
};

export const viewingStep = (viewing: Viewing): Step<WatchEntry> => ({
  send: (base) =>
    writeEntry(base, 'POST', '/viewings', { expected_revision: base.revision, viewing }),
});
