/*
 * Loads the workout named in the route and shows it as a log that can be edited, finished, saved
 * as a routine or deleted. Changes to sets are drawn over the stored workout, and changes to the
 * order of exercises over that result, so the page shows edits before the server confirms them. A
 * single dialog state decides which dialog is open, and failed changes to sets or order are
 * reported together in the pinned footer.
 */
import { useState } from 'react';
import { Link, useNavigate, useParams } from 'react-router';
import { useFailureText } from '#/api/failureView.ts';
import { savedOrSafe } from '#/api/waiting.ts';
import { isUnsaved } from '#/platform/randomId.ts';
import { useStableCallback } from '#/platform/useStableCallback.ts';
import { deviceDateText } from '#/ui/dates/dates.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { endingField } from '#/ui/kit/endingField.ts';
import { Text } from '#/ui/kit/Text.tsx';
import { couldNotLoad } from '#/ui/page/couldNotLoad.ts';
import { Disclosure } from '#/ui/page/Disclosure.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { PinnedFooter } from '#/ui/page/PinnedFooter.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useComingWorkout, useEndRefusedStart } from '../client.ts';
import { ExercisePicker } from '../library/ExercisePicker.tsx';
import { Actions, ButtonLink, Quiet, SmallLink } from '../Rows.tsx';
import { type Workout, workoutTitle } from '../records.ts';
import {
  useAddEntry,
  useDeleteWorkout,
  useEntryOrder,
  useSetChanges,
  useWorkout,
} from './client.ts';
import { SaveAsRoutineDialog } from './SaveAsRoutineDialog.tsx';
import { WorkoutDialog } from './WorkoutDialog.tsx';
import { WorkoutEntry } from './WorkoutEntry.tsx';
import styles from './WorkoutPage.module.css';

const changeFailed = 'Could not save the change. Please try again.';

/**
 * The log is keyed by uuid, so going to another workout mounts a new one and no open dialog
 * carries over.
 */
export function WorkoutPage() {
  const read = useWorkout(useParams().workoutId ?? '');
  return (
    <PageFrame narrow>
      <Loaded
        read={read}
        loading="Loading workout…"
        failed={
          <>
            {couldNotLoad('this workout', read)} <Link to="/exercise">Back to Today</Link>
          </>
        }
      >
        {(workout) => <WorkoutLog key={workout.uuid} stored={workout} />}
      </Loaded>
    </PageFrame>
  );
}

