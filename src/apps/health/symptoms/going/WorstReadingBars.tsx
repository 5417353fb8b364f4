/*
 * Draws one small bar for each day of an episode, as high as that day's worst reading, with a gap
 * marker where nothing was recorded.
 */
import { formatDayLabel } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import type { Episode } from '../../records.ts';
import { dailyPeaks } from '../episodeTime.ts';
import styles from './WorstReadingBars.module.css';

/** An open episode only shows its last days, or today's questions would be below months of bars. */
const mostOpenDays = 30;

export function WorstReadingBars({ episode }: { episode: Episode }) {
  // `slice(0)` keeps every day of an ended episode, while `slice(-30)` keeps the last 30 of an
  // open one, or all if there are fewer.
  const peaks = dailyPeaks(episode, useNow()).slice(episode.ended_at ? 0 : -mostOpenDays);
  return (
    <div role="img" aria-label="Worst reading on each day" className={styles.days}>
      {peaks.map(({ day, peak }) => {
        // `??` replaces null alone, so a peak of 0 is still read out as 0.
        const label = `${formatDayLabel(day)}: ${peak ?? 'not recorded'}`;
        return (
          <div key={day} role="img" aria-label={label} title={label} className={styles.day}>
            {peak === null ? (
              <span className={styles.none} />
            ) : (
              <span className={styles.bar} style={{ height: peak * 4 }} />
            )}
            {formatDayLabel(day).split(' ', 1)}
          </div>
        );
      })}
    </div>
  );
}
