/*
 * Shows the day's training: watch data on one side, workouts, planned sessions and reminders on
 * the other. One read supplies the day, and Day hands it to the cards. A workout in progress
 * changes the whole page, as the start buttons give way to links that resume it. Meal reminders
 * need a second read, of the day's meals, so their state is worked out here.
 */
import { Link } from 'react-router';
import { WatchTodayPanel } from '#/apps/health/shared/watch.ts';
import { useDayMeals } from '#/apps/kitchen/shared/useDayMeals.ts';
import { deviceDateText } from '#/ui/dates/dates.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Badge } from '#/ui/kit/Badge.tsx';
import { AppPiece } from '#/ui/page/AppPiece.tsx';
import { KeptRoom } from '#/ui/page/KeptRoom.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import grid from '#/ui/page/pageGrid.module.css';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useExerciseToday } from '../client.ts';
import { PlannedSessionStatus } from '../plan/PlannedSessionStatus.tsx';
import { mealReminderDone } from '../plan/rules.ts';
import { ButtonLink, Quiet, Row, SmallLink } from '../Rows.tsx';
import { clockOf, type FitnessToday, sessionText, type Workout, workoutPath } from '../records.ts';
import { StartWorkoutButton } from '../workouts/StartWorkoutButton.tsx';
import { WorkoutSummaryRow } from '../workouts/WorkoutSummaryRow.tsx';

/** An overview of the day's training. */
export function ExerciseTodayPage() {
  // The date used further down comes from this read, not from the device's clock, so that the
  // watch panel, plan and meals all refer to the same day.
  return (
    <PageFrame>
      <Loaded
        read={useExerciseToday()}
        loading="Loading your day…"
        failed="Could not load Exercise. Try again."
        canRetry
      >
        {(today) => <Day today={today} />}
      </Loaded>
    </PageFrame>
  );
}

function Day({ today }: { today: FitnessToday }) {
  // While this is set, neither the header nor the planned sessions offer to start another workout.
  const running = today.in_progress_workout;
  // The running workout has its own card. The list under “Training today” is filtered by status,
  // so it holds completed workouts alone.
  return (
    <>
      <PageHeader
        title="Today"
        eyebrow="Exercise"
        summary={deviceDateText(today.date, { weekday: 'long', month: 'long', day: 'numeric' })}
        actions={
          running ? (
            <ButtonLink to={workoutPath(running.uuid)}>Resume workout</ButtonLink>
          ) : (
            <StartWorkoutButton />
          )
        }
      />
      <div className={grid.pageGrid}>
        <div className={grid.stack}>
          <AppPiece waiting={<KeptRoom name="watch" guess={390} isWaiting />}>
            <KeptRoom name="watch">
              <WatchTodayPanel date={today.date} />
            </KeptRoom>
          </AppPiece>
        </div>
        <div className={grid.stack}>
          <WorkoutsCard title="Workout in progress" workouts={running ? [running] : []} />
          <Training today={today} />
          <WorkoutsCard
            title="Training today"
            workouts={today.workouts.filter(({ status }) => status === 'completed')}
          />
          <TodayReminders today={today} />
        </div>
      </div>
    </>
  );
}

function WorkoutsCard({ title, workouts }: { title: string; workouts: Workout[] }) {
  // Leaves out the whole card, heading included. The Training and Reminders cards stay when empty
  // and link to the plan instead.
  if (workouts.length === 0) return null;
  return (
    <SectionCard title={title} label={title}>
      <ul>
        {workouts.map((workout) => (
          <WorkoutSummaryRow key={workout.uuid} workout={workout} />
        ))}
      </ul>
    </SectionCard>
  );
}

function Training({ today }: { today: FitnessToday }) {
  // A session counts as done once it has a completed_workout_id, and then has neither link nor
  // button. The others all link to the one running workout if there is one, whichever session it
  // was started from. Otherwise each gets a button that starts its own routine.
  const { date, planned_sessions: sessions, in_progress_workout: running } = today;
  return (
    <SectionCard
      title="Training"
      label="Training"
      action={<SmallLink to="/exercise/plan">Plan</SmallLink>}
    >
      {sessions.length === 0 ? (
        <Quiet>
          Nothing scheduled today. <Link to="/exercise/plan">Plan your week</Link>
        </Quiet>
      ) : (
        <ul>
          {sessions.map((session) => (
            <Row key={session.uuid} title={sessionText(session)}>
              <PlannedSessionStatus session={session} day={date} />
              {!session.completed_workout_id &&
                (running ? (
                  <SmallLink to={workoutPath(running.uuid)}>Resume</SmallLink>
                ) : (
                  <StartWorkoutButton routineId={session.routine_id} label="Start" />
                ))}
            </Row>
          ))}
        </ul>
      )}
    </SectionCard>
  );
}

function TodayReminders({ today: { date, reminders } }: { today: FitnessToday }) {
  // The meals come from the kitchen app and may arrive later than the reminders, or fail, without
  // holding up this card.
  const { nearbyMeals, read } = useDayMeals(date);
  // Gives the text of the badge. The order of the checks matters: a meal reminder that can be
  // shown as done is done, even if the latest read of the meals failed.
  const stateOf = (reminder: FitnessToday['reminders'][number]) => {
    // Other kinds arrive with their answer in satisfied; for meals that flag isn't looked at here.
    if (reminder.kind !== 'meal') return reminder.satisfied ? 'Done' : 'Pending';
    if (mealReminderDone(reminder, nearbyMeals, date)) return 'Done';
    // An error counts only when there are no meals at all. If a later read fails but earlier data
    // is still there, the reminder stays “Pending”.
    return read.isError && !read.data ? 'Meals unavailable' : 'Pending';
  };
  return (
    <SectionCard
      title="Reminders"
      label="Reminders"
      action={<SmallLink to="/exercise/plan">Manage</SmallLink>}
    >
      {reminders.length === 0 ? (
        <Quiet>
          No reminders for today. <Link to="/exercise/plan">Add a reminder</Link>
        </Quiet>
      ) : (
        <ul>
          {reminders.map((reminder) => {
            // Kept in a constant because it sets both the text and the colour. “Pending” and
            // “Meals unavailable” look alike, in the muted variant.
            const state = stateOf(reminder);
            return (
              <Row
                key={reminder.uuid}
                title={`${clockOf(reminder.time_of_day)} · ${reminder.label}`}
              >
                <Badge variant={state === 'Done' ? 'success' : 'muted'}>{state}</Badge>
              </Row>
            );
          })}
        </ul>
      )}
    </SectionCard>
  );
}
