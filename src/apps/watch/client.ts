/*
 * Reads and changes the titles of the watch library through React Query. Reads go through keys
 * that share one prefix, so that a save can name the whole area as changed. Changes are made by
 * named senders, built once at module level, which the hooks then wrap for a title or a form. What
 * is still on its way is tagged with an address, the entries URL for a new title or the title's
 * own URL for a viewing, and the drawing hooks look under the same address to show it early.
 */
import {
  type InfiniteData,
  keepPreviousData,
  useInfiniteQuery,
  useIsMutating,
  useQuery,
} from '@tanstack/react-query';
import { useCallback } from 'react';
import { refuseForGood, unlessGone } from '#/api/ApiError.ts';
import { readData } from '#/api/appData.ts';
import { appSave } from '#/api/appSave.ts';
import { type create, createRecord, recordSender } from '#/api/calls.ts';
import type { Edit } from '#/api/merging.ts';
import { attempt, deleting, drawnAs, lastSeen, listedIn, sender } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { useChanges } from '#/api/useChanges.ts';
import { newLast, type OnTheirWay, useAsLeft, useOnTheirWay } from '#/api/useOnTheirWay.ts';
import { userQuery } from '#/api/userQuery.ts';
import type { SavedForm, SaveOptions } from '#/api/useSave.ts';
import { randomId } from '#/platform/randomId.ts';
import {
  type CalendarItem,
  type EpisodeChanges,
  episodeFailureText,
  marksOf,
  mergeEpisodeChanges,
  type ProviderSearch,
  utcToday,
  type Viewing,
  type WatchEntry,
  type WatchEntryEdits,
  type WatchEntryList,
  type WatchFilters,
  type WatchProviders,
  type WatchTitle,
  watchEntryEdits,
} from './records.ts';

const watch = '/api/v1/watch';
/**
 * The query keys here begin with it, so one filter on this prefix matches lists, single titles,
 * the calendar and searches alike.
 */
const watchKey = ['watch'];
const entries = `${watch}/entries`;
/**
 * Relative to the watch root, because watchQuery puts the root in front itself. The senders and
 * direct reads need the full form, entryUrl.
 */
const entryPath = (id: string) => serverPath`/entries/${id}`;
const entryUrl = (id: string) => watch + entryPath(id);

/**
 * The path serves both as address and as part of the key. A title's cached answer can therefore be
 * named elsewhere as `watchQuery(entryPath(id)).queryKey`, without reading anything. User and
 * params are in the key as well, so that other users or filters get an answer of their own.
 */
const watchQuery = <Data>(path: string, params?: object, enabled?: boolean) =>
  userQuery(
    (user) => [...watchKey, user, path, params],
    ({ signal }) => readData<Data>(watch + path, signal, params),
    enabled,
  );

const useWatchQuery = <Data>(path: string, params?: object, enabled?: boolean) =>
  useQuery(watchQuery<Data>(path, params, enabled));

/** The first titles of a kind or a status. Those of a kind have the new ones that are on their way. */
export function useRail({ kind, status }: Pick<WatchFilters, 'kind' | 'status'>) {
  // Depends on the kind alone, so the function keeps its identity between renders of the same
  // rail.
  const draw = useCallback(
    (read: WatchEntryList, { list }: OnTheirWay) => {
      // A title for which `made` gives undefined isn't drawn. A rail asked for by status has no
      // kind, which no title's kind equals, so nothing is added there.
      const items = list<WatchEntry, WatchEntry>(read.items, {
        at: entries,
        // As much as its poster shows.
        made: ({ id, values }) =>
          values.title.kind === kind
            ? { ...values, id, status: 'watchlist', rating: null }
            : undefined,
      });
      // When the list is the very array that was read, the answer is handed on as it is, so that
      // its identity doesn't change without need.
      return items === read.items ? read : { ...read, items };
    },
    [kind],
  );
  const query = watchQuery<WatchEntryList>('/entries', { kind, status, page_size: 12 });
  return useAsLeft(query, draw, entries);
}

/** Titles that are on their way into the library. */
export const useNewTitles = () =>
  useOnTheirWay(entries)
    .added<Pick<WatchEntry, 'title'>>(entries, [])
    .map(({ values }) => values.title);

/**
 * Shared by the search by name and by useNewEntry. Both must build the same params, since a new
 * title is looked for under the query key that they form.
 */
