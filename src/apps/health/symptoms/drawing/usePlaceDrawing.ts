import { useReducer, useState } from 'react';
import { useIsBusy } from '#/api/waiting.ts';
import { useForm } from '#/ui/fields/useForm.ts';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';
import type { Episode, EpisodePlace } from '../../records.ts';
import { newEpisode } from '../client.ts';
import { photoTooLarge, useSavePlace } from './client.ts';
import { mostPhotoBytes, type Stroke } from './records.ts';

interface Subject {
  symptomUuid: string;
  place: EpisodePlace;
  /** Undefined in the wizard, until the first save. */
  episode: Episode | undefined;
  /** Followed until the first stroke. */
  initial: readonly Stroke[] | undefined;
  /** What was drawn is safe on this device, but can't be saved yet. */
  onWaiting: () => void;
}

/** The strokes and photos of one editor, which are also saved when it closes. */
export function usePlaceDrawing({ symptomUuid, place, episode, initial = [], onWaiting }: Subject) {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const [draft] = useState(() => ({
    episode,
    strokes: undefined as readonly Stroke[] | undefined,
    /** The stroke lists before each change, newest last. */
    undoList: [] as (readonly Stroke[])[],
    /** The server may have them: no save brings them back. */
    undone: [] as readonly Stroke[],
    version: 0,
    savedVersion: 0,
    photos: [] as File[],
    refused: undefined as unknown,
    running: undefined as Promise<Episode | undefined> | undefined,
  }));
  // Each save has all that is not saved yet, so it takes back one that failed.
  const saving = useSavePlace(place, useForm({}), !draft.episode);
  const strokes = draft.strokes ?? initial;

  async function save(): Promise<Episode> {
    const { version } = draft;
    const photos = [...draft.photos];
    const isChanged = version !== draft.savedVersion;
    draft.refused = undefined;
    const sent = {
      episode: draft.episode ?? newEpisode(symptomUuid, place),
      drawing: isChanged ? { version, strokes, undone: draft.undone } : undefined,
      photos,
      shown: { symptomUuid, place },
    };
    draft.episode = await saving.mutateAsync(sent, {
      // It goes on from what was refused: others may have drawn since.
      isAsked: !draft.episode,
      goOn: (saved) => saved || onWaiting(),
    });
    draft.savedVersion = version;
    draft.photos = draft.photos.slice(photos.length);
    return draft.episode;
  }
  /** Without `force`, nothing is sent unless there is something to save. */
  function persist(force = false): Promise<Episode | undefined> {
    // A stroke that was undone is no reason to start an episode.
    const hasDrawing =
      draft.version !== draft.savedVersion && (draft.episode || strokes.length > 0);
    if (force || hasDrawing || draft.photos.length > 0) {
      draft.running ??= save().finally(() => {
        draft.running = undefined;
      });
    }
    return draft.running ?? Promise.resolve(draft.episode);
  }
  useSaveOnLeaving(() => void persist().catch(() => {}));

  /** Ignored during a save, so that the strokes sent are always the strokes shown. */
  const draw = (next: readonly Stroke[], undoList: (readonly Stroke[])[]) => {
    if (draft.running) return;
    const undone = [...draft.undone, ...strokes.slice(next.length)];
    Object.assign(draft, { strokes: next, undoList, undone, version: draft.version + 1 });
    redraw();
  };
  return {
    strokes,
    busy: useIsBusy(saving),
    saving,
    /** Why a photo was not even sent. */
    refused: draft.refused,
    canUndo: draft.undoList.length > 0,
    persist,
    commit: (next: readonly Stroke[]) => draw(next, [...draft.undoList, strokes]),
    undo: () => {
      const before = draft.undoList.at(-1);
      if (before) draw(before, draft.undoList.slice(0, -1));
    },
    addPhoto: (photo: File) => {
      if (photo.size > mostPhotoBytes) {
        draft.refused = photoTooLarge();
        return redraw();
      }
      draft.photos.push(photo);
      persist(true).catch(() => {});
    },
  };
}
