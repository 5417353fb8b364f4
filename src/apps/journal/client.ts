/*
 * Reads and writes the journal's data over its HTTP API, as hooks for the pages. Reads go through
 * a query cache, and several of them are drawn together with creations, edits and deletions that
 * are still on their way, so a change shows before the server has answered. Writes go through
 * useJournalSave: its callbacks put the server's answer into the cache, and a refetch follows. The
 * query keys and URLs are what ties the two sides together, so a read and the write that affects
 * it must build them alike.
 */
import { useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { useCallback, useMemo } from 'react';
import { ApiError, refuseForGood } from '#/api/ApiError.ts';
import { readData, requestData } from '#/api/appData.ts';
import { appSave } from '#/api/appSave.ts';
import { createRecord, remove } from '#/api/calls.ts';
import { hashOf } from '#/api/isSame.ts';
import type { Edit } from '#/api/merging.ts';
import { withRecords } from '#/api/recognition.ts';
import { attempt, changeSender, drawnAs, listedIn, sender } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { type OnTheirWay, useAsLeft, useOnTheirWay } from '#/api/useOnTheirWay.ts';
import { userQuery } from '#/api/userQuery.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import { deviceTimeZone, toIsoDate } from '#/ui/dates/dates.ts';
import type { Recording } from '#/ui/voice/recording.ts';
import type { SpokenText } from '#/ui/voice/useSpokenText.ts';
import { dayBounds } from './days.ts';
import { addToFeed, type Feed, type FeedPage, keepingKnownEntries } from './feedPages.ts';
import { journalKeys } from './keys.ts';
import {
  entryText,
  itemsWithText,
  type Journal,
  type JournalDay,
  type JournalEntry,
  type JournalSearchFilters,
  type JournalSearchPage,
  noteItems,
  type ReflectionSession,
  voiceNoteItem,
} from './records.ts';

/**
 * Serves both as the limit that is asked for and as the measure of a full page in the feed, so the
 * two can't drift apart.
 */
const pageSize = 30;

/**
 * The URLs below start with this. Reads that list entries pass it on to learn of changes on their
 * way, while the read of a single entry passes just its own URL.
 */
const journalApi = '/api/v1/journal';
const journalsUrl = (user: string) => serverPath`/api/v1/journal/spaces/${user}/journals`;
export const journalUrl = (journal: string) => serverPath`/api/v1/journal/journals/${journal}`;
export const entryUrl = (entry: string) => serverPath`/api/v1/journal/entries/${entry}`;
export const reflectionUrl = (id: string) => serverPath`/api/v1/journal/reflections/${id}`;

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
    // Creates only if the list came back empty. The result is also stored for useFirstJournal,
    // which may have cached null before.
    const found = (await listJournals(user))[0] ?? (await createJournal(user));
    client.setQueryData(journalKeys.first(user), found);
    return found;
  });
  // A static query isn't refetched even when it is invalidated, and with an endless gcTime it
  // isn't dropped either. So the creating function doesn't run again once it has succeeded.
  return useQuery({ ...journal, staleTime: 'static', gcTime: Number.POSITIVE_INFINITY });
}

/** For the widget and the search, which don't create a journal. Null if there is none. */
export const useFirstJournal = (enabled?: boolean) =>
  useQuery(
    userQuery(
      journalKeys.first,
      async ({ client, signal }, user) => {
        // Can be cancelled, unlike the read above, as nothing is created here. Null and not
        // undefined, which the query library doesn't accept as data.
        const found = (await listJournals(user, signal))[0] ?? null;
        // Journal opens at once, and takes what is typed right after its link was pressed.
        if (found) client.setQueryData(journalKeys.default(user), found);
        // A null stays under this key alone. Under the default key, it would pass for a loaded
        // journal and keep one from being created.
        return found;
      },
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
      // The empty string just satisfies the type: without a journal the query is disabled.
      const entries = await listJournalEntries(journal ?? '', signal, { limit: pageSize, offset });
      // Noted when the page is fetched, so that paging doesn't depend on later changes to the
      // cached entries.
      return { entries, wasFull: entries.length === pageSize };
    },
    initialPageParam: 0,
    // The next offset is the number of entries held so far: after two pages of 30 it is 60. A last
    // page of 12 wasn't full, so there is no next one. With exactly 60 entries, a third and empty
    // page is read before the end is known.
    getNextPageParam: (last, pages) => (last.wasFull ? countOf(pages) : undefined),
    structuralSharing: (before, feed) =>
      keepingKnownEntries(before as Feed | undefined, feed as Feed),
    enabled: journal !== undefined,
    // Returning from an entry after a long time still needs all pages.
    gcTime: 3_600_000,
  });
}

/**
 * Shared by the hook that reads a day and by useCreateEntry, which names the list that a new entry
 * belongs to. The key extends that of the journal's entries, so an update that goes through all of
 * those reaches the days too.
 */
const dayEntries = (journal: string, day: string) => ({
  queryKey: [...journalKeys.entries(journal), day],
  // The bounds are instants in UTC that enclose the local day, so the server needs no time zone
  // for this.
  queryFn: ({ signal }: { signal: AbortSignal }) =>
    listJournalEntries(journal, signal, dayBounds(day)),
});

