/*
 * Draws a title being watched, with its progress and a button that marks the next episode. A click
 * runs mark, which saves through useEpisodeSaves and then may offer an undo through the
 * surrounding undo bar. A compact card leaves out its failure text, so CompactCardFailure calls
 * the same hook with the same entry to show it elsewhere.
 */
import { Link } from 'react-router';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { Notice } from '#/ui/kit/Notice.tsx';
import { ProgressBar } from '#/ui/kit/ProgressBar.tsx';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { CoverImage } from '../CoverImage.tsx';
import {
  dottedCode,
  type EpisodeNumber,
  episodeCode,
  isNumbered,
  titlePath,
  unwatchedEpisodeChange,
  type WatchEntry,
  watchedEpisodeChange,
} from '../records.ts';
import { useUndoBar } from '../UndoBar.tsx';
import { useEpisodeSaves } from '../useTitleSaves.ts';
import styles from './ContinueWatchingCard.module.css';

export function ContinueWatchingCard({
  entry,
  compact = false,
}: {
  entry: WatchEntry;
  compact?: boolean;
}) {
  const { title, next_episode } = entry;
  // Not drawn in advance: a save ends when the card's list has been read again.
  const { save, failure, isSaving } = useEpisodeSaves(entry);
  const offerUndo = useUndoBar();
  const onPhone = useDeviceClass() === 'mobile';
  const isFilm = title.kind === 'movie';
  // Null hides both the "Next up" text and the button, for a film as well as for a next episode
  // that isNumbered rejects.
  const next = !isFilm && isNumbered(next_episode) ? next_episode : null;
  // Zero leaves out the progress bar, for films and for series without an episode count, so the
  // bar never gets a maximum of 0.
  const count = isFilm ? 0 : (title.episode_count ?? 0);

  const mark = async (episode: EpisodeNumber) => {
    // Called before the save starts, since the function it returns is asked after the save whether
    // the undo may still be offered.
    const isLast = offerUndo(null);
    const saved = await save([watchedEpisodeChange(episode)]);
    // A failed save has nothing to undo, and away from a phone no undo is offered at all.
    if (!saved || !onPhone || !isLast()) return;
    offerUndo({
      label: `${episodeCode(episode)} marked watched`,
      // Uses the episode from the click, not the current next one, which may have moved on after
      // the save.
      run: () => save([unwatchedEpisodeChange(episode)]),
    });
  };

  return (
    <div className={classes(styles.card, compact && styles.compact)}>
      <Link to={titlePath(entry.id)} className={styles.top} aria-label={title.name}>
        <CoverImage title={title} className={styles.cover} />
        <span className={styles.text}>
          <span className={styles.name}>{title.name}</span>
          {next && <span>Next up: {dottedCode(next)}</span>}
          {count > 0 && (
            <ProgressBar
              className={styles.progress}
              label={`${title.name} episodes watched`}
              value={entry.episodes_watched}
              max={count}
            />
          )}
        </span>
      </Link>
      {next && (
        <Button
          variant="ghost"
          size="sm"
          className={onPhone && !compact ? styles.below : styles.onCover}
          aria-label={`Mark ${title.name} ${episodeCode(next)} watched`}
          busy={isSaving}
          onClick={() => mark(next)}
        >
          {isSaving ? 'Saving…' : '✓ Mark watched'}
        </Button>
      )}
      {/* A compact card is too narrow for it. */}
      {failure && !compact && <Notice tone="error">{failure}</Notice>}
    </div>
  );
}

/** Says below a row of compact cards what could not be marked on one. */
export function CompactCardFailure({ entry }: { entry: WatchEntry }) {
  const { failure } = useEpisodeSaves(entry);
  if (!failure) return null;
  return (
    <Notice tone="error">
      {entry.title.name}: {failure}
    </Notice>
  );
}
