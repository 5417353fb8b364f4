import { type QueryClient, useQueries, useQuery, useQueryClient } from '@tanstack/react-query';
import { ApiError } from '#/api/ApiError.ts';
import { createRecord, mergeIntoNewest, recordSender } from '#/api/calls.ts';
import { type Edit, editTo, merged, pick } from '#/api/merging.ts';
import { idsIn, newRecord } from '#/api/recognition.ts';
import { repeat } from '#/api/saves.ts';
import {
  attempt,
  type Call,
  changeSender,
  drawnAs,
  gotNoAnswer,
  instantIfWaited,
  leftOf,
  listedIn,
  type Memory,
  sender,
  setting,
} from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import {
  type Addition,
  newLast,
  type OnTheirWay,
  useAsLeft,
  useOnTheirWay,
} from '#/api/useOnTheirWay.ts';
import type { SavedForm } from '#/api/useSave.ts';
import { isUnsaved } from '#/platform/randomId.ts';
import { addDays, toIsoDate } from '#/ui/dates/dates.ts';
import {
  changedEvent,
  eventPath,
  getHealth,
  healthDayQuery,
  healthEventQuery,
  healthQuery,
  healthUrl,
  inZone,
  removeEvent,
  symptomsScope,
  useHealthChanges,
  useHealthDay,
  useHealthSave,
  useLastDay,
  withNew,
} from '../client.ts';
import type {
  DaySymptom,
  Episode,
  EpisodeDetails,
  EpisodePlace,
  HealthEvent,
  Symptom,
} from '../records.ts';
import { openEpisodeOf } from '../saveErrorText.ts';
import { changeVersion } from '../versions.ts';
import {
  defaultSymptomSettings,
  detailsAt,
  type EpisodeChange,
  episodeEdit,
  inOrder,
  isReading,
  withChange,
  writableFields,
} from './records.ts';

const symptomsQuery = () => healthQuery<Symptom[]>('/symptoms');

export const useSymptoms = () => useAsLeft(symptomsQuery(), symptomsAsLeft);

const symptomsAsLeft = (read: Symptom[], { list }: OnTheirWay) => list(read, newSymptoms);

/** Those that are being added. */
const newSymptoms = {
  at: 'symptoms/add',
  inOrder: newLast,
  pathOf: ({ uuid }: Pick<Symptom, 'uuid'>) => healthUrl(symptomPath(uuid)),
  made: ({ id: uuid, values }: Addition<Pick<Symptom, 'name'>>) => ({
    ...defaultSymptomSettings,
    ...values,
    ...{ uuid, order: Number.POSITIVE_INFINITY, archived: false, open_episodes: [], episodes: [] },
  }),
} as const;

const symptomQuery = (uuid: string | undefined) =>
  healthQuery<Symptom>(uuid ? symptomPath(uuid) : null);

export const useSymptom = (uuid: string | undefined) => useAsLeft(symptomQuery(uuid));

/** For `useSetup`, which draws the changes itself: drawn twice, a removed tag leaves another one doubled. */
export const useSymptomAsRead = (uuid: string) => useQuery(symptomQuery(uuid));

/** A day with the symptoms that are being added, and the episodes as they were started, ended and deleted. */
export function useSymptomDay(day: string) {
  const { data, ...read } = useLastDay(useHealthDay(day));
  const { list } = useOnTheirWay();
  const asLeft = (symptom: DaySymptom): DaySymptom => ({
    ...symptom,
    open_episodes: list<Episode, EpisodeDetails>(symptom.open_episodes, {
      at: episodesUrl(symptom.uuid),
      pathOf: ({ uuid }) => healthUrl(eventPath(uuid)),
      made: ({ id: uuid, values, pressedAt }) => ({
        ...{ uuid, type: 'episode', symptom_uuid: symptom.uuid, details: values },
        started_at: new Date(pressedAt).toISOString(),
        ...{ ended_at: null, intensity: null, peak: null, source: 'app', revision: 0 },
      }),
      inOrder: newLast,
    }).filter(({ ended_at }) => !ended_at),
  });
  const symptoms = data && list<DaySymptom, Pick<Symptom, 'name'>>(data.symptoms, newSymptoms);
  return { ...read, data: data && { ...data, symptoms: symptoms?.map(asLeft) ?? [] } };
}

const episodesUrl = (symptom: string) => healthUrl(serverPath`/symptoms/${symptom}/episodes`);