const namedLike = (query: string) => ({ query, page: 0, page_size: 4 });
/**
 * An empty text disables the query, so nothing is read until something is typed.
 */
export const useTitlesNamed = (query: string) =>
  useWatchQuery<WatchEntryList>('/entries', namedLike(query), query !== '');

/**
 * The library in pages of 25, to which more are added as the user goes on. While new filters are
 * being read, the pages of the earlier ones stay as a placeholder.
 */
export function useLibraryPages(filters: WatchFilters) {
  const user = useCurrentUser();
  // This doesn't go through watchQuery, so the user is put into the key by hand. The extra
  // 'search' part keeps these pages apart from the plain lists stored under '/entries', which have
  // another shape.
  return useInfiniteQuery({
    select: useOnTheirWay(entries).everywhere<InfiniteData<WatchEntryList>>,
    queryKey: [...watchKey, user?.id, '/entries', 'search', filters],
    // The filters are spread first, so that page and page_size win over fields of the same name.
    queryFn: ({ signal, pageParam: page }) =>
      readData<WatchEntryList>(entries, signal, { ...filters, page, page_size: 25 }),
    initialPageParam: 0,
    // Pages count from 0. With a total of 60 and a page_size of 25, page 1 gives 50 < 60, so page
    // 2 is next; there 75 < 60 fails, and undefined ends the list. The size is taken from the
    // answer, not from the request.
    getNextPageParam: ({ page, page_size, total }) =>
      (page + 1) * page_size < total ? page + 1 : undefined,
    placeholderData: keepPreviousData,
    enabled: user !== null,
  });
}

export const useEntry = (id: string) => useWatchQuery<WatchEntry>(entryPath(id));

export const useProviders = () => useWatchQuery<WatchProviders>('/providers');

/**
 * Undefined means that no search was submitted yet, and keeps the query disabled.
 */
export const useProviderSearch = (search: ProviderSearch | undefined) =>
  useWatchQuery<WatchTitle[]>('/search', search, search !== undefined);

interface Days {
  start: string;
  end: string;
}

export const useCalendar = (days: Days, enabled = true) =>
  useWatchQuery<CalendarItem[]>('/calendar', days, enabled);

/**
 * The page goes into the params and so into the key, which gives each page its own cached answer.
 */
export const useDiscovery = (days: Days, page: number, enabled: boolean) =>
  useWatchQuery<CalendarItem[]>('/discover', { ...days, page }, enabled);

/** Its answer is the whole title, unless that was deleted. Without it, a film may be recorded again. */
const useWatchSave = appSave({
  changes: watchKey,
  // Stores the answer under the key that useEntry reads, so that the title's page can show it
  // without another read. `Object` turns null or undefined into an empty object; such an answer
  // has neither id nor title and is passed over.
  store: (answer, _sent, cache) => {
    const { id, title } = Object(answer) as Partial<WatchEntry>;
    if (id && title) cache.setQueryData(watchQuery(entryPath(id)).queryKey, answer);
  },
});

/** A title can't be renamed: one that was typed on while it was added is replaced. */
const addEntry = sender('watch/add-entry', (sent: Parameters<typeof create>[0], memory) =>
  createRecord<WatchEntry>(
    {
      ...sent,
      // Gives the request that removes the title that was found. The revision it was found with
      // goes along as the expected one.
      changeFound: (found) => {
        const { id, revision: expected_revision } = found as WatchEntry;
        return { url: entryUrl(id), method: 'DELETE', data: { expected_revision } };
      },
    },
    memory,
  ),
);

/** Puts a title into the library, where it is then found by its name. */
const useNewEntry = <Title extends Pick<WatchTitle, 'name'>>(
  path: string,
  partsOf: (title: Title) => { data: object; shown: Partial<WatchTitle> },
  form?: SavedForm,
) =>
  useWatchSave<Title, WatchEntry>(
    (title) => {
      // `data` is the request body. `shown` is the part of the title that goes along in the shape
      // of an entry: the source for an import, the name and kind for a typed title.
      const { data, shown } = partsOf(title);
      const params = namedLike(title.name);
      const listed = { url: entries, params };
      const call = addEntry({ url: watch + path, data, listed, shown: { title: shown } });
      // The values tagged on here, an object with the whole title, are what useRail and
      // useNewTitles read back as `values.title`. Change the shape in all three places together.
      return drawnAs(listedIn(watchQuery('/entries', params), call), entries, { title });
    },
    {
      form,
      waitsForReads: false,
      ifFailed: ({ name }) => `Could not add “${name}”.`,
    },
  );

