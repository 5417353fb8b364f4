/*
 * Renders one weekday of the plan as a card, with a row for each session or a note that it is a
 * rest day. Rows are keyed by what a session says and not by its id, so they outlast a save that
 * renews the ids. Adding and removing are only reported through the callbacks.
 */
import { weekdayNames } from '#/ui/dates/calendar.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { useKeyedRows } from '#/ui/page/keyedRows.ts';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { Quiet, Row } from '../Rows.tsx';
import { type PlanWeek, type Routine, sessionText, type WeekSession } from '../records.ts';
import styles from './ExercisePlanPage.module.css';
import { PlannedSessionStatus } from './PlannedSessionStatus.tsx';

interface PlannedDayProps {
  day: PlanWeek['days'][number];
  weekday: number;
  /**
   * Searched for the names of the sessions' routines; one that isn't found is shown as “Session”.
   */
  routines: Routine[];
  onAdd: () => void;
  /**
   * The session comes without its weekday, which the receiver must know from the day.
   */
  onRemove: (session: WeekSession) => void;
}

export function PlannedDay({ day, weekday, routines, onAdd, onRemove }: PlannedDayProps) {
  const { date } = day;
  const name = weekdayNames[weekday];
  // Every change of the plan gives its sessions new ids.
  const sessions = useKeyedRows(day.sessions, ({ routine_id, time_of_day, label }) => [
    routine_id,
    time_of_day,
    label,
  ]);
  // A session's own label wins over the routine's name: one at 18:00:00 without a label, whose
  // routine is “Push day”, reads “18:00 Push day”.
  return (
    <SectionCard
      title={name}
      titleId={`plan-${date}`}
      action={
        <Button variant="ghost" size="sm" aria-label={`Add session on ${name}`} onClick={onAdd}>
          Add
        </Button>
      }
    >
      {sessions.length === 0 ? (
        <div className={styles.rest}>
          <Quiet>Rest day</Quiet>
        </div>
      ) : (
        <ul>
          {sessions.map(({ row: session, key }) => (
            <Row
              key={key}
              title={sessionText(
                session,
                routines.find(({ uuid }) => uuid === session.routine_id)?.name ?? 'Session',
              )}
            >
              <PlannedSessionStatus session={session} day={date} />
              <Button
                variant="ghost"
                size="sm"
                aria-label={`Remove ${session.label || 'session'} from ${name}`}
                onClick={() => onRemove(session)}
              >
                Remove
              </Button>
            </Row>
          ))}
        </ul>
      )}
    </SectionCard>
  );
}
