/*
 * Shows how long an episode has lasted, following the clock through `useNow`.
 */
import { DurationText } from '#/ui/dates/DurationText.tsx';
import { minutesBetween } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { Badge } from '#/ui/kit/Badge.tsx';
import type { Episode } from '../../records.ts';
import { episodeDay } from '../episodeTime.ts';

/** An episode's day number, or its length while it has none. */
export function DurationBadge({ episode, daily = false }: { episode: Episode; daily?: boolean }) {
  const now = useNow();
  const { started_at, ended_at } = episode;
  // Null means that no day is counted; the badge then shows the minutes up to the end, or up to
  // now while the episode is still open.
  const day = episodeDay(episode, daily, now);
  return (
    <Badge variant={ended_at ? 'muted' : 'danger'}>
      {day === null ? (
        <span>
          {!ended_at && 'Going for '}
          <DurationText minutes={minutesBetween(started_at, ended_at ?? now)} />
        </span>
      ) : (
        `Day ${day}`
      )}
    </Badge>
  );
}
