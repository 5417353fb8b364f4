import { Link } from 'react-router';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useFeelingsSetup, useLatestFeelings } from '../client.ts';
import styles from '../feelings.module.css';
import { feelingsPath, feelingsTrail } from '../paths.ts';
import { throughDayLevels } from '../records.ts';
import { leftAtText } from './hints.ts';
import { LevelReadingSlider } from './LevelReadingSlider.tsx';

/** For a level that changed on its own, without a feeling. */
export function MoveLevelPage() {
  const setup = useFeelingsSetup();
  const latest = useLatestFeelings();
  return (
    <PageFrame narrow breadcrumbs={[...feelingsTrail(), { label: 'Move a level' }]}>
      <Loaded read={setup} loading="Loading levels…" failed="Could not load levels.">
        {({ levels }) =>
          throughDayLevels(levels).map((level) => {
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
        }
      </Loaded>
      <Button asChild variant="ghost" className={styles.start}>
        <Link to={feelingsPath}>Back to Feelings</Link>
      </Button>
    </PageFrame>
  );
}
