/*
 * Tells the user where they stand with a title and offers the next step. `standingOf` reduces the
 * entry and the day to one state, `sentenceOf` turns that state into words and perhaps a button,
 * and the card lays them out, with a progress bar for the states that carry list counts. Buttons
 * don't change anything here: they call `saves` or `onMark`, and the changed entry leads to a new
 * state on the next render. Several buttons have keys so that one which changes its meaning
 * becomes a new element.
 */
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { ProgressBar } from '#/ui/kit/ProgressBar.tsx';
import { dotted } from '#/ui/kit/texts.ts';
import { RatingPicker } from '../RatingPicker.tsx';
import {
  dottedCode,
  type Episode,
  episodeCode,
  episodeKey,
  formatReleaseDate,
  marksByKey,
  mostEpisodes,
  statusLabel,
  utcToday,
  type WatchEntry,
  watchedEpisodeChange,
} from '../records.ts';
import text from '../text.module.css';
import type { TitleSaves } from '../useTitleSaves.ts';
import styles from './WhatNextCard.module.css';
import { type Standing, standingOf } from './whatNext.ts';

interface TitleProps {
  entry: WatchEntry;
  saves: TitleSaves;
}

interface WhatNextCardProps extends TitleProps {
  /**
   * The episode to offer for rating and undoing. It may be out of date, so JustMarked looks up its
   * mark before showing anything.
   */
  marked: Episode | null;
  onMark: (episode: Episode) => void;
  onUndo: () => void;
}

/** A sentence about the user's progress with a title, and a button for the next step. */
export function WhatNextCard(props: WhatNextCardProps) {
  // The day comes from `utcToday`, which also dates a film viewing logged from this card, so both
  // follow the UTC calendar and not the device's.
  const standing = standingOf(props.entry, useToday(utcToday));
  const { above, main, note, action } = sentenceOf(standing, props);
  const watched = props.entry.episodes.length;
  return (
    <section className={styles.card} aria-label="What next">
      <div className={styles.standing}>
        <div className={styles.words}>
          {above && <p className={styles.above}>{above}</p>}
          <p className={styles.main}>{main}</p>
          {note && <p className={text.quiet}>{note}</p>}
        </div>
        {action}
      </div>
      {'listed' in standing && (
        <div className={styles.progress}>
          <ProgressBar label="Title progress" value={watched} max={standing.listed} />
          <span>
            {watched} of {standing.listed} watched
          </span>
          <span>{standing.left}</span>
        </div>
      )}
      {/* Last, so that "Mark watched" stays where it is pressed. */}
      <JustMarked {...props} />
    </section>
  );
}

/**
 * Each part is optional, and the card leaves out the ones that are missing. A state without an
 * `action` has no button.
 */
type Sentence = Partial<Record<'above' | 'main' | 'note' | 'action', ReactNode>>;

/**
 * There is no default case: with strict null checks, TypeScript reports a state added to Standing
 * but not handled here, since the function could then return undefined.
 */
function sentenceOf(standing: Standing, { entry, saves, onMark }: WhatNextCardProps): Sentence {
  const watched = entry.episodes.length;
  switch (standing.state) {
    case 'film':
      return filmSentence({ entry, saves });
    case 'counted':
      return {
        above: 'Episodes watched',
        main: 'No episode list saved for this title',
        note: 'Count episodes by hand, or refresh metadata to load the list.',
        action: <HandCounter entry={entry} saves={saves} />,
      };
    case 'next': {
      // An episode reached through `next_episode` may lack a date and the title a run time, so
      // either part of the note can drop out.
      const { episode } = standing;
      const minutes = entry.title.runtime_minutes;
      return {
        above: watched > 0 ? 'Up next' : 'Start with',
        main: <EpisodeName episode={episode} />,
        note: dotted(
          episode.date && `Aired ${formatReleaseDate(episode.date)}`,
          minutes && `${minutes} min`,
        ),
        action: <MarkButton episode={episode} onMark={onMark} />,
      };
    }
    case 'waiting':
      return {
        above: watched > 0 ? 'Caught up' : 'Coming up',
        main: <EpisodeName episode={standing.episode} />,
        note: standing.episode.date && `Airs ${formatReleaseDate(standing.episode.date, true)}`,
      };
    case 'finished':
      // The spread supplies the other parts and has no `main` of its own, so the count written
      // before it stays.
      return { main: `All ${watched} episodes watched`, ...finishedSentence({ entry, saves }) };
    case 'unfinished':
      return { main: `${watched} of ${standing.listed} watched` };
    case 'gap':
      return {
        above: 'Gaps',
        main: 'No later aired episodes',
        note: 'Earlier episodes are still unmarked.',
      };
  }
}

/** A new element for each episode, so that a double tap marks only one. The focus stays on it. */
function MarkButton({ episode, onMark }: { episode: Episode } & Pick<WhatNextCardProps, 'onMark'>) {
  const button = useRef<HTMLButtonElement>(null);
  // A ref and not state, since it only carries the press over to the effect and nothing on screen
  // depends on it.
  const isPressed = useRef(false);
  const key = episodeKey(episode);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new episode has a new button
  useLayoutEffect(() => {
    // The new key removes the button that had the focus, and the browser would then drop the
    // focus. By the time this runs the ref points to the new button. If the episode changed for
    // another reason, such as a mark made in the episodes tab, nothing was pressed here and the
    // focus is left alone.
    if (isPressed.current) button.current?.focus();
    // Cleared after each change of episode, so that one press moves the focus at most once.
    isPressed.current = false;
  }, [key]);
  return (
    <Button
      key={key}
      ref={button}
      onClick={() => {
        isPressed.current = true;
        onMark(episode);
      }}
    >
      Mark watched
    </Button>
  );
}

