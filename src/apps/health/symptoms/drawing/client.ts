import { type QueryClient, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { ApiError } from '#/api/ApiError.ts';
import { madeIn, sendOnce } from '#/api/lostAnswers.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { readBytes, useServerBytes } from '#/ui/files/serverBytes.ts';
import { readFileIntoMemory } from '#/ui/files/uploadChatFile.ts';
import {
  deleteHealth,
  healthApiBase,
  healthQuery,
  inZone,
  tellHealth,
  useHealthQuery,
} from '../../client.ts';
import { type EpisodeMedia, mostPhotoBytes, type Stroke } from './records.ts';

const mediaPath = (episode: string) => serverPath`/events/${episode}/media`;

export const useEpisodeMedia = (episode: string | undefined) =>
  useHealthQuery<EpisodeMedia>(episode ? mediaPath(episode) : null);

/** Used while it is being saved: an editor opened meanwhile would otherwise start from the old one. */
export function showDrawingAhead(
  cache: QueryClient,
  episode: string,
  strokes: readonly Stroke[],
): void {
  const today = { date: toIsoDate(), strokes: [...strokes] };
  cache.setQueryData(healthQuery<EpisodeMedia>(mediaPath(episode)).queryKey, (media) => {
    const earlier = media?.drawings.filter(({ date }) => date !== today.date) ?? [];
    return media && { ...media, drawings: [...earlier, today] };
  });
}

/** The server saves it as today's drawing. */
export const saveEpisodeDrawing = (episode: string, strokes: readonly Stroke[]) =>
  tellHealth('PUT', serverPath`/events/${episode}/drawing`, { strokes }, inZone());

export const photoTooLarge = () => new ApiError('Photo too large', 422, 'photo_too_large');

/** Uploads a photo. The same one is only sent again if the server doesn't have it. */
export function useUploadPhoto() {
  const cache = useQueryClient();
  const [form] = useState({});
  return (episode: string, file: File): Promise<unknown> => {
    const { name, size, lastModified } = file;
    const media = healthQuery<EpisodeMedia>(mediaPath(episode));
    const stored = madeIn(media, ({ photos }): unknown[] => photos);
    const sent = { name, size, lastModified };
    return sendOnce(cache, () => uploadEpisodePhoto(episode, file), stored, sent, form);
  };
}

/** Fails with a 422 that gives the reason, whichever way the server refuses the file itself. */
export async function uploadEpisodePhoto(episode: string, file: File): Promise<void> {
  if (file.size > mostPhotoBytes) throw photoTooLarge();
  const form = new FormData();
  form.set('file', await readFileIntoMemory(file));
  try {
    await tellHealth('POST', serverPath`/events/${episode}/photos`, form);
  } catch (failure) {
    const status = failure instanceof ApiError && failure.status;
    if (status === 413) throw photoTooLarge();
    if (status === 415) throw new ApiError('Not a photo', 422, 'invalid_photo');
    throw failure;
  }
}

const photoPath = (episode: string, photo: string) =>
  serverPath`/events/${episode}/photos/${photo}`;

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

/** Not under Health's query key: a photo never changes, and must not be refetched after every write. */
export function useEpisodePhoto(episode: string, photo: string, preview: boolean) {
  return useServerBytes(['health-photo', useCurrentUser()?.id, episode, photo, preview], (signal) =>
    fetchEpisodePhoto(episode, photo, preview, signal),
  );
}

export const deleteEpisodePhoto = (episode: string, photo: string) =>
  deleteHealth(photoPath(episode, photo));
