/*
 * Lists a slider for each level that is read through the day, starting from its latest reading.
 * The set-up decides whether the page can show at all; the latest readings only add values and
 * hints. Both are awaited, but if just the readings fail, the sliders still appear, unset and
 * below a notice.
 */
import { SlidersHorizontal } from 'lucide-react';
import { Link } from 'react-router';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { useFeelingsSetup, useLatestFeelings } from '../client.ts';
import styles from '../feelings.module.css';
import { feelingsPath, feelingsTrail, setupPath } from '../paths.ts';
import { throughDayLevels } from '../records.ts';
import { leftAtText } from './hints.ts';
import { LevelReadingSlider } from './LevelReadingSlider.tsx';

/** For a level that changed on its own, without a feeling. */
export function MoveLevelPage() {
  const setup = useFeelingsSetup();
  // `isFetched` also turns true after a failed read, so an error here can't keep the page loading
  // for ever.
  const latest = useLatestFeelings();
  // Their hints would push the next slider down.
  const read = { ...setup, data: latest.isFetched ? setup.data : undefined };
  // If both reads fail, only the failure of the set-up is shown, by `Loaded`.
  return (
    <PageFrame narrow breadcrumbs={[...feelingsTrail(), { label: 'Move a level' }]}>
      {latest.isError && !setup.isError && (
        <ReadFailure>Could not load where you left the levels.</ReadFailure>
      )}
      <Loaded read={read} loading="Loading levels…" failed="Could not load levels." canRetry>
        {({ levels }) =>
          throughDayLevels(levels).length === 0 ? (
            <NoLevels />
          ) : (
            throughDayLevels(levels).map((level) => {
              // Undefined for a level that was never read, or if the readings failed to load: the
              // slider then says "Not set" and has no hint.
              const reading = latest.data?.find(({ details }) => details.level_uuid === level.uuid);
              return (
                <LevelReadingSlider
                  key={level.uuid}
                  level={level}
                  value={reading?.details.value ?? null}
                  hint={leftAtText(reading)}
                />
              );
            })
          )
        }
      </Loaded>
      <Button asChild variant="ghost" className={styles.start}>
        <Link to={feelingsPath}>Back to Feelings</Link>
      </Button>
    </PageFrame>
  );
}

/**
 * Takes the place of the sliders if the set-up has no level to read through the day, even if it
 * has others.
 */
function NoLevels() {
  return (
    <EmptyState
      icon={SlidersHorizontal}
      title="No level to move yet"
      action={
        <Button asChild size="sm">
          <Link to={setupPath}>Feelings set-up</Link>
        </Button>
      }
    >
      A level is a scale that you read through the day, such as energy.
    </EmptyState>
  );
}
