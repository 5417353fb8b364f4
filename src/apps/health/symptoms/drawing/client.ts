/*
 * Reads and saves the drawings and photos of an episode. A save goes from a hook through
 * `sendPlace` to `savePlace`, which creates the episode if it has no uuid yet, then puts today's
 * drawing, then uploads the photos one after another. Its `memory` and `once` go along through
 * these steps, so that a further attempt can take up what an earlier one began. Meanwhile
 * `useEpisodeMedia` lays the saves on their way over what was read; it finds them by the path from
 * `placeIn` and merges drawings with the same `withDrawing` as the sender.
 */
import { useIsMutating } from '@tanstack/react-query';
import { useCallback } from 'react';
import { ApiError, isHopeless } from '#/api/ApiError.ts';
import { remove } from '#/api/calls.ts';
import { idsIn, isAlike } from '#/api/recognition.ts';
import {
  addingAndSetting,
  attempt,
  drawnAs,
  isLeftAlone,
  listedIn,
  type Memory,
  type Once,
  sender,
} from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { newLast, type OnTheirWay, useAsLeft } from '#/api/useOnTheirWay.ts';
import type { SavedForm } from '#/api/useSave.ts';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { readBytes, useServerBytes } from '#/ui/files/serverBytes.ts';
import { readFileIntoMemory } from '#/ui/files/uploadChatFile.ts';
import {
  eventPath,
  getHealth,
  healthApiBase,
  healthQuery,
  healthUrl,
  healthUrlInZone,
  symptomsScope,
  useHealthSave,
} from '../../client.ts';
import type { Episode, EpisodePlace } from '../../records.ts';
import { createEpisode, type NewEpisode, startingEpisode } from '../client.ts';
import { type EpisodeMedia, type EpisodePhoto, mostPhotoBytes, type Stroke } from './records.ts';

const mediaPath = (episode: string) => serverPath`/events/${episode}/media`;

const photosPath = (episode: string) => serverPath`/events/${episode}/photos`;

/** In its episode: with that, what was drawn there before is deleted. */
const placeIn = (episode: string) => healthUrl(`${eventPath(episode)}/place`);

/** With the drawing and the photos that are on their way: an editor opened meanwhile starts from them. */
export function useEpisodeMedia(episode = '') {
  const draw = useCallback(
    (read: EpisodeMedia, { list, sent }: OnTheirWay): EpisodeMedia => {
      // This path must equal the one that `savePlace` derives from its episode, or the saves on
      // their way aren't found here.
      const saves = sent<PlaceSave>(placeIn(episode));
      return {
        drawings: saves.reduce((all, { drawing }) => withDrawing(all, drawing), read.drawings),
        photos: list<EpisodePhoto, Pick<EpisodePhoto, 'file'>>(read.photos, {
          at: healthUrl(photosPath(episode)),
          // Until the server has given the photo a uuid, the id of the save stands in for it, and
          // the time of the press for `taken_at`.
          made: ({ id: uuid, values, pressedAt }) => ({
            ...{ uuid, ...values, taken_at: new Date(pressedAt).toISOString() },
          }),
          inOrder: newLast,
        }),
      };
    },
    [episode],
  );
  return useAsLeft(healthQuery<EpisodeMedia>(episode ? mediaPath(episode) : null), draw);
}

/** What an editor saves: the episode, unless there is one, today's drawing if it changed, and photos. */
export interface PlaceSave {
  /**
   * With a `uuid` it exists on the server; without one, `savePlace` creates it first.
   */
  episode: Episode | NewEpisode;
  drawing?: { version: number; strokes: readonly Stroke[]; undone?: readonly Stroke[] } | undefined;
  photos: readonly File[];
  /** What tells it from other saves. */
  shown: object;
}

