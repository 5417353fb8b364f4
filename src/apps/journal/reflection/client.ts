import { type QueryClient, queryOptions, useQuery } from '@tanstack/react-query';
import { ApiError } from '#/api/ApiError.ts';
import { readData, requestData, requestDeletion } from '#/api/appData.ts';
import { madeIn } from '#/api/lostAnswers.ts';
import { type Edit, onNewest } from '#/api/newest.ts';
import { serverPath } from '#/api/serverPath.ts';
import { deviceTimeZone, toIsoDate } from '#/ui/dates/dates.ts';
import { forgetRecordedAudio } from '#/ui/voice/recordedAudio.ts';
import { entryUrl, journalUrl, useJournalWrite } from '../client.ts';
import { shortenFeed } from '../feedPages.ts';
import { journalKeys } from '../keys.ts';
import type { ReflectionPreset, ReflectionSession, ReflectionTurnInput } from '../records.ts';

const reflectionUrl = (id: string) => serverPath`/api/v1/journal/reflections/${id}`;

const post = (url: string, data?: object, signal?: AbortSignal) =>
  requestData<ReflectionSession>({ url, method: 'POST', data, signal });

export const useReflectionPresets = () =>
  useQuery({
    queryKey: journalKeys.presets,
    queryFn: ({ signal }) =>
      readData<ReflectionPreset[]>('/api/v1/journal/reflection/presets', signal),
    staleTime: 'static',
  });

const draftReflections = (journal: string | undefined) =>
  queryOptions({
    queryKey: journalKeys.drafts(journal),
    queryFn: ({ signal }) =>
      readData<ReflectionSession[]>(`${journalUrl(journal ?? '')}/reflections`, signal, {
        status: 'draft',
      }),
  });

export const useDraftReflections = (journal: string | undefined) =>
  useQuery({ ...draftReflections(journal), enabled: journal !== undefined });

export const getReflection = (id: string, signal?: AbortSignal) =>
  readData<ReflectionSession>(reflectionUrl(id), signal);

export const useReflection = (id: string) =>
  useQuery({
    queryKey: journalKeys.reflection(id),
    queryFn: ({ signal }) => getReflection(id, signal),
  });

/** The reflection that an entry was created from, or null. */
export const useEntryReflection = (entry: string) =>
  useQuery({
    queryKey: journalKeys.entryReflection(entry),
    queryFn: ({ signal }) =>
      readData<ReflectionSession>(`${entryUrl(entry)}/reflection`, signal).catch((failure) => {
        if (failure instanceof ApiError && failure.status === 404) return null;
        throw failure;
      }),
    retry: false,
  });

export const addReflectionTurn = (id: string, turn: ReflectionTurnInput, signal?: AbortSignal) =>
  post(`${reflectionUrl(id)}/turns`, turn, signal);

export const retryReflectionTurn = (id: string, signal: AbortSignal) =>
  post(`${reflectionUrl(id)}/turns/retry`, undefined, signal);

export const synthesizeReflection = (id: string, signal: AbortSignal) =>
  post(`${reflectionUrl(id)}/synthesis`, undefined, signal);

export const updateReflection = (id: string, data: { preset_key: string } | { prose: string }) =>
  requestData<ReflectionSession>({ url: reflectionUrl(id), method: 'PATCH', data });

/** Saves the edited page, without silently overwriting one that was rewritten elsewhere. */
export const savePage = (id: string, { from, to }: Edit<string>) =>
  onNewest({
    read: async () => ({ prose: (await getReflection(id)).prose ?? '' }),
    put: (page) => updateReflection(id, page),
    texts: ['prose'],
  })({ from: { prose: from }, to: { prose: to } });

export function storeReflection(cache: QueryClient, session: ReflectionSession): void {
  cache.setQueryData(journalKeys.reflection(session.id), session);
  cache.invalidateQueries({ queryKey: journalKeys.drafts(session.journal_id) });
}

export const useStartReflection = (journal: string, onSaved: (id: string) => void) =>
  useJournalWrite(
    (preset_key: string) =>
      post(`${journalUrl(journal)}/reflections`, {
        preset_key,
        session_date: toIsoDate(),
        timezone: deviceTimeZone(),
      }),
    {
      madeIn: madeIn(draftReflections(journal), (drafts, preset_key) =>
        drafts.filter(({ preset }) => preset.key === preset_key),
      ),
      onSaved: (_sent, session) => onSaved(session.id),
    },
  );

export const useSwitchPreset = (id: string) =>
  useJournalWrite((preset_key: string) => updateReflection(id, { preset_key }), {
    changes: [],
    store: (session, _sent, cache) => storeReflection(cache, session),
  });

/** Afterwards, the cached session is complete and has the id of its entry. */
export const useKeepReflection = (session: ReflectionSession) =>
  useJournalWrite(
    (prose: string) =>
      requestData<{ entry: { id: string } }>({
        url: `${reflectionUrl(session.id)}/keep`,
        method: 'POST',
        data: { prose },
      }),
    {
      store: ({ entry }, prose, cache) => {
        leaveDrafts(cache, session);
        shortenFeed(cache, session.journal_id);
        storeReflection(cache, { ...session, prose, status: 'complete', entry_id: entry.id });
      },
    },
  );

export const useDiscardReflection = (session: ReflectionSession, onSaved: () => void) =>
  useJournalWrite(() => requestDeletion(reflectionUrl(session.id)), {
    store: (_answer, _sent, cache) => leaveDrafts(cache, session),
    deletes: journalKeys.reflection(session.id),
    onSaved,
  });

/** The key under which a reply is kept on this device until it is recorded. */
export const replyKeptAs = (reflection: string) => `reflection-reply ${reflection}`;

/** Otherwise, the Journal would offer to continue it until the list has been refetched. */
function leaveDrafts(cache: QueryClient, { id, journal_id }: ReflectionSession): void {
  forgetRecordedAudio(replyKeptAs(id));
  cache.setQueryData<ReflectionSession[]>(journalKeys.drafts(journal_id), (drafts) =>
    drafts?.filter((draft) => draft.id !== id),
  );
}
