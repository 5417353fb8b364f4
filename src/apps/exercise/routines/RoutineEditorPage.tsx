/*
 * Edits one routine, or builds a new one when the route has no routineId. The page reads the id,
 * LoadedEditor waits for the data, and RoutineEditor keeps what is typed in a form draft. Targets
 * stay texts in that draft; targetOf turns them into values for the soundness check and again for
 * the save. Changes to targets find their entry by object identity in the full list, because the
 * cards on screen may be fewer than the targets in the draft.
 */
import { type FormEvent, useState } from 'react';
import { Link, useNavigate, useParams } from 'react-router';
import { useFailureText } from '#/api/failureView.ts';
import { FormField } from '#/ui/fields/FormField.tsx';
import { LeftOverText } from '#/ui/fields/LeftOverText.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { takeFreeFocus } from '#/ui/kit/whenDrawn.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { PinnedFooter } from '#/ui/page/PinnedFooter.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useExercises, useRoutine, useSaveRoutine } from '../client.ts';
import { ExercisePicker } from '../library/ExercisePicker.tsx';
import {
  type Exercise,
  knownByExercise,
  longestName,
  type Routine,
  type RoutineFields,
} from '../records.ts';
import { draftsOf, isSound, newDraft, type TargetDraft, targetOf } from './drafts.ts';
import { RoutineTargetEditor } from './RoutineTargetEditor.tsx';

export function RoutineEditorPage() {
  // The id also serves as the React key below. Going from one routine to another, or to a new one,
  // therefore mounts a fresh editor instead of carrying over the state of the previous one.
  const { routineId } = useParams();
  return (
    <PageFrame narrow>
      <LoadedEditor key={routineId ?? 'new'} routineId={routineId} />
    </PageFrame>
  );
}

function LoadedEditor({ routineId }: { routineId: string | undefined }) {
  // Called with undefined for a new routine too, since hooks must run in the same order on every
  // render.
  const routine = useRoutine(routineId);
  const exercises = useExercises('', undefined, true);
  // For an existing routine, data stays empty until both reads have delivered, so RoutineEditor
  // gets the routine on its first render, when the starting values of the form are built. The
  // value passed on is the exercise list; the routine itself is taken from its own read.
  const read = {
    // One names a new routine before its exercises are picked.
    data: routineId ? routine.data && exercises.data : (exercises.data ?? []),
    isError: routine.isError || exercises.isError,
    refetch: exercises.refetch,
  };
  return (
    <Loaded read={read} loading="Loading routine…" failed="Could not load routine.">
      {(all) => <RoutineEditor routine={routine.data} exercises={all} />}
    </Loaded>
  );
}

/**
 * The form's state while typing. It goes through fieldsOf before it is sent.
 */
interface Draft {
  name: string;
  description: string;
  targets: TargetDraft[];
}

/**
 * An empty description is sent as null. Invalid numbers come through as NaN, so check the targets
 * with isSound before sending the result.
 */
const fieldsOf = ({ name, description, targets }: Draft): RoutineFields => ({
  name,
  description: description || null,
  exercises: knownByExercise(targets.map(targetOf)),
});

