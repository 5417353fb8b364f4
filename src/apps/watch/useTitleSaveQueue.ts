import { useState } from 'react';
import { errorText } from '#/api/ApiError.ts';
import type { Step } from '#/api/quickChanges.ts';
import {
  type Edit,
  editStep,
  episodesStep,
  refreshStep,
  useEntryChanges,
  viewingStep,
} from './client.ts';
import {
  type EpisodeChange,
  episodeFailureText,
  mostChangesPerRequest,
  type Viewing,
  type WatchEntry,
  type WatchEntryEdits,
} from './records.ts';

export type TitleSaveQueue = ReturnType<typeof useTitleSaveQueue>;

/** Every change of a title's page: drawn at once, sent in turn. Each tells whether it was saved. */
export function useTitleSaveQueue(read: WatchEntry) {
  const { shown, isPending, changeAsync } = useEntryChanges(read);
  const [error, setError] = useState<string | null>(null);
  const [episodeError, setEpisodeError] = useState<string | null>(null);

  const save = async (step: Step<WatchEntry>, failureText: string, say = setError) => {
    say(null);
    try {
      await changeAsync(step);
      return true;
    } catch (failure) {
      say(errorText(failure, failureText));
      return false;
    }
  };

  const episodes = async (changes: readonly EpisodeChange[]) => {
    const saves = changes.flatMap((first, place) => {
      if (place % mostChangesPerRequest !== 0) return [];
      const chunk = changes.slice(place, place + mostChangesPerRequest);
      return save(episodesStep(chunk), episodeFailureText(first), setEpisodeError);
    });
    return (await Promise.all(saves)).every(Boolean);
  };

  /** A review that was rewritten elsewhere since `began` is met as a conflict, not overwritten. */
  const review = (text: string, began: Pick<WatchEntry, 'review' | 'revision'>) => {
    const revisionOf = (base: WatchEntry) =>
      base.review === began.review || base.review === text ? base.revision : began.revision;
    return save(
      editStep(() => ({ review: text }), revisionOf),
      'Could not save.',
    );
  };

  return {
    /** The title with all changes that are under way. */
    entry: shown,
    pending: isPending,
    error,
    episodeError,
    episodes,
    review,
    personal: (change: Partial<WatchEntryEdits> | Edit) =>
      save(editStep(typeof change === 'function' ? change : () => change), 'Could not save.'),
    refresh: () => save(refreshStep, 'Could not refresh metadata.'),
    viewing: (viewing: Viewing) => save(viewingStep(viewing), 'Could not record this viewing.'),
  };
}
