import { useRef, useState } from 'react';
import { errorText } from '#/api/ApiError.ts';
import { useFailureText } from '#/api/failureView.ts';
import { saysAll } from '#/api/lostAnswers.ts';
import { refuseToOverwrite } from '#/api/newest.ts';
import type { Step } from '#/api/quickChanges.ts';
import { randomId } from '#/platform/randomId.ts';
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

/** All changes from a title's page. They show at once and are sent in order. Each resolves to its success. */
export function useTitleSaveQueue(read: WatchEntry) {
  const { shown, isPending, changeAsync, failureView } = useEntryChanges(read);
  // The page shows each failure next to the control that caused it.
  useFailureText({ error: null, failureView }, 'Could not save.');
  // A viewing that may not have been recorded. Resending it with the same id avoids a duplicate.
  const unrecorded = useRef<Viewing>(null);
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

  /** A review that was changed elsewhere since `from` is only overwritten when it is saved again. */
  const review = ({ from, to }: { from: string; to: string }) =>
    save(
      editStep(
        () => ({ review: to }),
        (now) => {
          refuseToOverwrite(from, to, now.review);
          return { review: to };
        },
      ),
      'Could not save.',
    );

  return {
    /** The title with all pending changes. */
    entry: shown,
    pending: isPending,
    error,
    episodeError,
    episodes,
    review,
    personal: (change: Partial<WatchEntryEdits> | Edit) =>
      save(editStep(typeof change === 'function' ? change : () => change), 'Could not save.'),
    refresh: () => save(refreshStep, 'Could not refresh metadata.'),
    viewing: async (viewing: Omit<Viewing, 'id'>) => {
      const last = unrecorded.current;
      const sent = last && saysAll(last, viewing) ? last : { ...viewing, id: randomId() };
      unrecorded.current = sent;
      const isSaved = await save(viewingStep(sent), 'Could not record this viewing.');
      if (isSaved && unrecorded.current === sent) unrecorded.current = null;
      return isSaved;
    },
  };
}
