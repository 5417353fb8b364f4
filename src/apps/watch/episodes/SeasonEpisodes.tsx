/*
 * Lists the episodes of one season, in pages if there are many, under a heading that marks or
 * unmarks the whole season. Marks are looked up by episode key and passed to the rows as plain
 * values. A tick goes through `actions`, which may answer with a prompt; that is drawn as an offer
 * below the ticked row. Ratings go straight to `saves`, whose failure the heading's dialog shows.
 */
import { useMemo, useState } from 'react';
import { savedOrSafe } from '#/api/waiting.ts';
import { useStableCallback } from '#/platform/useStableCallback.ts';
import { ConfirmDialog } from '#/ui/dialogs/ConfirmDialog.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { dotted } from '#/ui/kit/texts.ts';
import { useAtRest } from '#/ui/page/rest.ts';
import {
  averageText,
  episodeKey,
  isNumbered,
  marksByKey,
  ratingsOf,
  unwatchedEpisodeChange,
  type WatchEntry,
  watchedEpisodeChange,
} from '../records.ts';
import text from '../text.module.css';
import type { TitleSaves } from '../useTitleSaves.ts';
import { EpisodeRow, type RowActions } from './EpisodeRow.tsx';
import styles from './EpisodesTab.module.css';
import { MarkOffer } from './MarkOffer.tsx';
import type { Season } from './seasons.ts';
import type { EpisodeActions } from './useEpisodeActions.ts';

/**
 * A season of 100 episodes is still shown whole. One of 101 is cut into pages of 50, which makes
 * three, the last with a single episode.
 */
const longestUnpaged = 100;
const pageSize = 50;

interface SeasonProps {
  season: Season;
  entry: WatchEntry;
  saves: TitleSaves;
  actions: EpisodeActions;
}

export function SeasonEpisodes({ season, entry, saves, actions }: SeasonProps) {
  const { episodes } = season;
  const { prompt } = actions;
  // Its room comes and goes only then, so that the next row to tick stays in place.
  const { atRest, area } = useAtRest(prompt);
  const marks = marksByKey(entry);
  // Null equals no episode's key, so without a numbered next episode no row is marked as next.
  const nextKey = isNumbered(entry.next_episode) ? episodeKey(entry.next_episode) : null;
  const rowActions = useRowActions(saves, actions);
  // Opens on the page that holds the next episode: place 120 gives page 2. If it isn't in this
  // season, findIndex gives -1, which becomes page 0. This runs on the first render, so later
  // ticks don't turn the page.
  const [page, setPage] = useState(() => {
    const place = episodes.findIndex((episode) => episodeKey(episode) === nextKey);
    return Math.floor(Math.max(0, place) / pageSize);
  });
  const isPaged = episodes.length > longestUnpaged;
  // The kept page is held within the list, in case that got shorter: 120 episodes have pages 0 to
  // 2, so a kept 3 shows page 2. The buttons count from the page shown, not from the kept one.
  const shownPage = isPaged ? Math.min(page, Math.ceil(episodes.length / pageSize) - 1) : 0;
  const start = shownPage * pageSize;
  // On the last page this can lie beyond the list. `slice` stops at its end, and the button for
  // later episodes is then left out.
  const end = isPaged ? start + pageSize : episodes.length;

  return (
    <section className={text.stack} aria-label={season.name}>
      <SeasonHeading season={season} entry={entry} saves={saves} actions={actions} />
      {start > 0 && (
        <Button variant="ghost" size="sm" onClick={() => setPage(shownPage - 1)}>
          Show earlier episodes
        </Button>
      )}
      <ul ref={area} className={styles.episodes}>
        {episodes.slice(start, end).map((episode) => {
          const key = episodeKey(episode);
          const mark = marks.get(key);
          // `prompt` is the offer that is open now, `atRest` the one that has room in the list. If
          // they differ, or the episode has lost its mark, the offer is hidden but still takes up
          // its room.
          return (
            <li key={key}>
              <EpisodeRow
                {...episode}
                watchedOn={mark?.watched_on}
                rating={mark?.rating ?? null}
                isNext={key === nextKey}
                actions={rowActions}
              />
              {atRest?.key === key && (
                <MarkOffer
                  accept="Mark earlier"
                  decline="Not now"
                  hidden={prompt !== atRest || !mark}
                  onAccept={() => actions.bulk(atRest.earlier.map(watchedEpisodeChange))}
                  onDecline={() => actions.setPrompt(null)}
                >
                  Also mark the{' '}
                  {atRest.earlier.length === 1
                    ? 'earlier episode'
                    : `${atRest.earlier.length} earlier episodes`}{' '}
                  watched?
                </MarkOffer>
              )}
            </li>
          );
        })}
      </ul>
      {end < episodes.length && (
        <Button variant="ghost" size="sm" onClick={() => setPage(shownPage + 1)}>
          Show later episodes
        </Button>
      )}
    </section>
  );
}

