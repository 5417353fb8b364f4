/*
 * Holds the queries and saves of reflections. Most saves get the whole reflection as their answer
 * and pass it to storeReflection, which keeps the single reflection and the list of drafts in the
 * cache in step. Sending a reply is the most involved: it may upload a recording first, it can be
 * stopped from elsewhere by the reflection's id, and a repeated attempt checks whether the earlier
 * one had arrived. A small map in session storage connects a reflection with the temporary id
 * under which its page was opened.
 */
import { type QueryClient, useQuery } from '@tanstack/react-query';
import { refuseForGood, unlessGone } from '#/api/ApiError.ts';
import { readData, requestData } from '#/api/appData.ts';
import { act, changeRecord, createRecord, remove, setValues } from '#/api/calls.ts';
import type { Edit } from '#/api/merging.ts';
import { factsOf, type Save } from '#/api/saves.ts';
import { attempt, changeSender, listedIn, sender, setting } from '#/api/senders.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import { isUnsaved } from '#/platform/randomId.ts';
import { safeStorage } from '#/platform/safeStorage.ts';
import { deviceTimeZone, toIsoDate } from '#/ui/dates/dates.ts';
import { forgetRecordedAudio } from '#/ui/voice/recordedAudio.ts';
import type { SpokenText } from '#/ui/voice/useSpokenText.ts';
import {
  entryUrl,
  journalUrl,
  reflectionUrl,
  uploadJournalAudio,
  useJournalSave,
} from '../client.ts';
import { shortenFeed } from '../feedPages.ts';
import { journalKeys } from '../keys.ts';
import {
  hasRecorded,
  type ReflectionPreset,
  type ReflectionSession,
  type ReflectionTurnInput,
} from '../records.ts';

const post = (url: string, signal: AbortSignal) =>
  requestData<ReflectionSession>({ url, method: 'POST', signal });

export const useReflectionPresets = () =>
  useQuery({
    queryKey: journalKeys.presets,
    // With a static stale time the presets are never considered stale, so one successful read
    // serves as long as they stay in the cache.
    queryFn: ({ signal }) =>
      readData<ReflectionPreset[]>('/api/v1/journal/reflection/presets', signal),
    staleTime: 'static',
  });

export const useReflection = (id: string) =>
  useQuery({
    queryKey: journalKeys.reflection(id),
    // Disabled for an unsaved id, which the server doesn't know yet.
    queryFn: ({ signal }) => readData<ReflectionSession>(reflectionUrl(id), signal),
    enabled: !isUnsaved(id),
  });

/** The reflection that an entry was created from, or null. */
export const useEntryReflection = (entry: string) =>
  useQuery({
    queryKey: journalKeys.entryReflection(entry),
    // Most of the caching depends on the final null: a query function may not return undefined,
    // which would count as a failure. Null is a valid result that says there is no reflection.
    queryFn: async ({ signal }) => {
      const read = readData<ReflectionSession>(`${entryUrl(entry)}/reflection`, signal);
      return (await read.catch(unlessGone)) ?? null;
    },
    retry: false,
    enabled: !isUnsaved(entry),
  });

/**
 * Asks for the question that is owed after a saved reply. The reply itself isn't sent again.
 */
export const retryReflectionTurn = (id: string, signal: AbortSignal) =>
  post(`${reflectionUrl(id)}/turns/retry`, signal);

export const synthesizeReflection = (id: string, signal: AbortSignal) =>
  post(`${reflectionUrl(id)}/synthesis`, signal);

export interface Reply extends SpokenText {
  /** The first position that its turn can have. */
  position: number;
}

/** The user didn't want to wait for the answer any longer. */
export class Stopped extends Error {}

/** The replies on their way, by the reflection's path. */
const underWay = new Map<string, AbortController>();

/**
 * Does nothing if no reply was sent for this reflection. A finished request stays in the map until
 * the next reply replaces it, and aborting it has no effect.
 */
export const stopReply = (id: string) => underWay.get(reflectionUrl(id))?.abort();

/**
 * Uploads the recording, if there is one to send, and then posts the turn that refers to it. The
 * resulting reflection is returned, either from the post or, after a lost answer, from reading it
 * again.
 */
