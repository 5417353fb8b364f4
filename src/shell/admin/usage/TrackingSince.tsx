/*
 * Renders a sentence saying since when usage is recorded; a null moment means nothing is recorded
 * yet.
 */
import { formatFullDay } from './figures.ts';

export function TrackingSince({ moment }: { moment: string | null }) {
  return (
    <span>
      {moment === null
        ? 'Tracking starts with the next request.'
        : `Recorded since ${formatFullDay(moment)}.`}{' '}
      Earlier activity is not included.
    </span>
  );
}
