/*
 * Draws one exercise of a workout as a card: its order buttons, what was done last time, its sets
 * and a button that adds a set. Moves, removals and set changes go up through callbacks to the
 * page, which owns the shown workout, while adding a set is saved from here. The card is memoized,
 * so it relies on the page to pass callbacks that keep their identity.
 */
import { ArrowDown, ArrowUp, X } from 'lucide-react';
import { memo } from 'react';
import { Link } from 'react-router';
import { Button } from '#/ui/kit/Button.tsx';
import { endingField } from '#/ui/kit/endingField.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { KeptRoom } from '#/ui/page/KeptRoom.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import list from '#/ui/page/sectionList.module.css';
import { useExerciseHistory } from '../client.ts';
import { Quiet } from '../Rows.tsx';
import {
  type EntryMove,
  exercisePath,
  inOneLine,
  setSummary,
  type WorkoutExercise,
} from '../records.ts';
import { useSetAction } from './client.ts';
import { SetRow, type SetRowProps } from './SetRow.tsx';
import styles from './WorkoutEntry.module.css';

interface WorkoutEntryProps extends Pick<SetRowProps, 'onSetChange'> {
  workoutId: string;
  entry: WorkoutExercise;
  /**
   * Counted from 0, as are the positions given to onMove.
   */
  index: number;
  count: number;
  /**
   * A move without a position removes the entry, which is how the remove button uses it.
   */
  onMove: (move: EntryMove) => void;
}

/** An estimate that reserves space for rows that haven't been visible yet. */
const rowHeight = 76;

/** An exercise of a workout, with its sets. */
export const WorkoutEntry = memo(function WorkoutEntry({
  workoutId,
  entry,
  index,
  count,
  onMove,
  ...row
}: WorkoutEntryProps) {
  // `uuid` identifies this entry within the workout and goes into the moves and set saves.
  // `exercise_id` identifies the exercise itself and is used for the link and the history.
  const { uuid: entryId, exercise_name: name, sets, measurement: kind } = entry;
  const adding = useSetAction({ uuid: workoutId });
  // Four sets reserve 4 × 76 = 304px. With `auto`, the browser prefers the size it remembers once
  // the rows have been rendered.
  return (
    <SectionCard
      label={name}
      title={
        <Link to={exercisePath(entry.exercise_id)} className={list.sectionRowLink}>
          {name}
        </Link>
      }
      action={
        <OrderButtons
          name={name}
          index={index}
          count={count}
          onMove={(position) => onMove({ entryId, position })}
          onRemove={() => onMove({ entryId })}
        />
      }
    >
      <LastTimeLine exerciseId={entry.exercise_id} workoutId={workoutId} />
      {sets.length > 0 && (
        <div
          className={styles.sets}
          style={{ containIntrinsicHeight: `auto ${sets.length * rowHeight}px` }}
        >
          {sets.map((set) => (
            <SetRow key={set.uuid} entryId={entryId} set={set} kind={kind} {...row} />
          ))}
        </div>
      )}
      <Button variant="ghost" {...endingField(() => adding.mutate({ entryId }))}>
        Add set
      </Button>
      <SaveFailure saving={adding}>Could not save the change. Please try again.</SaveFailure>
    </SectionCard>
  );
});

interface OrderButtonsProps {
  name: string;
  index: number;
  count: number;
  onMove: (position: number) => void;
  onRemove: () => void;
}

/**
 * With 3 entries the valid positions are 0 to 2. Up from index 0 gives -1 and down from index 2
 * gives 3, which equals the count, so those two are marked as disabled.
 */
function OrderButtons({ name, index, count, onMove, onRemove }: OrderButtonsProps) {
  // Not `disabled`, so that the focus is still here for the next move.
  const moveTo = (position: number) => ({
    'aria-disabled': position < 0 || position === count,
    ...endingField(() => onMove(position)),
  });
  return (
    <div className={styles.order}>
      <IconButton label={`Move ${name} up`} {...moveTo(index - 1)}>
        <ArrowUp size={16} aria-hidden="true" />
      </IconButton>
      <IconButton label={`Move ${name} down`} {...moveTo(index + 1)}>
        <ArrowDown size={16} aria-hidden="true" />
      </IconButton>
      <IconButton label={`Remove ${name}`} {...endingField(onRemove)}>
        <X size={16} aria-hidden="true" />
      </IconButton>
    </div>
  );
}

/**
 * Both props are strings, so the memo holds when a changed set re-renders the card around it.
 */
const LastTimeLine = memo(function LastTimeLine({
  exerciseId,
  workoutId,
}: {
  exerciseId: string;
  workoutId: string;
}) {
  const { data } = useExerciseHistory(exerciseId);
  // The workout on the page can be in the history too and must not count as its own last time. The
  // first other one is taken, so the label depends on the history's order.
  const last = data?.workouts.find(({ workout_id }) => workout_id !== workoutId);
  // Undefined and empty differ here. Without data or an earlier workout this is undefined and no
  // line is drawn, while an earlier workout without completed sets gives an empty list, which is
  // truthy and leads to the fallback text.
  const done = last?.sets.filter((set) => set.completed).map(setSummary);
  return (
    <KeptRoom name={`last time ${exerciseId}`} isWaiting={!data} guess={21}>
      {done && <Quiet>Last time: {inOneLine(done) || 'No completed sets'}</Quiet>}
    </KeptRoom>
  );
});
