/*
 * Shows a planned session as done, missed or still planned.
 */
import { useToday } from '#/ui/dates/useNow.ts';
import { Badge } from '#/ui/kit/Badge.tsx';
import { SmallLink } from '../Rows.tsx';
import { type WeekSession, workoutPath } from '../records.ts';

export function PlannedSessionStatus({ session, day }: { session: WeekSession; day: string }) {
  const today = useToday();
  if (session.completed_workout_id)
    return <SmallLink to={workoutPath(session.completed_workout_id)}>Done</SmallLink>;
  // Dates written yyyy-mm-dd sort correctly as text. A session of today isn't missed yet, hence
  // `<`.
  return day < today ? (
    <Badge variant="warning">Missed</Badge>
  ) : (
    <Badge variant="muted">Planned</Badge>
  );
}
