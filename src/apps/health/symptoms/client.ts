import { useMutationState, useQueries, useQuery, useQueryClient } from '@tanstack/react-query';
import { useIsShown, useWrite } from '#/api/appData.ts';
import { keptWrite } from '#/api/keptWrites.ts';
import { madeIn } from '#/api/lostAnswers.ts';
import { type Edit, onNewest } from '#/api/newest.ts';
import { useQuickChanges } from '#/api/quickChanges.ts';
import { serverPath } from '#/api/serverPath.ts';
import { addDays, toIsoDate } from '#/ui/dates/dates.ts';
import {
  createHealthEvent,
  deleteHealthEvent,
  eventPath,
  findPressedEvent,
  getHealth,
  healthDayQuery,
  healthEventQuery,
  healthQuery,
  healthQueryKeys,
  inZone,
  sendHealth,
  updateHealthEvent,
  useHealthMutation,
  useHealthQuery,
} from '../client.ts';
import { instantIfWaited, type Press, pressNow } from '../press.ts';
import type { Episode, EpisodeDetails, EpisodePlace, HealthEvent, Symptom } from '../records.ts';
import { refusalText } from '../saveErrorText.ts';
import {
  detailsAt,
  type EpisodeChange,
  episodeEdit,
  type SymptomFields,
  withChangeAhead,
  writableFields,
} from './records.ts';

const symptomsQuery = () => healthQuery<Symptom[]>('/symptoms');
export const useSymptoms = () => useQuery(symptomsQuery());

export const useSymptom = (uuid: string | undefined) =>
  useHealthQuery<Symptom>(uuid ? symptomPath(uuid) : null);

const symptomPath = (uuid: string) => serverPath`/symptoms/${uuid}`;

export const addSymptom = (symptom: SymptomFields) =>
  sendHealth<Symptom>('POST', '/symptoms', writableFields(symptom));

/** Finds a new symptom that was saved although its answer was lost. */
export const useSymptomMade = () =>
  madeIn(symptomsQuery(), (all: Symptom[], sent: string) =>
    all.filter(({ name }) => name === sent),
  );

export interface SymptomEdit extends Edit<Partial<SymptomFields>> {
  uuid: string;
}

/** Applies the changes to the symptom as the server has it. */
export const changeSymptom = keptWrite(
  'symptoms/change',
  ({ uuid, ...edit }: SymptomEdit) =>
    onNewest<SymptomFields, Symptom>({
      read: () => getHealth<Symptom>(symptomPath(uuid)),
      put: (symptom) => sendHealth<Symptom>('PUT', symptomPath(uuid), writableFields(symptom)),
    })(edit),
  true,
);

/** Renumbers all symptoms, one after another. */
export const orderSymptoms = keptWrite(
  'symptoms/order',
  async ({ symptoms }: { symptoms: Pick<Symptom, 'uuid' | 'order'>[] }) => {
    for (const [order, { uuid, order: before }] of symptoms.entries()) {
      await changeSymptom({ uuid, from: { order: before }, to: { order } });
    }
  },
  true,
);

const setupScope = (uuid: string) => `symptom-setup-${uuid}`;

/** Saves a symptom's set-up, and returns the changes still being saved, from whichever page. */
export function useSaveSetup(
  { uuid, name }: Symptom,
  save: (edit: SymptomEdit) => ReturnType<typeof changeSymptom>,
) {
  const mutationKey = ['health', 'symptom', uuid, 'setup'];
  const saving = useWrite(Object.assign(save, { waits: changeSymptom.waits }), {
    changes: healthQueryKeys.all,
    scope: setupScope(uuid),
    mutationKey,
    rereadsOncePerBurst: true,
    reasonOf: refusalText,
    failedAfterLeaving: () => ({
      message: `Could not save the set-up of ${name}.`,
      key: setupScope(uuid),
    }),
  });
  const underWay = useMutationState({
    filters: { mutationKey, status: 'pending' },
    select: ({ state }) => (state.variables as SymptomEdit).to,
  });
  return { saving, underWay };
}

const episodesQuery = (uuid: string | undefined, from: string, to: string) =>
  healthQuery<{ episodes: Episode[] }>(uuid ? serverPath`/symptoms/${uuid}/episodes` : null, {
    from,
    to,
    ...inZone(),
  });

export const useSymptomEpisodes = (uuid: string | undefined, from: string, to: string) =>
  useQuery(episodesQuery(uuid, from, to));