/** Today's drawing comes last. What was drawn since, elsewhere or in another editor, stays in it. */
function withDrawing(all: EpisodeMedia['drawings'], drawing: PlaceSave['drawing']) {
  // A save with photos alone leaves the drawings as they are.
  if (!drawing) return all;
  const { strokes, undone = [] } = drawing;
  // Undone strokes count as own, so that a stored copy of one isn't taken for somebody else's and
  // put back. With a, b and x stored, a and c drawn and b undone, the result is a, c, x.
  const own = [...strokes, ...undone];
  const date = toIsoDate();
  const stored = all.find((one) => one.date === date)?.strokes ?? [];
  const others = stored.filter((one) => !own.some((mine) => isAlike(one, mine)));
  const today = { date, strokes: [...strokes, ...others] };
  return [...all.filter((one) => one.date !== date), today];
}

const savePlace = sender(
  'symptoms/place',
  async ({ episode, drawing, photos }: PlaceSave, memory, once): Promise<Episode> => {
    // Checked before the first request, so a file that is too large leaves no new episode behind.
    if (photos.some(({ size }) => size > mostPhotoBytes)) throw photoTooLarge();
    // The steps below need the uuid, so creating the episode comes first; `once` is there to keep
    // a further attempt from creating a second one.
    const saved =
      'uuid' in episode ? episode : await once('episode', () => createEpisode(episode, memory));
    if (drawing && !isLeftAlone(memory, 'drawing')) {
      const url = healthUrlInZone(serverPath`/events/${saved.uuid}/drawing`);
      // The version is part of the key, so a drawing changed since counts as a new step and is
      // sent too.
      await once(`drawing ${drawing.version}`, async () => {
        const read = () => getHealth<EpisodeMedia>(mediaPath(saved.uuid));
        // A first attempt sends its own strokes without reading. A further one reads what is
        // stored, merges it, and skips the request if today's drawing is there already, as after
        // an answer that got lost.
        const { drawings } = memory.isFurther ? await read() : { drawings: [] };
        const today = withDrawing(drawings, drawing).at(-1);
        const hasArrived = drawings.some((one) => isAlike(one, today));
        const data = { strokes: today?.strokes };
        return hasArrived || attempt(memory, { url, method: 'PUT', data });
      });
    }
    for (const photo of photos) await sendPhoto(saved.uuid, photo, memory, once);
    return saved;
  },
  ({ episode, shown }) => placeIn('uuid' in episode ? episode.uuid : JSON.stringify(shown)),
);

/**
 * Uploads one photo so that a repeated attempt doesn't add it twice. The ids listed before the
 * first upload are kept; if an earlier request went unanswered, an id that is new since then is
 * taken for this photo.
 */
async function sendPhoto(episode: string, photo: File, memory: Memory, once: Once): Promise<void> {
  const readIds = async () =>
    (await getHealth<EpisodeMedia>(mediaPath(episode))).photos.map(({ uuid }) => uuid);
  // This has to be read before the upload: afterwards, a photo whose answer was lost would count
  // as known and be sent again.
  const known = await once(['known before', photo], readIds);
  // Those of other saves are added meanwhile.
  memory.knownIds ??= [];
  // `memory.knownIds` is looked up at each call, so ids added to it during the upload count as
  // well. With a known and a and b listed, b is new.
  const isNew = (uuid: string) => ![...known, ...(memory.knownIds ?? [])].includes(uuid);
  const upload = async () => {
    const uuid = memory.unanswered === undefined ? undefined : (await readIds()).find(isNew);
    const made = uuid ? { uuid } : await uploadPhoto(episode, photo, memory);
    // A new episode has its own before.
    memory.newIds ??= idsIn([made]);
    return made;
  };
  try {
    // The photo itself is the key, so several photos in one save are told apart.
    await once(photo, upload);
  } catch (failure) {
    // Such a file would make every later attempt fail too.
    if (isHopeless(failure)) await once(photo, async () => null);
    // Thrown even for a photo that is given up, so the save still reports why it failed.
    throw failure;
  }
}