/**
 * A search result is sent as its source and kind alone; the name serves to look it up in the
 * library and for the failure text.
 */
export const useImportTitle = () =>
  useNewEntry<WatchTitle>('/import', ({ source, kind }) => ({
    data: { source, kind },
    shown: { source },
  }));

type TypedTitle = Pick<WatchTitle, 'name' | 'kind' | 'releases'>;

export const useAddTitle = (form: SavedForm) =>
  useNewEntry<TypedTitle>(
    '/entries',
    (title) => ({ data: { title }, shown: { name: title.name, kind: title.kind } }),
    form,
  );

/**
 * Deletes the title as the user has seen it, or as their own last change has left it. If it was changed
 * elsewhere since, they are asked again on its page, which then shows it as it is.
 */
const deleteEntry = sender(
  'watch/delete',
  ({ url, revision }: { url: string; revision: number }, memory) => {
    const data = { expected_revision: lastSeen({ revision }, memory).revision };
    // The order matters: refuseForGood gets just the failures that unlessGone passes on.
    return attempt(memory, { url, method: 'DELETE', data }).catch(unlessGone).catch(refuseForGood);
  },
);

export const useDeleteWatchEntry = ({ id, revision, title }: WatchEntry) =>
  useWatchSave(() => deleting(deleteEntry({ url: entryUrl(id), revision })), {
    deletes: watchQuery(entryPath(id)).queryKey,
    source: `delete ${entryUrl(id)}`,
    waitsForReads: false,
    ifFailed: `Could not delete “${title.name}”.`,
  });

type EntryEdit = Edit<Partial<WatchEntryEdits>>;

/**
 * `read` cuts the title down to its editable fields and adds the revision, and `put` takes an
 * object of that shape apart again.
 */
const changeEntry = recordSender('watch/entry', ({ url }: EntryEdit & { url: string }) => ({
  read: async () => {
    const entry = await readData<WatchEntry>(url);
    return { ...watchEntryEdits(entry), revision: entry.revision };
  },
  // The revision is taken out of the edits and sent as expected_revision, so that it travels as a
  // condition and not as a field to write.
  put: ({ revision: expected_revision, ...edits }) => ({
    url,
    method: 'PUT',
    data: { ...edits, expected_revision },
  }),
  texts: ['review'],
}));

/** The day of a press, if that is over. */
const lateDay = (pressedAt = Date.now()) =>
  utcToday(pressedAt) < utcToday() ? { watched_on: utcToday(pressedAt) } : {};

/**
 * Deals with the marks that the edit touches, not with the whole title: `read` picks them out by
 * the values of `to`, and `put` turns the record of marks into a list.
 */
const changeEpisodes = recordSender(
  'watch/episodes',
  ({ url, from, to }: Edit<EpisodeChanges> & { url: string }, { pressedAt }) => ({
    read: async () => marksOf(await readData<WatchEntry>(url), Object.values(to)),
    put: (marks) => {
      const changes = Object.entries(marks).map(([key, mark]) => {
        // A mark is new if the episode wasn't watched before the edit. Pressed at 23:50 UTC and
        // sent at 00:10, it gets the day of the press; sent on the same day, it gets none from
        // here. A day that the mark brings itself wins, as it is spread last.
        const isNew = mark.watched && !from[key]?.watched;
        // The server would take the day on which it arrives.
        return isNew ? { ...lateDay(pressedAt), ...mark } : mark;
      });
      // Unlike an edit of the title, this sends no expected_revision.
      return { url: `${url}/episodes`, method: 'PATCH', data: { changes } };
    },
    setsFields: true,
  }),
);

type NewViewing = Omit<Viewing, 'id'>;

const addViewing = sender(
  'watch/viewing',
  async ({ url, data }: { url: string; data: NewViewing }, memory, once) => {
    // Read right before sending, so the expected revision is the server's and not the one on the
    // user's screen.
    const { revision: expected_revision } = await readData<WatchEntry>(url);
    // What was typed since the first try is another viewing.
    const id = await once(data, async () => randomId());
    // The id is made here and not by the server, so that a repeated try with the same data names
    // the same viewing. The revision stands apart in `besides`, since it may differ from try to
    // try.
    return createRecord<object>(
      {
        url: `${url}/viewings`,
        data: { viewing: { id, ...data } },
        besides: { expected_revision },
        listed: { url, part: 'history' },
        shown: data,
      },
      memory,
    );
  },
);