function filmSentence({ entry, saves }: TitleProps): Sentence {
  // Leaves out viewings that are still being saved, so the sentence changes only once a viewing
  // has a lasting id. The difference in length also makes the button busy: with 2 rows of which 1
  // is unsaved, 1 is less than 2.
  const recorded = entry.history.filter(({ id }) => !isUnsaved(id));
  // Sorted as text, which puts the latest date last only because the dates are written year first:
  // "2023-12-31" comes before "2024-03-01". With no recorded viewing this is undefined, which
  // selects the "Not watched yet" wording. The sort works on the mapped copy and leaves the
  // history's order alone.
  const last = recorded
    .map(({ watched_on }) => watched_on)
    .sort()
    .at(-1);
  // A film has no season or episode, so both are sent as null.
  const record = () =>
    saves.viewing({ watched_on: utcToday(), season: null, episode: null, note: '' });
  return {
    above: last ? 'Watched' : 'Not watched yet',
    main: last ? `Last watched ${formatReleaseDate(last)}` : 'Log it when you have seen it',
    note: 'Records a viewing for today. Change the date under History.',
    action: (
      // Keyed, so that a double press records one viewing.
      <Button
        key={String(last === undefined)}
        busy={recorded.length < entry.history.length}
        onClick={record}
      >
        {last ? 'Log a rewatch today' : 'Mark watched today'}
      </Button>
    ),
  };
}

function finishedSentence({ entry: { status, rating }, saves }: TitleProps): Sentence {
  // A completed title gets no button, only a remark about its rating. For other statuses the user
  // is asked to confirm completion, so watching the last episode doesn't change the status by
  // itself.
  if (status === 'completed') {
    return {
      above: 'Completed',
      note:
        rating === null
          ? 'You have not rated this title yet.'
          : `You rated it ${rating} out of 10.`,
    };
  }
  return {
    above: 'Finished',
    note: `Status is still ${statusLabel(status)}.`,
    action: (
      // Keyed, so that it isn't the "Mark watched" button from a moment ago, which still has the focus.
      <Button key="complete" onClick={() => saves.personal({ status: 'completed' })}>
        Mark completed
      </Button>
    ),
  };
}

function EpisodeName({ episode }: { episode: Episode }) {
  return (
    <>
      <strong>{dottedCode(episode)}</strong> {episode.name}
    </>
  );
}

function HandCounter({ entry, saves }: TitleProps) {
  // Already includes pending changes, so the next press of a step button builds on the number
  // shown and not on the last one saved.
  const count = entry.episodes_watched;
  // Shared by the buttons and the field, so no way of entering a count leaves the range of 0 to
  // `mostEpisodes`.
  const within = (number: number) => Math.max(0, Math.min(mostEpisodes, number));
  const add = (step: number) => saves.personal({ episodes_watched: within(count + step) });
  /** Until the field is left. */
  const [typed, setTyped] = useState<string>();
  return (
    <div className={styles.counter}>
      <Button
        variant="ghost"
        aria-label="One fewer episode"
        disabled={count <= 0}
        onClick={() => add(-1)}
      >
        −
      </Button>
      <div className={styles.count}>
        <NumberInput
          whole
          aria-label="Episodes watched"
          value={typed ?? String(count)}
          onBlur={() => setTyped(undefined)}
          onChange={(text) => {
            // Keeps the text exactly as typed, so that an unfinished or clamped entry isn't
            // rewritten under the cursor. Typing -3 shows "-3" while 0 is saved, and leaving the
            // field clears the text and shows the count again.
            setTyped(text);
            // Text that isn't a whole number yet, such as an empty field or a lone minus, saves
            // nothing and leaves the count as it was. Each keystroke that does match is saved:
            // typing 12 saves 1 and then 12.
            if (/^-?\d+$/.test(text)) saves.personal({ episodes_watched: within(Number(text)) });
          }}
        />
      </div>
      <Button
        variant="ghost"
        aria-label="One more episode"
        disabled={count >= mostEpisodes}
        onClick={() => add(1)}
      >
        +
      </Button>
      {entry.title.source && (
        <Button variant="ghost" loading={saves.refreshing} onClick={saves.refresh}>
          Refresh
        </Button>
      )}
    </div>
  );
}

function JustMarked({ entry, saves, marked, onUndo }: WhatNextCardProps) {
  // The mark is read from the current entry, so its rating is up to date and the row disappears
  // once the episode is unmarked, whether by Undo here or elsewhere. Saving a rating sends the
  // episode's whole watched change with the rating laid over it.
  const mark = marked && marksByKey(entry).get(episodeKey(marked));
  if (!marked || !mark) return null;
  return (
    <div className={styles.marked}>
      <p role="status">
        E{marked.episode} · {marked.name} marked watched
      </p>
      <RatingPicker
        value={mark.rating}
        label={`Rate just watched ${episodeCode(marked)}`}
        heading={`${dottedCode(marked)} ${marked.name}`}
        onSave={(rating) => saves.episodes([{ ...watchedEpisodeChange(marked), rating }])}
      >
        {mark.rating === null ? 'Rate it' : `Rated ${mark.rating}`}
      </RatingPicker>
      <Button variant="ghost" size="sm" onClick={onUndo}>
        Undo
      </Button>
    </div>
  );
}
