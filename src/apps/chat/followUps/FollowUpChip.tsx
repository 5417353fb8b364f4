/*
 * Draws one header button from the follow-up controls in context. After a failed load it offers a
 * retry, without a follow-up or after its deletion it is absent, and otherwise it tells the next
 * run and opens the details.
 */
import { CalendarClock } from 'lucide-react';
import { zonedDateText } from '#/ui/dates/clock.ts';
import { useLastingFailure } from '../useLastingFailure.ts';
import styles from './FollowUpChip.module.css';
import { useChatFollowUp } from './followUpContext.ts';
import { formatDateTimeInZone } from './records.ts';

const weekdayAndTime = { weekday: 'short', hour: 'numeric', minute: '2-digit' } as const;

/** In the header: when the chat's follow-up runs next, in fewer words in a narrow window. */
export function FollowUpChip() {
  const controls = useChatFollowUp();
  // Hooks must run on every render, so without controls this one gets a result that has neither
  // data nor an error.
  const failure = useLastingFailure(controls?.item ?? { data: null, error: null });
  if (controls && failure) {
    return (
      <button type="button" className={styles.chip} onClick={() => controls.item.refetch()}>
        <span>Follow-up unavailable · Retry</span>
      </button>
    );
  }
  if (!controls?.followup || controls.followup.status === 'deleted') return null;
  const { schedule_summary, schedule, next_run_at: at, status } = controls.followup;
  // Without a next run the status word takes the place of the time. Times are in the schedule's
  // zone, which may differ from the reader's.
  const next = at ? formatDateTimeInZone(at, schedule.timezone) : status;
  const shortNext = at ? zonedDateText(at, weekdayAndTime, schedule.timezone) : status;
  return (
    <button
      type="button"
      className={styles.chip}
      data-status={status}
      aria-label={`Follow-up: ${schedule_summary}. Next: ${next}`}
      onClick={controls.showDetails}
    >
      <CalendarClock size={14} strokeWidth={1.75} aria-hidden="true" />
      <span className={styles.long}>
        {schedule_summary} · {next}
      </span>
      <span className={styles.short}>
        {schedule.frequency} · {shortNext}
      </span>
    </button>
  );
}
