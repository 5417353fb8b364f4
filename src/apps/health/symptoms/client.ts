import { useMutationState, useQueries, useQuery, useQueryClient } from '@tanstack/react-query';
import { useIsShown, useWrite } from '#/api/appData.ts';
import { useQuickChanges } from '#/api/quickChanges.ts';
import { serverPath } from '#/api/serverPath.ts';
import { addDays, toIsoDate } from '#/ui/dates/dates.ts';
import {
  createHealthEvent,
  deleteHealthEvent,
  healthDayQuery,
  healthEventQuery,
  healthQuery,
  healthQueryKeys,
  inZone,
  sendHealth,
  updateHealthEvent,
  useHealthMutation,
  useHealthQuery,
  useHealthUserId,
} from '../client.ts';
import type { Episode, EpisodePlace, HealthEvent, Symptom } from '../records.ts';
import { refusalText } from '../saveErrorText.ts';
import {
  detailsAt,
  type EpisodeChange,
  episodeEdit,
  type SymptomFields,
  withChangeAhead,
  writableFields,
} from './records.ts';

export const useSymptoms = () => useHealthQuery<Symptom[]>('/symptoms');

export const useSymptom = (uuid: string | undefined) =>
  useHealthQuery<Symptom>(uuid ? serverPath`/symptoms/${uuid}` : null);

/** Adds it when there is no `uuid`. */
export const saveSymptom = (symptom: SymptomFields, uuid?: string) =>
  uuid
    ? sendHealth<Symptom>('PUT', serverPath`/symptoms/${uuid}`, writableFields(symptom))
    : sendHealth<Symptom>('POST', '/symptoms', writableFields(symptom));

/** The saves of a symptom's set-up; `unsaved` is the last one under way, from whichever page. */
export function useSaveSetup(uuid: string) {
  const mutationKey = ['health', 'symptom', uuid, 'setup'];
  const saving = useWrite((symptom: Symptom) => saveSymptom(symptom, uuid), {
    changes: healthQueryKeys.all,
    scope: `symptom-setup-${uuid}`,
    mutationKey,
    networkMode: 'online',
    rereadsOncePerBurst: true,
    reasonOf: refusalText,
    failedAfterLeaving: ({ name }) => ({
      message: `Could not save the set-up of ${name}.`,
      key: `symptom-setup-${uuid}`,
    }),
  });
  const unsaved = useMutationState({
    filters: { mutationKey, status: 'pending' },
    select: ({ state }) => state.variables as Symptom,
  }).at(-1);
  return { saving, unsaved };
}

const episodesQuery = (userId: string, uuid: string | undefined, from: string, to: string) =>
  healthQuery<{ episodes: Episode[] }>(
    userId,
    uuid ? serverPath`/symptoms/${uuid}/episodes` : null,
    { from, to, ...inZone() },
  );

export const useSymptomEpisodes = (uuid: string | undefined, from: string, to: string) =>
  useQuery(episodesQuery(useHealthUserId(), uuid, from, to));

/** Of the last year, newest first. */
export function useRecentClosedEpisodes(symptoms: readonly Symptom[], day: string) {
  const userId = useHealthUserId();
  const reads = useQueries({
    queries: symptoms.map(({ uuid }) => episodesQuery(userId, uuid, addDays(day, -365), day)),
  });
  const closed = symptoms.flatMap((symptom, index) =>
    (reads[index]?.data?.episodes ?? []).flatMap(({ ended_at, ...episode }) =>
      ended_at
        ? { symptom, episode: { ...episode, ended_at }, start: Date.parse(episode.started_at) }
        : [],
    ),
  );
  return {
    closed: closed.sort((one, other) => other.start - one.start),
    isLoading: reads.some((read) => read.isPending),
    hasFailed: reads.some((read) => read.isLoadingError),
  };
}

/** The server sets the start. */
export async function createEpisode(symptom_uuid: string, place?: EpisodePlace): Promise<Episode> {
  const details = place && detailsAt(place);
  return asEpisode(await createHealthEvent({ type: 'episode', symptom_uuid, details }));
}

/** Done as soon as the server has answered: today's day holds the new episode from then on. */
export function useStartEpisode(symptomUuid: string, onStarted: (episode: Episode) => void) {
  const userId = useHealthUserId();
  const isShown = useIsShown();
  return useHealthMutation((place?: EpisodePlace) => createEpisode(symptomUuid, place), {
    waitsForReads: false,
    store: (episode, _place, cache) => {
      cache.setQueryData(healthEventQuery(userId, episode.uuid).queryKey, episode);
      cache.setQueryData(healthDayQuery(userId, toIsoDate()).queryKey, (day) => {
        const symptoms = day?.symptoms.map((symptom) =>
          symptom.uuid === symptomUuid
            ? {
                ...symptom,
                open_episodes: [...symptom.open_episodes, episode],
                episodes: [...symptom.episodes, episode],
              }
            : symptom,
        );
        return day && symptoms && { ...day, symptoms };
      });
      // Here, while the button is still on view: the new episode takes its place.
      if (isShown.current) onStarted(episode);
    },
  });
}

export const episodeEditKey = (uuid: string) => ['health', 'episode', uuid, 'edit'];

/**
 * Edits of one episode go out in turn, each made from the answer to the last. `episode` is the newest
 * one known, with the readings and tags that are still on their way.
 */
export function useEditEpisode(given: Episode) {
  const cache = useQueryClient();
  const ownRead = healthEventQuery(useHealthUserId(), given.uuid);
  const cached = useQuery({ ...ownRead, enabled: false }).data;
  const newest = cached?.type === 'episode' && cached.revision >= given.revision ? cached : given;
  const { shown, change, isPending, error } = useQuickChanges(newest, {
    key: ownRead.queryKey,
    changes: healthQueryKeys.all,
    scope: `episode-${given.uuid}`,
    mutationKey: episodeEditKey(given.uuid),
    networkMode: 'online',
    failedAfterLeaving: 'Could not save your last change to the episode.',
    reasonOf: refusalText,
  });
  const edit = (edited: EpisodeChange) => {
    cache.setQueryData(ownRead.queryKey, (known) =>
      known && known.revision >= given.revision ? undefined : given,
    );
    const at = new Date().toISOString();
    change({
      draw: (episode) => withChangeAhead(episode, edited, at),
      send: (base) => sendEdit(base, edited),
    });
  };
  return { episode: shown, edit, isPending, error };
}

const sendEdit = async (episode: Episode, change: EpisodeChange) =>
  asEpisode(await updateHealthEvent(episode.uuid, episodeEdit(episode, change)));

/** It does not wait for the reads, which would find the page's episode gone. */
export function useDeleteEpisode(uuid: string, onDeleted: () => void) {
  const isShown = useIsShown();
  return useHealthMutation(() => deleteHealthEvent(uuid), {
    scope: `episode-${uuid}`,
    deletes: healthEventQuery(useHealthUserId(), uuid).queryKey,
    waitsForReads: false,
    onSaved: () => isShown.current && onDeleted(),
  });
}

function asEpisode(event: HealthEvent): Episode {
  if (event.type !== 'episode') throw new TypeError('The answer is not an episode.');
  return event;
}
