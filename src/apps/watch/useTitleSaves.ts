import { useDismissFailures, useFailureText } from '#/api/failureView.ts';
import { editTo } from '#/api/merging.ts';
import { useStableCallback } from '#/platform/useStableCallback.ts';
import {
  useAddViewing,
  useEntryEdits,
  useEpisodeChanges,
  useHistory,
  useIsEntryChanging,
  useRefreshTitle,
} from './client.ts';
import {
  changesByKey,
  type EpisodeChange,
  episodeFailureText,
  marksOf,
  mostChangesPerRequest,
  type Viewing,
  type WatchEntry,
  type WatchEntryEdits,
} from './records.ts';

export type TitleSaves = ReturnType<typeof useTitleSaves>;

/** All changes from a title's page. They show at once and are sent in order. */
export function useTitleSaves(read: WatchEntry) {
  const edits = useEntryEdits(read);
  const episodes = useEpisodeSaves(edits.shown);
  const viewing = useAddViewing(read);
  const refreshing = useRefreshTitle(read);
  const entry = { ...episodes.entry, history: useHistory(read) };
  const editError = useFailureText(edits, 'Could not save.');
  const viewingError = useFailureText(viewing, 'Could not record this viewing.');
  const refreshError = useFailureText(refreshing, 'Could not refresh metadata.');
  return {
    /** The title with all pending changes. */
    entry,
    pending: useIsEntryChanging(read),
    error: editError ?? viewingError ?? refreshError,
    episodeError: episodes.reason,
    forgetEpisodeError: episodes.forget,
    episodes: episodes.save,
    personal: (to: Partial<WatchEntryEdits>) => edits.mutate(editTo<WatchEntryEdits>(entry, to)),
    refresh: () => refreshing.mutate(),
    refreshing,
    viewing: (one: Omit<Viewing, 'id'>) => viewing.mutate(one),
  };
}

/** Marks and rates episodes. `save` resolves to whether all of it was saved. */
export function useEpisodeSaves(read: WatchEntry) {
  const { shown: entry, mutateAsync, failures, ...saving } = useEpisodeChanges(read);
  const firstOfEach = failures.flatMap(({ sent }) => Object.values(sent.to).slice(0, 1));
  const sentence = episodeFailureText(firstOfEach);
  // Also those that failed before the last press.
  const savings = [...failures, saving];
  const reason = useFailureText(savings, sentence);
  const save = useStableCallback(async (changes: readonly EpisodeChange[]): Promise<boolean> => {
    const saves = changes.flatMap((_, place) => {
      if (place % mostChangesPerRequest !== 0) return [];
      const some = changes.slice(place, place + mostChangesPerRequest);
      return mutateAsync({ from: marksOf(entry, some), to: changesByKey(some) });
    });
    return (await Promise.allSettled(saves)).every(({ status }) => status === 'fulfilled');
  });
  return {
    entry,
    save,
    isSaving: saving.isPending,
    /** The episodes that could not be saved; `reason` is the server's, if it gives one. */
    failure: failures.length > 0 && sentence,
    reason,
    forget: useDismissFailures(savings),
  };
}
