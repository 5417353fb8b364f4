import { queryOptions, useInfiniteQuery, useIsMutating, useQuery } from '@tanstack/react-query';
import {
  readData,
  requestData,
  requestDeletion,
  useWrite,
  type WriteOptions,
} from '#/api/appData.ts';
import { serverPath } from '#/api/serverPath.ts';
import { userQuery } from '#/api/userQuery.ts';
import { deviceTimeZone, toIsoDate } from '#/ui/dates/dates.ts';
import type { Recording } from '#/ui/voice/recording.ts';
import { dayBounds } from './days.ts';
import {
  addToFeed,
  type Feed,
  type FeedPage,
  keepingKnownEntries,
  replaceInFeed,
} from './feedPages.ts';
import { journalKeys } from './keys.ts';
import {
  entryText,
  type Journal,
  type JournalDay,
  type JournalEntry,
  type JournalEntryItem,
  type JournalSearchFilters,
  type JournalSearchPage,
  noteItems,
  voiceNoteItem,
} from './records.ts';

const pageSize = 30;

const journalsUrl = (user: string) => serverPath`/api/v1/journal/spaces/${user}/journals`;
export const journalUrl = (journal: string) => serverPath`/api/v1/journal/journals/${journal}`;
export const entryUrl = (entry: string) => serverPath`/api/v1/journal/entries/${entry}`;

export const journalMediaUrl = (journal: string, asset: string) =>
  serverPath`/api/v1/journal/journals/${journal}/media/${asset}`;

const listJournals = (user: string, signal?: AbortSignal) =>
  readData<Journal[]>(journalsUrl(user), signal);

const createJournal = (user: string) =>
  requestData<Journal>({
    url: journalsUrl(user),
    method: 'POST',
    data: { name: 'Journal', privacy: 'private_to_user' },
  });

/** The user's journal, created on first use. Never cancelled, since that could create a second one. */
export function useDefaultJournal() {
  const journal = userQuery(journalKeys.default, async ({ client }, user) => {
    const found = (await listJournals(user))[0] ?? (await createJournal(user));
    client.setQueryData(journalKeys.first(user), found);
    return found;
  });
  return useQuery({ ...journal, staleTime: 'static', gcTime: Number.POSITIVE_INFINITY });
}

/** For the widget and the search, which don't create a journal. Null if there is none. */
export const useFirstJournal = (enabled?: boolean) =>
  useQuery(
    userQuery(
      journalKeys.first,
      async ({ signal }, user) => (await listJournals(user, signal))[0] ?? null,
      enabled,
    ),
  );

const listJournalEntries = (journal: string, signal: AbortSignal, params: object) =>
  readData<JournalEntry[]>(`${journalUrl(journal)}/entries`, signal, params);

const countOf = (pages: readonly { entries: unknown[] }[]) =>
  pages.reduce((count, page) => count + page.entries.length, 0);

export function useJournalFeed(journal: string | undefined) {
  return useInfiniteQuery({
    queryKey: journalKeys.feed(journal),
    queryFn: async ({ signal, pageParam: offset }): Promise<FeedPage> => {
      const entries = await listJournalEntries(journal ?? '', signal, { limit: pageSize, offset });
      return { entries, wasFull: entries.length === pageSize };
    },
    initialPageParam: 0,
    getNextPageParam: (last, pages) => (last.wasFull ? countOf(pages) : undefined),
    structuralSharing: (before, feed) =>
      keepingKnownEntries(before as Feed | undefined, feed as Feed),
    enabled: journal !== undefined,
    // Returning from an entry after a long time still needs all pages.
    gcTime: 3_600_000,
  });
}

const dayEntries = (journal: string, day: string) =>
  queryOptions({
    queryKey: [...journalKeys.entries(journal), day],
    queryFn: ({ signal }) => listJournalEntries(journal, signal, dayBounds(day)),
  });

export const useDayEntries = (journal: string, day: string) => useQuery(dayEntries(journal, day));

const getJournalEntry = (id: string, signal?: AbortSignal) =>
  readData<JournalEntry>(entryUrl(id), signal);

export const useJournalEntry = (id: string) =>
  useQuery({
    queryKey: journalKeys.entry(id),
    queryFn: ({ signal }) => getJournalEntry(id, signal),
    retry: false,
  });

export function useJournalDays(journal: string, from: string, to: string) {
  const tz = deviceTimeZone();
  return useQuery({
    queryKey: journalKeys.days(journal, from, to, tz),
    queryFn: ({ signal }) =>
      readData<JournalDay[]>(`${journalUrl(journal)}/days`, signal, { from, to, tz }),
  });
}

export const useOnThisDay = (journal: string, date: string) =>
  useQuery({
    queryKey: journalKeys.anniversaries(journal, date),
    queryFn: ({ signal }) =>
      readData<JournalEntry[]>(`${journalUrl(journal)}/on-this-day`, signal, {
        date,
        tz: deviceTimeZone(),
      }),
  });

const searchJournalEntries = (
  journal: string,
  q: string,
  filters: JournalSearchFilters,
  offset: number,
  signal: AbortSignal,
) =>
  readData<JournalSearchPage>(`${journalUrl(journal)}/entries/search`, signal, {
    q,
    ...filters,
    limit: pageSize,
    offset,
  });

