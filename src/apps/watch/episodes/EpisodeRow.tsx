/*
 * Draws one episode as a row with a checkbox, its number and name, a date and, once it is watched,
 * a rating. The row keeps no mark of its own: a press or a chosen rating goes out through
 * `actions`, and the result comes back as new props. It is memoized, so the caller has to pass the
 * same `actions` object from render to render.
 */
import { Check } from 'lucide-react';
import { memo } from 'react';
import { useToday } from '#/ui/dates/useNow.ts';
import { Badge } from '#/ui/kit/Badge.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { RatingPicker } from '../RatingPicker.tsx';
import { type Episode, episodeCode, formatReleaseDate, utcToday } from '../records.ts';
import styles from './EpisodeRow.module.css';
import { isStillToAir } from './seasons.ts';

/**
 * The episode passed here is put together anew at each render of a row, so tell episodes apart by
 * their key, not by identity.
 */
export interface RowActions {
  mark: (episode: Episode, watched: boolean) => void;
  rate: (episode: Episode, rating: number | null) => void;
}

/** Primitive values, so that a refetch with the same data doesn't re-render the row. */
interface EpisodeRowProps extends Episode {
  watchedOn: string | undefined;
  rating: number | null;
  isNext: boolean;
  actions: RowActions;
}

export const EpisodeRow = memo(function EpisodeRow({
  watchedOn,
  rating,
  isNext,
  actions,
  ...episode
}: EpisodeRowProps) {
  const onPhone = useDeviceClass() === 'mobile';
  const { name, date } = episode;
  const code = episodeCode(episode);
  // The day alone decides: a row without `watchedOn` is drawn as unwatched and shows no rating.
  const isWatched = watchedOn !== undefined;
  // Today is taken in UTC. While the episode is still to air, its checkbox is disabled.
  const isToAir = isStillToAir(episode, useToday(utcToday));
  // Without a date this stays null and the place is left empty. Such an episode doesn't count as
  // still to air, so it can be ticked.
  const airing =
    date && (isToAir ? `Airs ${formatReleaseDate(date, true)}` : formatReleaseDate(date));
  // The visible text on a phone, where other devices show a check mark. Screen readers get the
  // aria-label and the checked state on both.
  const words = isWatched ? 'Unmark watched' : 'Mark watched';

  return (
    <div
      className={classes(
        styles.row,
        onPhone && styles.onPhone,
        isNext && styles.next,
        isWatched && styles.watched,
      )}
    >
      {/* biome-ignore lint/a11y/useSemanticElements: on a phone, it contains text */}
      <button
        type="button"
        role="checkbox"
        className={styles.check}
        aria-checked={isWatched}
        aria-label={`Watched ${code} ${name}`}
        disabled={isToAir}
        onClick={() => actions.mark(episode, !isWatched)}
      >
        {onPhone ? words : <Check size={14} strokeWidth={3} aria-hidden="true" />}
      </button>
      <span className={styles.number}>{episode.episode}</span>
      <span className={styles.name}>
        {name}{' '}
        {isNext && (
          <Badge size="sm" className={styles.badge}>
            Next
          </Badge>
        )}
      </span>
      <span className={styles.date}>
        {isWatched ? `Watched ${formatReleaseDate(watchedOn)}` : airing}
      </span>
      <span className={styles.rating}>
        {isWatched && (
          <RatingPicker
            quiet
            value={rating}
            label={`Rating for ${code}`}
            heading={`${code} · ${name}`}
            onSave={(chosen) => actions.rate(episode, chosen)}
          />
        )}
      </span>
    </div>
  );
});
