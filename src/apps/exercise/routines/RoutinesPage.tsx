/*
 * Lists the routines with buttons to start, edit, duplicate or archive each of them. The list
 * comes from one read, while duplicating and archiving are two saves shared by all cards and
 * reported in one failure message above the list. A duplicate is built from the routine already
 * loaded and then opened in the editor.
 */
import { Link, useNavigate } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useArchiveRoutine, useRoutines, useSaveRoutine } from '../client.ts';
import { Actions, ButtonLink, Quiet } from '../Rows.tsx';
import { routinePath } from '../records.ts';
import { StartWorkoutButton } from '../workouts/StartWorkoutButton.tsx';
import { copyOf } from './drafts.ts';

export function RoutinesPage() {
  const read = useRoutines();
  // Used after duplicating: the callback gets the created copy, and its uuid gives the path to
  // open.
  const navigate = useNavigate();
  // Without a uuid this save creates a routine instead of changing one. All cards share it, so
  // while a copy is being saved the Duplicate button of every card gets the same loading state.
  const duplicate = useSaveRoutine(undefined, {
    ifFailed: ({ to }) => `Could not create “${to.name}”.`,
  });
  // Takes the whole routine, not just its uuid.
  const archive = useArchiveRoutine();
  // A card is inert while isUnsaved holds for its uuid, so nobody can start, edit or copy a
  // routine by an id that isn't stored yet. A routine without a description shows its number of
  // exercises instead, and an empty list shows a link to build the first one.
  return (
    <PageFrame>
      <PageHeader
        title="Routines"
        summary="Reusable sessions with your target sets."
        actions={<ButtonLink to="/exercise/routines/new">New routine</ButtonLink>}
      />
      <Actions>
        <ButtonLink variant="ghost" size="sm" to="/exercise/workouts">
          Workout history
        </ButtonLink>
      </Actions>
      <SaveFailure stays saving={[duplicate, archive]}>
        Could not update routine.
      </SaveFailure>
      <Loaded read={read} loading="Loading routines…" failed="Could not load routines.">
        {(routines) =>
          routines.length === 0 ? (
            <SectionCard>
              <Quiet>
                No routines yet. <Link to="/exercise/routines/new">Build your first routine</Link>
              </Quiet>
            </SectionCard>
          ) : (
            routines.map((routine) => (
              <SectionCard
                key={routine.uuid}
                inert={isUnsaved(routine.uuid)}
                title={routine.name}
                label={routine.name}
                action={<StartWorkoutButton routineId={routine.uuid} label="Start" />}
              >
                <Quiet>{routine.description || plural(routine.exercises.length, 'exercise')}</Quiet>
                <Actions>
                  <ButtonLink variant="ghost" size="sm" to={routinePath(routine.uuid)}>
                    Edit
                  </ButtonLink>
                  <Button
                    variant="ghost"
                    size="sm"
                    loading={duplicate}
                    onClick={() =>
                      duplicate.mutateAndOpen({ from: routine, to: copyOf(routine) }, (copy) =>
                        navigate(routinePath(copy.uuid)),
                      )
                    }
                  >
                    Duplicate
                  </Button>
                  <Button variant="ghost" size="sm" onClick={() => archive.mutate(routine)}>
                    Archive
                  </Button>
                </Actions>
              </SectionCard>
            ))
          )
        }
      </Loaded>
    </PageFrame>
  );
}
