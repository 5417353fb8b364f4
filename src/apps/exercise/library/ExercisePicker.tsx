/*
 * Shows a dialog in which one exercise is picked from the library. The text and category of the
 * filters go into the exercise query, while the workouts decide the order: exercises used in them
 * come first and the rest follow by name. A pick is only handed to the caller, which does the
 * saving and passes it back in, so that the dialog can show that it is busy or has failed.
 */
import { useState } from 'react';
import { useFailureText } from '#/api/failureView.ts';
import { isUnsaved } from '#/platform/randomId.ts';
import { Dialog, DialogClose, DialogContent } from '#/ui/dialogs/Dialog.tsx';
import type { DialogSave } from '#/ui/dialogs/FormDialog.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useExercises, useWorkouts } from '../client.ts';
import { Quiet } from '../Rows.tsx';
import type { Exercise } from '../records.ts';
import { ExerciseFilters, noFilters } from './ExerciseFilters.tsx';
import styles from './ExercisePicker.module.css';

interface ExercisePickerProps {
  /** The saving that uses the picked exercise. */
  saving?: DialogSave;
  /**
   * Picking doesn't call `onClose`, so the caller decides whether the dialog goes away after a
   * pick.
   */
  onPick: (exercise: Exercise) => void;
  onClose: () => void;
}

/**
 * Open for as long as it is mounted: a request to close only reaches `onClose`, and the caller has
 * to stop rendering it.
 */
export function ExercisePicker({ saving, onPick, onClose }: ExercisePickerProps) {
  // Without `saving` an empty list is passed, so that the hook still runs on every render, as
  // hooks must.
  const failure = useFailureText(saving ?? [], 'Could not save the change. Please try again.');
  const [filters, setFilters] = useState(noFilters);
  const { data: workouts, isFetched } = useWorkouts();
  // An empty category becomes undefined here, which leaves the query without one.
  const exercises = useExercises(filters.text, filters.category || undefined);
  // Sorted only later, another one would be under the finger.
  const read = { ...exercises, data: isFetched ? exercises.data : undefined };
  // While there are no workouts this set is empty, and the order is by name alone.
  const recent = new Set(
    workouts?.page_items.flatMap((workout) => workout.exercises.map((one) => one.exercise_id)),
  );
  // With a recent `b` and an `a` that isn't, 1 - 0 is positive and `b` goes first. If both or
  // neither are recent the difference is 0, and the names decide.
  const recentFirst = (a: Exercise, b: Exercise) =>
    Number(recent.has(b.uuid)) - Number(recent.has(a.uuid)) || a.name.localeCompare(b.name);

  return (
    <Dialog open saving={saving} onOpenChange={(open) => open || onClose()}>
      <DialogContent
        title="Add exercise"
        description="Search your library. Recent exercises appear first."
        footer={
          <div className={forms.formStack}>
            {failure && <Notice tone="error">{failure}</Notice>}
            <div className={forms.formActions}>
              <DialogClose>Close</DialogClose>
            </div>
          </div>
        }
      >
        <div className={forms.formStack}>
          <ExerciseFilters autoFocus filters={filters} onChange={setFilters} />
          <div className={styles.choices}>
            <Loaded read={read} loading="Loading exercises…" failed="Could not load exercises.">
              {(exercises) =>
                exercises.length === 0 ? (
                  <Quiet>No exercises match your search.</Quiet>
                ) : (
                  exercises.toSorted(recentFirst).map((exercise) => (
                    <Button
                      key={exercise.uuid}
                      variant="ghost"
                      className={styles.choice}
                      busy={saving}
                      disabled={isUnsaved(exercise.uuid)}
                      onClick={() => onPick(exercise)}
                    >
                      {exercise.name} <small>{exercise.category}</small>
                    </Button>
                  ))
                )
              }
            </Loaded>
          </div>
        </div>
      </DialogContent>
    </Dialog>
  );
}