export function useDayEntries(journal: string, day: string) {
  // Creations for different days are sent to the same URL, so the filter keeps a note for another
  // day out of this list. Memoized, so that the function changes only with the journal or the day.
  const draw = useCallback(
    (entries: JournalEntry[], onTheirWay: OnTheirWay) =>
      drawEntries(journal, entries, onTheirWay, (at) => toIsoDate(at) === day),
    [journal, day],
  );
  return useAsLeft(dayEntries(journal, day), draw, journalApi);
}

/** The entries of the feed as they were written, changed and deleted. */
export function useDrawnEntries(journal: string | undefined, entries: JournalEntry[]) {
  const onTheirWay = useOnTheirWay(journalApi);
  // There may be hundreds, each with a card that is drawn again only if its entry is another one.
  return useMemo(
    () => (journal ? drawEntries(journal, entries, onTheirWay) : entries),
    [journal, entries, onTheirWay],
  );
}

function drawEntries(
  journal: string,
  entries: JournalEntry[],
  onTheirWay: OnTheirWay,
  isMeant: (occurredAt: string) => boolean = () => true,
): JournalEntry[] {
  // Merges what is on its way into the list. Entries are matched by their URL, and creations by
  // the URL they are posted to, which must equal the one that useCreateEntry gives to drawnAs.
  const drawn = onTheirWay.list<JournalEntry, NewEntry>(entries, {
    at: `${journalUrl(journal)}/entries`,
    pathOf: ({ id }) => entryUrl(id),
    // Undefined leaves out a creation that isn't meant for this list.
    made: ({ id, values }) => (isMeant(values.occurred_at) ? unsavedEntry(id, values) : undefined),
  });
  // If the list comes back as the same array, it is returned untouched, so that memoized consumers
  // don't draw again.
  return drawn === entries ? entries : drawn.map((entry) => withNewText(entry, onTheirWay));
}

/**
 * Of several edits sent for an entry, the last one counts. Without any, the entry itself is
 * returned and not a copy, so it stays the same object for cards that compare it.
 */
function withNewText(entry: JournalEntry, { sent }: OnTheirWay): JournalEntry {
  const edit = sent<Partial<EntryEdit>>(entryUrl(entry.id)).at(-1);
  return edit?.to ? { ...entry, items: itemsWithText(entry, edit.to.text) } : entry;
}

/**
 * Stands in for an entry until the server has answered. Its id is that of the creation, and the
 * voice note uses it as well, since no asset id is known yet.
 */
const unsavedEntry = (id: string, { occurred_at, text, audio }: NewEntry): JournalEntry => ({
  ...{ id, occurred_at, revision: 0, note: null, preset_name: null },
  items: [...noteItems(text), ...(audio ? [voiceNoteItem(id, audio, text)] : [])],
});

/**
 * A failed read isn't retried, so a missing entry is reported at once. The text shown includes
 * edits still on their way.
 */
export const useJournalEntry = (id: string) =>
  useAsLeft(
    {
      queryKey: journalKeys.entry(id),
      queryFn: ({ signal }) => readData<JournalEntry>(entryUrl(id), signal),
      retry: false,
    },
    withNewText,
    entryUrl(id),
  );

export const useUnfinishedReflections = (journal: string | undefined) =>
  useAsLeft({
    queryKey: journalKeys.drafts(journal),
    queryFn: ({ signal }) =>
      readData<ReflectionSession[]>(`${journalUrl(journal ?? '')}/reflections`, signal, {
        status: 'draft',
      }),
    enabled: journal !== undefined,
  });

/**
 * Which day an entry falls on depends on the time zone, so the zone is part of both the key and
 * the request.
 */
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
    // An empty page ends the search even if the total promises more; otherwise the same offset
    // would be asked for again and again. With a total of 45, the first page of 30 leads to offset
    // 30, and the next 15 entries reach the total.
    getNextPageParam: (last, pages) =>
      last.entries.length > 0 && countOf(pages) < last.total ? countOf(pages) : undefined,
    enabled: q !== '',
  });

/**
 * Has a key of its own because it caches a plain array, while useJournalSearch caches pages.
 * Sharing one key would hand each the other's shape.
 */
export const useJournalSearchPreview = (journal: string | undefined, q: string) =>
  useQuery({
    queryKey: [...journalKeys.entries(journal), 'search-preview', q],
    queryFn: async ({ signal }) =>
      (await searchJournalEntries(journal ?? '', q, {}, 0, signal)).entries,
    enabled: journal !== undefined && q !== '',
  });

/** Returns the id of the stored recording. */
export async function uploadJournalAudio(
  journal: string,
  { blob, mimeType }: Recording,
  signal?: AbortSignal,
) {
  const data = new FormData();
  data.append('kind', 'audio');
  // A MIME type may carry codecs after the container, as in "audio/mp4;codecs=…", so it is
  // searched and not compared.
  data.append('file', blob, mimeType.includes('mp4') ? 'voice.mp4' : 'voice.webm');
  const url = `${journalUrl(journal)}/media`;
  const upload = { url, method: 'POST', data, signal } as const;
  return (await requestData<{ asset_id: string }>(upload).catch(refuseForGood)).asset_id;
}