function WorkoutLog({ stored }: { stored: Workout }) {
  // One value instead of a flag per dialog, so two can't be open at once.
  const [dialog, setDialog] = useState<'finish' | 'routine' | 'edit' | 'add' | 'delete' | null>(
    null,
  );
  const close = () => setDialog(null);
  const sets = useSetChanges(stored);
  // This builds on `sets.shown`, not on `stored`. Otherwise `order.shown` would lack the set
  // changes that are still being saved.
  const order = useEntryOrder(sets.shown);
  // Stable callbacks, so that changing one set doesn't re-render the other seventy.
  const onSetChange = useStableCallback(sets.mutate);
  const onMove = useStableCallback(order.mutate);

  // From here on, use this and not `stored`: it includes the pending changes to both sets and
  // order, and the dialogs and summaries should agree with the rows.
  const workout = order.shown;
  // The coming workout isn't compared with this one, so any such save keeps Finish busy.
  const isEnding = useComingWorkout() !== undefined;
  // Only the pending state is read here. The deletion is sent by DeleteWorkoutDialog, whose own
  // call of this hook has the same `source`.
  const isBeingDeleted = useDeleteWorkout(workout).isPending;
  const isRunning = workout.status === 'in_progress';
  useEndRefusedStart(isRunning);
  // The failures of set changes come as a list, since each change can fail by itself. The order
  // adds one more.
  const failure = useFailureText([...sets.failures, order], changeFailed);

  /** Asks for the outcome while the last changes are saved. If that fails, the user has to see it first. */
  const finish = async () => {
    // The dialog opens before the wait, so the user can already fill it in while the sets are
    // being saved.
    setDialog('finish');
    const isSaved = await savedOrSafe(sets.allSaved());
    // The user may have closed this dialog or opened another during the wait, so the current state
    // is checked instead of an older value. If it is now 'edit', it stays open even though saving
    // failed. Only a 'finish' that is still open is closed, which uncovers the failure in the
    // footer.
    setDialog((open) => (open === 'finish' && !isSaved ? null : open));
  };

  // An added exercise appears before the server has stored it. Until then it is an inert card with
  // just its name, because the URLs for its sets and moves are built from its uuid. The other
  // dialogs are mounted only while open, but the delete dialog stays mounted and gets `open`
  // instead.
  return (
    <>
      <PageHeader
        title={workoutTitle(workout)}
        eyebrow={isRunning ? 'Workout in progress' : 'Completed workout'}
        back={{ to: '/exercise', label: 'Today' }}
      />
      <Disclosure summary="Workout details">
        <div className={styles.details}>
          <Text size="sm">
            {deviceDateText(workout.started_at, { dateStyle: 'medium', timeStyle: 'short' })}
          </Text>
          {workout.notes && <Quiet>{workout.notes}</Quiet>}
          <Button variant="ghost" size="sm" onClick={() => setDialog('edit')}>
            Edit details
          </Button>
        </div>
      </Disclosure>
      {workout.exercises.length === 0 && (
        <SectionCard>
          <Quiet>No exercises yet. Add a movement from your library to start logging sets.</Quiet>
        </SectionCard>
      )}
      {workout.exercises.map((entry, index, all) =>
        isUnsaved(entry.uuid) ? (
          <SectionCard
            key={entry.uuid}
            inert
            title={entry.exercise_name}
            label={entry.exercise_name}
          />
        ) : (
          <WorkoutEntry
            key={entry.uuid}
            workoutId={workout.uuid}
            entry={entry}
            index={index}
            count={all.length}
            onSetChange={onSetChange}
            onMove={onMove}
          />
        ),
      )}
      <Button variant="ghost" {...endingField(() => setDialog('add'))}>
        Add exercise
      </Button>
      <PinnedFooter failure={failure}>
        <ButtonLink variant="ghost" to="/exercise">
          Back to Today
        </ButtonLink>
        {isRunning ? (
          <Button busy={isEnding} {...endingField(() => void finish())}>
            Finish
          </Button>
        ) : (
          <Button onClick={() => setDialog('routine')}>Save as routine</Button>
        )}
      </PinnedFooter>
      <Actions apart>
        <SmallLink to="/exercise/workouts">All workouts</SmallLink>
        <Button variant="ghost" size="sm" busy={isBeingDeleted} onClick={() => setDialog('delete')}>
          Delete workout
        </Button>
      </Actions>

      {dialog === 'add' && <AddExerciseDialog id={workout.uuid} onClose={close} />}
      {dialog === 'routine' && <SaveAsRoutineDialog workout={workout} onClose={close} />}
      {(dialog === 'finish' || dialog === 'edit') && (
        <WorkoutDialog workout={workout} mode={dialog} onClose={close} />
      )}
      <DeleteWorkoutDialog workout={workout} open={dialog === 'delete'} onClose={close} />
    </>
  );
}

function AddExerciseDialog({ id, onClose }: { id: string; onClose: () => void }) {
  // The save looks up the picked exercise's name and measurement in the cached exercise lists, so
  // that the new entry can be drawn while it is on its way. The picker closes through the callback
  // given to mutate.
  const add = useAddEntry(id);
  return (
    <ExercisePicker
      saving={add}
      onPick={({ uuid }) => add.mutate(uuid, onClose)}
      onClose={onClose}
    />
  );
}

/** Always there: if the shell's "Retry" deletes the workout, its page is left too. */
function DeleteWorkoutDialog(props: { workout: Workout; open: boolean; onClose: () => void }) {
  const navigate = useNavigate();
  // For a workout in progress, this save also clears the stored running workout if it has the same
  // uuid.
  const remove = useDeleteWorkout(props.workout);
  // The page of a deleted workout has nothing left to show, so its history entry is replaced and
  // Back doesn't lead there.
  const leave = () => navigate('/exercise', { replace: true });
  return (
    <FormDialog
      open={props.open}
      danger
      title="Delete workout?"
      description="Delete this workout and all its logged sets."
      submitLabel="Delete workout"
      saving={remove}
      failed="Could not delete workout."
      onSubmit={() => remove.mutate(undefined, leave)}
      onClose={props.onClose}
    >
      <Text>This removes the workout and its logged sets.</Text>
    </FormDialog>
  );
}
