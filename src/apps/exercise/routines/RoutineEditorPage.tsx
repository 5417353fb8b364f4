import { type FormEvent, useState } from 'react';
import { useParams } from 'react-router';
import { errorText } from '#/api/ApiError.ts';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useDraft } from '#/ui/fields/useDraft.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { PinnedFooter } from '#/ui/page/PinnedFooter.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useExercises, useRoutine, useSaveRoutine } from '../client.ts';
import { ExercisePicker } from '../library/ExercisePicker.tsx';
import { ButtonLink } from '../Rows.tsx';
import { type Exercise, longestName, type Routine } from '../records.ts';
import { useGoOn } from '../useGoOn.ts';
import { draftsOf, isSound, newDraft, type TargetDraft, targetOf } from './drafts.ts';
import { RoutineTargetEditor } from './RoutineTargetEditor.tsx';

export function RoutineEditorPage() {
  const { routineId } = useParams();
  return (
    <PageFrame narrow>
      <LoadedEditor key={routineId ?? 'new'} routineId={routineId} />
    </PageFrame>
  );
}

function LoadedEditor({ routineId }: { routineId: string | undefined }) {
  const routine = useRoutine(routineId);
  const exercises = useExercises('', undefined, true);
  // It starts from a fresh routine, since an old copy would undo its last save; later reads leave it be.
  const [hasStarted, setStarted] = useState(!routineId);
  if (!hasStarted && routine.data && !(routine.isStale && routine.isFetching)) setStarted(true);
  const read = {
    data: hasStarted ? exercises.data : undefined,
    isError: routine.isError || exercises.isError,
    refetch: exercises.refetch,
  };
  return (
    <Loaded read={read} loading="Loading routine…" failed="Could not load routine.">
      {(all) => <RoutineEditor routine={routine.data} exercises={all} />}
    </Loaded>
  );
}

function RoutineEditor({
  routine,
  exercises,
}: {
  routine: Routine | undefined;
  exercises: Exercise[];
}) {
  const { draft, change } = useDraft(() => ({
    name: routine?.name ?? '',
    description: routine?.description ?? '',
    targets: draftsOf(routine),
    /** The picker may know exercises that are newer than our list. */
    picked: [] as Exercise[],
  }));
  const [isPicking, setPicking] = useState(false);
  const goOn = useGoOn();
  const save = useSaveRoutine(routine?.uuid, () => goOn('/exercise/routines', { replace: true }));

  const { targets } = draft;
  const known = [...exercises, ...draft.picked];
  // A target whose exercise is no longer listed is not drawn, but keeps its place and is sent back.
  const shown = targets.flatMap((target) => {
    const exercise = known.find(({ uuid }) => uuid === target.exerciseId);
    return exercise ? { target, exercise } : [];
  });
  const sent = targets.map(targetOf);
  const canSave = draft.name.trim() !== '' && sent.every(isSound);

  const swap = (a: TargetDraft, b = a) =>
    change({ targets: targets.with(targets.indexOf(a), b).with(targets.indexOf(b), a) });
  const pick = (exercise: Exercise) => {
    change({ targets: [...targets, newDraft(exercise.uuid)], picked: [...draft.picked, exercise] });
    setPicking(false);
  };
  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (canSave)
      save.mutate({ name: draft.name, description: draft.description || null, exercises: sent });
  };

  return (
    <>
      <PageHeader
        title={routine ? 'Edit routine' : 'New routine'}
        back={{ to: '/exercise/routines', label: 'Routines' }}
      />
      <form className={forms.formStack} noValidate onSubmit={submit}>
        <SectionCard title="Routine details">
          <FormField label="Name">
            <TextInput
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
        <PinnedFooter failure={save.error && errorText(save.error, 'Could not save routine.')}>
          <ButtonLink variant="ghost" to="/exercise/routines">
            Cancel
          </ButtonLink>
          <Button type="submit" disabled={!canSave} loading={save.isPending}>
            Save routine
          </Button>
        </PinnedFooter>
      </form>
      {isPicking && <ExercisePicker onPick={pick} onClose={() => setPicking(false)} />}
    </>
  );
}
