/*
 * Shows a title's episodes one season at a time, with buttons to choose the season once there are
 * several. The seasons are worked out at each render from the entry and today's date; the state
 * holds just the number of the chosen one. Above the list stand a failed episode save and the
 * offer to turn an old count into marks. Changes leave through the `actions` and `saves` that the
 * parent hands in.
 */
import { Check } from 'lucide-react';
import { useState } from 'react';
import { useToday } from '#/ui/dates/useNow.ts';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import { StayingFailure } from '#/ui/page/StayingFailure.tsx';
import {
  airedEpisodes,
  hasEpisodeList,
  utcToday,
  type WatchEntry,
  watchedEpisodeChange,
} from '../records.ts';
import text from '../text.module.css';
import type { TitleSaves } from '../useTitleSaves.ts';
import styles from './EpisodesTab.module.css';
import { MarkOffer } from './MarkOffer.tsx';
import { SeasonEpisodes } from './SeasonEpisodes.tsx';
import { type Season, seasonsOf } from './seasons.ts';
import type { EpisodeActions } from './useEpisodeActions.ts';

interface EpisodesTabProps {
  entry: WatchEntry;
  saves: TitleSaves;
  actions: EpisodeActions;
}

export function EpisodesTab({ entry, saves, actions }: EpisodesTabProps) {
  const seasons = seasonsOf(entry, useToday(utcToday));
  // Opens at the season of the next episode, or at season 1 if there is none. This is a first
  // value: when the next episode later moves on to another season, the user stays where they are.
  const [selected, setSelected] = useState(entry.next_episode?.season ?? 1);
  // Falls back to the first season if none has the chosen number, and is undefined if there are no
  // seasons. The number is also the key of the list below, so its page and dialog start afresh
  // with another season.
  const shown = seasons.find(({ number }) => number === selected) ?? seasons[0];
  return (
    <div className={text.stack}>
      {saves.episodeError && (
        <StayingFailure onDismiss={saves.forgetEpisodeError}>{saves.episodeError}</StayingFailure>
      )}
      <OldCountOffer entry={entry} actions={actions} />
      {seasons.length > 1 && (
        <ChoiceButtons
          label="Seasons"
          hideLabel
          options={seasons.map((season) => ({
            value: season.number,
            label: <SeasonName season={season} />,
          }))}
          value={shown?.number}
          onChange={setSelected}
        />
      )}
      {shown ? (
        <SeasonEpisodes
          key={shown.number}
          season={shown}
          entry={entry}
          saves={saves}
          actions={actions}
        />
      ) : (
        <p className={text.quiet}>No episodes are listed for this title.</p>
      )}
    </div>
  );
}

/**
 * With 10 aired and 3 unmarked episodes it says 7/10, and with none unmarked it shows the check. A
 * season of which nothing has aired says 0/0, since the check needs at least one aired episode.
 */
function SeasonName({ season: { name, aired, unmarked } }: { season: Season }) {
  return (
    <span className={styles.seasonName}>
      {name}{' '}
      {aired.length > 0 && unmarked.length === 0 ? (
        <Check size={14} role="img" aria-label="All aired episodes watched" />
      ) : (
        <small>
          {aired.length - unmarked.length}/{aired.length}
        </small>
      )}
    </span>
  );
}

/** Offers to turn a manual count into marks, once the title has an episode list. */
function OldCountOffer({ entry, actions }: Omit<EpisodesTabProps, 'saves'>) {
  const [isDismissed, setDismissed] = useState(false);
  const count = entry.episodes_watched;
  // A single mark is enough to end the offer, so it goes away by itself once accepted marks are in
  // the entry.
  if (isDismissed || entry.episodes.length > 0 || count <= 0 || !hasEpisodeList(entry.title)) {
    return null;
  }
  // There may be fewer aired episodes than were counted: with a count of 12 and 10 aired, the
  // offer is for 10, while its text still names the 12.
  const first = airedEpisodes(entry).slice(0, count);
  return (
    <MarkOffer
      accept={`Mark ${first.length} episodes`}
      decline="Dismiss"
      onAccept={() => actions.bulk(first.map(watchedEpisodeChange))}
      onDecline={() => setDismissed(true)}
    >
      You logged {count} episodes before per-episode tracking. Mark the first {first.length} aired
      episodes watched?
    </MarkOffer>
  );
}
