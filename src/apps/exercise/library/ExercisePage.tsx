/*
 * Shows one exercise with its personal best, a progress chart and its past workouts. The exercise
 * and its history are separate reads, so the head can appear while the history is still loading.
 * The history passes through a deferred value on its way to the chart and the list, and these are
 * memoized where rendering is costly. The list grows in steps instead of drawing all workouts at
 * once.
 */
import { memo, useDeferredValue, useState } from 'react';
import { Link, useNavigate, useParams } from 'react-router';
import { ProgressChart } from '#/ui/charts/ProgressChart.tsx';
import { formatLongDate } from '#/ui/dates/formatLongDate.ts';
import { useZone } from '#/ui/dates/useNow.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { formatNumber } from '#/ui/kit/formatNumber.ts';
import { Text } from '#/ui/kit/Text.tsx';
import { couldNotLoad } from '#/ui/page/couldNotLoad.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { useArchiveExercise, useExercise, useExerciseHistory } from '../client.ts';
import { Quiet, Row } from '../Rows.tsx';
import {
  type Exercise,
  type ExerciseHistory,
  type HistoryEntry,
  inWords,
  setSummary,
  workoutPath,
  workoutTitle,
} from '../records.ts';
import { ExerciseForm } from './ExerciseForm.tsx';
import styles from './ExercisePage.module.css';

export function ExercisePage() {
  const { exerciseId = '' } = useParams();
  const read = useExercise(exerciseId);
  const history = useExerciseHistory(exerciseId);
  // Deferred, so that years of workouts are rendered in slices without blocking the page.
  const drawn = useDeferredValue(history.data, undefined);
  // The head's key resets its editing and archiving state when the route moves to another
  // exercise. `history.data && drawn` yields nothing while the current history is missing, even if
  // the deferred value still holds an earlier one. Just after the data arrives, `drawn` can still
  // be undefined, which keeps the loading state a little longer.
  return (
    <PageFrame narrow>
      <Loaded read={read} loading="Loading exercise…" failed={couldNotLoad('this exercise', read)}>
        {(exercise) => (
          <>
            <ExerciseHead key={exercise.uuid} exercise={exercise} />
            <Loaded
              read={{ ...history, data: history.data && drawn }}
              loading="Loading history…"
              failed="Could not load exercise history."
            >
              {(past) => <Past exercise={exercise} past={past} />}
            </Loaded>
          </>
        )}
      </Loaded>
    </PageFrame>
  );
}

/** Rendered together, so that the history isn't pushed down by the parts above it. */
function Past({ exercise, past }: { exercise: Exercise; past: ExerciseHistory }) {
  // The estimate is shown only along with a best set. It is compared with null, so an estimate of
  // 0 would still appear.
  const { best_set, estimated_1rm, workouts } = past;
  return (
    <>
      {best_set && (
        <SectionCard title="Personal best">
          <Text size="xl" weight="semibold">
            {setSummary(best_set)}
          </Text>
          {estimated_1rm !== null && (
            <Quiet>Estimated 1RM: {formatNumber(estimated_1rm)} kg (Epley)</Quiet>
          )}
        </SectionCard>
      )}
      <Progress exercise={exercise} workouts={workouts} />
      <SectionCard title="History">
        <History workouts={workouts} />
      </SectionCard>
    </>
  );
}

function ExerciseHead({ exercise }: { exercise: Exercise }) {
  const [isEditing, setEditing] = useState(false);
  const navigate = useNavigate();
  const archive = useArchiveExercise({ source: `archive ${exercise.uuid}` });
  // Replaces the history entry, so that the Back button doesn't return to the exercise that was
  // just archived.
  const leave = () => navigate('/exercise/exercises', { replace: true });
  // Edit and Archive need both an owner and an exercise that isn't archived yet, so built-in
  // exercises, which have no `user_id`, offer neither.
  return (
    <>
      <PageHeader
        title={exercise.name}
        summary={`${exercise.category} · ${inWords(exercise.measurement)}`}
        back={{ to: '/exercise/exercises', label: 'Exercises' }}
        actions={
          exercise.user_id &&
          !exercise.is_archived && (
            <>
              <Button variant="ghost" onClick={() => setEditing(true)}>
                Edit
              </Button>
              <Button
                variant="ghost"
                busy={archive.isPending}
                onClick={() => archive.mutate(exercise.uuid, leave)}
              >
                Archive
              </Button>
            </>
          )
        }
      />
      <SaveFailure saving={archive}>Could not archive exercise.</SaveFailure>
      {exercise.notes && <Quiet>{exercise.notes}</Quiet>}
      {isEditing && <ExerciseForm exercise={exercise} onClose={() => setEditing(false)} />}
    </>
  );
}

/**
 * Memoized, so that the chart isn't rendered again while the exercise and workouts are the same
 * objects.
 */
const Progress = memo(function Progress({
  exercise,
  workouts,
}: {
  exercise: Exercise;
  workouts: HistoryEntry[];
}) {
  // The result isn't needed, but the hook can render this part again when the time zone changes;
  // unchanged props alone wouldn't get past `memo`.
  useZone();
  // Scales only exercises measured by distance and duration: a best value of 5000 is plotted as 5,
  // while 80 in any other measurement stays 80.
  const unit = exercise.measurement === 'distance_duration' ? 1000 : 1;
  // A workout without a best value gives no point, instead of a misleading zero. `flatMap` makes a
  // new array, so the in-place `reverse` below doesn't touch the cached history, which the list
  // reads in its own order.
  const points = workouts.flatMap(({ started_at, best_value }) =>
    best_value === null ? [] : { date: started_at, value: best_value / unit },
  );
  return (
    <SectionCard title="Progress">
      <ProgressChart label={`${exercise.name} best set per workout`} points={points.reverse()} />
    </SectionCard>
  );
});

function History({ workouts }: { workouts: HistoryEntry[] }) {
  // Has to stay above the early return, since hooks must run in the same order at every render.
  // With more than `shown` workouts, the rest are left out until the list grows.
  const { shown, end } = useGrowingList(workouts.length, { step: 6 });
  if (workouts.length === 0) {
    return (
      <Quiet>
        No completed workouts with this exercise yet.{' '}
        <Link to="/exercise/workouts">Start training</Link>
      </Quiet>
    );
  }
  return (
    <>
      <ul>
        {workouts.slice(0, shown).map((entry) => (
          <HistoryRow key={entry.workout_id} entry={entry} />
        ))}
      </ul>
      {end}
    </>
  );
}

/**
 * Rows already on the page keep the same `entry` when the list grows, so `memo` spares them and
 * only the added rows are rendered.
 */
const HistoryRow = memo(function HistoryRow({ entry }: { entry: HistoryEntry }) {
  useZone();
  // Goes to the row as an element, not as a string, because Row splits string details at “ · ”. A
  // set can carry both marks, as in “ · Warm-up · Done”.
  const sets = entry.sets.map((set) => (
    <li key={set.uuid}>
      {setSummary(set)}
      {set.is_warmup && ' · Warm-up'}
      {set.completed && ' · Done'}
    </li>
  ));
  return (
    <Row
      title={`${workoutTitle(entry)} · ${formatLongDate(entry.started_at)}`}
      to={workoutPath(entry.workout_id)}
      detail={<ol className={styles.sets}>{sets}</ol>}
    />
  );
});
