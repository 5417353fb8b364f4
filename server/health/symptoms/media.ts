/*
 * Keeps the drawings and photos of an episode. One record per episode lists them, while the image
 * bytes lie in separate files, one for each size of a photo. Whatever adds or removes a photo
 * therefore has to handle both the record and the files.
 */
import { randomUUID } from 'node:crypto';
import type {
  Drawing,
  EpisodeMedia,
  EpisodePhoto,
} from '#/apps/health/symptoms/drawing/records.ts';
import { found } from '../../family.ts';
import type { Health } from '../area.ts';

export const photoSizes = ['original', 'preview'] as const;
export type PhotoSize = (typeof photoSizes)[number];
export type PhotoFiles = Record<PhotoSize, { type: string; bytes: Uint8Array }>;

const stored = ({ store, userId }: Health) => store.records<EpisodeMedia>('health-media', userId);
const fileId = (photo: string, size: PhotoSize) => `health-photos/${photo}/${size}`;

/**
 * An episode without media gets empty lists, which aren't saved by reading them.
 */
export const mediaOf = (health: Health, episode: string): EpisodeMedia =>
  stored(health).get(episode) ?? { drawings: [], photos: [] };

/** Replaces the drawing of the same day. */
export function saveDrawing(health: Health, episode: string, drawing: Drawing): void {
  const media = mediaOf(health, episode);
  const drawings = [...media.drawings.filter(({ date }) => date !== drawing.date), drawing];
  // Sorted by day, because a drawing for an earlier day may be saved later and historyOf takes the
  // last one as the latest.
  drawings.sort((one, other) => one.date.localeCompare(other.date));
  stored(health).save(episode, { ...media, drawings });
}

export function addPhoto(
  health: Health,
  episode: string,
  files: PhotoFiles,
  taken_at = health.now,
) {
  const media = mediaOf(health, episode);
  const photo: EpisodePhoto = { uuid: randomUUID(), taken_at };
  // The files are written before the record, so a failure here leaves no entry that points to a
  // file that doesn't exist.
  for (const size of photoSizes) {
    health.store.saveFile(fileId(photo.uuid, size), files[size].type, files[size].bytes);
  }
  stored(health).save(episode, { ...media, photos: [...media.photos, photo] });
  return photo;
}

/**
 * The photo is looked up in the episode's record first, so its uuid doesn't work with another
 * episode.
 */
export function photoFile(health: Health, episode: string, uuid: string, size: PhotoSize) {
  return found(health.store.file(fileId(photoOf(health, episode, uuid).uuid, size)), 'Photo');
}

export function removePhoto(health: Health, episode: string, uuid: string): void {
  const photo = photoOf(health, episode, uuid);
  const media = mediaOf(health, episode);
  for (const size of photoSizes) health.store.removeFile(fileId(photo.uuid, size));
  stored(health).save(episode, { ...media, photos: media.photos.filter((one) => one !== photo) });
}

/**
 * The record goes last, since removePhoto looks up each photo in it.
 */
export function removeMedia(health: Health, episode: string): void {
  for (const photo of mediaOf(health, episode).photos) removePhoto(health, episode, photo.uuid);
  stored(health).remove(episode);
}

const photoOf = (health: Health, episode: string, uuid: string) =>
  found(
    mediaOf(health, episode).photos.find((photo) => photo.uuid === uuid),
    'Photo',
  );