const sendReply = sender(
  'journal/reply',
  async ({ url, journal, ...reply }: Reply & { url: string; journal: string }, memory, once) => {
    const { text: content, audio, textOnly } = reply;
    const turn: ReflectionTurnInput = { content };
    const stopping = new AbortController();
    // Registered before the first await, so the user can already stop during the upload and not
    // just while waiting for the question.
    underWay.set(url, stopping);
    const { signal } = stopping;
    try {
      // With textOnly the recording is left out although the reply still has it, so the text can
      // be sent when its audio can't.
      if (audio && !textOnly) {
        const upload = () => uploadJournalAudio(journal, audio, signal);
        // The upload has to finish first, because the turn needs the asset's id. It is keyed by
        // the blob, so it belongs to this recording and not to the text.
        turn.audio_asset_id = await once(audio.blob, upload);
        turn.audio_mime_type = audio.mimeType;
        turn.audio_duration_seconds = audio.duration;
      }
      // An earlier attempt with the same text may have been recorded although its answer was lost,
      // and posting again would add the reply twice. If that attempt had position 3, a reply with
      // this text at 3 or later means that it arrived. An identical "Yes" at position 1 is an
      // older reply and doesn't count.
      const earlier = memory.unanswered as Reply | undefined;
      if (earlier?.text === content) {
        // The page may have read the conversation since, and count it among the earlier turns.
        const now = await readData<ReflectionSession>(url, signal);
        if (hasRecorded(now, earlier)) return now;
      }
      const post = { url: `${url}/turns`, method: 'POST', data: turn, signal } as const;
      return await attempt<ReflectionSession>(memory, post).catch(refuseForGood);
    } catch (failure) {
      // The signal decides, not the type of the error: whatever fails after a stop becomes
      // Stopped. Callers can thus tell the user's choice from a real failure.
      throw signal.aborted ? new Stopped('You stopped waiting for the next question.') : failure;
    }
  },
);

export const isReplyTo =
  (id: string) =>
  (save: Save): boolean => {
    // The name has to be the one given to the sender above. Comparing the address alone would also
    // match an edit of the same reflection's page.
    const { call } = factsOf(save);
    return call?.by === 'journal/reply' && call.about === reflectionUrl(id);
  };

export const useSendReply = (
  { id, journal_id: journal }: ReflectionSession,
  options: SaveOptions<Reply, ReflectionSession>,
) =>
  useJournalSave((reply: Reply) => sendReply({ url: reflectionUrl(id), journal, ...reply }), {
    changes: [journalKeys.reflection(id), journalKeys.drafts(journal)],
    // The answer is the whole reflection, so it goes straight into the cache and the next question
    // needs no further read.
    store: (session, _sent, cache) => storeReflection(cache, session),
    ifFailed: 'Your reply was not sent.',
    textOf: ({ text }) => text,
    ...options,
  });

/**
 * Passes on both the text that the edit started from and the new one, so that a page changed
 * elsewhere in the meantime can be noticed.
 */
const changePage = changeSender(
  'journal/change-page',
  ({ url, ...edit }: Edit<{ prose: string }> & { url: string }, memory) => {
    const change = { url, method: 'PATCH', ...edit, texts: ['prose'] } as const;
    return changeRecord(change, memory).catch(refuseForGood) as Promise<ReflectionSession>;
  },
);

/** Saves the edited page, without silently overwriting one that was rewritten elsewhere. */
export const useSavePage = ({ id, journal_id: journal }: ReflectionSession) =>
  useJournalSave<Edit<string>, ReflectionSession>(
    ({ from, to }) =>
      changePage({ url: reflectionUrl(id), from: { prose: from }, to: { prose: to } }),
    {
      source: `page of reflection ${id}`,
      changes: [journalKeys.reflection(id), journalKeys.drafts(journal)],
      // The answer is the reflection.
      spares: () => true,
      store: (session, _sent, cache) => storeReflection(cache, session),
      ifFailed: 'Could not save your page.',
      textOf: ({ to }) => to,
    },
  );

/** The Journal offers to continue it as long as it is unfinished, though their list may not be read again. */
export function storeReflection(cache: QueryClient, session: ReflectionSession): void {
  const queryKey = journalKeys.drafts(session.journal_id);
  cache.setQueryData(journalKeys.reflection(session.id), session);
  // A complete reflection is removed from the list, and a draft that isn't listed yet is put
  // first. One that is listed keeps its older copy until the list is read again. If the list was
  // never read, it stays undefined, so a single draft isn't mistaken for the full list.
  cache.setQueryData<ReflectionSession[]>(queryKey, (drafts) => {
    if (session.status === 'complete') return drafts?.filter(({ id }) => id !== session.id);
    const isListed = drafts?.some(({ id }) => id === session.id);
    return drafts && !isListed ? [session, ...drafts] : drafts;
  });
  // Marks the list as stale, so it is read again where it is in use and the server's version
  // replaces this local change.
  cache.invalidateQueries({ queryKey });
}

