/*
 * Lists the exercises that match the filters and opens the form for a new one. The page holds the
 * filters and passes them to the query, so a change in either field leads to another read. Rows
 * whose id still counts as unsaved are inert, so their links can't be followed yet.
 */
import { useState } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { dotted } from '#/ui/kit/texts.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useExercises } from '../client.ts';
import { Quiet, Row } from '../Rows.tsx';
import { type Exercise, exercisePath, inWords } from '../records.ts';
import { ExerciseFilters, noFilters } from './ExerciseFilters.tsx';
import { ExerciseForm } from './ExerciseForm.tsx';

export function ExerciseLibraryPage() {
  // The form is mounted only while this is true, so its component state ends when it closes.
  const [isAdding, setAdding] = useState(false);
  const [filters, setFilters] = useState(noFilters);
  // An empty category becomes undefined. With no text and no category, exercises still being saved
  // are drawn into the list; with either of them, such new ones are left out, as the match is the
  // server's to decide.
  const read = useExercises(filters.text, filters.category || undefined);
  return (
    <PageFrame>
      <PageHeader
        title="Exercises"
        summary="Built-in movements and your own variations."
        actions={<Button onClick={() => setAdding(true)}>New exercise</Button>}
      />
      <ExerciseFilters filters={filters} onChange={setFilters} />
      <SectionCard>
        <Loaded read={read} loading="Loading exercises…" failed="Could not load exercises.">
          {(exercises) =>
            exercises.length === 0 ? (
              <Quiet>No exercises match. Try another search or create an exercise.</Quiet>
            ) : (
              <ul>
                {exercises.map((one) => (
                  <Row
                    key={one.uuid}
                    inert={isUnsaved(one.uuid)}
                    title={one.name}
                    to={exercisePath(one.uuid)}
                    detail={detailOf(one)}
                  />
                ))}
              </ul>
            )
          }
        </Loaded>
      </SectionCard>
      {isAdding && <ExerciseForm onClose={() => setAdding(false)} />}
    </PageFrame>
  );
}

/**
 * An exercise with a `user_id` is “Custom”, which is also what allows Edit and Archive on its own
 * page. The muscle groups are joined with commas first, so that they count as one part of the
 * line.
 */
const detailOf = ({ category, measurement, user_id, muscle_groups }: Exercise) =>
  dotted(category, inWords(measurement), user_id ? 'Custom' : 'Library', muscle_groups.join(', '));
