import { ArrowDown, ArrowUp, X } from 'lucide-react';
import { memo, use } from 'react';
import { Link } from 'react-router';
import { Button } from '#/ui/kit/Button.tsx';
import { endingField } from '#/ui/kit/endingField.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { KeptRoom } from '#/ui/page/KeptRoom.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import list from '#/ui/page/sectionList.module.css';
import { useExerciseHistory } from '../client.ts';
import { Quiet } from '../Rows.tsx';
import { exercisePath, inOneLine, setSummary, type WorkoutExercise } from '../records.ts';
import type { EntryAction } from './client.ts';
import { SetRow, type SetRowProps, WorkoutBusy } from './SetRow.tsx';
import styles from './WorkoutEntry.module.css';

interface WorkoutEntryProps extends Pick<SetRowProps, 'onSetChange' | 'onAction'> {
  workoutId: string;
  entry: WorkoutExercise;
  index: number;
  count: number;
}

/** An estimate that reserves space for rows that haven't been visible yet. */
const rowHeight = 76;

/** An exercise of a workout, with its sets. */
export const WorkoutEntry = memo(function WorkoutEntry({
  workoutId,
  entry,
  index,
  count,
  ...row
}: WorkoutEntryProps) {
  const name = entry.exercise_name;
  const act = (action: EntryAction) => row.onAction({ ...action, entryId: entry.uuid });
  return (
    <SectionCard
      label={name}
      title={
        <Link to={exercisePath(entry.exercise_id)} className={list.sectionRowLink}>
          {name}
        </Link>
      }
      action={<OrderButtons name={name} index={index} count={count} act={act} />}
    >
      <LastTimeLine exerciseId={entry.exercise_id} workoutId={workoutId} />
      {entry.sets.length > 0 && (
        <div
          className={styles.sets}
          style={{ containIntrinsicHeight: `auto ${entry.sets.length * rowHeight}px` }}
        >
          {entry.sets.map((set) => (
            <SetRow
              key={set.uuid}
              entryId={entry.uuid}
              set={set}
              kind={entry.measurement}
              {...row}
            />
          ))}
        </div>
      )}
      <AddSetButton act={act} position={entry.sets.length} />
    </SectionCard>
  );
});

interface OrderButtonsProps {
  name: string;
  index: number;
  count: number;
  act: (action: EntryAction) => void;
}

function OrderButtons({ name, index, count, act }: OrderButtonsProps) {
  const busy = use(WorkoutBusy);
  // Not `disabled`, so that the focus is still here for the next move.
  const press = (action: EntryAction, isBlocked = false) => ({
    'aria-disabled': busy || isBlocked,
    ...endingField(() => act(action)),
  });
  return (
    <div className={styles.order}>
      <IconButton
        label={`Move ${name} up`}
        {...press({ kind: 'move', position: index - 1 }, index === 0)}
      >
        <ArrowUp size={16} aria-hidden="true" />
      </IconButton>
      <IconButton
        label={`Move ${name} down`}
        {...press({ kind: 'move', position: index + 1 }, index === count - 1)}
      >
        <ArrowDown size={16} aria-hidden="true" />
      </IconButton>
      <IconButton label={`Remove ${name}`} {...press({ kind: 'remove' })}>
        <X size={16} aria-hidden="true" />
      </IconButton>
    </div>
  );
}

function AddSetButton({ act, position }: Pick<OrderButtonsProps, 'act'> & { position: number }) {
  const busy = use(WorkoutBusy);
  return (
    <Button variant="ghost" busy={busy} {...endingField(() => act({ kind: 'addSet', position }))}>
      Add set
    </Button>
  );
}

const LastTimeLine = memo(function LastTimeLine({
  exerciseId,
  workoutId,
}: {
  exerciseId: string;
  workoutId: string;
}) {
  const { data, isPending } = useExerciseHistory(exerciseId);
  const last = data?.workouts.find(({ workout_id }) => workout_id !== workoutId);
  const done = last?.sets.filter((set) => set.completed).map(setSummary);
  return (
    <KeptRoom name={`last time ${exerciseId}`} isWaiting={isPending} guess={21}>
      {done && <Quiet>Last time: {inOneLine(done) || 'No completed sets'}</Quiet>}
    </KeptRoom>
  );
});
