/*
 * Saves a change to one episode for a card and reports whether a save is running or has failed.
 */
import { useState } from 'react';
import { useFailureText } from '#/api/failureView.ts';
import { episodesStep, useEntryChanges, useReadsAfterWrite } from '../client.ts';
import { type EpisodeChange, episodeFailureText, type WatchEntry } from '../records.ts';

/** Cards aren't updated optimistically: a save ends when the card's list has been refetched. */
export function useCardEpisodeSaves(entry: WatchEntry) {
  const { changeAsync, failureView } = useEntryChanges(entry);
  useFailureText({ error: null, failureView }, 'Could not save.');
  const readsAreDone = useReadsAfterWrite();
  // A count and not a flag, since saves can overlap: when the first of two ends, 1 is left and
  // isSaving stays true.
  const [waiting, setWaiting] = useState(0);
  const [error, setError] = useState<string | null>(null);

  const save = async (change: EpisodeChange): Promise<boolean> => {
    setError(null);
    setWaiting((count) => count + 1);
    // A rejected change becomes false, so callers check the result instead of catching.
    const saved = await changeAsync(episodesStep([change])).then(Boolean, () => false);
    if (!saved) setError(episodeFailureText(change));
    // Awaited after a failure too, so the card stays busy until the reads are done.
    await readsAreDone();
    setWaiting((count) => count - 1);
    return saved;
  };
  return { save, error, isSaving: waiting > 0 };
}