/** From the last year, newest first. */
export function useRecentClosedEpisodes(symptoms: readonly Symptom[], day: string) {
  const reads = useQueries({
    queries: symptoms.map(({ uuid }) => episodesQuery(uuid, addDays(day, -365), day)),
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

interface NewEpisode {
  symptom_uuid: string;
  place?: EpisodePlace | undefined;
  press: Press;
}

/** The server sets the start, unless the write had to wait for the network. */
export const createEpisode = keptWrite(
  'symptoms/start-episode',
  async ({ symptom_uuid, place, press }: NewEpisode) =>
    asEpisode(
      await createHealthEvent({
        type: 'episode',
        symptom_uuid,
        details: place && detailsAt(place),
        started_at: instantIfWaited(press),
      }),
    ),
  async ({ press }) => {
    const started_at = new Date(press.at).toISOString();
    const event = await findPressedEvent({ type: 'episode', started_at });
    return event && asEpisode(event);
  },
);

/** Done as soon as the server has answered: the new episode is then already in the cached day. */
export function useStartEpisode(symptomUuid: string, onStarted: (episode: Episode) => void) {
  const isShown = useIsShown();
  return useHealthMutation(createEpisode, {
    waitsForReads: false,
    store: (episode, _place, cache) => {
      cache.setQueryData(healthEventQuery(episode.uuid).queryKey, episode);
      cache.setQueryData(healthDayQuery(toIsoDate()).queryKey, (day) => {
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
      // Called here, while the button is still mounted: the new episode will replace it.
      if (isShown.current) onStarted(episode);
    },
  });
}

export const episodeEditKey = (uuid: string) => ['health', 'episode', uuid, 'edit'];

/**
 * Edits of one episode are sent one after another, each based on the answer to the previous one.
 * `episode` is the newest known version, including readings and tags that are still being sent.
 */
export function useEditEpisode(given: Episode) {
  const cache = useQueryClient();
  const ownRead = healthEventQuery(given.uuid);
  const cached = useQuery({ ...ownRead, enabled: false }).data;
  const newest = cached?.type === 'episode' && cached.revision >= given.revision ? cached : given;
  const changes = useQuickChanges(newest, {
    key: ownRead.queryKey,
    changes: healthQueryKeys.all,
    scope: `episode-${given.uuid}`,
    mutationKey: episodeEditKey(given.uuid),
    failedAfterLeaving: 'Could not save your last change to the episode.',
    reasonOf: refusalText,
  });
  const edit = (edited: EpisodeChange) => {
    cache.setQueryData(ownRead.queryKey, (known) =>
      known && known.revision >= given.revision ? undefined : given,
    );
    const press = pressNow();
    changes.change({
      draw: (episode) => withChangeAhead(episode, edited, new Date(press.at).toISOString()),
      send: (base) => sendEdit(base, edited, press),
      kept: { by: editEpisode, sent: { uuid: given.uuid, edited, press } },
    });
  };
  return { episode: changes.shown, edit, isPending: changes.isPending, write: changes };
}

interface EpisodeEdit {
  uuid: string;
  edited: EpisodeChange;
  press: Press;
}

const editEpisode = keptWrite(
  'symptoms/edit-episode',
  async ({ uuid, edited, press }: EpisodeEdit) =>
    sendEdit(asEpisode(await getHealth<HealthEvent>(eventPath(uuid))), edited, press),
);

const sendEdit = async (episode: Episode, edited: EpisodeChange, press: Press) =>
  asEpisode(
    await updateHealthEvent({
      uuid: episode.uuid,
      ...episodeEdit(episode, edited, instantIfWaited(press)),
    }),
  );

interface NoteEdit extends Edit<Partial<Pick<EpisodeDetails, 'note'>>> {
  uuid: string;
}

export const saveEpisodeNote = keptWrite(
  'symptoms/episode-note',
  ({ uuid, ...edit }: NoteEdit) =>
    onNewest({
      read: async () => {
        const episode = asEpisode(await getHealth<HealthEvent>(eventPath(uuid)));
        return { note: episode.details.note, episode };
      },
      put: async ({ note, episode: { revision, details } }) =>
        asEpisode(
          await updateHealthEvent({
            uuid,
            expected_revision: revision,
            details: { ...details, note: note?.trim() || null },
          }),
        ),
      texts: ['note'],
    })(edit),
  true,
);

export const useSaveEpisodeNote = (uuid: string, save: typeof saveEpisodeNote) => {
  const { queryKey } = healthEventQuery(uuid);
  return useHealthMutation(Object.assign(save, { waits: saveEpisodeNote.waits }), {
    scope: `episode-${uuid}`,
    // The next edit is based on its revision.
    store: (episode, _sent, cache) => cache.setQueryData(queryKey, episode),
    failedAfterLeaving: ({ to }) => ({
      message: 'Could not save the note on the episode.',
      text: to.note ?? undefined,
      key: `episode-note-${uuid}`,
    }),
  });
};

/** Doesn't wait for the refetch, in which the page's episode would be missing. */
export function useDeleteEpisode(uuid: string, onDeleted: () => void) {
  const isShown = useIsShown();
  return useHealthMutation(deleteHealthEvent, {
    scope: `episode-${uuid}`,
    deletes: healthEventQuery(uuid).queryKey,
    waitsForReads: false,
    onSaved: () => isShown.current && onDeleted(),
  });
}

function asEpisode(event: HealthEvent): Episode {
  if (event.type !== 'episode') throw new TypeError('The answer is not an episode.');
  return event;
}