/** A call that starts an episode, which the day shows at once. */
export const startingEpisode = <Answered>(call: Call<Answered>, { data }: NewEpisode) =>
  listedIn(
    healthDayQuery(toIsoDate()),
    drawnAs(call, episodesUrl(data.symptom_uuid), data.details ?? detailsAt(null)),
    openEpisodes,
  );

const symptomPath = (uuid: string) => serverPath`/symptoms/${uuid}`;

/** Adds a symptom after all the others. */
const addSymptom = sender(
  'symptoms/add',
  async ({ data }: { data: Pick<Symptom, 'name'> }, memory) => {
    const others = await getHealth<Symptom[]>('/symptoms');
    const order = Math.max(-1, ...others.map((other) => other.order)) + 1;
    const besides = { ...defaultSymptomSettings, order, archived: false };
    return createRecord<Symptom>({ url: healthUrl('/symptoms'), data, besides }, memory);
  },
);

export const useAddSymptom = (form: SavedForm) =>
  useHealthSave((name: string) => listedIn(symptomsQuery(), addSymptom({ data: { name } })), {
    form,
    // The last one of that name may have been renamed before.
    scope: symptomsScope,
    store: (symptom, _name, cache) =>
      storeInToday(cache, (all) => withNew(all, { ...symptom, open_episodes: [], episodes: [] })),
    ifFailed: (name) => `Could not add “${name}”.`,
  });

type SymptomEdit = Edit<Partial<Symptom>>;

const changeSymptom = recordSender(
  'symptoms/change',
  ({ uuid }: SymptomEdit & { uuid: string }) => ({
    read: async () => writableFields(await getHealth<Symptom>(symptomPath(uuid))),
    put: (symptom) => ({
      url: healthUrl(symptomPath(uuid)),
      method: 'PUT',
      data: writableFields(symptom),
    }),
  }),
  { aboutOf: ({ uuid }) => healthUrl(symptomPath(uuid)) },
);

/**
 * A symptom's set-up with the changes that are not saved yet, from whichever page. What has failed stays
 * visible, and is sent again with the next change.
 */
export function useSetup(read: Symptom) {
  const cache = useQueryClient();
  const { uuid, name } = read;
  const saving = useHealthChanges(read, (edit: SymptomEdit) => changeSymptom({ uuid, ...edit }), {
    of: healthQuery<Symptom>(symptomPath(uuid)).queryKey,
    scope: symptomsScope,
    draw: (symptom, { from, to }) => merged(from, to, symptom),
    ifFailed: `Could not save the set-up of ${name}.`,
  });
  const { shown, failures, mutate, mutateAndOpen } = saving;
  // What was changed since stays as it is.
  const symptom = failures.reduce(
    (shown, { sent }) => merged(sent.from, sent.to, shown, { clash: (_failed, newer) => newer }),
    shown,
  );
  // A change from elsewhere is only replaced by who says so: the shell asks.
  const refused = failures.filter(({ error }) => error instanceof ApiError || gotNoAnswer(error));
  /** `open` leads on once it is saved. */
  const change = (fields: Partial<Symptom>, open?: () => void) => {
    for (const { lastSave } of refused) repeat(cache, lastSave);
    if (open) mutateAndOpen(editTo(symptom, fields), open);
    else mutate(editTo(symptom, fields));
  };
  return { symptom, change, refused };
}

type Order = { symptoms: Pick<Symptom, 'uuid'>[] };

/** One that is being added gets its place from the server. */
const orderOf = (symptoms: Symptom[]): Order => ({
  symptoms: symptoms.filter(({ uuid }) => !isUnsaved(uuid)).map(({ uuid }) => ({ uuid })),
});

/** Renumbers all symptoms, one after another. Earlier versions have stored no `from`. */
const orderSymptoms = sender(
  'symptoms/order',
  async ({ from = {}, ...to }: Order & { from?: Partial<Order> }, memory) => {
    const read = async () => {
      const all = await getHealth<Symptom[]>('/symptoms');
      // After a lost answer some have their new place, and the others their old one: that is no order from elsewhere.
      const isHalfDone = all.every(({ uuid, order }) =>
        [from, to].some(({ symptoms }) => symptoms?.[order]?.uuid === uuid),
      );
      return memory.unanswered && isHalfDone ? { ...to, ...from } : orderOf(inOrder(all));
    };
    const record = { read, put: async (merged: Order) => merged, setsFields: true };
    const { symptoms } = await mergeIntoNewest(record, { from, to }, memory);
    for (const [order, { uuid }] of symptoms.entries()) {
      const symptom = writableFields(await getHealth<Symptom>(symptomPath(uuid)));
      // An attempt without an answer has saved it.
      if (memory.isFurther && symptom.order === order) continue;
      const data = { ...symptom, order };
      await attempt(memory, { url: healthUrl(symptomPath(uuid)), method: 'PUT', data });
    }
  },
  () => symptomsScope,
);