/**
 * Session storage survives a reload of the tab, so begunAs still finds the page's first id
 * afterwards.
 */
const beginnings = safeStorage(() => sessionStorage);
const beginningOf = (id: string) => `ostrel-reflection-begun-as:${id}`;

/**
 * A check-in opens before the server has created it. This is the id that its page had by then: whatever is typed there
 * is kept under it, before and after.
 */
export const begunAs = (id: string): string => beginnings.get(beginningOf(id)) ?? id;

type Creation = Parameters<typeof createRecord>[0];

const startReflection = sender(
  'journal/start-reflection',
  async ({ page, ...creation }: Creation & { page: string | undefined }, memory) => {
    const created = await createRecord<ReflectionSession>(creation, memory);
    // Stored before the new reflection is returned, so begunAs already knows its id when the page
    // first renders with it. Without an open page there is nothing to connect, and begunAs returns
    // the id itself.
    if (page) beginnings.set(beginningOf(created.id), page);
    return created;
  },
);

/** `page` is the id of its page, if that is open already. */
export const useStartReflection = (journal: string, page?: string) =>
  useJournalSave(
    (preset_key: string) => {
      const url = `${journalUrl(journal)}/reflections`;
      // The day on the user's device, which can differ from the server's. The time zone is sent
      // with it.
      const session_date = toIsoDate();
      const call = startReflection({
        url,
        page,
        data: { preset_key, session_date, timezone: deviceTimeZone() },
        listed: { url, params: { status: 'draft' } },
        shown: { preset: { key: preset_key }, session_date },
      });
      return listedIn({ queryKey: journalKeys.drafts(journal) }, call);
    },
    {
      store: (created, _preset, cache) => storeReflection(cache, created),
      ifFailed: 'Could not start a reflection.',
    },
  );

export const useSwitchPreset = (id: string) =>
  useJournalSave(
    (preset_key: string) =>
      setValues<ReflectionSession>('PATCH', reflectionUrl(id), { preset_key }),
    {
      source: `preset of reflection ${id}`,
      changes: journalKeys.reflection(id),
      spares: () => true,
      store: (session, _sent, cache) => storeReflection(cache, session),
    },
  );

/** Afterwards, the cached session is complete and has the id of its entry. */
export const useKeepReflection = (session: ReflectionSession) =>
  useJournalSave(
    (prose: string) => {
      const url = reflectionUrl(session.id);
      // The answer has one of two shapes: that of the keep request, with the new entry inside, or
      // the reflection itself as read from its own address. The store function below handles both.
      const keep = act<{ entry: { id: string } } | ReflectionSession>({
        url: `${url}/keep`,
        data: { prose },
        read: url,
        from: { status: 'draft' },
        to: { status: 'complete' },
      });
      return setting(keep, ['status', 'prose']);
    },
    {
      source: `keeping reflection ${session.id}`,
      store: (answer, prose, cache) => {
        // After a lost answer, the reflection itself has it.
        const entry_id = 'entry' in answer ? answer.entry.id : answer.entry_id;
        // The recording of an unsent reply is of no use once the reflection is complete, as
        // nothing can be added to it.
        forgetRecordedAudio(replyKeptAs(session.id));
        shortenFeed(cache, session.journal_id);
        // Builds the complete session from the one at hand, because the answer to keeping may
        // contain only the entry. Status and entry id have to be set together: ReflectionPage
        // moves on to the entry only when it finds both. This also takes the reflection off the
        // list of drafts.
        storeReflection(cache, { ...session, prose, status: 'complete', entry_id });
      },
      ifFailed: 'Could not keep your page.',
      textOf: (prose) => prose,
    },
  );

export const useDiscardReflection = (session: ReflectionSession) =>
  useJournalSave(
    () => {
      // It would have to wait for the next question.
      stopReply(session.id);
      return remove(reflectionUrl(session.id));
    },
    {
      // The recording kept on this device is dropped when the deletion is stored, not when it is
      // requested, so a failed discard doesn't cost the user a reply.
      store: () => forgetRecordedAudio(replyKeptAs(session.id)),
      deletes: journalKeys.reflection(session.id),
      ifFailed: 'Could not discard a reflection.',
    },
  );

/** The key under which a reply is kept on this device until it is recorded. */
export const replyKeptAs = (reflection: string) => `reflection-reply ${reflection}`;
