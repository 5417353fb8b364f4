/*
 * Shows today's planned sessions on a widget card, with a way to start or resume training. It uses
 * the same read as the Today page, and a running workout replaces the start buttons with links to
 * it.
 */
import type { AppEntry } from '#/ui/app/app.ts';
import { WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import { WidgetLink } from '#/ui/widgets/WidgetLink.tsx';
import { WidgetListRow } from '#/ui/widgets/WidgetListRow.tsx';
import { useWidgetRows } from '#/ui/widgets/widgetContext.ts';
import { useExerciseToday } from '../client.ts';
import { Actions, Quiet } from '../Rows.tsx';
import { sessionText, type WeekSession, workoutPath } from '../records.ts';
import { StartWorkoutButton } from '../workouts/StartWorkoutButton.tsx';

export function PlannedSessionsWidget({ app }: { app: AppEntry }) {
  const { data, isPending, isLoadingError } = useExerciseToday();
  const rows = useWidgetRows(3);
  // The limit applies to sessions alone; the row for a running workout comes on top of it. Without
  // data the list is empty.
  const sessions = data?.planned_sessions.slice(0, rows) ?? [];
  const running = data?.in_progress_workout;

  // Completion is checked first, so a finished session says “Done” even while another workout is
  // running.
  const endOf = (session: WeekSession) => {
    if (session.completed_workout_id) return <Quiet>Done</Quiet>;
    if (running) return <WidgetLink to={workoutPath(running.uuid)}>Resume</WidgetLink>;
    return (
      <StartWorkoutButton variant="link" size="sm" routineId={session.routine_id} label="Start" />
    );
  };

  return (
    <WidgetCard
      app={app}
      loading={isPending}
      failed={isLoadingError}
      actions={running ? undefined : <StartWorkoutButton variant="link" size="sm" />}
    >
      {running && (
        <WidgetListRow
          to={workoutPath(running.uuid)}
          name="Workout in progress"
          end={<strong>Resume</strong>}
        />
      )}
      {sessions.map((session) => (
        <Actions key={session.uuid} apart>
          <span>{sessionText(session)}</span>
          {endOf(session)}
        </Actions>
      ))}
      {sessions.length === 0 && <Quiet>No sessions planned.</Quiet>}
    </WidgetCard>
  );
}
