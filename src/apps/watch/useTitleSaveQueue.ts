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

/** Every change of a title's page: drawn at once, sent in turn. Each tells whether it was saved. */
export function useTitleSaveQueue(read: WatchEntry) {
  const { shown, isPending, changeAsync, failureView } = useEntryChanges(read);
  // The page says each failure itself, in the place it belongs to.
  useFailureText({ error: null, failureView }, 'Could not save.');
  // The viewing that is not known to be recorded: by its id it is recognised when it is sent again.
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

  /** One that was rewritten elsewhere since it was `from` is overwritten only when it is saved again. */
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