/**
 * The title is read just for its revision, which the refresh has to name.
 */
const refreshEntry = sender('watch/refresh', async ({ url }: { url: string }, memory) => {
  const { revision: expected_revision } = await readData<WatchEntry>(url);
  return attempt(memory, { url: `${url}/refresh`, method: 'POST', data: { expected_revision } });
});

const changeFailed = ({ title }: WatchEntry) => `Could not save your change to “${title.name}”.`;

/** For changes that show at once. They end when the lists with the title have been read again, too. */
const changesOf = (entry: WatchEntry) => ({
  of: watchQuery(entryPath(entry.id)).queryKey,
  changes: watchKey,
  waitsForReads: true,
  ifFailed: changeFailed(entry),
});

/**
 * The new values are laid over the entry while they are being saved; fields that the edit doesn't
 * name stay as they were read.
 */
export const useEntryEdits = (entry: WatchEntry) =>
  useChanges<WatchEntry, EntryEdit>(
    entry,
    (edit) => changeEntry({ url: entryUrl(entry.id), ...edit }),
    { ...changesOf(entry), draw: (entry, { to }) => ({ ...entry, ...to }) },
  );

export const useEpisodeChanges = (entry: WatchEntry) =>
  useChanges<WatchEntry, Edit<EpisodeChanges>>(
    entry,
    (edit) => changeEpisodes({ url: entryUrl(entry.id), ...edit }),
    {
      ...changesOf(entry),
      mutationKey: [entryPath(entry.id), 'episodes'],
      // Replaces the general text from changesOf, which is spread above it. However many episodes
      // the change covers, the text is made from the first; `slice` keeps it an array, empty if
      // the edit is.
      ifFailed: ({ to }) =>
        `${entry.title.name}: ${episodeFailureText(Object.values(to).slice(0, 1))}`,
      draw: (entry, { to }) => mergeEpisodeChanges(entry, Object.values(to)),
    },
  );

/**
 * Uses the same sender as useEntryEdits, so a review is merged and sent like the other fields. The
 * options come last and can replace what is set here.
 */
export const useSaveReview = (entry: WatchEntry, options: SaveOptions<EntryEdit>) =>
  useWatchSave((edit: EntryEdit) => changeEntry({ url: entryUrl(entry.id), ...edit }), {
    // Drawn with the other edits.
    mutationKey: watchQuery(entryPath(entry.id)).queryKey,
    ifFailed: `Could not save your review of “${entry.title.name}”.`,
    textOf: ({ to }) => to.review,
    ...options,
  });

/** Its history, with what is on its way there. */
export const useHistory = ({ id, history }: WatchEntry) =>
  useOnTheirWay(entryUrl(id)).list<Viewing, NewViewing>(history, {
    at: entryUrl(id),
    // This id is the viewing's and hides the title's id of the same name outside.
    made: ({ id, values }) => ({ ...values, id }),
    inOrder: newLast,
  });

export const useAddViewing = (entry: WatchEntry, options: SaveOptions<NewViewing> = {}) =>
  useWatchSave(
    (data: NewViewing) => {
      const call = addViewing({ url: entryUrl(entry.id), data });
      // Names the title's own query and its `history` part as the place where the viewing will
      // turn up.
      return listedIn(watchQuery(entryPath(entry.id)), call, 'history');
    },
    { ifFailed: changeFailed(entry), ...options },
  );

export const useRefreshTitle = (entry: WatchEntry) =>
  useWatchSave(() => refreshEntry({ url: entryUrl(entry.id) }), { ifFailed: changeFailed(entry) });

/** Whether any change of the title is being sent. */
export const useIsEntryChanging = ({ id }: WatchEntry) =>
  useIsMutating({
    // A title's changes are known by their scope, whose id is the title's URL. A paused change
    // waits, for example for the network, and so doesn't count as being sent.
    predicate: ({ options, state }) => options.scope?.id === entryUrl(id) && !state.isPaused,
  }) > 0;