function RoutineEditor({
  routine,
  exercises,
}: {
  routine: Routine | undefined;
  exercises: Exercise[];
}) {
  // The draft is kept under a name that includes the uuid, so drafts of two routines don't mix.
  // All new routines share one name.
  const form = useForm<Draft>(
    {
      name: routine?.name ?? '',
      description: routine?.description ?? '',
      targets: draftsOf(routine),
    },
    routine
      ? { keptAs: `routine ${routine.uuid}`, texts: ['description'] }
      : { keptAs: 'new routine' },
  );
  const { draft, from, change } = form;
  /** Picked exercises, which may be newer than the loaded list. */
  const [picked, setPicked] = useState<Exercise[]>([]);
  const [isPicking, setPicking] = useState(false);
  const navigate = useNavigate();
  const save = useSaveRoutine(routine?.uuid, {
    form,
    ifFailed: ({ to }) => `Could not save the routine “${to.name}”.`,
    textOf: ({ to }) => to.description,
  });
  // Replaces the history entry, so that Back doesn't lead into the editor again.
  const leave = () => navigate('/exercise/routines', { replace: true });
  const failure = useFailureText(save, 'Could not save routine.');

  const { targets } = draft;
  // Loaded exercises come first, so find prefers them to a picked copy with the same uuid.
  const known = [...exercises, ...picked];
  // A target whose exercise is no longer listed isn't shown, but keeps its position and is sent back.
  const shown = targets.flatMap((target) => {
    const exercise = known.find(({ uuid }) => uuid === target.exerciseId);
    return exercise ? { target, exercise } : [];
  });
  // This checks all targets, including those not shown. A routine without targets passes, because
  // every is true for an empty list; a name of spaces doesn't.
  const canSave = draft.name.trim() !== '' && targets.map(targetOf).every(isSound);

  // Swaps two targets by their places in the full list. With targets A, X, B and X not shown,
  // moving A down swaps places 0 and 2 and gives B, X, A, so X stays at 1. Beyond either end there
  // is no neighbour: b is undefined, defaults to a, and the order stays as it was.
  const swap = (a: TargetDraft, b = a) =>
    change({ targets: targets.with(targets.indexOf(a), b).with(targets.indexOf(b), a) });
  // The same exercise may be picked twice, as newDraft gives each target its own key.
  const pick = (exercise: Exercise) => {
    change({ targets: [...targets, newDraft(exercise.uuid)] });
    // Without this, a target whose exercise is missing from the loaded list would be in the draft
    // but get no card.
    setPicked([...picked, exercise]);
    setPicking(false);
  };
  const submit = (event: FormEvent) => {
    // Keeps the browser from submitting the form itself and reloading the page.
    event.preventDefault();
    if (!canSave) return;
    // Both sides go through fieldsOf, so they have the same shape and an empty description is null
    // in both.
    save.mutate({ from: fieldsOf(from), to: fieldsOf(draft) }, leave);
  };

  return (
    <>
      <PageHeader
        title={routine ? 'Edit routine' : 'New routine'}
        back={{ to: '/exercise/routines', label: 'Routines' }}
      />
      <LeftOverText form={form} />
      <form className={forms.formStack} noValidate onSubmit={submit}>
        <SectionCard title="Routine details">
          <FormField label="Name">
            <TextInput
              ref={routine ? undefined : takeFreeFocus}
              required
              maxLength={longestName}
              value={draft.name}
              onChange={(name) => change({ name })}
            />
          </FormField>
          <FormField label="Description">
            <TextArea
              rows={2}
              value={draft.description}
              onChange={(description) => change({ description })}
            />
          </FormField>
        </SectionCard>
        {shown.map(({ target, exercise }, index) => (
          <RoutineTargetEditor
            key={target.key}
            target={target}
            exercise={exercise}
            index={index}
            count={shown.length}
            onChange={(part) =>
              change({ targets: targets.with(targets.indexOf(target), { ...target, ...part }) })
            }
            onMove={(step) => swap(target, shown[index + step]?.target)}
            onRemove={() => change({ targets: targets.filter((one) => one !== target) })}
          />
        ))}
        <Button variant="ghost" onClick={() => setPicking(true)}>
          Add exercise
        </Button>
        <PinnedFooter failure={failure}>
          <Button asChild variant="ghost">
            <Link to="/exercise/routines" replace onClick={form.discard}>
              Cancel
            </Link>
          </Button>
          <Button
            type="submit"
            disabled={!canSave}
            loading={(save.isSuccess && !form.hasMore()) || save}
          >
            Save routine
          </Button>
        </PinnedFooter>
      </form>
      {isPicking && <ExercisePicker onPick={pick} onClose={() => setPicking(false)} />}
    </>
  );
}
