/*
 * Shows body places as a grid of picture buttons and marks those where an episode is open. It
 * keeps no choice of its own: a press hands the place to the caller, which decides whether to go
 * on to areas or to an episode.
 */
import { MapPin } from 'lucide-react';
import { useNow } from '#/ui/dates/useNow.ts';
import { classes } from '#/ui/kit/classes.ts';
import type { Episode } from '../../records.ts';
import { episodeCalendarDay } from '../episodeTime.ts';
import { type BodyPlace, liesIn } from './bodyPlaces.ts';
import { PlacePicture } from './PlacePicture.tsx';
import styles from './places.module.css';

export interface PlaceTilesProps {
  /** Whole body parts, or the areas of one. */
  places: readonly BodyPlace[];
  /**
   * Episodes without a place may be included; their key is then undefined.
   */
  openEpisodes: readonly Episode[];
  onChoose: (place: BodyPlace) => void;
  /** Adds a last tile, for a place that is not on the body. */
  onElsewhere?: () => void;
}

export function PlaceTiles({ places, openEpisodes, onChoose, onElsewhere }: PlaceTilesProps) {
  const now = useNow();
  // The first place alone decides the layout, so a list should hold either whole parts or areas,
  // not a mixture.
  return (
    <div className={classes(styles.tiles, Boolean(places[0]?.area) && styles.areas)}>
      {places.map((place) => {
        // One tile can cover several open episodes. If they are on days 2 and 5, the tile says
        // "Day 5", for the one going longest.
        const days = openEpisodes
          .filter((episode) => liesIn(episode.details.place?.key, place))
          .map((episode) => episodeCalendarDay(episode.started_at, now));
        // Also guards the label below, as `Math.max` of an empty list is -Infinity.
        const isGoing = days.length > 0;
        return (
          <button
            key={place.key}
            type="button"
            className={classes(styles.tile, isGoing && styles.going)}
            onClick={() => onChoose(place)}
          >
            <span className={styles.picture}>
              <PlacePicture place={place} going={isGoing} />
            </span>
            {place.area ?? place.name}
            {isGoing && <span className={styles.day}> Day {Math.max(...days)}</span>}
          </button>
        );
      })}
      {onElsewhere && (
        <button
          type="button"
          className={classes(styles.tile, styles.elsewhere)}
          onClick={onElsewhere}
        >
          <MapPin size={24} strokeWidth={1.5} aria-hidden="true" />
          Somewhere else
        </button>
      )}
    </div>
  );
}
