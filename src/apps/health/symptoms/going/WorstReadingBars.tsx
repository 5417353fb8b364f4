import { formatDayLabel } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import type { Episode } from '../../records.ts';
import { dailyPeaks } from '../episodeTime.ts';
import styles from './WorstReadingBars.module.css';

export function WorstReadingBars({ episode }: { episode: Episode }) {
  return (
    <div role="img" aria-label="Worst reading on each day" className={styles.days}>
      {dailyPeaks(episode, useNow()).map(({ day, peak }) => {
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