export const useJournalSearch = (journal: string, q: string, filters: JournalSearchFilters) =>
  useInfiniteQuery({
    queryKey: [...journalKeys.entries(journal), 'search', q, filters],
    queryFn: ({ signal, pageParam }) =>
      searchJournalEntries(journal, q, filters, pageParam, signal),
    initialPageParam: 0,
    getNextPageParam: (last, pages) =>
      last.entries.length > 0 && countOf(pages) < last.total ? countOf(pages) : undefined,
    enabled: q !== '',
  });

export const useJournalSearchPreview = (journal: string | undefined, q: string) =>
  useQuery({
    queryKey: [...journalKeys.entries(journal), 'search-preview', q],
    queryFn: async ({ signal }) =>
      (await searchJournalEntries(journal ?? '', q, {}, 0, signal)).entries,
    enabled: journal !== undefined && q !== '',
  });

/** Returns the id of the stored recording. */
export async function uploadJournalAudio(journal: string, { blob, mimeType }: Recording) {
  const data = new FormData();
  data.append('kind', 'audio');
  data.append('file', blob, mimeType.includes('mp4') ? 'voice.mp4' : 'voice.webm');
  const url = `${journalUrl(journal)}/media`;
  return (await requestData<{ asset_id: string }>({ url, method: 'POST', data })).asset_id;
}

interface NewEntry {
  /** Must not change when the entry is resent: time and text identify it. */
  occurred_at: string;
  text: string;
  audio: Recording | null;
}

export class AudioNotStored extends Error {}

/** Creates an entry from the draft `keptAs`. Its recording is uploaded first. */
export function useCreateEntry(
  journal: string,
  keptAs: string,
  onSaved: (entry: JournalEntry) => void,
) {
  const url = `${journalUrl(journal)}/entries`;
  const mutationKey = [url, keptAs];
  const itemsOf = async ({ text, audio }: NewEntry): Promise<JournalEntryItem[]> => {
    if (!audio) return noteItems(text);
    const asset = await uploadJournalAudio(journal, audio).catch(() => {
      throw new AudioNotStored('Could not store the audio.');
    });
    return [...noteItems(text), voiceNoteItem(asset, audio, text)];
  };
  const dayOf = ({ occurred_at }: NewEntry) => dayEntries(journal, toIsoDate(occurred_at));
  const alike = (entries: readonly JournalEntry[], { occurred_at, text }: NewEntry) =>
    entries.filter(
      (entry) =>
        Date.parse(entry.occurred_at) === Date.parse(occurred_at) && entryText(entry) === text,
    );
  const write = useJournalWrite(
    async (entry: NewEntry) => {
      const data = { occurred_at: entry.occurred_at, items: await itemsOf(entry) };
      return requestData<JournalEntry>({ url, method: 'POST', data });
    },
    {
      mutationKey,
      madeIn: {
        name: url,
        known: async (cache, sent) => alike(cache.getQueryData(dayOf(sent).queryKey) ?? [], sent),
        read: async (cache, sent) =>
          alike(await cache.fetchQuery({ ...dayOf(sent), staleTime: 0 }), sent),
      },
      store: (entry, _sent, cache) => addToFeed(cache, journal, entry),
      failedAfterLeaving: ({ text }) => ({ text, key: keptAs }),
      onSaved: (_sent, entry) => onSaved(entry),
    },
  );
  /** Also true if another screen sent it and the draft was opened again since. */
  return { ...write, isUnderWay: useIsMutating({ mutationKey }) > 0 };
}

export const useUpdateEntry = (journal: string, id: string, onSaved: () => void) =>
  useJournalWrite(
    (data: Pick<JournalEntry, 'revision' | 'items'>) =>
      requestData<JournalEntry>({ url: entryUrl(id), method: 'PATCH', data }).catch(
        async (failure) => {
          // This request, or an earlier one with this revision, may have succeeded with its response lost.
          const stored = await getJournalEntry(id).catch(() => undefined);
          if (stored && entryText(stored) === entryText({ ...data, note: null })) return stored;
          throw failure;
        },
      ),
    {
      store: (entry, _sent, cache) => {
        cache.setQueryData(journalKeys.entry(id), entry);
        replaceInFeed(cache, journal, id, entry);
      },
      failedAfterLeaving: ({ items }) => ({
        text: entryText({ items, note: null }),
        key: entryUrl(id),
      }),
      onSaved,
    },
  );

export const useDeleteEntry = (journal: string, id: string, onSaved: () => void) =>
  useJournalWrite(() => requestDeletion(entryUrl(id)), {
    store: (_answer, _sent, cache) => replaceInFeed(cache, journal, id, null),
    deletes: journalKeys.entry(id),
    onSaved,
  });

/** A write that refetches the whole Journal, but doesn't wait for it. */
export function useJournalWrite<Sent = void, Answered = unknown>(
  request: (sent: Sent) => Promise<Answered>,
  options: Partial<WriteOptions<Sent, Answered>>,
) {
  return useWrite(request, {
    changes: journalKeys.all,
    waitsForReads: false,
    single: true,
    ...options,
  });
}