/** Each move is shown at once. */
export function useSymptomOrder(read: Symptom[]) {
  const moving = useHealthChanges(
    read,
    (moved: Symptom[]): Call => {
      const from = orderOf(inOrder(moving.shown));
      return setting(orderSymptoms({ from, ...orderOf(moved) }), ['order']);
    },
    {
      of: symptomsQuery().queryKey,
      scope: symptomsScope,
      draw: (shown, moved) =>
        shown.map((symptom) => {
          const order = moved.findIndex(({ uuid }) => uuid === symptom.uuid);
          return order < 0 ? symptom : { ...symptom, order };
        }),
      ifFailed: 'Could not save the order of your symptoms.',
    },
  );
  return moving;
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
  const saved = symptoms.filter(({ uuid }) => !isUnsaved(uuid));
  const reads = useQueries({
    queries: saved.map(({ uuid }) => episodesQuery(uuid, addDays(day, -365), day)),
  });
  const closed = saved.flatMap((symptom, index) =>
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

export interface NewEpisode {
  data: { type: 'episode'; symptom_uuid: string; details?: EpisodeDetails };
}

export const newEpisode = (symptom_uuid: string, place?: EpisodePlace): NewEpisode => ({
  data: { type: 'episode', symptom_uuid, ...(place && { details: detailsAt(place) }) },
});

export const createEpisode = ({ data }: NewEpisode, memory: Memory) =>
  createRecord<Episode>(
    {
      url: healthUrl('/events'),
      data,
      pressedAt: 'started_at',
      listed: { url: healthUrl(symptomPath(data.symptom_uuid)), part: 'open_episodes' },
    },
    memory,
  );

/** If another device was first, its episode is the answer. */
const startEpisode = sender('symptoms/start-episode', async (episode: NewEpisode, memory) => {
  try {
    return await createEpisode(episode, memory);
  } catch (failure) {
    const { symptom_uuid, details } = episode.data;
    const open = openEpisodeOf(failure);
    if (open?.uuid) return readEpisode(open.uuid);
    if (!open || details) throw failure;
    const [first] = (await getHealth<Symptom>(symptomPath(symptom_uuid))).open_episodes;
    if (!first) throw failure;
    return first;
  }
});

const openEpisodes = 'symptoms.open_episodes';

const storeInToday = (cache: QueryClient, change: (symptoms: DaySymptom[]) => DaySymptom[]) =>
  cache.setQueryData(
    healthDayQuery(toIsoDate()).queryKey,
    (day) => day && { ...day, symptoms: change(day.symptoms) },
  );

/** Done as soon as the server has answered: the new episode is then already in the cached day. */
export function useStartEpisode(symptomUuid: string, form?: SavedForm) {
  const callOf = (place?: EpisodePlace) => {
    const episode = newEpisode(symptomUuid, place);
    return startingEpisode(startEpisode(episode), episode);
  };
  return useHealthSave(callOf, {
    form,
    scope: symptomsScope,
    waitsForReads: false,
    ifFailed: 'Could not start the episode.',
    store: (episode, _place, cache) => {
      cache.setQueryData(healthEventQuery(episode.uuid).queryKey, episode);
      storeInToday(cache, (all) =>
        all.map((symptom) =>
          symptom.uuid === symptomUuid
            ? { ...symptom, open_episodes: withNew(symptom.open_episodes, episode) }
            : symptom,
        ),
      );
    },
  });
}

const readEpisode = async (uuid: string) =>
  asEpisode(await getHealth<HealthEvent>(eventPath(uuid)));

const groupPart = ({ group }: EpisodeChange) => (group ? `labels/${group.group_uuid}/` : '');

/** Readings are told apart by their time. */
const readingsOf = ({ details }: Episode) =>
  details.intensity_updates.map((reading) => ({ ...reading, id: reading.at }));

const sendEpisodeEdit = sender(
  'symptoms/edit-episode',
  async ({ from, ...change }: EpisodeChange & { uuid: string; from: Episode }, memory) => {
    const { group, to } = change;
    if (!isReading(to)) {
      const changeOf = (episode: Episode) => {
        const left = leftOf(to, memory, groupPart(change));
        // The end of one that was still going stays where it was set since, whatever its start.
        const ended_at = from.ended_at && episode.ended_at;
        return left && episodeEdit({ ...episode, ended_at }, { group, to: left } as EpisodeChange);
      };
      const times = group ? {} : episodeEdit(from, change);
      return changeVersion({ ...changedEvent(from, times), changeOf }, memory);
    }
    const made = (episode: Episode) =>
      newRecord(readingsOf(episode), { intensity: to.intensity }, memory.knownIds ?? []);
    const changeOf = (episode: Episode) => {
      memory.knownIds ??= idsIn(readingsOf(episode));
      return made(episode) ? undefined : episodeEdit(episode, change, instantIfWaited(memory));
    };
    const episode = await changeVersion({ ...changedEvent(from, {}), changeOf }, memory);
    memory.newIds = idsIn([made(episode)]);
    return episode;
  },
  ({ uuid }) => healthUrl(eventPath(uuid)),
);

/** A reading is added: it replaces nothing. */
function editEpisode(from: Episode, change: EpisodeChange) {
  const { group, to } = change;
  const sent = sendEpisodeEdit({ uuid: from.uuid, from, ...change });
  const call = drawnAs(sent, sent.about, group || isReading(to) ? {} : episodeEdit(from, change));
  const names = Object.keys(to).map((name) => groupPart(change) + name);
  return isReading(to) ? call : setting(call, names);
}

/** Edits of one episode are shown at once and sent one after another. `episode` includes them. */
export function useEditEpisode(given: Episode) {
  const cache = useQueryClient();
  const { queryKey: of } = healthEventQuery(given.uuid);
  const known = useQuery({ ...healthEventQuery(given.uuid), enabled: false }).data;
  // Another screen may have changed it since this one was read.
  const isNewer = known?.type === 'episode' && known.revision > given.revision;
  const newest = isNewer ? { ...given, ...known } : given;
  // Times that are still on their way are corrected further.
  const callOf = (change: EpisodeChange): Call<Episode> =>
    editEpisode({ ...newest, ...pick(changes.shown, ['started_at', 'ended_at']) }, change);
  const changes = useHealthChanges(newest, callOf, {
    of,
    scope: symptomsScope,
    draw: withChange,
    onSaved: (_change, episode) => cache.setQueryData(of, episode as Episode),
    ifFailed: 'Could not save your last change to the episode.',
  });
  return { episode: changes.shown, edit: changes.mutate, saving: changes };
}

const saveNote = changeSender(
  'symptoms/episode-note',
  ({ uuid, ...edit }: Edit<{ note: string }> & { uuid: string }, memory) => {
    const read = async () => {
      const episode = await readEpisode(uuid);
      return { ...episode, note: episode.details.note ?? '' };
    };
    const put = ({ note, ...episode }: Awaited<ReturnType<typeof read>>): Promise<Episode> => {
      const details = { ...episode.details, note: note || null };
      return changeVersion(changedEvent(episode, { details }), memory);
    };
    return mergeIntoNewest({ read, put, texts: ['note'] }, edit, memory);
  },
  { aboutOf: ({ uuid }) => healthUrl(eventPath(uuid)) },
);

export const useSaveNote = (uuid: string) =>
  useHealthSave(
    ({ from, to }: Edit<string>) => saveNote({ uuid, from: { note: from }, to: { note: to } }),
    {
      scope: symptomsScope,
      source: `episode-note-${uuid}`,
      // Who comes back before it is read again goes on from here.
      store: (episode, _sent, cache) =>
        cache.setQueryData(healthEventQuery(uuid).queryKey, episode),
      ifFailed: 'Could not save the note on the episode.',
      textOf: ({ to }) => to,
    },
  );

/** Doesn't wait for the refetch, in which the page's episode would be missing. */
export const useDeleteEpisode = (uuid: string) =>
  useHealthSave(() => removeEvent(uuid), {
    scope: symptomsScope,
    deletes: healthEventQuery(uuid).queryKey,
    waitsForReads: false,
    ifFailed: 'Could not delete the episode.',
  });

function asEpisode(event: HealthEvent): Episode {
  if (event.type !== 'episode') throw new TypeError('The answer is not an episode.');
  return event;
}
