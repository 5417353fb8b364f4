/*
 * Turns ticks, season-wide marks and undos into calls of `saves.episodes`, and keeps what is
 * offered afterwards. Two pieces of state go with it: the episode just marked from the card, and
 * the prompt about earlier episodes. A new tick or bulk change first clears both, along with the
 * undo bar.
 */
import { useState } from 'react';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import {
  airedEpisodes,
  type Episode,
  type EpisodeChange,
  episodeCode,
  episodeKey,
  marksByKey,
  unwatchedEpisodeChange,
  type WatchEntry,
} from '../records.ts';
import { useUndoBar } from '../UndoBar.tsx';
import type { TitleSaves } from '../useTitleSaves.ts';

export type EpisodeActions = ReturnType<typeof useEpisodeActions>;

/** The offer to mark skipped episodes, shown below the episode with this key. */
interface EarlierPrompt {
  key: string;
  earlier: Episode[];
}

/** The logic behind all episode checkboxes on a title's page. */
export function useEpisodeActions(entry: WatchEntry, saves: TitleSaves) {
  const onPhone = useDeviceClass() === 'mobile';
  const offerUndo = useUndoBar();
  /** The episode that was just marked from the what-next card. */
  const [marked, setMarked] = useState<Episode | null>(null);
  const [prompt, setPrompt] = useState<EarlierPrompt | null>(null);

  // Returns the function from the emptied undo bar, with which toggle asks after its save whether
  // it is still the latest action.
  const begin = () => {
    setPrompt(null);
    setMarked(null);
    return offerUndo(null);
  };

  const toggle = async (episode: Episode, change: EpisodeChange, fromCard = false) => {
    const isLast = begin();
    const key = episodeKey(episode);
    const marks = marksByKey(entry);
    const before = marks.get(key);
    if (change.watched && !before) {
      const aired = airedEpisodes(entry);
      // If episodes 1 to 4 have aired and 1 is marked, ticking 4 offers 2 and 3. An episode that
      // isn't among the aired ones gives -1, and then there is nothing earlier to offer.
      const place = aired.findIndex((one) => episodeKey(one) === key);
      const earlier = aired
        .slice(0, Math.max(0, place))
        .filter((one) => !marks.has(episodeKey(one)));
      if (earlier.length > 0) setPrompt({ key, earlier });
    }
    // Elsewhere than on a phone, the card shows the mark before the save has ended; on a phone it
    // waits for success.
    if (fromCard && !onPhone) setMarked(episode);

    const saved = await saves.episodes([change]);
    // Goes on just for a successful save on a phone with no newer action, so a slow answer can't
    // replace a later undo offer.
    if (!saved || !onPhone || !isLast()) return;
    if (fromCard) return setMarked(episode);
    offerUndo({
      label: `${episodeCode(episode)} marked ${change.watched ? 'watched' : 'unwatched'}`,
      run: () => {
        setPrompt(null);
        // An episode that had a mark gets that very mark back, with its rating and day. Without
        // one before, undoing means unmarking.
        return saves.episodes([
          before ? { ...before, watched: true } : unwatchedEpisodeChange(episode),
        ]);
      },
    });
  };

  const bulk = (changes: EpisodeChange[]) => {
    begin();
    return saves.episodes(changes);
  };

  const undo = async () => {
    if (!marked) return;
    if (!onPhone) setMarked(null);
    setPrompt(null);
    const saved = await saves.episodes([unwatchedEpisodeChange(marked)]);
    // The save takes time, and another episode may have been marked meanwhile. That one stays; the
    // state is cleared only if it still holds the episode undone here.
    if (saved && onPhone) setMarked((newest) => (newest === marked ? null : newest));
  };

  return { marked, prompt, setPrompt, toggle, bulk, undo };
}