interface NewEntry extends SpokenText {
  occurred_at: string;
}

const createEntry = sender(
  'journal/create-entry',
  async (entry: NewEntry & { url: string; journal: string }, memory, once) => {
    const { url, journal, occurred_at, text, audio, textOnly } = entry;
    // The text comes first and the voice note, if there is one, after it.
    const items = noteItems(text);
    if (audio && !textOnly) {
      // The upload has to finish before the entry is created, because the voice note refers to the
      // asset's id. It runs through once under the blob itself, so it is tied to this recording
      // and not to its content.
      const asset = await once(audio.blob, () => uploadJournalAudio(journal, audio));
      items.push(voiceNoteItem(asset, audio, text));
    }
    // Where to look for the entry if it may exist already: the day it is about, which needn't be
    // today.
    const listed = { url, params: dayBounds(toIsoDate(occurred_at)) };
    // Turns an entry that was found into a change of it, with its current revision, instead of a
    // second creation.
    const changeFound = (found: object) => {
      const { id, revision } = found as JournalEntry;
      return { url: entryUrl(id), method: 'PATCH', data: { revision, items } } as const;
    };
    const data = { occurred_at, items };
    const creation = { url, data, listed, changeFound };
    return createRecord<JournalEntry>(creation, memory).catch(refuseForGood);
  },
);

/** `day` is the day that the new entries are about, if that isn't today. */
export const useCreateEntry = (
  journal: string,
  day: string | undefined,
  options: SaveOptions<NewEntry, JournalEntry>,
) =>
  useJournalSave(
    (entry: NewEntry) => {
      // The same URL serves as the target of the request and as the mark by which drawEntries
      // finds this creation.
      const url = `${journalUrl(journal)}/entries`;
      const call = drawnAs(createEntry({ url, journal, ...entry }), url, entry);
      return listedIn(
        day ? dayEntries(journal, day) : { queryKey: journalKeys.feed(journal) },
        call,
      );
    },
    {
      store: (entry, _sent, cache) => addToFeed(cache, journal, entry),
      ifFailed: 'Could not save your note.',
      // Callers' options are spread after these, so they can replace any of them.
      textOf: ({ text }) => text,
      ...options,
    },
  );

type EntryEdit = Edit<{ text: string }>;

/** Never over a text that the user hasn't seen. */
const changeEntry = changeSender(
  'journal/change-entry',
  async ({ url, from, to }: EntryEdit & { url: string }, memory) => {
    const earlier = memory.unanswered as EntryEdit | undefined;
    // Reads the entry afresh, since the text that the user started from may be outdated.
    const now = await readData<JournalEntry>(url);
    const text = entryText(now);
    // Nothing is left to write, for example when an earlier attempt did arrive but its answer was
    // lost.
    if (text === to.text) return now;
    // The server may have trimmed what was typed.
    const isKnown = [from.text, earlier?.to.text].some((one) => one?.trim() === text.trim());
    // The text on the server must be one the user started from, one sent earlier without an
    // answer, or one noted as settled. If the user started from "a" and an unanswered attempt sent
    // "b ", a stored "b" is known, whereas "c" is refused.
    if (!isKnown && !memory.settled?.includes(hashOf(['text', text]))) {
      const reason = 'This entry changed elsewhere.';
      // Status 409 is what the editor looks for to offer a reload, so it must stay the same here.
      refuseForGood(new ApiError(reason, 409, reason));
    }
    // The revision belongs to the text that was just checked. Using an older one would separate
    // the check from the write.
    const data = { revision: now.revision, items: itemsWithText(now, to.text) };
    return attempt<JournalEntry>(memory, { url, method: 'PATCH', data }).catch(refuseForGood);
  },
);

export const useUpdateEntry = (
  journal: string,
  id: string,
  options: SaveOptions<EntryEdit, JournalEntry>,
) =>
  useJournalSave((edit: EntryEdit) => changeEntry({ url: entryUrl(id), ...edit }), {
    store: (entry, _sent, cache) => {
      // The entry is stored under its own key first, and then replaced in each cached list under
      // the journal's entries, such as days and searches. Their shapes differ, hence the unknown.
      cache.setQueryData(journalKeys.entry(id), entry);
      const put = (read: unknown) => withRecords(read, new Set([id]), () => entry);
      cache.setQueriesData({ queryKey: journalKeys.entries(journal) }, put);
    },
    ifFailed: 'Could not save this entry.',
    textOf: ({ to }) => to.text,
    ...options,
  });

/** `items` as the user has seen them: the server may number them anew with each edit. */
export const useDeleteEntry = (id: string, items: JournalEntry['items']) =>
  useJournalSave(() => remove(entryUrl(id), { items: items.map(({ payload }) => ({ payload })) }), {
    deletes: journalKeys.entry(id),
    ifFailed: 'Could not delete an entry of your journal.',
  });

/** Refetches the whole Journal, but doesn't wait for it. */
export const useJournalSave = appSave({ changes: journalKeys.all, waitsForReads: false });