/** Fails with the same error whichever way the server refuses the file itself. */
async function uploadPhoto(episode: string, photo: File, memory: Memory) {
  const data = new FormData();
  data.set('file', await readFileIntoMemory(photo));
  const url = healthUrl(photosPath(episode));
  try {
    // The `await` is needed: without it, a rejection would bypass the `catch` below and keep the
    // server's own error.
    return await attempt<EpisodePhoto>(memory, { url, method: 'POST', data });
  } catch (failure) {
    // Other failures may lack these fields; both are then undefined, and the failure is passed on
    // unchanged.
    const { status, detail } = failure as Partial<ApiError>;
    if (status === 413 || detail === 'photo_too_large') throw photoTooLarge();
    if (status === 415 || detail === 'invalid_photo') throw notAPhoto();
    throw failure;
  }
}

export const photoTooLarge = () => new ApiError('Photo too large', 413, 'photo_too_large');
const notAPhoto = () => new ApiError('Not a photo', 415, 'invalid_photo');

/** A newer drawing replaces an older one; photos are added. */
function sendPlace(save: PlaceSave) {
  const { episode } = save;
  const saved = savePlace(save);
  const call = 'uuid' in episode ? saved : startingEpisode(saved, episode);
  const drawing = save.drawing ? [`${call.about}/drawing`] : [];
  // Without photos the save only sets the drawing, so it isn't marked as adding something. Without
  // a drawing the list of what it sets is empty.
  return save.photos.length > 0 ? addingAndSetting(call, drawing) : { ...call, sets: drawing };
}

/** A new episode begins after the last one has ended. Otherwise, nothing has to wait for its photos. */
export function useSavePlace(place: EpisodePlace, form: SavedForm, isNew: boolean) {
  // A count of the running mutations in that scope, where 0 means none. Mutations with the same
  // scope id run one after another, so taking the scope makes this save wait.
  const isBehind = useIsMutating({
    predicate: ({ options }) => options.scope?.id === symptomsScope,
  });
  return useHealthSave(sendPlace, {
    form,
    scope: isNew && isBehind ? symptomsScope : undefined,
    ifFailed: `Could not save the drawing of ${place.name}.`,
  });
}

export const useUploadPhoto = (episode: Episode) =>
  useHealthSave(
    (file: File) => {
      // `shown` may be empty here: the episode has a uuid, and `savePlace` then names the save by
      // that.
      const call = sendPlace({ episode, photos: [file], shown: {} });
      const drawn = drawnAs(call, healthUrl(photosPath(episode.uuid)), { file });
      return listedIn(healthQuery<EpisodeMedia>(mediaPath(episode.uuid)), drawn, 'photos');
    },
    { ifFailed: 'Could not save the photo.' },
  );

const photoPath = (episode: string, photo: string) => photosPath(episode) + serverPath`/${photo}`;

export const fetchEpisodePhoto = (
  episode: string,
  photo: string,
  preview: boolean,
  signal?: AbortSignal,
) =>
  readBytes(
    `${healthApiBase}${photoPath(episode, photo)}/${preview ? 'preview' : 'original'}`,
    signal,
  );

/** Not under Health's query key: a photo never changes, and must not be refetched after every save. */
export function useEpisodePhoto(episode: string, { uuid, file }: EpisodePhoto, preview: boolean) {
  // The key has the user, so that accounts don't share cached photos, and `preview`, so that the
  // two sizes are kept apart. A photo still on its way is shown from its own file, without a
  // request.
  return useServerBytes(
    ['health-photo', useCurrentUser()?.id, episode, uuid, preview],
    async (signal) => file ?? fetchEpisodePhoto(episode, uuid, preview, signal),
  );
}

export const useDeletePhoto = (episode: string, photo: string) =>
  useHealthSave(() => remove(healthUrl(photoPath(episode, photo))));
