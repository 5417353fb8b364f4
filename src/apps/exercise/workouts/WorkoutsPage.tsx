/*
 * Lists the workouts page by page, below a button that starts a new one and links to the routines.
 * The page number is local state that selects what is read, and the pager changes it, which leads
 * to the next read. The same answer supplies the rows as well as the pager's size and total.
 */
import { Dumbbell } from 'lucide-react';
import { useState } from 'react';
import { useZone } from '#/ui/dates/useNow.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { Pager } from '#/ui/page/Pager.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useWorkouts } from '../client.ts';
import { Actions, ButtonLink } from '../Rows.tsx';
import { StartWorkoutButton } from './StartWorkoutButton.tsx';
import { WorkoutSummaryRow } from './WorkoutSummaryRow.tsx';

export function WorkoutsPage() {
  useZone();
  // Pages are counted from 0, and leaving the screen resets the choice.
  const [page, setPage] = useState(0);
  const read = useWorkouts(page);
  // Emptiness is judged by the total, not by the rows of this page, so a page without rows isn't
  // mistaken for having no workouts. The pager is outside Loaded and gets zeros until there is
  // data.
  return (
    <PageFrame>
      <PageHeader
        title="Train"
        summary="Pick up where you left off, or start a new session."
        actions={<StartWorkoutButton />}
      />
      <Actions>
        <ButtonLink variant="ghost" size="sm" to="/exercise/routines">
          Routines
        </ButtonLink>
        <ButtonLink variant="ghost" size="sm" to="/exercise/routines/new">
          New routine
        </ButtonLink>
      </Actions>
      <SectionCard title="Workouts">
        <Loaded read={read} loading="Loading workouts…" failed="Could not load workouts.">
          {({ page_items, total }) =>
            total === 0 ? (
              <EmptyState icon={Dumbbell} title="No workouts yet">
                Start your first session or build a routine.
              </EmptyState>
            ) : (
              <ul>
                {page_items.map((workout) => (
                  <WorkoutSummaryRow key={workout.uuid} workout={workout} />
                ))}
              </ul>
            )
          }
        </Loaded>
      </SectionCard>
      <Pager
        page={page}
        pageSize={read.data?.page_size ?? 0}
        total={read.data?.total ?? 0}
        onChange={setPage}
      />
    </PageFrame>
  );
}
