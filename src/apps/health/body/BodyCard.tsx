/*
 * Shows body weight in one of three forms: the card of the current goal, the latest weight when
 * there is no goal, or a hint to log one. Two queries feed it, joined into a single read so that
 * the card appears once, when both have answered.
 */
import { Link } from 'react-router';
import { formatNumber } from '#/ui/kit/formatNumber.ts';
import { Text } from '#/ui/kit/Text.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import list from '#/ui/page/sectionList.module.css';
import styles from './body.module.css';
import { useLatestMeasurement, useWeightGoal } from './client.ts';
import { bodyLink, WeightGoalCard } from './WeightGoalCard.tsx';

/** Body's card on the Health home: the goal, or else the latest weight. */
export function BodyCard() {
  const goal = useWeightGoal();
  const latest = useLatestMeasurement();
  // Undefined while loading as well as when nothing is logged. The card is drawn only after
  // loading, so there it means that no measurement exists.
  const weight = latest.data?.page_items[0]?.weight_kg;
  // `data` stays undefined until the latest weight is there, then takes the goal's value. A null
  // goal counts as loaded and leads to the plain card.
  const read = {
    data: latest.data && goal.data,
    isError: goal.isError || latest.isError,
    refetch: goal.refetch,
  };
  return (
    <Loaded
      read={read}
      loading="Loading body weight…"
      failed="Could not load body weight."
      guess={190}
    >
      {(active) =>
        active ? (
          <WeightGoalCard goal={active} title="Body" />
        ) : (
          <SectionCard title="Body" label="Body" action={bodyLink}>
            {weight === undefined ? (
              <Text color="subtle" size="sm">
                Log your weight to see your progress here.
              </Text>
            ) : (
              <p className={styles.weight}>{formatNumber(weight)} kg</p>
            )}
            <Link to="/health/body?log=1" className={list.sectionAction}>
              Log measurement
            </Link>
          </SectionCard>
        )
      }
    </Loaded>
  );
}
