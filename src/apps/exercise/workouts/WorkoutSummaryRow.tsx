/*
 * Sums up a workout in one linked row with its title, date, and numbers of exercises and completed
 * sets, and offers to resume or review it.
 */
import { formatLongDate } from '#/ui/dates/formatLongDate.ts';
import { plural } from '#/ui/kit/plural.ts';
import { Row, SmallLink } from '../Rows.tsx';
import { inOneLine, type Workout, workoutPath, workoutTitle } from '../records.ts';

export function WorkoutSummaryRow({ workout }: { workout: Workout }) {
  const to = workoutPath(workout.uuid);
  // Sets of all exercises are joined before filtering: 2 of 3 done in one and 1 of 4 in another
  // count as 3.
  const done = workout.exercises.flatMap(({ sets }) => sets).filter((set) => set.completed);
  const detail = [
    formatLongDate(workout.started_at),
    plural(workout.exercises.length, 'exercise'),
    plural(done.length, 'completed set'),
  ];
  return (
    <Row title={workoutTitle(workout)} to={to} detail={inOneLine(detail)}>
      <SmallLink to={to}>{workout.status === 'in_progress' ? 'Resume' : 'Review'}</SmallLink>
    </Row>
  );
}