/** Stable callbacks, so that a tick re-renders only the rows it changes. */
function useRowActions(saves: TitleSaves, actions: EpisodeActions): RowActions {
  // The change for a watched episode serves as the base in both directions, with `watched`
  // overwritten by what was pressed.
  const mark = useStableCallback<Parameters<RowActions['mark']>, void>((episode, watched) =>
    actions.toggle(episode, { ...watchedEpisodeChange(episode), watched }),
  );
  // Doesn't go through `actions`, so rating an episode leaves an open offer or undo bar alone. The
  // change also says watched, which fits, as the picker is drawn for watched episodes.
  const rate = useStableCallback<Parameters<RowActions['rate']>, void>((episode, rating) =>
    saves.episodes([{ ...watchedEpisodeChange(episode), rating }]),
  );
  // A new object at each render would defeat the memo of EpisodeRow, even with both callbacks
  // unchanged.
  return useMemo(() => ({ mark, rate }), [mark, rate]);
}

function SeasonHeading({ season, entry, saves, actions }: SeasonProps) {
  const { name, episodes, aired, unmarked } = season;
  const [isAsking, setAsking] = useState(false);
  // Just the ratings of this season: they decide whether unmarking has to ask first, and they make
  // up the average.
  const ratings = ratingsOf(entry.episodes.filter((mark) => mark.season === season.number));
  const toAir = episodes.length - aired.length;

  // Unmarks the aired episodes. The dialog closes only if savedOrSafe answers true; otherwise it
  // stays open and can show the failure.
  const unmarkAll = async () => {
    const isSafe = await savedOrSafe(actions.bulk(aired.map(unwatchedEpisodeChange)));
    if (isSafe) setAsking(false);
  };
  const ask = (wish: boolean) => {
    // An earlier failure is no answer to this question, and its own one goes with it.
    saves.forgetEpisodeError();
    setAsking(wish);
  };
  // With 10 aired and 2 unmarked, this marks those 2. With none left to mark, it unmarks the
  // season, after a question if ratings would be lost and at once if not.
  const press = () => {
    if (unmarked.length > 0) actions.bulk(unmarked.map(watchedEpisodeChange));
    else if (ratings.length > 0) ask(true);
    else void unmarkAll();
  };

  // Also the key of the button, so React replaces the button when its meaning changes instead of
  // relabelling it.
  const pressLabel = unmarked.length > 0 ? 'Mark all watched' : 'Unmark season';
  return (
    <div className={styles.heading}>
      <div>
        <h2 className={text.heading}>{name}</h2>
        <p className={text.quiet}>
          {dotted(
            `${aired.length - unmarked.length} of ${aired.length} watched`,
            toAir > 0 && `${toAir} not aired yet`,
            ratings.length > 0 && `average ${averageText(ratings)}`,
          )}
        </p>
      </div>
      {aired.length > 0 && (
        <Button key={pressLabel} variant="ghost" size="sm" onClick={press}>
          {pressLabel}
        </Button>
      )}
      {isAsking && (
        <ConfirmDialog
          title={name}
          confirmLabel="Unmark season"
          pending={saves.pending}
          error={saves.episodeError}
          failureText={saves.episodeError}
          onConfirm={unmarkAll}
          onClose={() => ask(false)}
        >
          Unmark this season? Its episode ratings will be deleted.
        </ConfirmDialog>
      )}
    </div>
  );
}
